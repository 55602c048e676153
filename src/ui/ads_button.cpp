/*
 * Ties a button to a rewarded ad: showing it takes the action from the context and follows the
 * ad's readiness, and a click hands that action to the ad.
 */
#include "ui/ads_button.h"

#include "engine/canvas/image.h"
#include "engine/controls/button.h"
#include "services/ad_action.h"

void AdsButton::OnShow(const UiContext& context, TransitionMode) {
    // Cleared first, so an action from an earlier show cannot linger.
    action = nullptr;
    context.Get(action);
    untilPurge += Owner().Get<Button>()->OnClick().Subscribe([this] { Click(); });
    isReady = false;
    ShowState();
    AdUnit* ads = AppLovinManager::Rewarded();
    if (!ads) return;
    untilPurge += ads->IsReady().Subscribe([this](bool ready) {
        isReady = ready;
        ShowState();
    });
}

void AdsButton::OnHide(TransitionMode) { action = nullptr; }

void AdsButton::SetBlocked(bool on) {
    isBlocked = on;
    ShowState();
}

void AdsButton::ShowState() {
    // A blocked button keeps the ads picture even while nothing is loaded, but cannot be pressed.
    icon->sprite = isReady || isBlocked ? adsState : loadingState;
    Owner().Get<Button>()->SetInteractable(isReady && !isBlocked);
}

void AdsButton::Click() {
    if (!action || !AppLovinManager::Rewarded()->IsReady().Value()) return;
    // The exchange empties the action, so a second click stops at the check above.
    AppLovinManager::Rewarded()->Show(Make<AdUnitEventsHandler>(std::exchange(action, nullptr)));
}
