#include "events/event_1.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "events/event_helper.h"
#include "events/garage.h"
#include "modules/resource_modules.h"
#include "world/center_controller.h"

// ---- any event

void EventOfflineController::SetEntity(const Ref<::Entity>& to) {
    BaseOfflineController::SetEntity(to);
    CenterType hospital = to->GetComponent<CenterModulesSettings>()->centerType;
    event = EventHelper::GetEventController(hospital);
    if (!event) throw Error("{} belongs to no event: this game has no controller for it.", hospital);
}

float EventOfflineController::OfflineHoursLimit() const {
    auto doctor = Game::Cards->GetCard<DoctorStrangeScientistCard>(CardId::DoctorStrange);
    return doctor->ModifiedOfflineTimeInHours(event->HasWheel() ? float(event->Settings().wheelOfflineHoursLimit) : 1,
                                              true);
}

// ---- Rusty Wastelands

// As if the cells that stand were lived in as usual.
float Event_1Controller::CuredWhileAway(float gameHours) const {
    constexpr int patientsInCell = 2;
    float share = EventCenter()->Entity().GetComponent<OfflineSettingsComponent>()->cellsFactor;
    return FactorOfPatients() * share * float(patientsInCell * BuiltCells()) * gameHours / 36;
}

void RustyWastelandsOfflineController::SetEntity(const Ref<::Entity>& to) {
    EventOfflineController::SetEntity(to);
    labor = to->GetComponent<Event_1OfflineSettings>();
    if (!labor) throw Error("{} needs Event_1OfflineSettings in its blueprint.", to->ToString());
}

void RustyWastelandsOfflineController::UpdateOfflineValues() {
    if (IsPaid()) return;
    EventOfflineController::UpdateOfflineValues();
    offlineWater = int(Center().Water()->Productivity() * LaborHours());
    offlineEnergy = int(Center().Energy()->Productivity() * LaborHours());
}

void RustyWastelandsOfflineController::PayMore() {
    Center().Water()->AddResource(offlineWater);
    Center().Energy()->AddResource(offlineEnergy);
    if (auto garages = Center().GetMechanic<GaragesMechanicController>())
        garages->RepairWhileAway(LimitedOfflineHours(), labor->LaborShare());
}
