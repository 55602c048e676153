#pragma once
#include <functional>
#include <map>

#include "collection/chest_opening.h"
#include "collection/skins.h"
#include "store_screens/card_receive_panel.h"
#include "ui/screen_request.h"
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

// Shows what was won piece by piece. Each comes in and waits for a tap; a tap before that completes its appearance.
//
//   None > Appearing > Showing > Fading > Appearing > ...
class OpeningPanel : public ElementOf<OpeningData>, public IBackButtonHandler {
public:
    Weak<::Button> nextButton;
    float firstDelay = 0.2f, betweenDelay = 0.1f;  // seconds in which taps do not count: at first, and after each
    Weak<Label> counterText;
    TweenConstructor cardAppearing;  // calls `ShowNextCard` and `PlayCardAppearingEffect`
    TweenConstructor cardFading;
    MORE_FIELDS(UIElement, nextButton, firstDelay, betweenDelay, counterText, cardAppearing, cardFading);

    void ShowNextCard();
    void PlayCardAppearingEffect();
    CALLS(ShowNextCard, PlayCardAppearingEffect);
    void OnBackButton() override;  // or a tap anywhere

protected:
    struct Effect {
        Weak<SceneObject> shine;
        std::string sound;
    };
    virtual void Begin(const Ref<IOpeningResult>& result) = 0;  // ends in `PrepareNextCard`
    virtual void Stop();
    virtual int Amount() const = 0;
    virtual void ShowCard(int index) = 0;
    virtual Effect EffectOf(int index) const = 0;
    virtual void CompleteCard() {}
    virtual void Complete() { data.callback(); }  // after the last one
    void PrepareNextCard();

private:
    enum class State { None, Appearing, Showing, Fading };
    void OnShow(const OpeningData& shown) final;
    void OnHide(TransitionMode) final { Stop(); }
    void Appear();

    State state{};
    OpeningData data;
    int cardIndex = -1;
    bool isCardShown = false;
    Weak<SceneObject> shining;
};

// A chest that shakes and opens. It stays open behind its cards.
class ChestAnimationPanel : public Behaviour {
public:
    TweenConstructor chestOpening;
    FIELDS(chestOpening);
    void PlaySound(std::string sound);
    CALLS(PlaySound);
};

// One chest, or cards that came without one. The bar of each card fills while it appears.
class ChestOpeningPanel : public OpeningPanel {
public:
    Weak<CardReceivePanel> cardReceivePanel;
    Weak<Label> fragmentsText;
    std::map<Rarity, Weak<SceneObject>> effects;
    TemplateOf<ChestAnimationPanel> chest;
    Weak<SceneObject> chestRoot;
    float lowerWithoutChest = 0;  // there the cards come so much lower
    UiElementInfo wheelPopup;     // when a chest of an event held its wheel: last, and until it is closed
    MORE_FIELDS(OpeningPanel, cardReceivePanel, fragmentsText, effects, chest, chestRoot, lowerWithoutChest,
                wheelPopup);
    void PlayCardLevelProgress();  // by `cardAppearing`, which waits for it
    MORE_CALLS(OpeningPanel, PlayCardLevelProgress);

private:
    void Begin(const Ref<IOpeningResult>& opened) override;
    void Stop() override;
    int Amount() const override { return int(result->shards.size()); }
    void ShowCard(int index) override;
    Effect EffectOf(int index) const override;
    void CompleteCard() override { cardReceivePanel->ForceCompleteLevelProgress(); }
    void Complete() override;

    Ref<ChestOpeningResult> result;
    Weak<ChestAnimationPanel> chestAnimation;
    ScreenRequest wheel;
    Subscription untilWheelClosed;
};

// Looks that were won.
class SkinOpeningPanel : public OpeningPanel {
public:
    Weak<UIElement> skinPanelRoot;  // shown with a `SkinShowContext`
    std::map<StaffSkinRarity, Weak<SceneObject>> effects;
    MORE_FIELDS(OpeningPanel, skinPanelRoot, effects);

private:
    void Begin(const Ref<IOpeningResult>& won) override;
    void Stop() override;
    int Amount() const override { return int(result->skins.size()); }
    void ShowCard(int index) override;
    Effect EffectOf(int index) const override;

    Ref<SkinOpeningData> result;
};
