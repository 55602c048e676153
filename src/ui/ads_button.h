#pragma once
#include "ui/ui_element.h"

class Image;
class Sprite;
struct IAdAction;

// Costs an ad. Beside a `Button`, shown with the `IAdAction` that the ad is watched for; waits until one is loaded.
class AdsButton : public UIElement {
public:
    Weak<Image> icon;
    Ref<Sprite> adsState, loadingState;
    MORE_FIELDS(UIElement, icon, adsState, loadingState);

    bool IsBlocked() const { return isBlocked; }
    void SetBlocked(bool on);  // by the screen; outlasts hiding
    bool IsReady() const { return isReady; }

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowState();
    void Click();
    Ref<IAdAction> action;  // until the click: one ad, one reward
    bool isReady = false, isBlocked = false;
};
