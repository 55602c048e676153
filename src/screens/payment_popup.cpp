/*
 * Asks how to pay, then runs the waiting purchase; the pay button and the back button do the same.
 */
#include "screens/payment_popup.h"

#include "engine/controls/button.h"
#include "ui/radio_buttons.h"

void PaymentProcessorSelectionPopup::OnStart() {
    untilDestroyed += pay->OnClick().Subscribe([this] { OnBackButton(); });
}

void PaymentProcessorSelectionPopup::OnShow(const PaymentProcessorSelectionContext& shown) {
    context = shown;
    types->SetActiveButton(int(PaymentType::Yandex));
}

void PaymentProcessorSelectionPopup::OnBackButton() {
    if (!context) return;
    // Taken out before Hide, whose OnHide resets the context.
    std::function<void()> purchase = context->action;
    PaymentChoice::Select(PaymentType(types->CurrentSelected()));
    Hide();
    purchase();
}
