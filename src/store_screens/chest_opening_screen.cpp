/*
 * Steps through a chain of won results: the screen hands each result to the panel registered for
 * its `RewardId`, and that panel's callback brings the following one or closes the screen. Within
 * a panel `PrepareNextCard` advances the index, `Appear` starts the tween that calls back to show
 * the card, and `OnBackButton` reacts to taps according to `state`. The derived panels supply the
 * amount, the cards and the effects, and have to set `result` before `PrepareNextCard`, because
 * `Amount` reads it.
 */
#include "store_screens/chest_opening_screen.h"

#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/sound/sounds.h"
#include "events/event_helper.h"
#include "screens/event_previews.h"
#include "store_screens/chest_picture.h"
#include "store_screens/skin_panel.h"
#include "ui/audio.h"

// ---- one result after the other

void ChestOpeningScreen::Present(const Ref<IOpeningResult>& next) {
    result = next;
    // `at` throws for a kind without a panel, so each `OpeningRewardId` that can be won needs its
    // entry.
    Weak<UIElement> presenter = panels.at(result->RewardId());
    for (const auto& [id, panel] : panels) {
        if (panel != presenter && panel->IsShowing()) panel->Hide(TransitionMode::Force);
        panel->Owner().SetActive(panel == presenter);
    }
    presenter->Show(OpeningData{result, [this] {
                                    // `next` is read when the panel is done, not when it starts,
                                    // so a result appended in the meantime is still found.
                                    if (Ref<IOpeningResult> following = result->next) Present(following);
                                    else Hide();
                                }});
}

void ChestOpeningScreen::OnHide(TransitionMode) {
    for (const auto& [id, panel] : panels)
        if (panel->IsShowing()) panel->Hide();
    result = nullptr;
}

// ---- one thing after the other

void OpeningPanel::OnShow(const OpeningData& shown) {
    // The same panel may present two results in a row without being hidden between them, so the
    // rest of the former is cleared first.
    Stop();
    data = shown;
    cardIndex = -1;
    // Shown at 10.0 s with a delay of 0.2, it drops taps before 10.2; they are filtered out before
    // they reach the throttle.
    auto isAwake = [from = FrameTime() + firstDelay](const Unit&) { return FrameTime() >= from; };
    untilPurge += nextButton->OnClick().Filter(isAwake).Throttle(betweenDelay).Subscribe([this] { OnBackButton(); });
    Begin(data.result);
}

void OpeningPanel::Stop() {
    state = State::None;
    cardAppearing.Interrupt();
    cardFading.Interrupt();
    counterText->Owner().Parent()->SetActive(false);
    if (shining) shining->SetActive(false);
}

void OpeningPanel::PrepareNextCard() {
    if (shining) shining->SetActive(false);
    // The index starts at -1: three cards give 0, 1, 2, and 3 completes. With no cards the first
    // call completes at once.
    if (++cardIndex >= Amount()) {
        state = State::None;
        return Complete();
    }
    if (cardIndex == 0) return Appear();
    // `cardIndex` already means the next card while the old one fades; taps do nothing in this
    // state.
    state = State::Fading;
    cardFading.GetTween(*this)->OnComplete([this] { Appear(); })->Restart();
}

void OpeningPanel::Appear() {
    state = State::Appearing;
    isCardShown = false;
    cardAppearing.GetTween(*this)->OnComplete([this] { state = State::Showing; })->Restart();
}

void OpeningPanel::ShowNextCard() {
    isCardShown = true;
    counterText->Owner().Parent()->SetActive(Amount() > 1);
    counterText->text = fmt::format("{} / {}", cardIndex + 1, Amount());
    Audio::Instance()->PlaySound(SoundType::CardShown);
    ShowCard(cardIndex);
}

void OpeningPanel::PlayCardAppearingEffect() {
    Effect effect = EffectOf(cardIndex);
    shining = effect.shine;
    shining->SetActive(true);
    Sounds::PlayOnce(effect.sound);
}

void OpeningPanel::OnBackButton() {
    if (state == State::Showing) return PrepareNextCard();
    if (state != State::Appearing) return;
    // `isCardShown` tells whether the tween has got as far as `ShowNextCard`, so that a card is
    // not shown twice.
    if (!isCardShown) {  // the steps that a quick tap skips
        ShowNextCard();
        PlayCardAppearingEffect();
    }
    // The bar's callback plays `cardAppearing` again, so the bar is finished before the tween is,
    // not after.
    CompleteCard();
    cardAppearing.GetTween(*this)->Complete();
}

// ---- a chest

void ChestAnimationPanel::PlaySound(std::string sound) { Sounds::PlayOnce(sound); }

void ChestOpeningPanel::Begin(const Ref<IOpeningResult>& opened) {
    result = As<ChestOpeningResult>(opened);
    Rect::Of(Owner())->position.y = result->IsItReallyChest() ? 0 : -lowerWithoutChest;
    if (!result->IsItReallyChest()) return PrepareNextCard();
    chestAnimation = chest.Make({.parent = &*chestRoot});
    chestAnimation->Owner().Get<ChestPicture>()->Show(result->chestConfig->chestType);
    // `state` is still `None` while the chest opens, so taps have no effect until the first card
    // appears.
    chestAnimation->chestOpening.GetTween(*chestAnimation)->OnComplete([this] { PrepareNextCard(); })->Play();
}

void ChestOpeningPanel::Stop() {
    OpeningPanel::Stop();
    result = nullptr;
    wheel.Cancel();
    // Without this, a wheel that closes later would complete a panel that has already stopped.
    untilWheelClosed.End();
    cardReceivePanel->Hide(TransitionMode::Force);
    if (chestAnimation) Destroy(chestAnimation->Owner());
}

void ChestOpeningPanel::ShowCard(int index) {
    fragmentsText->text = fmt::format("+{}", result->shards[index].shards);
    cardReceivePanel->Show(result->shards[index]);
}

void ChestOpeningPanel::Complete() {
    if (!result->weGotTheWheel) return OpeningPanel::Complete();
    auto isWheel = [](const Ref<UIElement>& element) { return bool(As<WheelUnlockPanel>(element)); };
    // Subscribed before the wheel is asked for, so that its closing cannot be missed.
    untilWheelClosed =
        UiManager::Instance()->OnAfterHide().Filter(isWheel).Take(1).Subscribe([this] { OpeningPanel::Complete(); });
    wheel.Ask([this, type = result->chestConfig->chestType] {
        EventScreenData event(*EventHelper::GetEventController(type), ItemSourceID::EventUI);
        return UiCommand::FromInfo(wheelPopup, event)->Force()->IgnorePreparing();
    });
}

OpeningPanel::Effect ChestOpeningPanel::EffectOf(int index) const {
    Rarity rarity = result->shards[index].rarity;
    return {effects.at(rarity), std::string(NameOf(rarity)) + "Card"};
}

// Called from within `cardAppearing`: it halts that tween and lets it go on when the bar is full.
// `Restart` here would bring the card in all over again.
void ChestOpeningPanel::PlayCardLevelProgress() {
    cardAppearing.Interrupt();
    cardReceivePanel->PlayLevelProgress([this] { cardAppearing.GetTween(*this)->Play(); });
}

// ---- looks

void SkinOpeningPanel::Begin(const Ref<IOpeningResult>& won) {
    result = As<SkinOpeningData>(won);
    PrepareNextCard();
}

void SkinOpeningPanel::Stop() {
    OpeningPanel::Stop();
    result = nullptr;
    skinPanelRoot->Hide(TransitionMode::Force);
}

void SkinOpeningPanel::ShowCard(int index) {
    skinPanelRoot->Hide(TransitionMode::Force);
    skinPanelRoot->Show(SkinShowContext{result->skins[index], true});
}

OpeningPanel::Effect SkinOpeningPanel::EffectOf(int index) const {
    StaffSkinRarity rarity = result->skins[index]->Rarity();
    // `Progress` borrows the sound "CommonCard", but its shine is still looked up under its own
    // rarity, so `effects` needs an entry for it.
    std::string sound(rarity == StaffSkinRarity::Progress ? "Common" : NameOf(rarity));
    return {effects.at(rarity), sound + "Card"};
}
