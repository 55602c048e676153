/*
 * Keeps the patients who live in a sector and leads each from his bed to his release, with the
 * schedule, the income and the count of the cured. A new patient is generated with a booked cell
 * and joins the list when he settles down; one from a save is first prepared, which sets where his
 * body will appear, and joins when he is proceeded. Leaving takes him off the list, and his reward
 * is paid in a separate call. `Activate` must come before anybody settles or proceeds, as it
 * supplies the cure strategy they use.
 */
#include "patients/patients_community.h"

#include <algorithm>
#include <ranges>

#include "agents/brain.h"
#include "app/app.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/time/time_system.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/shell.h"
#include "core/util/collections.h"
#include "economy/income.h"
#include "economy/money.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "modules/block.h"
#include "modules/intensive_therapy.h"
#include "modules/rising_effect.h"
#include "modules/sector.h"
#include "patients/cure.h"
#include "patients/patient_look.h"
#include "progression/tutorial_helper.h"
#include "world/center_controller.h"
#include "world/center_time.h"

void PatientsCommunity::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<PatientsComponent>();
    modifiers = to->GetComponent<SectorStatModifiersComponent>();
    if (!settings || !modifiers)
        throw Error("Nobody can live in {}: its blueprint needs PatientsComponent and SectorStatModifiersComponent.",
                    to->ToString());
    status = to->GetOrAddComponent<CommunityStatusComponent>();
    // The schedule is optional; without these settings it stays null, which is why its uses below
    // are guarded.
    if (to->GetComponent<ScheduleSettings>()) schedule = GetOrCreateController<ScheduleController>(*to);
}

SectorController& PatientsCommunity::Sector() const {
    return static_cast<SectorController&>(*ExistingMainController(Entity()));
}
ModuleController* PatientsCommunity::Module() const { return &Sector(); }

// ---- a visit

void PatientsCommunity::Activate(Ref<CureStrategy> to) {
    cure = std::move(to);
    // Both cards are factors in `Subsidies`, so a change of either counts as a change here.
    untilDeactivated += SubsidiesCard()->OnChanged().Subscribe([this] { onChanged.Publish(); });
    untilDeactivated +=
        Game::Cards->GetCard<ValueCard>(CardId::SpecialCare)->OnChanged().Subscribe([this] { onChanged.Publish(); });
    // A sector that is not built yet waits for the message about itself. That path also starts the
    // active phase, which otherwise `StartAgentBrains` does.
    if (Sector().IsBuilt()) ActivateSchedule();
    else
        untilDeactivated += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([this](const auto& message) {
            if (message.module.Get() != Module()) return;
            ActivateSchedule();
            if (schedule) schedule->StartActivePhase();
        });
}

void PatientsCommunity::ActivateSchedule() {
    if (schedule) schedule->Activate(*this);
    CenterTimeController& clock = *Game::CurrentCenter->CenterTimeController();
    clock.ScheduleEveryHour(2, [this](IntradayTimestamp&) {
        for (const Patient& patient : patients) patient->TickNeeds(1);
    });
    clock.ScheduleEveryHour(27, [this](IntradayTimestamp&) { ApplyAreaEffects(); });
}

void PatientsCommunity::StartAgentBrains() {
    if (schedule) schedule->StartActivePhase();
    // Goes over a copy, so that a patient who joins or leaves while a brain starts does not break
    // the loop. The phase is started first, before any brain.
    for (const Patient& patient : std::vector(patients)) patient->Brain()->StartBrain();
}

void PatientsCommunity::Deactivate() {
    untilDeactivated.Clear();
    // The list is emptied before the first patient is disabled, so nobody finds himself in it
    // meanwhile. The last to come is disabled first, and the cure stays set until all are done.
    for (const Patient& patient : std::exchange(patients, {}) | std::views::reverse) patient->Disable();
    specialPatients.clear();
    cure = nullptr;
}

void PatientsCommunity::ApplyAreaEffects() {
    for (const Patient& patient : patients)
        if (auto* room = dynamic_cast<FacilitiesModuleController*>(patient->currentModule.Get()))
            room->ApplyAreaEffects(*patient);
}

void PatientsCommunity::ApplyEffectsInModule(const ModuleController& room, const std::vector<NeedInfo>& deltas) {
    for (const Patient& patient : patients)
        if (patient->currentModule.Get() == &room) patient->ApplyNeedsEffect(deltas);
}

// ---- beds

int PatientsCommunity::PatientsCap() const {
    int cap = 0;
    for (const Ref<BlockController>& block : Sector().Blocks()) cap += block->PatientsCap().Value();
    return cap;
}

int PatientsCommunity::PatientsMaxCap() const {
    int cap = 0;
    // Counts all cells a block lists, built or not: 10 cells for 2 patients each make 20.
    for (const Ref<BlockController>& block : Sector().Blocks())
        cap += int(block->Cells().size()) * block->ModulesSettings().patientsInCell;
    return cap;
}

std::vector<CellInfo> PatientsCommunity::AvailableCells() const {
    std::vector<CellInfo> available;
    for (const Ref<BlockController>& block : Sector().Blocks())
        for (const Ref<CellController>& cell : block->Cells())
            if (cell->IsBuilt() && cell->FreeSpace() > 0) available.push_back(cell->Info());
    return available;
}

// ---- coming

PatientsCommunity::Patient PatientsCommunity::GeneratePatient(const CellInfo& cell) {
    Gender gender = cell.gender;
    // A cell for no particular gender gets one by an even draw, and the choice of the patient
    // follows it.
    if (gender == Gender::Unknown) gender = Chance().Float(0, 1) > 0.5f ? Gender::Male : Gender::Female;
    // Special patients have the first chance; 0 means that none was picked, and a regular one of
    // that gender comes instead.
    int32_t config = PickSpecialPatient(gender);
    if (!config) config = RandomElement(gender == Gender::Male ? settings->males : settings->females).ID();
    return GeneratePatient(config, cell.id);
}

PatientsCommunity::Patient PatientsCommunity::GeneratePatient(int32_t config, CellId cell) {
    Ref<::Entity> entity = Shell::GetDimension(Entity().DimensionName())->CreateEntity(config);
    Patient patient = MainControllerOf<PatientController>(*entity);
    // The cell id goes in before `Cell()` is asked for, so that the booking reaches his own cell.
    // He is not in `patients` yet, but a special one is already counted, so the limit holds while
    // he is on his way.
    patient->PatientStatus().id = cell;
    patient->Cell().BookThatCell(*patient);
    if (patient->IsSpecial()) Remember(*patient);
    return patient;
}

PatientsCommunity::Patient PatientsCommunity::GenerateSpecialPatientDebug(const CellInfo& cell) {
    SpecialPatientInfo special = RandomElement(settings->specialPatients,
                                               [&](const SpecialPatientInfo& info) { return cell.Takes(info.gender); });
    return special.config.ID() ? GeneratePatient(special.config.ID(), cell.id) : nullptr;
}

void PatientsCommunity::SettleDownPatientOnline(PatientController& patient) {
    patient.PatientStatus().cellStatus = PatientCellStatus::SettledDown;
    patient.Cell().OnSettledDown();
    patient.ResetStats();
    patient.Look().Show(PatientState::Ill);             // also who has never seen a gateway
    patient.SetIndicatorsMode(IndicatorMode::Default);  // the face shows what he has
    patients.emplace_back(patient);
    // The cure learns when he settled before it proceeds with him.
    cure->OnSettledDown(patient, Game::TimeSystem->DateTimeNow());
    // The phase in progress began without him, so he has to be brought into it.
    if (schedule && schedule->ActivePhase()) schedule->ActivePhase()->OperateNewAgent(patient);
    cure->Proceed(patient);
    onChanged.Publish();
}

// ---- special ones

int32_t PatientsCommunity::PickSpecialPatient(Gender gender) const {
    if (!TutorialHelper::IsSpecialPatientsGenerationUnlocked()) return 0;
    SpecialPatientInfo picked = RandomElement(settings->specialPatients, [&](const SpecialPatientInfo& info) {
        // A candidate must be under his limit and pass a roll of his own: with a chance of 0.1, a
        // roll of 0.1 passes and 0.11 does not.
        return info.gender == gender && !IsLimited(info.config.ID()) && Chance().Float(0, 1) <= info.chance;
    });
    return picked.config.ID();
}

int PatientsCommunity::MostOfASpecialPatient() const {
    return Game::Cards->GetCard<Card>(CardId::Xavier)->IsUnlocked() ? 2 : 1;
}

bool PatientsCommunity::IsLimited(int32_t special) const {
    // With a limit of 1, a count of 1 already rules him out; with 2 it takes two.
    return int(specialPatients.count(special)) >= MostOfASpecialPatient();
}

int PatientsCommunity::PossibleSpecialPatientsCount() const {
    return int(settings->specialPatients.size()) * MostOfASpecialPatient();
}

void PatientsCommunity::Remember(const PatientController& special) {
    // This runs for patients from a save too, so the message alone does not mean that somebody is
    // new.
    specialPatients.insert(special.Entity().BlueprintId());
    Game::MessageBroker.Publish(SpecialPatientGenerated{special.Entity().BlueprintId()});
}

// ---- going

// In one step: no save may know him cured but not counted.
void PatientsCommunity::SetPatientFree(PatientController& patient, bool isCured) {
    // The list may hold the last reference to him, and he is still needed after the erase.
    Patient alive(patient);
    std::erase(patients, alive);
    patient.PatientStatus().cellStatus = PatientCellStatus::Free;
    patient.Cell().SetFree(patient);
    if (schedule)  // what the others do now is none of his business
        if (auto phase = As<ITaskSource>(schedule->ActivePhase())) patient.Brain()->RemoveTaskSource(*phase);
    patient.SetIndicatorsMode(IndicatorMode::Off);
    onChanged.Publish();
    // Nobody is counted once the event of this center is over, though he is set free all the same.
    if (isCured && !EventHelper::IsOver(Game::CurrentCenter->CenterType())) AddCured(1);
}

void PatientsCommunity::PayReleaseReward(PatientController& patient) {
    // The cell id also marks that the reward is still due. `SetPatientFree` leaves it in place,
    // and it is cleared here before the money is added, so a second call pays nothing.
    if (patient.CellId() == ::CellId()) return;
    float reward = ReleaseReward(patient.IsRegular());
    patient.PatientStatus().id = {};
    Game::MoneyController->AddMoney(reward);
    if (Weak<SceneObject> body = patient.WorldObject()) ShowMoneyEffect(body->World().position, reward);
    Game::MessageBroker.Publish(IncomeMessage{IncomeContext::PatientFree, ToInt(reward)});
}

int PatientsCommunity::CuredFactor() const {
    Weak<BaseEventController> event = EventHelper::GetEventController(Game::CurrentCenter->CenterType());
    // Outside events a cured patient counts once.
    return event ? event->CuredFactor() : 1;
}

void PatientsCommunity::CountCured(int amount) {
    status->curedAmount += amount;
    Game::CurrentCenter->AddCuredPoints(amount * settings->pointsFactor);
}

void PatientsCommunity::AddCured(int amount) {
    if (!amount) return;
    // The event's factor goes into the count and the points, but not into the message. With a
    // factor of 2 and 10 points each, one patient adds 2 to the count and 20 points, and the
    // message says 1.
    CountCured(amount * CuredFactor());
    Game::MessageBroker.Publish(CuredMessage{amount});
}

void PatientsCommunity::AddCuredPoints(int points) {
    // Points become whole patients, without the event's factor: at 10 points each, 25 count as 2
    // patients and add 20 points. The check keeps a factor of 0 from dividing.
    if (settings->pointsFactor) CountCured(points / settings->pointsFactor);
}

// ---- from a save, or as if from one

void PatientsCommunity::PrepareExistingPatient(PatientController& patient) {
    patient.Cell().OnPatientLoaded(patient);
    PatientStatusComponent& status = patient.PatientStatus();
    // A punishment that ran out meanwhile is lifted before `Settle`, which chooses his place by
    // it.
    if (status.redemptionTime < App::Time()) status.isPunished = false;
    if (patient.IsSpecial()) Remember(patient);
    Settle(patient);
}

void PatientsCommunity::PrepareOfflineGeneratedPatient(PatientController& patient) {
    // Does for him what settling down does for an arrival, as far as it needs no body; stats and
    // cure follow in `ProceedOfflineInitializedPatient`.
    patient.PatientStatus().cellStatus = PatientCellStatus::SettledDown;
    patient.Cell().OnSettledDown();
    Settle(patient);
}

void PatientsCommunity::Settle(PatientController& patient) {
    Weak<SceneObject> root = Game::CurrentCenter->WorldObject()->Get<CenterBehaviour>()->patients;
    bool isPunished = patient.PatientStatus().isPunished;
    vec3 place = isPunished ? Sector().IntensiveTherapy().PatientPoint() : patient.Cell().SpawnPoint();
    // Only the place and the parent are set here, for when his body is made.
    patient.SetInstantiationInfo({Pose{place}, root});
}

// He has been here for up to a day.
void PatientsCommunity::ProceedOfflineInitializedPatient(PatientController& patient) {
    patient.ResetStats();
    constexpr int day = 720;  // seconds
    // His start is moved back by a random time, so that patients made together do not share one: a
    // draw of 300 means he settled five minutes ago. This must precede the cure's `Proceed`.
    cure->OnSettledDown(patient, Game::TimeSystem->DateTimeNow() - std::chrono::seconds(Chance().Int(1, day)));
    ProceedInitializedPatient(patient);
}

void PatientsCommunity::ProceedInitializedPatient(PatientController& patient) {
    // Unlike an arrival, he gets no call of the cure's `OnSettledDown` here: a patient from a save
    // has settled before, and an offline one had it just above.
    patients.emplace_back(patient);
    if (patient.PatientStatus().isPunished) Sector().IntensiveTherapy().ContinuePunishment(patient);
    cure->Proceed(patient);
}

// ---- money

Ref<ValueCard> PatientsCommunity::SubsidiesCard() const {
    return Game::Cards->RegularSubsidiesCard(settings->securityLevel);
}

float PatientsCommunity::RegularSubsidy() const { return settings->subsidy * SubsidiesCard()->Factor(); }

float PatientsCommunity::Subsidies() const {
    int regular = 0, special = 0;
    for (const Patient& patient : patients) {
        if (patient->IsRegular()) regular++;
        else special += patient->SpecialPatientComponent()->subsidy;
    }
    // Each group has its own card. With 10 regular ones at 3 each, and specials who add up to 20
    // at a factor of 1.5, this gives 30 + 30 = 60.
    return float(regular) * RegularSubsidy() +
           float(special) * Game::Cards->GetCard<ValueCard>(CardId::SpecialCare)->Factor();
}

// Applies to the rewards for registration and release; `Subsidies` does not include it.
static float TotalFactor() { return Game::CurrentCenter->IncomeAndExpensesController()->TotalFactor().Value(); }

float PatientsCommunity::RegistrationReward(bool isRegular) const {
    return (isRegular ? settings->regularRegistrationReward : settings->vipRegistrationReward) * TotalFactor();
}
float PatientsCommunity::ReleaseReward(bool isRegular) const {
    return (isRegular ? settings->regularReleaseReward : settings->vipReleaseRewarded) * TotalFactor();
}

// ---- how they feel

NeedRates PatientsCommunity::AverageNeedRates() const {
    NeedRates average{};
    for (const Patient& patient : patients) {
        NeedRates rates = patient->Rates();
        // Each share is divided before it is added: rates of 0.2 and 0.6 give 0.1 + 0.3 = 0.4.
        // Without patients the loop does not run, so nothing is divided by zero and the averages
        // stay 0.
        for (size_t i = 0; i < rates.size(); i++) average[i] += rates[i] / float(patients.size());
    }
    return average;
}
