/*
 * Turns a click into an ad or, for a player free of ads, straight into the reward. OnShow takes
 * the action and subscribes to clicks, ad readiness and the no-ads status; changes to the flags
 * are drawn by ShowState, and Click spends the action.
 */
#include "screens/ads_button.h"

#include "app/game.h"
#include "economy/ad_action.h"
#include "economy/ads_controller.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"

void AdsButton::OnShow(const UiContext& context, TransitionMode) {
    action = nullptr;
    context.Get(action);
    untilPurge += Owner().Get<Button>()->OnClick().Subscribe([this] { Click(); });
    isClaim = isReady = Game::AdsController && Game::AdsController->AllowClaim();
    if (text) text->text = (isClaim ? claimText : viewAdsText).Localize();
    ShowState();
    AdUnit* ads = AppLovinManager::Rewarded();
    if (isClaim || !ads) return;
    untilPurge += ads->IsReady().Subscribe([this](bool ready) {
        // A late report that no ad is ready must not lock a button that has become free.
        isReady = isClaim || ready;
        ShowState();
    });
    if (!Game::AdsController) return;
    untilPurge += Game::AdsController->NoAdsStatus().Subscribe([this](bool isFree) {  // he buys them off meanwhile
        if (!isFree) return;
        isClaim = isReady = true;
        if (text && text->text == viewAdsText.Localize()) text->text = claimText.Localize();
        ShowState();
    });
}

void AdsButton::OnHide(TransitionMode) { action = nullptr; }

void AdsButton::SetBlocked(bool on) {
    isBlocked = on;
    ShowState();
}

void AdsButton::ShowState() {
    // Blocked with no ad loaded, it shows the ad picture instead of the loading one, yet cannot be
    // pressed.
    icon->sprite = isClaim ? noAdsState : isReady || isBlocked ? adsState : loadingState;
    Owner().Get<Button>()->SetInteractable(isReady && !isBlocked);
}

void AdsButton::Click() {
    if (!action || !isReady) return;
    // Emptied before anything is paid out, so a second click stops at the check above.
    Ref<IAdAction> paid = std::exchange(action, nullptr);
    if (!isClaim) return AppLovinManager::Rewarded()->Show(Make<AdUnitEventsHandler>(paid));
    Game::AdsController->OnClaimRewardForNoAds();
    paid->OnFinish();
}
