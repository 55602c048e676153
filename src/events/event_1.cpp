#include "events/event_1.h"

#include "agents/mentors.h"
#include "core/ecs/dimension.h"
#include "events/garage.h"
#include "modules/resource_modules.h"
#include "world/center_controller.h"

// As if the cells that stand were lived in as usual.
float Event_1Controller::CuredWhileAway(float gameHours) const {
    float share = EventCenter()->Entity().GetComponent<OfflineSettingsComponent>()->cellsFactor;
    return FactorOfPatients() * share * float(Beds()) * gameHours / 36;
}

// What cars have brought back, or are about to: nobody can wait for them any more.
int Event_1Controller::Loot() const {
    int gems = 0;
    for (const Ref<::Entity>& entity : EventDimension().GetEntitiesByType(GarageController::ClassAlias)) {
        auto garage = entity->GetComponent<GarageStatusComponent>();
        if (garage && garage->status >= TransportStatus::InTheTrip) gems += garage->loot;
    }
    return gems;
}

void RustyWastelandsOfflineController::SetEntity(const Ref<::Entity>& to) {
    EventOfflineController::SetEntity(to);
    labor = to->GetComponent<Event_1OfflineSettings>();
    if (!labor) throw Error("{} needs Event_1OfflineSettings in its blueprint.", to->ToString());
}

// Of its workshops, by the share of their places that the player wants staffed.
float RustyWastelandsOfflineController::Production() const {
    auto workshops = Center().GetMechanic<WorkshopsMechanicController>();
    int places = workshops ? workshops->WorkplacesCap() : 0;
    if (places == 0) return 0;
    return EventOfflineController::Production() * float(workshops->WorkplacesDesired()) / float(places);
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
