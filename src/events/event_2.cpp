/*
 * Reckons what the chain of samples, doses and cures yields while nobody plays it. GeneticsDay::Of
 * works out one day from saved room components, and both controllers build on it: the event for
 * the hours up to its end, the offline one for an absence. The latter also compares supply with
 * need, refills the lab and puts passengers into shuttles.
 */
#include "events/event_2.h"

#include "agents/scientists.h"
#include "core/ecs/dimension.h"
#include "core/shell.h"
#include "engine/base/random.h"
#include "events/genetics_rooms.h"
#include "events/shuttle_stop.h"
#include "modules/module_components.h"
#include "modules/sector.h"
#include "patients/patients_fellowship.h"
#include "services/game_event.h"
#include "world/center_controller.h"

// ---- a day

namespace {

constexpr float secondsADay = 720;  // real ones

// What is made in a day by so many people at so many places.
float Daily(float productionOfAll, int places, int scientists, float factor) {
    // A room without places makes nothing, and the division below needs more than zero. With 3
    // scientists at 4 places, production 0.5 and factor 0.05 a day gives 0.5 * 0.75 * 720 * 0.05 =
    // 13.5. Scientists beyond the places add nothing.
    if (places <= 0) return 0;
    return productionOfAll * std::min(float(scientists) / float(places), 1.f) * secondsADay * factor;
}

template <class T>
T SavedBy(const Dimension& hospital, TypeAlias room) {
    // The first room of the type speaks for it. If there is none, or it lacks the component, the
    // component's default values are returned, so callers need no null check.
    const std::vector<Ref<Entity>>& found = hospital.GetEntitiesByType(room);
    Ref<T> saved = found.empty() ? nullptr : found.front()->GetComponent<T>();
    return saved ? *saved : T();
}

}  // namespace

GeneticsDay GeneticsDay::Of(const Dimension& hospital, const Event_2OfflineSettings& settings, int patients,
                            int scientists) {
    auto samples = SavedBy<BiomaterialsStatusComponent>(hospital, BiomaterialsModuleController::ClassAlias);
    auto lab = SavedBy<GeneticsLabStatusComponent>(hospital, GeneticsLabModuleController::ClassAlias);
    auto injections = SavedBy<InjectionModuleStatus>(hospital, InjectionModuleController::ClassAlias);
    constexpr int visits = 2;  // of each patient

    GeneticsDay day{.biomaterialsInDose = lab.biomaterialsInDose.Value()};
    // Bound twice: by what the staff can take, and by what two visits of each patient yield.
    day.biomaterials = std::min(Daily(samples.biomaterialsSphericalProductionForUnlimitedScientists, samples.bedsAmount,
                                      scientists, settings.biomaterialsProductionFactor),
                                samples.biomaterialsAverageFroProcedure * float(visits * patients));
    day.dosesProduction = Daily(lab.doseSphericalProductionForUnlimitedScientists, lab.stoves, scientists,
                                settings.dosesProductionFactor);
    // A dose size of zero leaves `doses` at zero instead of dividing by it. If the lab could make
    // 10, but 24 samples at 3 a dose are there, 8 remain.
    if (day.biomaterialsInDose > 0)
        day.doses = std::min(day.dosesProduction, day.biomaterials / float(day.biomaterialsInDose));
    day.cured = std::min(day.doses, Daily(injections.curedSphericalProductionForUnlimitedScientists, injections.beds,
                                          scientists, settings.curedProductionFactor));
    return day;
}

// ---- the event

float Event_2Controller::CuredWhileAway(float gameHours) const {
    // Needs a loaded center, which SimulateLastCured checks before it calls. Beds() is passed as
    // the number of patients, so the built beds count as taken.
    auto settings = EventCenter()->Entity().GetComponent<Event_2OfflineSettings>();
    if (!settings) return 0;
    int scientists = int(EventDimension().GetEntitiesByType(ScientistController::ClassAlias).size());
    GeneticsDay day = GeneticsDay::Of(EventDimension(), *settings, Beds(), scientists);
    return day.cured * gameHours / 36 * FactorOfPatients();
}

// What passengers would have paid: no shuttle leaves any more.
int Event_2Controller::Loot() const {
    int gems = 0;
    for (const Ref<::Entity>& entity : EventDimension().GetEntitiesByType(ShuttleStopController::ClassAlias)) {
        auto stop = entity->GetComponent<ShuttleStopStatusComponent>();
        auto levels = entity->GetComponent<FacilitiesStatus>();
        if (!stop || !levels) continue;
        const std::vector<FacilityTier>& tiers = entity->GetComponent<FacilitiesSettings>()->facilities.front().tiers;
        // Levels count from 1, the vector from 0: with 3 tiers a saved level 5 becomes 3 and reads
        // `tiers[2]`, and level 0 pays nothing. Then 5 passengers at 4 gems add 20.
        int tier = std::min(levels->Tier(0), int(tiers.size()));  // the save may know more levels than we do
        if (tier > 0) gems += stop->passengers * tiers[size_t(tier - 1)].gems;
    }
    return gems;
}

// ---- while the player is away

void Event2OfflineController::SetEntity(const Ref<::Entity>& to) {
    EventOfflineController::SetEntity(to);
    settings = to->GetComponent<Event_2OfflineSettings>();
    if (!settings) throw Error("{} needs Event_2OfflineSettings in its blueprint.", to->ToString());
}

// Not a plain query: it also counts the comparison in the event's instance and may fill the lab's
// stock, so a second call would do both again.
std::vector<float> Event2OfflineController::DailyCured() {
    int scientists = GeneticsLab().Guild().CurrentTotal(), patients = Center().PatientsFellowship()->PatientsCap();
    GeneticsDay day =
        GeneticsDay::Of(*Shell::GetDimension(Center().BoundedDimension()), *settings, patients, scientists);
    Compare(day);
    if (scientists && AwayInterval() >= PatientsStay()) StockUp(day);

    // Each sector has its share, by its beds.
    float beds = Settings().cellsFactor * float(patients);
    std::vector<float> cured = EventOfflineController::DailyCured();
    // One factor for the whole list keeps the proportions between sectors. With 24 patients, a
    // cellsFactor of 0.5 and 6 cured a day it is 6 / 12, so a sector's 4 become 2.
    for (float& one : cured) one *= beds > 0 ? day.cured / beds : 0;
    return cured;
}

void Event2OfflineController::Compare(const GeneticsDay& day) {
    EventInstanceComponent& event = *Event().InstanceStatus();
    float needed = day.dosesProduction * float(day.biomaterialsInDose);
    event.productionComparison++;
    // For a need of 100, fewer than 25 samples are a deficit and more than 100 a surplus; what
    // lies between raises neither count.
    if (day.biomaterials * 4 < needed) event.productionDeficit++;
    else if (day.biomaterials > needed) event.productionSurplus++;
    QelAnalytics::Log(GameEvent("event_2_production_comparison",
                                {{"production_comparison", int(event.productionComparison)},
                                 {"production_ratio", needed > 0 ? double(day.biomaterials / needed) : 0.}}));
}

// As if it had been any day: never less than there was, and one dose to begin with.
void Event2OfflineController::StockUp(const GeneticsDay& day) {
    GeneticsLabModuleController& lab = GeneticsLab();
    // Draws a stock up to the rounded-up daily amount and returns what is lacking: for 4.2 the
    // limit is 5, and a draw of 4 adds 3 to a present 1, but nothing to a present 6.
    auto missing = [](float most, int present) {
        return std::max(Chance().Int(0, ToInt(std::ceil(most))) - present, 0);
    };
    lab.IncreaseBiomaterials(missing(day.biomaterials, lab.Biomaterials().Value()));
    lab.IncreaseDoses(missing(day.doses, lab.Doses().Value()));
    if (!lab.Doses().Value() && !CraftFacilities(lab).empty()) lab.IncreaseDoses(1);
}

void Event2OfflineController::PayMore() {
    if (Center().Sectors().empty()) return;  // it could not be loaded
    const PatientsCommunity& patients = *Center().Sectors().front()->PatientsCommunity();
    float factor = patients.Settings().curedFactor;
    // Guards the division below. With 30 cured, a curedFactor of 1.5 and a transportCuredFactor of
    // 0.2, 30 / 1.5 * 0.2 makes 4 passengers.
    if (factor <= 0) return;
    float passengers = float(patients.offlineCuredAmount) / factor * settings->transportCuredFactor;
    DistributePassengersOffline(ToInt(std::rint(passengers)));
}
