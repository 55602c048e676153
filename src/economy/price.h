#pragma once
#include <compare>

#include "engine/base/enum.h"
#include "engine/base/fields.h"

ENUM(Currency, Cash = 0, Gems = 10);

// A price. Every cash price sorts before every gems price, then the lower one comes first.
struct CostInfo {
    ::Currency currency{};
    int cost = 0;
    FIELDS(currency, cost);
    auto operator<=>(const CostInfo&) const = default;

    static CostInfo Cash(int cost) { return {::Currency::Cash, cost}; }
    static CostInfo Gems(int cost) { return {::Currency::Gems, cost}; }
};

// Pays from the right purse: cash from that of the center the player is in, gems from that of the game.
namespace PlayerResources {
bool CanSpendCost(const CostInfo& price);
[[nodiscard]] bool TrySpendCost(const CostInfo& price);  // false: nothing was paid
}  // namespace PlayerResources
