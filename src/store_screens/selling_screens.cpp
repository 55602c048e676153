/*
 * Screens around spending: emptying the vault for gems, getting rid of ads, and telling how a
 * purchase for real money went. The first two react to clicks and to game state through
 * subscriptions made when they are shown. The purchase popup listens from its awakening on and
 * turns each status message into a progress or a result element, keeping one pending request that
 * the next message cancels.
 */
#include "store_screens/selling_screens.h"

#include "app/app.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "collection/chest_mechanic.h"
#include "economy/ads_controller.h"
#include "economy/balancy_controller.h"
#include "economy/interstitial_message.h"
#include "economy/patron.h"
#include "economy/products.h"
#include "economy/vault.h"
#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/tween/tween.h"
#include "progression/tutorial_helper.h"
#include "screens/resource_buttons.h"
#include "store_screens/purchase_button.h"
#include "ui/input_controller.h"
#include "ui/progress_bars.h"
#include "world/center_controller.h"

// ---- the vault

void VaultScreen::OnShow(const UiContext&, TransitionMode) {
    // A function, so the sum in the question is read when it is asked, not when the screen opens.
    purchaseButton->question = [] { return GemsQuestion::ForCash(Game::VaultController->CurrentMoney()); };
    purchaseButton->Show(Game::VaultController->GemsPrice());
    untilPurge += purchaseButton->OnClick().Subscribe([this] {
        Game::VaultController->PurchaseVault();
        // Buying changes the sum, so picture, bar and button are drawn anew.
        DisplayInfo();
    });
    DisplayInfo();
}

void VaultScreen::OnHide(TransitionMode) {
    picture.Purge();
    purchaseButton->Hide();
}

void VaultScreen::DisplayInfo() {
    float money = Game::VaultController->CurrentMoney(), cap = Game::VaultController->Cap();
    // A cap of zero counts as full, which avoids dividing by it, and money above the cap stops at
    // 1.
    float fill = cap > 0 ? std::min(money / cap, 1.f) : 1;
    // With four pictures, half full gives index 2. Completely full would give 4, one past the end,
    // hence the limit to 3. There must be at least one picture, or at() throws.
    size_t index = std::min(size_t(fill * float(pictures.size())), pictures.size() - 1);
    picture.LoadImmediate(pictures.at(index));
    pbText->text = Grouped(money) + "/" + Grouped(cap);
    pb->SetValue(fill);
    purchaseButton->SetBlocked(money <= 0);
}

void VaultButtonEffectHandler::OnShow(const UiContext&, TransitionMode) {
    untilPurge +=
        button->OnClick().Subscribe([] { UiManager::Instance()->ShowUiElement(::UiElementType::VaultScreen); });
    untilPurge += Game::MessageBroker.Receive<MoneyAddedToVaultMessage>().Subscribe([this] { RunAnim(); });
}

void VaultButtonEffectHandler::RunAnim() {
    // The group's alpha counts as well as the active state, since a faded button is still active.
    // A CanvasGroup has to exist above this object.
    bool isSeen = Owner().ActiveInHierarchy() && Owner().Above<CanvasGroup>()->alpha >= 0.5f;  // not behind a room
    if (!isSeen) return;
    moneyEffect.Show();
    // Two jumps at once would pull at the same scale, so the old one stops before the new one
    // starts. The new one ends at 1 wherever the old one was left.
    if (jump) jump->Pause();
    jump = Make<Sequence>(*this);
    jump->Append(TweenScale(Owner(), vec3(scale, scale, 1), duration / 2));
    jump->Append(TweenScale(Owner(), vec3(1), duration / 2));
    jump->Play();
}

// ---- no more ads

static void SellNoAds() {
    const Ref<BalancyController>& live = BalancyController::Current();
    // Without a live controller, or without an offer from it, the plain promo screen is shown.
    Ref<ICarouselOfferInstance> cheaper = live ? live->OfferInsteadOf("NoAds") : nullptr;
    (cheaper ? UiCommand::FromType(::UiElementType::OfferCarouselPopup, cheaper)
             : UiCommand::FromType(::UiElementType::NoAdsPromoScreen))
        ->Force()
        ->EnqueueCommand();
}

void InterstitialPromoScreen::OnShow(const UiContext&, TransitionMode) {
    untilPurge += showAdsButton->OnClick().Subscribe([this] {
        Hide();
        Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::Onboarding, true});
    });
    untilPurge += showNoAdsButton->OnClick().Subscribe([this] {
        Hide();  // whoever leaves the purchase has answered
        SellNoAds();
    });
    // However the ads came to be off, there is nothing left to ask, so the screen closes.
    untilPurge += Game::AdsController->NoAdsStatus().Subscribe([this](bool isQuiet) {
        if (isQuiet) Hide();
    });
}

void NoAdsBundleInvoker::OnShow(const UiContext&, TransitionMode) {
    untilPurge += button->OnClick().Subscribe(SellNoAds);
    untilPurge += Game::AdsController->NoAdsStatus().Subscribe([this] { Refresh(); });
    // When his lesson ends he is still on the line: the key would push his away under the thumb.
    if (auto patron = Game::CurrentCenter->GetMechanic<PatronMechanicController>())
        untilPurge += patron->State().Subscribe([this] { Refresh(); });
}

void NoAdsBundleInvoker::Refresh() {
    // Both conditions are read afresh, so it doesn't matter which of the two subscriptions called.
    bool knowsAds = TutorialHelper::IsTutorialCompleted(AuxiliaryTutorialType::new_game_patron);
    Owner().SetActive(knowsAds && !Game::AdsController->HasNoAds());
}

// ---- what becomes of a purchase for real money

void PurchaseStatusPopup::OnAwake() {
    // Bound to the object's life and not to its being shown, as a status may arrive while no popup
    // is open.
    untilDestroyed += App::MessageBroker.Receive<PurchaseStatusMessage>().Subscribe(
        [this](const PurchaseStatusMessage& message) { OnStatus(message); });
}

void PurchaseStatusPopup::OnStatus(const PurchaseStatusMessage& message) {
    if (asked) asked->Cancel();  // what it would have shown is no longer so
    asked = nullptr;
    // Initiated belongs to the progress element, all other statuses to the result. So a success
    // after it hides the progress and asks for the result, and a new purchase hides the old
    // result.
    bool begins = message.status == PurchaseStatus::Initiated;
    if (Weak<UIElement> old = begins ? result : progress) old->Hide();
    Weak<UIElement>& next = begins ? progress : result;
    // One that is still open takes the new message in place, as when Delayed is followed by
    // Succeeded, instead of a second one being queued.
    if (next && next->IsShowing()) next->Show(message);
    else Ask(begins ? purchaseInProgressInfo : purchaseResultInfo, message, next);
}

// The callback writes to shown after this method has returned, so it has to be a field such as
// progress or result, not a local variable.
void PurchaseStatusPopup::Ask(const UiElementInfo& info, const PurchaseStatusMessage& message, Weak<UIElement>& shown) {
    auto mayShow = [] {
        return GameStatusBuilder::Custom(SessionState::WelcomeBack | SessionState::InGame)
            .IgnoreUiManager()
            .IgnoreTutorial()  // unless it would keep him from closing this
            .AddCondition([] { return !InputController::Instance()->RestrictedMode(); })
            .AddCondition([] { return !Game::Chests->IsOpening(); })  // first he sees what he has bought
            .BuildAsResult();
    };
    asked = UiCommand::FromInfo(info, message)
                ->Force()
                ->IgnorePreparing()
                ->PerformCondition(mayShow)
                ->Callback([&shown](UIElement* element) { shown = element; });
    // Only an outcome is marked so; a notice of progress is outdated by the next status anyway.
    if (message.status != PurchaseStatus::Initiated) asked->Persistent();
    asked->EnqueueCommand();
}

void PurchaseResultPanel::OnShow(const PurchaseStatusMessage& message) {
    if (message.status == PurchaseStatus::Succeeded) {
        titleText->text = succeededTitle.Localize();
        messageText->text = succeededMessage.Localize();
    } else if (message.status == PurchaseStatus::Delayed) {
        titleText->text = delayedTitle.Localize();
        messageText->text = delayedMessage.Localize();
    } else if (message.status == PurchaseStatus::Failed) {
        // The first entry with this reason counts. The end of the list means there is none, so
        // reason may be read only when isKnown holds.
        auto reason = std::ranges::find(reasonInfos, message.failureReason, &FailureReasonInfo::reason);
        bool isKnown = reason != reasonInfos.end();
        // Title and message fall back separately: a known reason without a title key gets the
        // general title but keeps its own message.
        titleText->text =
            (isKnown && !reason->title.LocalizationKey().empty() ? reason->title : failedTitle).Localize();
        messageText->text = (isKnown ? reason->message : defaultFailedMessage).Localize();
    }
}
