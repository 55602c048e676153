/*
 * Works out how fast a janitor moves and how long cleaning takes, from cards and the room's
 * equipment.
 */
#include "agents/janitors.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"

float JanitorController::SpeedFactor() const {
    return IsSpecial() ? Game::Cards->GetCard<FastJanitorCard>(CardId())->SpeedFactor() : 1;
}

void MaintenanceController::SetEntity(const Ref<::Entity>& to) {
    FacilitiesModuleController::SetEntity(to);
    settings = to->GetComponent<::JunkSettings>();
    if (!settings) throw Error("{} needs JunkSettings in its blueprint.", to->ToString());
}

float MaintenanceController::CleaningTime() const {
    float time = settings->baseCleaningTime;
    // Tier times are added, so one that speeds up the work is negative: base 10 with -2 and -1
    // gives 7, and a card factor of 0.5 makes that 3.5.
    for (const Weak<IFacility>& facility : Facilities()) time += facility->CurrentTierInfo().time;
    return time * Game::Cards->GetCard<ValueCard>(CardId::StrongMixture)->Factor();
}
