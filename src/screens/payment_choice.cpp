/*
 * Keeps the player's way of paying in the preferences and asks for it when a purchase needs it.
 * TryAsk either runs the purchase at once or queues the popup with the purchase inside, and the
 * popup stores the answer before running it.
 */
#include "screens/payment_choice.h"

#include "core/library/services_registry.h"
#include "engine/controls/button.h"
#include "engine/system/preferences.h"
#include "ui/radio_buttons.h"
#include "ui/ui_manager.h"

static constexpr const char* selected = "SelectedPaymentProcessor";
static constexpr const char* eligible = "ShouldPickPaymentProcessor";

// A preference that was never written does not equal 1, so the answer is then no.
bool PaymentChoice::IsEligibleToAsk() { return Preference<int>(eligible) == 1; }
void PaymentChoice::MarkAsEligible() {
    if (!IsEligibleToAsk()) SetPreference(eligible, 1);
}

bool PaymentChoice::HasChoice() {
    const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>();
    return IsEligibleToAsk() && shop && shop->TakesCards();
}

// Gives the type numbered 0 while nothing is stored, so it cannot tell whether he has answered.
PaymentType PaymentChoice::SelectedPaymentType() { return PaymentType(Preference<int>(selected).value_or(0)); }

void PaymentChoice::Select(PaymentType type) {
    SetPreference(selected, int(type));
    if (const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>()) shop->SetPaymentProcessor(type);
}

void PaymentChoice::TryAsk(std::function<void()> purchase) {
    // Tests that a value is stored, not what it is, so a stored 0 counts as an answer.
    if (!HasChoice() || Preference<int>(selected)) return purchase();
    UiCommand::FromType(UiElementType::PaymentProcessorSelectionPopup, PaymentProcessorSelectionContext{purchase})
        ->Force()
        ->EnqueueCommand();
}

void PaymentProcessorSelectionPopup::OnStart() {
    untilDestroyed += pay->OnClick().Subscribe([this] { OnBackButton(); });
}

void PaymentProcessorSelectionPopup::OnShow(const PaymentProcessorSelectionContext& shown) {
    context = shown;
    types->SetActiveButton(int(PaymentType::Yandex));
}

void PaymentProcessorSelectionPopup::OnBackButton() {
    if (!context) return;
    // Copied, because Hide may reset the context before the purchase runs.
    std::function<void()> purchase = context->action;
    // Selected before the purchase, so the shop already knows the processor.
    PaymentChoice::Select(PaymentType(types->CurrentSelected()));
    Hide();
    purchase();
}
