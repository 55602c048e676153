#pragma once
#include "core/localization/localizable_text.h"
#include "ui/ui_element.h"

class Image;
class Label;
class Sprite;
struct IAdAction;

// Costs an ad. Beside a `Button`, shown with the `IAdAction` that the ad is watched for; waits until one is loaded. Who
// is free of ads gets the reward at once.
class AdsButton : public UIElement {
public:
    Weak<Image> icon;
    Ref<Sprite> adsState, noAdsState, loadingState;
    Weak<Label> text;  // none: says the same in both cases
    LocalizableText viewAdsText, claimText;
    MORE_FIELDS(UIElement, icon, adsState, noAdsState, loadingState, text, viewAdsText, claimText);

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
    bool isClaim = false;  // costs nothing
};
