/*
 * Turns one spending of currency into analytics parameters: the shared ones first, then the item,
 * the price and the item's extra values.
 */
#include "economy/currency_flow.h"

#include <fmt/format.h>

void CurrencySpentEvent::FillParameters(IEventParameters& parameters) const {
    QelAnalytics::AppendGlobalParameters(parameters);
    parameters.Add("type", "currency_spent");
    parameters.Add("action_ID", item.actionID);
    parameters.Add("item_ID", item.id);
    parameters.Add("currency_ID", NameOf(price.currency));
    parameters.Add("currency_amount", price.cost);
    // The increment comes before the number is used, so names start at 1: two strings become
    // additional_param_str_1 and additional_param_str_2.
    int number = 0;
    for (const std::string& value : item.stringParams)
        parameters.Add(fmt::format("additional_param_str_{}", ++number), value);
    number = 0;
    for (int value : item.intParams) parameters.Add(fmt::format("additional_param_int_{}", ++number), value);
}
