#pragma once
#include <string>

#include "engine/base/enum.h"

ENUM(StoreTab, Combos, IdleManagers, FinancialManagers, Chests, Skins, Gems);

ENUM(ItemSourceID, Unknown, Store, EventUI);  // where a player found something

// Where the store opens.
struct StoreShowContext {
    StoreTab storeTab{};
    std::string storeElementId = {};  // instead of a tab; once it is gone, the first tab
    static StoreShowContext Tab(StoreTab tab) { return {tab}; }
    static StoreShowContext Element(std::string id) { return {StoreTab::Combos, std::move(id)}; }
};
