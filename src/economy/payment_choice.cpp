/*
 * Remembers in the preferences whether a player may choose a payment processor and which one he
 * took, and puts that question before a purchase.
 */
#include "economy/payment_choice.h"

#include "core/library/services_registry.h"
#include "engine/system/preferences.h"
#include "ui/ui_manager.h"

static constexpr const char* selected = "SelectedPaymentProcessor";
static constexpr const char* eligible = "ShouldPickPaymentProcessor";

bool PaymentChoice::IsEligibleToAsk() { return Preference<int>(eligible) == 1; }
void PaymentChoice::MarkAsEligible() {
    if (!IsEligibleToAsk()) SetPreference(eligible, 1);
}

bool PaymentChoice::HasChoice() {
    const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>();
    return IsEligibleToAsk() && shop && shop->TakesCards();
}

PaymentType PaymentChoice::SelectedPaymentType() { return PaymentType(Preference<int>(selected).value_or(0)); }

void PaymentChoice::Select(PaymentType type) {
    SetPreference(selected, int(type));
    if (const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>()) shop->SetPaymentProcessor(type);
}

void PaymentChoice::TryAsk(std::function<void()> purchase) {
    // A stored answer of 0 still counts as one, since only the presence of the preference is
    // tested. Without an answer the purchase is not run here but travels in the popup's context.
    if (!HasChoice() || Preference<int>(selected)) return purchase();
    UiCommand::FromType(UiElementType::PaymentProcessorSelectionPopup, PaymentProcessorSelectionContext{purchase})
        ->Force()
        ->EnqueueCommand();
}
