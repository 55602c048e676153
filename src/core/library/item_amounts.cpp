/*
 * Turns a designer's reward into an item and an amount, grants it and reports counted items.
 */
#include "core/library/item_amounts.h"

#include "core/library/messengers.h"
#include "engine/base/random.h"

namespace Utilities {

// Int leaves out its upper bound, so 5 to 10 is drawn as Int(5, 11).
int AmountData::GetValue() const { return mode == AmountMode::Fixed ? value : Chance().Int(minValue, maxValue + 1); }

std::string AmountData::DisplayedValue() const {
    return mode == AmountMode::Fixed ? fmt::format("{}", value) : fmt::format("{}-{}", minValue, maxValue);
}

// Members are initialized in declared order, so `item` uses `from` before `blueprint` moves it
// away.
ItemInstanceData::ItemInstanceData(Blueprint from, AmountData amount)
    : item(from.Config()->Generate<IItem>()), amount(amount), blueprint(std::move(from)) {}

void ItemInstanceData::Grant() const {
    // Drawn once, so that the item and the message get the same number.
    int granted = amount.GetValue();
    item->Grant(granted);
    if (Ref<IAnalyticsItem> counted = As<IAnalyticsItem>(item))
        GlobalMessenger<ItemAmountChangedMessage>::Send({counted, granted});
}

}  // namespace Utilities
