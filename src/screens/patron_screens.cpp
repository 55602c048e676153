/*
 * Brings the patron's offer to the player: a key slides in while the promotion is available, and a
 * tap on it opens the screen with the reward. From there the offer ends in OnReward or OnReject on
 * the shared PatronMechanicController. The key follows that controller's state, so the screen
 * never moves it directly.
 */
#include "screens/patron_screens.h"

#include "app/game.h"
#include "economy/ads_controller.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/tween/tween.h"
#include "screens/ads_button.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// ---- the call

void PatronPromotionInvoker::OnShow(const UiContext&, TransitionMode) {
    // Each show begins out of place and inactive, so a state other than Available leaves the key
    // as it is.
    target->SetPosition(vec3(hidePosition, 0));
    Owner().SetActive(false);
    patron = Game::CurrentCenter->GetMechanic<PatronMechanicController>();
    if (!patron) return;
    untilPurge +=
        button->OnClick().Subscribe([] { UiManager::Instance()->ShowUiElement(::UiElementType::PatronScreen); });
    untilPurge +=
        patron->State().Subscribe([this](PromotionState state) { Slide(state == PromotionState::Available); });
}

void PatronPromotionInvoker::OnHide(TransitionMode) {
    if (slide) slide->Pause();
}

void PatronPromotionInvoker::Slide(bool in) {
    // The running tween must stop first, or two would move the target at once.
    if (slide) slide->Pause();
    if (!in && !Owner().Active()) return;
    Owner().SetActive(true);
    slide =
        TweenPosition(*target, vec3(in ? showPosition : hidePosition, 0), duration)->SetEase(in ? showEase : hideEase);
    // Switched off only at the end, so the way out can be seen. A slide in that comes sooner
    // pauses this tween before it gets there.
    if (!in) slide->OnComplete([this] { Owner().SetActive(false); });
    slide->Play();
}

// ---- the offer

void PatronScreen::OnShow(const UiContext&, TransitionMode) {
    patron = Game::CurrentCenter->GetMechanic<PatronMechanicController>();
    // Leaves before OnMakingDecision, so the patron is told of a decision only when there is an
    // offer.
    if (!patron || patron->State().Value() != PromotionState::Available) return Hide();
    patron->OnMakingDecision();
    cashText->text = "+" + Grouped(patron->Reward());
    untilPurge += noButton->OnClick().Subscribe([this] { OnBackButton(); });
    // Subscribed, so the text and the store button change if ads are bought off while the screen
    // is open.
    untilPurge +=
        Game::AdsController->NoAdsStatus().Subscribe([this](bool isWithoutAds) { ShowWhatHeAsks(isWithoutAds); });
    SendAdEvent(AdEventContext::PopupOpened, ::AdSource::Patron);
}

void PatronScreen::ShowWhatHeAsks(bool isWithoutAds) {
    adsButton->Show(Ref<IAdAction>(this));
    noAdsText->text = (isWithoutAds ? hasNoAds : noNoAds).Localize();
    storeButton->SetActive(!isWithoutAds);
}

void PatronScreen::OnHide(TransitionMode) {
    // From here on OnFinish and OnFail do nothing, should the ad report late.
    patron = nullptr;
    adsButton->Hide();
}

void PatronScreen::OnBackButton() {
    SendAdEvent(AdEventContext::Reject, ::AdSource::Patron);
    if (patron) patron->OnReject();
    Hide();
}

void PatronScreen::OnFinish() {
    if (!patron) return;
    // Must come before Hide, since OnHide lets go of the patron.
    patron->OnReward();
    Hide();
}

// A failed ad uses up the offer like a refusal, but sends no Reject event from here.
void PatronScreen::OnFail() {
    if (!patron) return;
    patron->OnReject();
    Hide();
}
