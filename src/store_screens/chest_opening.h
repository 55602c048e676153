#pragma once
#include <functional>
#include <map>

#include "collection/chest_opening.h"
#include "store_screens/card_receive_panel.h"
#include "ui/tween_constructor.h"

class Button;

// What a panel presents, and whom it tells when that is over.
struct OpeningData {
    Ref<IOpeningResult> result;
    std::function<void()> callback;
};

// Shows what was won, one result after the other; more may join the line while it is open.
class ChestOpeningScreen : public ElementOf<Ref<IOpeningResult>> {
public:
    std::map<OpeningRewardId, Weak<UIElement>> panels;  // who presents which kind
    MORE_FIELDS(UIElement, panels);
    ::UiElementType UiElementType() const override { return ::UiElementType::ChestOpening; }

private:
    void OnShow(const Ref<IOpeningResult>& first) override { Present(first); }
    void OnHide(TransitionMode) override;
    void Present(const Ref<IOpeningResult>& next);
    Ref<IOpeningResult> result;
};

// A chest that shakes and opens. It stays open behind its cards.
class ChestAnimationPanel : public Behaviour {
public:
    TweenConstructor chestOpening;
    FIELDS(chestOpening);
    void PlaySound(std::string sound);
    CALLS(PlaySound);
};

// One chest, or cards that came without one. Each card comes in, its bar fills, and it waits for a tap:
//
//   ChestOpening > Appearing > LevelProgress > Appearing > CardShowing > Fading > Appearing > ...
//
// A tap during a card's appearance completes it.
class ChestOpeningPanel : public ElementOf<OpeningData>, public IBackButtonHandler {
public:
    Weak<CardReceivePanel> cardReceivePanel;
    Weak<::Button> nextButton;
    float firstDelay = 0.2f, betweenDelay = 0.1f;  // seconds in which taps do not count: at first, and after each
    Weak<Label> counterText, fragmentsText;
    TweenConstructor cardAppearing;  // calls `ShowNextCard`, `PlayCardAppearingEffect`, `PlayCardLevelProgress`
    TweenConstructor cardFading;
    std::map<Rarity, Weak<SceneObject>> effects;
    TemplateOf<ChestAnimationPanel> chest;
    Weak<SceneObject> chestRoot;
    float lowerWithoutChest = 0;  // there the cards come so much lower
    MORE_FIELDS(UIElement, cardReceivePanel, nextButton, firstDelay, betweenDelay, counterText, fragmentsText,
                cardAppearing, cardFading, effects, chest, chestRoot, lowerWithoutChest);

    void ShowNextCard();
    void PlayCardAppearingEffect();
    void PlayCardLevelProgress();
    CALLS(ShowNextCard, PlayCardAppearingEffect, PlayCardLevelProgress);
    void OnBackButton() override;  // or a tap anywhere

private:
    enum class State { None, ChestOpening, Appearing, LevelProgress, CardShowing, Fading };
    void OnShow(const OpeningData& shown) override;
    void OnHide(TransitionMode) override;
    void OpenChest(ChestType type);
    void PrepareNextCard();
    void Appear();
    void Stop();
    const ShardResult& Current() const { return result->shards[cardIndex]; }

    State state{};
    OpeningData data;
    Ref<ChestOpeningResult> result;
    int cardIndex = -1;
    bool isCardShown = false;
    Weak<ChestAnimationPanel> chestAnimation;
};
