/*
 * Brings the patients of the current center to life for a visit and puts them to rest when it
 * ends. InitPatients activates the community of each sector, then either keeps the patients of the
 * save or sends them away and makes new ones, depending on how long the player was gone. On both
 * paths patients are prepared first, then woken, and only those who are awake are handed on to
 * their community. The rest adds up what the communities report or forwards to one of them by
 * sector index, so creating somebody needs InitPatients first.
 */
#include "patients/patients_fellowship.h"

#include <algorithm>

#include "agents/brain.h"
#include "app/cycle/controller_states.h"
#include "app/game.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/shell.h"
#include "core/util/collections.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "modules/block.h"
#include "modules/sector.h"
#include "patients/cure.h"
#include "patients/patient_generator.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

namespace {

using Patient = Ref<PatientController>;

// Women live with women.
bool LivesWithWomen(const CellId& cell, const std::vector<Ref<Entity>>& patients) {
    // The list holds the patient in question as well, so his own gender counts if he still has
    // that component. Whoever lacks a status or a gender is passed over.
    return std::ranges::any_of(patients, [&](const Ref<Entity>& other) {
        auto status = other->GetComponent<PatientStatusComponent>();
        auto gender = other->GetComponent<GenderComponent>();
        return status && status->id == cell && gender && gender->gender == Gender::Female;
    });
}

// Whose blueprint is gone becomes somebody else of his sector.
void FindBlueprint(Entity& entity, const std::vector<Ref<Entity>>& patients) {
    if (entity.Blueprint()) return;
    const auto& sectors = Game::CurrentCenter->Sectors();
    auto status = entity.GetComponent<PatientStatusComponent>();
    // A sector that the center doesn't have falls back to the first one: with 3 sectors, index 5
    // becomes 0.
    size_t home = status && status->id.sector < sectors.size() ? status->id.sector : 0;
    const PatientsComponent& settings = sectors.at(home)->PatientsCommunity()->Settings();
    // Without a status, or with no woman in the cell, the new blueprint comes from the males.
    bool isWoman = status && LivesWithWomen(status->id, patients);
    entity.SetBlueprint(RandomElement(isWoman ? settings.females : settings.males).ID());
}

// Also those who are on their way. Who is damaged is left out, and keeps nobody else from coming.
std::vector<Patient> PatientsOfTheSave() {
    std::vector<Patient> all;
    Ref<Dimension> home = Shell::GetDimension(Game::CurrentCenter->BoundedDimension());
    // A list of its own, because the loop below may destroy entities while it goes through them.
    const std::vector<Ref<Entity>> patients = home->GetEntitiesByType(PatientController::ClassAlias);
    for (const Ref<Entity>& entity : patients)
        if (!Guard("a patient of the save", {}, [&] {
                FindBlueprint(*entity, patients);
                // Adding him comes last, so a failure in either step keeps him out of the result.
                all.push_back(MainControllerOf<PatientController>(*entity));
            }))
            EntityDisableUtility::DestroyEntity(*entity);
    return all;
}

// Designers may have taken his cell away.
bool HasBed(const PatientController& patient) {
    CellId id = patient.CellId();
    const auto& sectors = Game::CurrentCenter->Sectors();
    // The order matters: each index is checked before it is used to look up the next level, and
    // the cell is asked for its space only when all three exist.
    return id.sector < sectors.size() && id.block < sectors[id.sector]->Blocks().size() &&
           id.cell < patient.Block().Cells().size() && patient.Cell().FreeSpace() > 0;
}

// Whoever was on his way home owes us his reward still. A dose that somebody has had has cured him, too.
void SendAway(PatientController& patient) {
    const CenterController& center = *Game::CurrentCenter;
    PatientStatusComponent& status = patient.PatientStatus();
    // Without his sector there is no community to pay or to count him, so he is just removed.
    if (status.id.sector < center.Sectors().size()) {
        bool hadDose =
            status.isCured && center.MechanicSettings<PatientsGenerationSettings>()->cure == PatientsCure::Genetics;
        // A settled patient who is cured under Genetics becomes Free and counts as one cure here,
        // then falls through to the reward below. Somebody who is Free already skips this step and
        // gets the reward alone, so he isn't counted a second time.
        if (hadDose && status.cellStatus == PatientCellStatus::SettledDown) {
            status.cellStatus = PatientCellStatus::Free;
            patient.Community().AddCured(1);
        }
        if (status.cellStatus == PatientCellStatus::Free) patient.Community().PayReleaseReward(patient);
    }
    // Last, since the reward still needs the patient and his community.
    EntityDisableUtility::DisableAndDestroy(patient);
}

// Of these. Who can't wake leaves his bed to others.
std::vector<Patient> Awake(const std::vector<Patient>& patients) {
    // Makes sense only after Wake: a patient counts as awake when his entity's main controller
    // exists and is the very one that was prepared.
    std::vector<Patient> awake;
    for (const Patient& patient : patients)
        if (ExistingMainController(patient->Entity()) == patient) awake.push_back(patient);
        else {
            // The bed is given back before the entity goes, as the cell is reached through the
            // patient.
            patient->Cell().SetFree(*patient);
            EntityDisableUtility::DestroyEntity(patient->Entity());
        }
    return awake;
}

}  // namespace

// ---- a visit

Task<> PatientsFellowship::InitPatients() {
    const CenterController& center = *Game::CurrentCenter;
    Ref<CureStrategy> cure = CureStrategy::Of(center.MechanicSettings<PatientsGenerationSettings>());
    for (const Ref<SectorController>& sector : center.Sectors()) {
        // Communities are appended, so Deactivate has to come between two visits; otherwise each
        // would be in the list, and in the sums, twice.
        communities.push_back(sector->PatientsCommunity());
        communities.back()->Activate(cure);
        untilDeactivated += communities.back()->OnChanged().Subscribe([this] { Count(); });
    }
    Count();  // none yet: those who come are news even when they are as many as at the last visit
    // An absence exactly as long as the stay already brings new patients.
    if (center.OfflineController()->AwayInterval() < center.OfflineController()->PatientsStay())
        co_await KeepPatients();
    else co_await RenewPatients();
    Count();
}

Task<> PatientsFellowship::KeepPatients() {
    std::vector<Patient> staying;
    for (const Patient& patient : PatientsOfTheSave()) {
        // Being settled isn't enough, as the cell may be gone or full. Whoever is still on his
        // way, in either direction, goes through SendAway, which pays for those who are Free.
        if (patient->PatientStatus().cellStatus != PatientCellStatus::SettledDown || !HasBed(*patient)) {
            SendAway(*patient);
            continue;
        }
        patient->Community().PrepareExistingPatient(*patient);
        staying.push_back(patient);
    }
    co_await Wake({staying.begin(), staying.end()});
    // Checked only after the wait, when it is known who has woken.
    for (const Patient& patient : Awake(staying)) patient->Community().ProceedInitializedPatient(*patient);
}

// As many as a usual day has, and all of them new.
Task<> PatientsFellowship::RenewPatients() {
    for (const Patient& patient : PatientsOfTheSave()) SendAway(*patient);
    std::vector<Patient> coming;
    float share = Game::CurrentCenter->OfflineController()->RandomPatientsRatio();
    // The cap is read once, at the start: a share of 0.5 with 20 beds asks for 10 patients. Free
    // cells are looked up anew for each of them.
    for (int left = ToInt(share * float(PatientsCap())); left > 0; left--) {
        Patient patient = CreateRandomPatient();
        // No bed is left, so further rounds would find none either.
        if (!patient) break;
        patient->Community().PrepareOfflineGeneratedPatient(*patient);
        coming.push_back(patient);
    }
    co_await Wake({coming.begin(), coming.end()});
    for (const Patient& patient : Awake(coming)) patient->Community().ProceedOfflineInitializedPatient(*patient);
}

void PatientsFellowship::StartPatientsBrains() {
    for (const Ref<PatientsCommunity>& community : communities) community->StartAgentBrains();
}

void PatientsFellowship::Deactivate() {
    // Disable leads here too, so a second call has to do nothing.
    if (communities.empty()) return;
    // Before the communities stop, so that changes they announce on the way out no longer reach
    // Count. The last totals stay as they are.
    untilDeactivated.Clear();
    // The member is emptied before the first community is deactivated; from then on the create
    // methods, which use `at`, throw for any sector.
    for (const Ref<PatientsCommunity>& community : std::exchange(communities, {})) community->Deactivate();
    Ref<Dimension> home = Shell::GetDimension(Game::CurrentCenter->BoundedDimension());
    // Goes by the entities of the dimension rather than by the communities, because those on their
    // way belong to none. The copy keeps the loop valid if disabling changes the original list.
    for (const Ref<::Entity>& entity : std::vector(home->GetEntitiesByType(PatientController::ClassAlias)))
        if (Ref<MainController> patient = ExistingMainController(*entity)) patient->Disable();
}

// ---- all together

void PatientsFellowship::Count() {
    int amount = 0;
    float sum = 0;
    for (const Ref<PatientsCommunity>& community : communities) {
        amount += int(community->Patients().size());
        sum += community->Subsidies();
    }
    // Both sums are finished before either value is set, so nobody who watches them sees a partial
    // total.
    patientsAmount = amount;
    subsidies = sum;
}

int PatientsFellowship::PatientsCap() const {
    int cap = 0;
    for (const Ref<PatientsCommunity>& community : communities) cap += community->PatientsCap();
    return cap;
}

std::vector<CellInfo> PatientsFellowship::AvailableCells() const {
    std::vector<CellInfo> all;
    for (const Ref<PatientsCommunity>& community : communities)
        std::ranges::copy(community->AvailableCells(), std::back_inserter(all));
    return all;
}

std::vector<Ref<PatientController>> PatientsFellowship::AllPatients() const {
    // A copy by sector, which the caller can go through while patients come and go.
    std::vector<Patient> all;
    for (const Ref<PatientsCommunity>& community : communities)
        std::ranges::copy(community->Patients(), std::back_inserter(all));
    return all;
}

void PatientsFellowship::ApplyEffectsInModule(const ModuleController& room, const std::vector<NeedInfo>& deltas) {
    // Every community gets the call, whichever sector the room is in.
    for (const Ref<PatientsCommunity>& community : communities) community->ApplyEffectsInModule(room, deltas);
}

// ---- somebody new

Ref<PatientController> PatientsFellowship::CreatePatient(const CellInfo& cell) {
    // Throws when the cell's sector has no active community.
    return communities.at(cell.id.sector)->GeneratePatient(cell);
}
Ref<PatientController> PatientsFellowship::CreatePatient(int32_t config, CellId cell) {
    return communities.at(cell.sector)->GeneratePatient(config, cell);
}
Ref<PatientController> PatientsFellowship::CreateSpecialPatientDebug(const CellInfo& cell) {
    return communities.at(cell.id.sector)->GenerateSpecialPatientDebug(cell);
}
Ref<PatientController> PatientsFellowship::CreateRandomPatient() {
    CellInfo cell = RandomElement(AvailableCells());
    // The draw doesn't weigh cells by their free beds. The null result for no free space is what
    // ends the loop in RenewPatients early.
    return cell.freeSpace > 0 ? CreatePatient(cell) : nullptr;
}
