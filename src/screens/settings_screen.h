#pragma once
#include "core/localization/localizable_text.h"
#include "screens/tabbed_screen.h"

class Button;
class Label;
class Toggle;

// Music, sounds, the language, and what belongs to this player.
class SettingsScreen : public TabbedScreen {
public:
    Weak<Toggle> musicButton, sfxButton;
    Weak<SceneObject> paymentPanel;   // for those who can choose
    Weak<RadioButtonsGroup> payment;  // in the order of `PaymentType`
    Weak<SceneObject> restorePanel;   // where there is a shop
    Weak<::Button> restorePurchasesButton;
    LocalizableText titleRestored, somethingRestored, nothingRestored, restoreFailed;
    MORE_FIELDS(TabbedScreen, musicButton, sfxButton, paymentPanel, payment, restorePanel, restorePurchasesButton,
                titleRestored, somethingRestored, nothingRestored, restoreFailed);
    ::UiElementType UiElementType() const override { return ::UiElementType::Settings; }

private:
    void OnStart() override;
    void ShowSelf(const UiContext& context, TransitionMode mode) override;
    void ShowShop();
    Task<> RestorePurchases();
};

// The number of his game, which support asks for.
class UserIdPanel : public UIElement {
public:
    Weak<Label> text, act;
    Weak<::Button> button;
    LocalizableText copy, copied;
    MORE_FIELDS(UIElement, text, act, button, copy, copied);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    virtual std::string Id() const;
};
class BalancyIdPanel : public UserIdPanel {  // by which the service of the live offers knows him
    std::string Id() const override;
};
