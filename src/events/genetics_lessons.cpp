/*
 * Stages the welcome with agents from the center. The preparation picks two patients and three
 * bioengineers, puts them in place and leaves each on the lesson's entity under a context of his
 * own. The later steps look them up by Part, hand out tasks and complete without waiting for the
 * outcome; a step whose people are missing fails. The closing step releases those who still stand.
 * Separately, a trigger waits for a shuttle stop and stores it for its lesson.
 */
#include "events/genetics_lessons.h"

#include "agents/brain.h"
#include "agents/job_dispatcher.h"
#include "agents/scientists.h"
#include "app/game.h"
#include "core/ecs/entity_references.h"
#include "core/state_machines/waiting_states.h"
#include "engine/flow/task.h"
#include "events/genetics_patients.h"
#include "modules/interaction_facility.h"
#include "patients/patient.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "progression/tutorial_helper.h"
#include "world/animation_commands.h"
#include "world/center_controller.h"

namespace {

// ---- who plays in it: left on the lesson's entity

enum Part { Donor, Cured, TakesSample, GivesDose, MakesDose };
// Parts take consecutive contexts: Donor is RefContext::Agent itself and MakesDose is four above
// it. A new or moved part shifts the numbers, so those values must stay free for them.
RefContext ContextOf(Part part) { return RefContext(int(RefContext::Agent) + part); }

template <class T>
Weak<T> Find(SequenceSSM& machine, Part part) {
    return GetObjectRef<T>(machine.Entity(), ContextOf(part));
}

// What is stored is the agent and not his task, so later steps still find him once he does
// something else.
void Stand(SequenceSSM& machine, Part part, BaseAgentController& who, const Weak<SceneObject>& place) {
    constexpr int priority = 20;
    who.Brain()->SetTask(Make<WarpAnwWaitTask>(place->World(), priority));
    AddObjectRef(machine.Entity(), who, ContextOf(part));
}

bool WelcomeIsOn() { return TutorialHelper::IsTutorialRunning(AuxiliaryTutorialType::event_2_welcome); }

class StandThere : public CheckCompletionState {
    using CheckCompletionState::CheckCompletionState;
    bool AdditionalCompletionConditions() override { return !WelcomeIsOn(); }  // also when it was cut short
    // Waits in short portions, so the end of the tutorial is noticed even if no step cancels the
    // task.
    void Continue(SequenceSSM& machine) override { machine.PushState(Make<WaitState>(1)); }
};

class CraftDosesTask : public StackTask {
public:
    CraftDosesTask(InteractionFacilityBehaviour& station, float seconds) : station(station), seconds(seconds) {}
    int Priority() const override { return 500; }

private:
    // The samples are reserved when the states are asked for, not when the task is made, since
    // CraftAt() reserves them as it is called.
    SequenceSSM::States States() override { return {GeneticsLab().CraftAt(*station, Agent(), seconds)}; }
    Weak<InteractionFacilityBehaviour> station;
    float seconds;
};

}  // namespace

SequenceSSM::States WarpAnwWaitTask::States() {
    // The warp takes just the position; PutAt() then applies the whole pose. Idle replaces
    // whatever animation he had before he was moved.
    return {Make<NavMeshWarp>(Agent(), pose.position),
            Make<ActionState>([this] { Agent().MovementBehaviour().PutAt(pose); }),
            Make<SetAnimationsState>(Agent().Animator(), AnimHashes::Idle), Make<StandThere>(*this)};
}

// ---- the welcome

static Task<> BringPatients() {
    constexpr int amount = 3;
    auto generator = Game::CurrentCenter->GetMechanic<PatientGeneratorController>();
    std::vector<Task<Ref<PatientController>>> coming;
    for (int i = 0; i < amount; i++) coming.push_back(generator->SpawnSettledDownPatient(false));
    co_await All(std::move(coming));
}

// Takes the first patients of the whole center, not necessarily those just brought.
Task<> PrepareEvent2Welcome::Prepare() {
    co_await BringPatients();
    std::vector<Ref<PatientController>> patients = Game::CurrentCenter->PatientsFellowship()->AllPatients();
    const std::vector<GuildController::Worker>& bioengineers = GeneticsLab().Guild().Staff();
    // Checked before anyone is moved, so a failure here leaves nobody standing about. It also
    // covers the indices below: 0 and 1 for patients, 0 to 2 for bioengineers.
    if (patients.size() < 2 || bioengineers.size() < 3) throw Cancelled();
    const auto& samples = *BiomaterialsRoom().WorldObject()->Get<BiomaterialsModuleBehaviour>();
    const GeneticsModuleBehaviour& injections = InjectionRoom().Places();
    Stand(*stateMachine, Donor, *patients[0], samples.patientTutorialPoint);
    Stand(*stateMachine, Cured, *patients[1], injections.patientTutorialPoint);
    Stand(*stateMachine, TakesSample, *bioengineers[0], samples.bioengineerTutorialPoint);
    Stand(*stateMachine, GivesDose, *bioengineers[1], injections.bioengineerTutorialPoint);
    Stand(*stateMachine, MakesDose, *bioengineers[2], samples.bioengineerTutorialGeneticsPoint);
}

// ---- sample, dose and cure

void BiomaterialsGatheringStep::Enter(SequenceSSM& machine) {
    Weak<PatientController> patient = Find<PatientController>(machine, Donor);
    Weak<BaseAgentController> bioengineer = Find<BaseAgentController>(machine, TakesSample);
    if (!patient || !bioengineer) return machine.StateFailed(*this);
    BiomaterialsModuleController& room = BiomaterialsRoom();
    GeneticsLab().Treatments().Open();  // the day may not have begun
    patient->Brain()->SetTask(Make<PatientBiomaterialsTask>(room, Wishes(room, *bioengineer)));
    machine.StateCompleted(*this);
}

void GeneticsCraftStep::Enter(SequenceSSM& machine) {
    Weak<BaseAgentController> bioengineer = Find<BaseAgentController>(machine, MakesDose);
    if (!bioengineer) return machine.StateFailed(*this);
    // Tops up before the craft is set up, because CraftAt() does not look at the stock. This
    // happens even when the station turns out to be taken.
    GeneticsLab().IncreaseBiomaterialsToCraftDose();
    // A facility of another kind gives null here, and the step completes without a craft.
    auto station = dynamic_cast<InteractionFacilityBehaviour*>(GeneticsLab().Facilities().at(facilityIndex).Get());
    if (station && station->IsInteractionAvailable())  // or else others make some there already
        bioengineer->Brain()->SetTask(Make<CraftDosesTask>(*station, interactionTime));
    machine.StateCompleted(*this);
}

void InjectionStep::Enter(SequenceSSM& machine) {
    Weak<PatientController> patient = Find<PatientController>(machine, Cured);
    Weak<BaseAgentController> bioengineer = Find<BaseAgentController>(machine, GivesDose);
    if (!patient || !bioengineer) return machine.StateFailed(*this);
    InjectionModuleController& room = InjectionRoom();
    GeneticsLab().Treatments().Open();
    // Must come before the task, which reserves a dose as it starts. With 1 in stock and 1
    // reserved none is free, so a second is added and the other patient keeps his.
    if (!GeneticsLab().IsDoseAvailable()) GeneticsLab().IncreaseDoses(1);
    patient->Brain()->SetTask(Make<PatientCureInjectionTask>(room, Wishes(room, *bioengineer), true));
    machine.StateCompleted(*this);
}

// Cancels a task just where it is still the standing one; whoever has begun a treatment or a craft
// finishes it. Missing people are passed over, so this step does not fail.
void CompleteGeneticsScriptStep::Enter(SequenceSSM& machine) {
    for (Part part : {Donor, Cured, TakesSample, GivesDose, MakesDose})
        if (Weak<BaseAgentController> one = Find<BaseAgentController>(machine, part))
            if (auto standing = one->Brain()->CurrentTask<WarpAnwWaitTask>()) standing->Cancel();
    machine.StateCompleted(*this);
}

// ---- shuttles

void ShuttleStopBuiltTrigger::Enable(Entity& activator) {
    auto stops = Game::CurrentCenter->GetBuiltModules(ModuleType::ShuttleStop);
    // A stop that already stands sends no further message, so it is used at once; of several, the
    // first.
    if (!stops.empty()) return Triggered(activator, *stops.front());
    waiting += Game::MessageBroker.Receive<ModuleBuiltMessage>()
                   .Filter([](const auto& message) { return message.module->ModuleType() == ModuleType::ShuttleStop; })
                   .Take(1)
                   .Subscribe([this, to = Weak(activator)](const ModuleBuiltMessage& message) {
                       Triggered(*to, *message.module);
                   });
}

void ShuttleStopBuiltTrigger::Triggered(Entity& activator, const ModuleController& stop) {
    // Stored before the trigger fires, so that what it starts can already find the stop.
    AddObjectRef(activator, *stop.WorldObject(), RefContext::ShuttleStop);
    InvokeOnTrigger();
}
