/*
 * Leads through a chain of opening results, each shown by the panel registered for its reward id.
 * The panel gets a callback that presents the following result or hides the screen. The chest
 * panel is a state machine: the chest opens, then each card appears, waits for a tap and fades
 * before the next. After the last card it calls back.
 */
#include "store_screens/chest_opening.h"

#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/sound/sounds.h"
#include "store_screens/chest_picture.h"
#include "ui/audio.h"

// ---- one result after the other

void ChestOpeningScreen::Present(const Ref<IOpeningResult>& next) {
    // Set before Show, because the callback below reads the member when it is called.
    result = next;
    Weak<UIElement> presenter = panels.at(result->RewardId());
    for (const auto& [id, panel] : panels) {
        if (panel != presenter && panel->IsShowing()) panel->Hide(TransitionMode::Force);
        panel->Owner().SetActive(panel == presenter);
    }
    presenter->Show(OpeningData{result, [this] {
                                    if (Ref<IOpeningResult> following = result->next) Present(following);
                                    else Hide();
                                }});
}

void ChestOpeningScreen::OnHide(TransitionMode) {
    for (const auto& [id, panel] : panels)
        if (panel->IsShowing()) panel->Hide();
    result = nullptr;
}

// ---- a chest

void ChestAnimationPanel::PlaySound(std::string sound) { Sounds::PlayOnce(sound); }

void ChestOpeningPanel::OnShow(const OpeningData& shown) {
    // Two results in a row may use the same panel, and Present then shows it again without hiding
    // it.
    Stop();
    data = shown;
    result = As<ChestOpeningResult>(data.result);
    // PrepareNextCard counts up first, so the first card is 0.
    cardIndex = -1;
    Rect::Of(Owner())->position.y = result->IsItReallyChest() ? 0 : -lowerWithoutChest;
    // Taps in the first firstDelay seconds are dropped, and Throttle limits the later ones.
    auto isAwake = [from = FrameTime() + firstDelay](const Unit&) { return FrameTime() >= from; };
    untilPurge += nextButton->OnClick().Filter(isAwake).Throttle(betweenDelay).Subscribe([this] { OnBackButton(); });
    if (result->IsItReallyChest()) OpenChest(result->chestConfig->chestType);
    else PrepareNextCard();
}

void ChestOpeningPanel::OnHide(TransitionMode) {
    Stop();
    result = nullptr;
}

void ChestOpeningPanel::Stop() {
    state = State::None;
    cardAppearing.Interrupt();
    cardFading.Interrupt();
    cardReceivePanel->Hide(TransitionMode::Force);
    counterText->Owner().Parent()->SetActive(false);
    if (chestAnimation) Destroy(chestAnimation->Owner());
}

void ChestOpeningPanel::OpenChest(ChestType type) {
    state = State::ChestOpening;
    chestAnimation = chest.Make({.parent = &*chestRoot});
    chestAnimation->Owner().Get<ChestPicture>()->Show(type);
    chestAnimation->chestOpening.GetTween(*chestAnimation)->OnComplete([this] { PrepareNextCard(); })->Play();
}

void ChestOpeningPanel::PrepareNextCard() {
    for (const auto& [rarity, effect] : effects) effect->SetActive(false);
    // With 3 shards the index 3 ends the panel; an empty list ends it at once.
    if (++cardIndex >= int(result->shards.size())) return data.callback();
    // The first card has none before it to fade out.
    if (cardIndex == 0) return Appear();
    state = State::Fading;
    cardFading.GetTween(*this)->OnComplete([this] { Appear(); })->Restart();
}

void ChestOpeningPanel::Appear() {
    state = State::Appearing;
    isCardShown = false;
    cardAppearing.GetTween(*this)->OnComplete([this] { state = State::CardShowing; })->Restart();
}

void ChestOpeningPanel::ShowNextCard() {
    isCardShown = true;
    counterText->Owner().Parent()->SetActive(result->shards.size() > 1);
    counterText->text = fmt::format("{} / {}", cardIndex + 1, result->shards.size());
    fragmentsText->text = fmt::format("+{}", Current().shards);
    Audio::Instance()->PlaySound(SoundType::CardShown);
    cardReceivePanel->Show(Current());
}

void ChestOpeningPanel::PlayCardAppearingEffect() {
    Rarity rarity = Current().rarity;
    effects.at(rarity)->SetActive(true);
    Sounds::PlayOnce(std::string(NameOf(rarity)) + "Card");
}

void ChestOpeningPanel::PlayCardLevelProgress() {
    state = State::LevelProgress;
    cardAppearing.Interrupt();
    cardReceivePanel->PlayLevelProgress([this] {
        state = State::Appearing;
        cardAppearing.GetTween(*this)->Play();
    });
}

void ChestOpeningPanel::OnBackButton() {
    // Only a card that has fully appeared gives way to the next; taps while the chest opens or a
    // card fades do nothing.
    if (state == State::CardShowing) return PrepareNextCard();
    if (state != State::Appearing && state != State::LevelProgress) return;
    if (!isCardShown) {  // the steps that a quick tap skips
        ShowNextCard();
        PlayCardAppearingEffect();
    }
    // Before Complete, because the progress callback sets Appearing and plays the tween again; run
    // afterwards, it could undo the CardShowing that Complete leads to.
    cardReceivePanel->ForceCompleteLevelProgress();
    cardAppearing.GetTween(*this)->Complete();
}
