/*
 * Covers the scientists' day: medicine brewed in the laboratory, a delivery phase that takes it to
 * the medical offices, and a treatment phase that opens those offices. The office assigned to a
 * scientist links the phases: delivery assigns it and sends him there, treatment keeps it, and the
 * end of treatment clears it. The laboratory works out its medicine's basic effect from the
 * guild's numbers, a card and its last facility.
 */
#include "agents/scientists.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_bindings.h"
#include "core/util/collections.h"
#include "modules/medical_office.h"
#include "world/center_controller.h"

static std::vector<Ref<ModuleController>> Offices() {
    return Game::CurrentCenter->GetBuiltModules(ModuleType::MedicalOffice);
}
// Throws when the agent is no scientist, so these phases fit only the scientists' guild.
static ScientistController& Scientist(IAgent& agent) { return dynamic_cast<ScientistController&>(agent); }

float ScientistController::CraftTimeFactor() const {
    // A special worker's card sets the factor; anyone else has 1, which changes nothing.
    return IsSpecial() ? Game::Cards->GetCard<IFastWorkerCard>(CardId())->TimeFactor() : 1;
}

void ScientistController::AssignMedicalOffice(MedicalOfficeController* office) {
    // Leaves the old office before joining the new one, so that he is on one office's list at
    // most. Null only leaves.
    if (medicalOffice) medicalOffice->RemoveScientist(*this);
    medicalOffice = office;
    // A new assignment permits a new delivery; this is the only place that resets the flag.
    DepartedToMedicalOffice = false;
    if (medicalOffice) medicalOffice->AssignScientist(*this);
}

// Whoever is fired between two phases of his day leaves his office, too.
void ScientistController::DisableSendMessages() {
    // Done before the base class shuts him down, while he can still be taken off the office's
    // list.
    ClearOffice();
    BaseAgentController::DisableSendMessages();
}

// ---- the laboratory

void LaboratoryController::PrimeInitialization() { guild = GetOrCreateController<ScientistsGuild>(Entity()); }

void LaboratoryController::PrepareModule() {
    ProductionRoomController::PrepareModule();
    // The card is part of BasicEffect, so the effect is worked out anew whenever the card changes.
    cardChanges = Game::Cards->GetCard(CardId::Trevane)->OnChanged().Subscribe([this] { CalculateEffect(); });
}

void LaboratoryController::Disable() {
    cardChanges.End();
    ProductionRoomController::Disable();
}

FacilityTier LaboratoryController::BasicEffect() const {
    FacilityTier effect = guild->Numbers().BasicMedsEffect() +
                          Game::Cards->GetCard<TrevaneScientistCard>(CardId::Trevane)->TrevaneEffect();
    // Only the last facility counts here: a transformer followed by another facility adds nothing.
    Weak<IFacility> last = Facilities().empty() ? nullptr : Facilities().back();
    if (last && last->FacilityType() == FacilityType::Lab_ZavavoTransformer) effect = effect + last->CurrentTierInfo();
    return effect;
}

namespace {

// ---- bringing the medicine

class DeliveringTheMedsPhase : public DeliveringPhase {
public:
    DeliveringTheMedsPhase(ProductionRoomController& laboratory, Ref<WorldObjectSource> trolley,
                           const SchedulePhaseInfo& info)
        : DeliveringPhase(laboratory, ModuleType::MedicalOffice, 0.3f, info), trolley(std::move(trolley)) {}

    TaskInfo NextTaskInfo(IAgent& agent) override {
        ScientistController& scientist = Scientist(agent);
        if (!scientist.MedicalOffice()) return {};
        bool isOver =
            scientist.DepartedToMedicalOffice || !scientist.MedicalOffice()->LeftToCap() || !from->Remained().Value();
        // 500 means a delivery and 20 means passing the time at the office. He delivers only if he
        // has not set out yet, the office still has room and medicine remains.
        return {isOver ? 20 : 500};
    }
    Ref<AgentTask> GetNextTask(IAgent& agent, const TaskInfo& info) override {
        if (info.priority < 0) return nullptr;
        MedicalOfficeController& office = *Scientist(agent).MedicalOffice();
        // Set for both kinds of task, so after either one NextTaskInfo answers 20 until he is
        // assigned again.
        Scientist(agent).DepartedToMedicalOffice = true;
        // The priority carries the decision made in NextTaskInfo; both places must use the same
        // 500.
        if (info.priority == 500) return Make<DeliveryTask>(*from, office, trolley);
        return Make<HangAroundTask>(*office.WorldObject()->Get<HangAroundBehaviour>(), 5, 20);
    }
    // Lets the brain weigh the delivery at once.
    void OnAddedToAgent(IAgent& agent) override { agent.Brain()->ReviewTaskSource(*this); }

private:
    float StaffRatio(const ServingRoomController& office) const override {
        return dynamic_cast<const MedicalOfficeController&>(office).ScientistPatientRatio();
    }
    void Assign(IAgent& agent, ServingRoomController* office) override {
        Scientist(agent).AssignMedicalOffice(dynamic_cast<MedicalOfficeController*>(office));
    }
    Ref<WorldObjectSource> trolley;
};

// ---- giving it

class TreatmentPhase : public SchedulePhase {
public:
    using SchedulePhase::SchedulePhase;
    void StartPhase(const Agents&) override {
        // Opens the offices that stand now; the subscription below opens those built during the
        // phase. Scientists already in the group are left with the office they have.
        for (const Ref<ModuleController>& office : Offices()) Open(office);
        built = Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([](const ModuleBuiltMessage& message) {
            if (message.module->ModuleType() == ModuleType::MedicalOffice) Open(message.module);
        });
    }
    void OperateNewAgent(IAgent& agent) override {
        // Whoever joins during treatment has missed the delivery phase's assignment, so he gets a
        // random office.
        Ref<ModuleController> office = RandomElement(Offices());
        Scientist(agent).AssignMedicalOffice(As<MedicalOfficeController>(office).Get());
    }
    void FinishPhase(const Agents& agents) override {
        // Ended first, so that no office built from now on is opened by a phase that is over.
        built.End();
        for (const Ref<ModuleController>& office : Offices())
            As<MedicalOfficeController>(office)->OnTreatmentPhaseFinished();
        for (const Weak<IAgent>& agent : agents) Scientist(*agent).ClearOffice();
    }

private:
    static void Open(const Ref<ModuleController>& office) {
        As<MedicalOfficeController>(office)->OnTreatmentPhaseStarted();
    }
    Subscription built;
};

}  // namespace

Ref<SchedulePhase> DeliveringTheMedsPhaseCreator::CreateSchedulePhase(ModuleController* laboratory,
                                                                      const SchedulePhaseInfo& info) const {
    // Needs a real laboratory: unlike treatment, this phase cannot serve a group without a module.
    return Make<DeliveringTheMedsPhase>(dynamic_cast<LaboratoryController&>(*laboratory), trolley, info);
}
Ref<SchedulePhase> TreatmentPhaseCreator::CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const {
    return Make<TreatmentPhase>(info);
}
