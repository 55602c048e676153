#pragma once
#include "economy/payment_choice.h"
#include "ui/ui_element.h"

class Button;
class RadioButtonsGroup;

// Asks who can choose how he pays. However he closes it, he has chosen what is lit then.
class PaymentProcessorSelectionPopup : public ElementOf<PaymentProcessorSelectionContext>, public IBackButtonHandler {
public:
    Weak<RadioButtonsGroup> types;  // in the order of `PaymentType`
    Weak<::Button> pay;
    MORE_FIELDS(UIElement, types, pay);
    ::UiElementType UiElementType() const override { return ::UiElementType::PaymentProcessorSelectionPopup; }
    void OnBackButton() override;

private:
    void OnStart() override;
    void OnShow(const PaymentProcessorSelectionContext& shown) override;
    void OnHide(TransitionMode) override { context.reset(); }  // closed by the game: he has not chosen anything
    std::optional<PaymentProcessorSelectionContext> context;
};
