#pragma once
#include <functional>

#include "economy/currency_flow.h"

// Sells something for gems: pays, gives, saves both at once and tells analytics. False: there are too few, and nothing
// has happened.
bool SellForGems(int gems, AnalyticsItem item, const std::function<void()>& give);
