/*
 * Keeps the purchase of an ad-free game and the counts of watched ads in components of the entity,
 * and publishes what changes. `SetEntity` has to come first, since it fetches the components that
 * the purchase and the counting write to.
 */
#include "economy/ads_controller.h"

#include "app/app.h"
#include "app/cycle/game_state.h"
#include "app/game.h"
#include "progression/tutorial.h"
#include "services/dev_to_dev.h"

namespace {
void TellAll(const auto& message) {
    Game::MessageBroker.Publish(message);
    App::MessageBroker.Publish(message);
}
}  // namespace

void AdsController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    status = to->GetOrAddComponent<AdsStatusComponent>();
    session = to->GetOrAddComponent<SessionAdsStatusComponent>();
    noAdsStatus = status->noAdsStatus;
    previousSessionAds = unpaidAds = session->adsWatchedDuringSession;
}

void AdsController::PurchaseNoAds() {
    if (HasNoAds()) return;
    status->noAdsStatus = true;  // first: whoever hears of it may save
    noAdsStatus = true;
    if (Game::GameState)
        Tutorial::MarkOneShotTutorialAsCompleted(*Game::GameState->Get(DimensionName::General),
                                                 {AuxiliaryTutorialType::interstitial});
    DevToDevManager::SetUserProperty("no_ads_status", 1);
    App::MessageBroker.Publish(NoAdsUnlockedEvent{});
}

// Takes off only what was there at loading: with 3 loaded and 2 watched since, 5 becomes 2. A
// second call takes off nothing.
void AdsController::OnTimeAwayPaid() { session->adsWatchedDuringSession -= std::exchange(unpaidAds, 0); }

void AdsController::OnClaimRewardForNoAds() { TellAll(AdClaimedMessage{}); }

void AdsController::OnAddViewed() {
    if (!HasNoAds()) {
        DevToDevManager::SetUserProperty("ads_watched", ++status->totalAdsWatched);
        session->adsWatchedDuringSession++;
    }
    // Sent to players without ads as well; only the counters stand still for them.
    TellAll(AdWatchedMessage{HasNoAds(), TotalAdsWatched()});
}
