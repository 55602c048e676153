/*
 * Estimates what a built sector earns and cures unattended, from its settings and its state at the
 * moment of the call. Nothing is stored here. Outbreaks enter both results: the income weighs
 * patients against orderlies, while the number of cured goes by the sector's aggression alone.
 */
#include "world/center_by_itself.h"

#include <algorithm>

#include "agents/orderlies.h"
#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "modules/block.h"
#include "patients/patients_community.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

static float Aggression(const SectorController& sector) {
    auto status = sector.Entity().GetComponent<OutbreakSectorStatus>();
    return status ? status->aggression : 0;
}

// What outbreaks leave of an income: less where patients are angry, and more where orderlies are strong.
static float OutbreakFactor(const CenterController& center, const SectorController& sector,
                            const OfflineSettingsComponent& settings) {
    const PatientsCommunity& patients = *sector.PatientsCommunity();
    auto orderlies = center.GetModule<OrderliesRoomController>();
    // Without a room for orderlies, outbreaks leave the income as it is.
    if (!orderlies) return 1;
    auto strength = [&](float hp, float damage) { return hp + settings.outbreakDamageFactor * damage; };
    float theirs = settings.cellsFactor * float(patients.PatientsCap()) *
                   strength(patients.Settings().hpBase, patients.Settings().damageBase);
    float ours = float(center.StaffController()->GetGuild(AgentType::Orderly)->CurrentRegular()) *
                 strength(orderlies->HpTotal(), orderlies->DamageTotal());
    // Neither side has any strength, so there is nothing to divide by.
    if (theirs + ours <= 0) return 1;
    // Equal sides give a risk of 0.5, patients twice as strong give 1, which is also the cap.
    // Orderlies three times as strong give -0.25, and with an aggression of 0.4 the income is then
    // multiplied by 1.1.
    float risk = 0.5f + 1.5f * (theirs - ours) / (theirs + ours);
    return 1 - std::min(risk, 1.f) * Aggression(sector);
}

// What its cells bring an hour when they are full.
static float SphericalCellsIncome(const SectorController& sector) {
    float sum = 0;
    for (const Ref<BlockController>& block : sector.Blocks())
        for (const Ref<CellController>& cell : block->Cells())
            if (cell->IsBuilt()) sum += cell->BaseIncome() * float(block->ModulesSettings().patientsInCell);
    return sum;
}

float CenterByItself::SectorIncome(const CenterController& center, const SectorController& sector,
                                   const OfflineSettingsComponent& settings) {
    if (!sector.IsBuilt()) return 0;
    const PatientsCommunity& patients = *sector.PatientsCommunity();
    return settings.cellsFactor * OutbreakFactor(center, sector, settings) *
           (SphericalCellsIncome(sector) + patients.RegularSubsidy() * float(patients.PatientsCap()));
}

float CenterByItself::DailyCured(const SectorController& sector, const OfflineSettingsComponent& settings) {
    if (!sector.IsBuilt()) return 0;
    const PatientsCommunity& patients = *sector.PatientsCommunity();
    // A cap of 100 with factors of 0.5 and 0.1 and an aggression of 0.2 makes 4 patients.
    return settings.cellsFactor * float(patients.PatientsCap()) * (1 - Aggression(sector)) *
           patients.Settings().curedFactor;
}
