/*
 * Carries the tab at which the store opens; StoreLongread uses its number as the tab's index, so
 * the order counts.
 */
#pragma once
#include "engine/base/enum.h"

ENUM(StoreTab, Combos, IdleManagers, FinancialManagers, Chests, Skins, Gems);

// Where the store opens.
struct StoreShowContext {
    StoreTab storeTab{};
    static StoreShowContext Tab(StoreTab tab) { return {tab}; }
};
