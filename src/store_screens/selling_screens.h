#pragma once
#include "economy/in_apps.h"
#include "ui/interface_effects.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"
#include "ui/ui_manager.h"

class Button;
class GemsButton;
class Label;
class ProgressBar;
class Sequence;

// ---- the vault

class VaultScreen : public UIElement {
public:
    SpriteLoader picture;
    Weak<Label> pbText;
    Weak<ProgressBar> pb;
    Weak<GemsButton> purchaseButton;
    std::vector<SpriteSource> pictures;  // from the emptiest to the fullest, each for the same share
    MORE_FIELDS(UIElement, picture, pbText, pb, purchaseButton, pictures);
    ::UiElementType UiElementType() const override { return ::UiElementType::VaultScreen; }

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void DisplayInfo();
};

// The vault's key: it stands on the game view once the player has been welcomed, and jumps with all cash that falls in.
class VaultButtonEffectHandler : public UIElement {
public:
    Weak<Button> button;
    UiEffectInfo moneyEffect;
    float scale = 1.05f, duration = 0.2f;  // of the jump
    MORE_FIELDS(UIElement, button, moneyEffect, scale, duration);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void RunAnim();
    Ref<Sequence> jump;
};

// ---- no more ads

// Long before the first ad between two jobs: to see one now, or never. Whoever just closes it gets on with his work.
class InterstitialPromoScreen : public UIElement {
public:
    Weak<Button> showAdsButton, showNoAdsButton;
    MORE_FIELDS(UIElement, showAdsButton, showNoAdsButton);
    ::UiElementType UiElementType() const override { return ::UiElementType::InterstitialPromoScreen; }

private:
    void OnShow(const UiContext&, TransitionMode) override;
};

// The key that leads to no more ads: from the sponsor's first ad on, until the player has bought them off.
class NoAdsBundleInvoker : public UIElement {
public:
    Weak<Button> button;
    MORE_FIELDS(UIElement, button);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void Refresh();
};

// ---- what becomes of a purchase for real money

// Shows it wherever the purchase began. Beside the `UiManager`.
class PurchaseStatusPopup : public Behaviour {
public:
    UiElementInfo purchaseInProgressInfo, purchaseResultInfo;
    FIELDS(purchaseInProgressInfo, purchaseResultInfo);

private:
    void OnAwake() override;
    void OnStatus(const PurchaseStatusMessage& message);
    void Ask(const UiElementInfo& info, const PurchaseStatusMessage& message, Weak<UIElement>& shown);
    Weak<UIElement> progress, result;
    Ref<UiCommand> asked;
};

struct FailureReasonInfo {
    PurchaseFailureReason reason{};
    LocalizableText message, title;  // without a title, that of any failure
    FIELDS(reason, message, title);
};
class PurchaseResultPanel : public ElementOf<PurchaseStatusMessage> {
public:
    Weak<Label> titleText, messageText;
    LocalizableText succeededTitle, succeededMessage, delayedTitle, delayedMessage, failedTitle, defaultFailedMessage;
    std::vector<FailureReasonInfo> reasonInfos;
    MORE_FIELDS(UIElement, titleText, messageText, succeededTitle, succeededMessage, delayedTitle, delayedMessage,
                failedTitle, defaultFailedMessage, reasonInfos);

private:
    void OnShow(const PurchaseStatusMessage& message) override;
};
