/*
 * Describes one spending for analytics; the event holds price and item by value, so the objects it
 * was made from may go.
 */
#pragma once
#include <vector>

#include "economy/price.h"
#include "services/analytics.h"

// What money was spent on, as analytics name it.
struct AnalyticsItem {
    std::string actionID, id;
    // Order matters in both lists: a value's place becomes the number in its parameter name.
    std::vector<std::string> stringParams;
    std::vector<int> intParams;
};

struct CurrencySpentEvent final : IAnalyticsEvent {
    CurrencySpentEvent(CostInfo price, AnalyticsItem item) : price(price), item(std::move(item)) {}
    std::string ID() const override { return "game_currency_flow"; }
    void FillParameters(IEventParameters& parameters) const override;

private:
    CostInfo price;
    AnalyticsItem item;
};
