#pragma once
#include <functional>

#include "services/purchasing.h"
#include "ui/ui_element.h"

class Button;
class RadioButtonsGroup;

// Some players can choose how they pay. They are asked once, before their first purchase; the settings know the answer.
namespace PaymentChoice {
bool IsEligibleToAsk();  // for good, once he has been
bool HasChoice();        // and the shop takes cards here
void MarkAsEligible();
PaymentType SelectedPaymentType();
void Select(PaymentType type);
void TryAsk(std::function<void()> purchase);  // which begins when he has answered, or at once
}  // namespace PaymentChoice

struct PaymentProcessorSelectionContext {
    std::function<void()> action;
};

// Asks him. However he closes it, he has chosen what is lit then.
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
