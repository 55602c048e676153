#pragma once
#include <functional>

#include "services/purchasing.h"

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
