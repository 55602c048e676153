#pragma once
#include "store_screens/chain_box.h"
#include "ui/child_click.h"
#include "ui/screen_request.h"

class ProgressBar;
class TimerText;

struct ChainOfOffersPopupParams {
    Ref<ChainOfferInstance> OfferInstance;
    std::string OpenPlace;  // "player_opened" or "popped_up"
};

// Leads from one box to the next.
class ChainOfOffersArrow : public ElementOf<bool> {
public:
    std::vector<Weak<SceneObject>> views;
    TweenConstructor showAnimation, hideAnimation;
    MORE_FIELDS(UIElement, views, showAnimation, hideAnimation);
    void ShowAnimation();
    void HideAnimation();

private:
    void OnShow(const bool& on) override;
    bool isShow = false;
};

// A chain: the next boxes in their places, the first one open. When it is taken, all others move up.
class ChainOfOffersPopup : public ElementOf<ChainOfOffersPopupParams>,
                           public IChildClickHandler<ChainOfOffersBlockView> {
public:
    Weak<Label> title, subTitle;
    Weak<Button> closeButton;
    Weak<ChainOfOffersBlocksSpawner> spawner;
    std::vector<Weak<ChainOfOffersArrow>> arrows;  // between two places each
    int numberOfBlocks = 6;
    Weak<SceneObject> blocksPositionsParent;                              // its children are the places
    float moveAnimationTime = 1, moveAnimationDelayTime = 0.15f;          // seconds
    Weak<SceneObject> barBackground, barAlternativeSpace, rewardClaimed;  // with one more reward, and without
    Weak<ProgressBar> progressBar;
    Weak<Label> progressText, rewardName;
    LocalizableText forFree;  // "[name], for free"
    Weak<RewardPanel> rewardPanel;
    Weak<TimerText> timer;
    Weak<SkinSpriteComponent> headerArt, headerBg, headerBase, headerLight, bottomArt, progressBarMark,
        progressBarDecor, timerBg;
    Weak<SkinSizeComponent> progressBarReward;
    Weak<SkinTextComponent> titleText, subTitleText;
    SpriteLoader progressBarFill, progressBarBg;
    MORE_FIELDS(UIElement, title, subTitle, closeButton, spawner, arrows, numberOfBlocks, blocksPositionsParent,
                moveAnimationTime, moveAnimationDelayTime, barBackground, barAlternativeSpace, rewardClaimed,
                progressBar, progressText, rewardName, forFree, rewardPanel, timer, headerArt, headerBg, headerBase,
                headerLight, bottomArt, progressBarMark, progressBarDecor, timerBg, progressBarReward, titleText,
                subTitleText, progressBarFill, progressBarBg);
    ::UiElementType UiElementType() const override { return ::UiElementType::ChainOfOffersPopup; }
    void OnChildClick(ChainOfOffersBlockView& locked) override;  // shows which one comes first

private:
    void OnShow(const ChainOfOffersPopupParams& context) override;
    void OnHide(TransitionMode) override;
    bool HasItsPlaces();
    void ShowSkin(const ChainOfOfferSkin& skin);
    void ShowHeader();
    void ShowProgress();
    void SpawnBlocks();
    void PlaceBlock(ChainOfOffersBlockView& block, size_t place);
    int BlocksLeft() const;  // from the first on
    Task<> FollowPurchases();
    Task<> MoveUp(CancelToken shown);
    Task<> ShowArrows(CancelToken shown);

    Ref<ChainOfferInstance> instance;
    std::vector<Weak<Rect>> blocksPositions;
    std::vector<Weak<ChainOfOffersBlockView>> blocks;  // as they lie on screen
    int first = 0;                                     // the box in the first place
    bool isMoving = false;
    CancelSource moving;
};

// The key on the game view. It listens also while it isn't there.
class ChainOfOffersViewPanel : public UIElement {
public:
    Weak<Button> button;
    Weak<TimerText> timerText;
    SpriteLoader icon;
    Weak<SceneObject> notification;  // the next box is free
    MORE_FIELDS(UIElement, button, timerText, icon, notification);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Follow(const Ref<ChainOfferInstance>& offer);
    void ShowByItself(const Ref<ChainOfferInstance>& offer);
    ScreenRequest popup;
    Subscription purchases;
};
