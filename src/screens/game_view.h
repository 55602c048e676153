#pragma once
#include "ui/ui_element.h"
#include "ui/ui_manager.h"

class Canvas;
class CanvasGroup;
class CollectorInvoker;
class ContractsWidget;
class TapGuard;
class Tween;

// What lessons can add to a game view that began with nothing.
ENUM(GameViewElement, None, Supplies, VipCampaign, Patients, Staff, Contracts, Time, Collector);

// The interface over the hospital while one plays. It is shown with a `GameViewMode`, an int. A key at its side
// is an element of `uiElements`, and this class knows none of them. One that isn't due yet answers its show with
// `return Hide()`; it is asked again whenever a lesson ends.
class GameViewScreen : public UiElementsRoot, public IBackButtonHandler {
public:
    Weak<Canvas> upperLeftElements;
    Weak<UIElement> moneyPanel, gemsPanel, curedProgressPanel, notificationsPanel, timePanel, suppliesPanel,
        vipCampaignInvokerPanel, interstitialPanel;
    Weak<ContractsWidget> contractsWidget;
    Weak<CollectorInvoker> collectorInvoker;
    Weak<SceneObject> patientsButton, staffButton;
    Weak<TapGuard> menuGuard;                            // it lies where the way out of each screen was
    std::vector<Weak<SceneObject>> buttons;              // to other screens
    std::vector<Weak<SceneObject>> sideKeys;             // of what comes and goes, and what hangs beside them
    std::vector<Weak<CanvasGroup>> otherScreenReactors;  // make way for the screen of a room
    MORE_FIELDS(UiElementsRoot, upperLeftElements, moneyPanel, gemsPanel, curedProgressPanel, notificationsPanel,
                timePanel, suppliesPanel, interstitialPanel, contractsWidget, collectorInvoker, vipCampaignInvokerPanel,
                patientsButton, staffButton, menuGuard, buttons, sideKeys, otherScreenReactors);

    ::UiElementType UiElementType() const override { return ::UiElementType::GameView; }
    void EnableElement(GameViewElement element);
    void OnBackButton() override;                        // asks whether to leave
    bool IsCovered() const { return currentAlpha < 1; }  // by a room

private:
    void ShowSelf(const UiContext& context, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void ShowPanels(int mode);
    void HidePanels();
    void AskAgain();  // those that were not due
    void AnnounceAds();
    void MakeWayForRooms();
    void Fade(float to);  // from where it is: going from room to room shows nothing between them
    void SetAlpha(float to);

    float currentAlpha = 1;
    Ref<Tween> alphaTween;
};
