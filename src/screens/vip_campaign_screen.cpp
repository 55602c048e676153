/*
 * Shows whether the guest is here and offers an ad to bring him or prolong his stay. The key and
 * the popup both read the current center's campaign anew every half second, so their countdowns
 * need no state of their own. The popup passes itself to the ad button as the action; the end of a
 * video comes back through OnFinish or OnFail, and either one offers the next ad while the popup
 * is showing.
 */
#include "screens/vip_campaign_screen.h"

#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "economy/managers.h"
#include "economy/vip_campaign.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "screens/ads_button.h"
#include "ui/audio.h"
#include "ui/input_controller.h"
#include "ui/progress_bars.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

using CommonLocalizationKeys::TwoSectionsTime;

// ---- the key

void VipCampaignInvokerPanel::OnShow(const UiContext&, TransitionMode) {
    // Hides itself before subscribing to anything, so in other kinds of center no timer runs for
    // it.
    if (!CenterExtensions::IsRegular(Game::CurrentCenter->CenterType())) return Hide();
    const VipCampaignController& campaign = *Game::CurrentCenter->VipCampaignController();
    untilPurge += campaign.TotalCenterFactor().Subscribe([this] { ShowState(); });
    untilPurge += Every(0.5f, [this] { ShowState(); });
}

void VipCampaignInvokerPanel::ShowState() {
    const VipCampaignController& campaign = *Game::CurrentCenter->VipCampaignController();
    bool isAvailable = campaign.IsAvailable().Value();
    button->SetInteractable(isAvailable);
    // Availability is tested first: once the campaign is unavailable, the managers' total effect
    // replaces both the countdown and the idle text.
    if (!isAvailable) text->text = Game::MasterOfCoins->DisplayedTotalEffect();
    else if (campaign.IsActive().Value()) text->text = TwoSectionsTime(campaign.TimeLeft(), true, true);
    else text->text = idleText.Localize();
}

// ---- the popup

void VipCampaignScreen::OnShow(const UiContext&, TransitionMode) {
    const VipCampaignController& campaign = *Game::CurrentCenter->VipCampaignController();
    maxDurationText->text =
        maxDuration.Localize({{"[timeLimit]", TwoSectionsTime(campaign.CampaignCap(), false, true)}});
    untilPurge += closeButton->OnClick().Subscribe([this] { OnBackButton(); });
    Offer();
    untilPurge += Every(0.5f, [this] { Refresh(); });
    SendAdEvent(AdEventContext::PopupOpened, ::AdSource::VipCampaign);
}

void VipCampaignScreen::OnHide(TransitionMode) { adsButton->Hide(); }

void VipCampaignScreen::Offer() {
    adsButton->Show(Ref<IAdAction>(this));
    Refresh();
}

void VipCampaignScreen::Refresh() {
    const VipCampaignController& campaign = *Game::CurrentCenter->VipCampaignController();
    bool isHere = campaign.IsActive().Value();
    stayText->text = (isHere ? stillHere : now).Localize();
    timeLeftText->text = isHere ? TwoSectionsTime(campaign.TimeLeft(), true, true) : elsewhere.Localize();
    progressBar->SetValue(campaign.Progress());
    adsButton->SetBlocked(campaign.NextAdDuration() <= std::chrono::minutes(1));  // nobody watches one for that
    // A blocked button still needs an amount, so it names the full watch duration instead of the
    // short remainder. Minutes are rounded up: 90 seconds are announced as 2.
    TimeSpan added = adsButton->IsBlocked() ? campaign.WatchDuration() : campaign.NextAdDuration();
    auto minutes = std::chrono::ceil<std::chrono::minutes>(added).count();
    adsButtonText->text = (isHere ? more : invite).Localize({{"[amount]", fmt::format("{}", minutes)}});
    closeButton->Owner().SetActive(!InputController::Instance()->RestrictedMode());  // a lesson wants the visit taken
}

void VipCampaignScreen::OnFinish() {
    // A video may end when no center is current; then nothing is credited. With a center the
    // credit is given even if the popup has been closed, and only the new offer depends on its
    // showing.
    if (!Game::CurrentCenter) return;
    Game::CurrentCenter->VipCampaignController()->OnVideoWatched();
    Audio::Instance()->PlaySound(SoundType::Income);
    if (IsShowing()) Offer();
}

void VipCampaignScreen::OnFail() {
    if (IsShowing()) Offer();
}

void VipCampaignScreen::OnBackButton() {
    SendAdEvent(AdEventContext::Reject, ::AdSource::VipCampaign);
    Hide();
}
