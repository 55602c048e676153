#pragma once
#include "economy/price.h"

class ValueCard;

// What a quest pays: cash for the center the player is in, or gems. Cards make it more.
struct Reward {
    ::Currency currency{};
    int cash = 0, gems = 0;
    FIELDS(currency, cash, gems);

    bool IsCash() const { return currency == ::Currency::Cash; }
    int EffectiveCash(const ValueCard& cashCard) const;
    int EffectiveGems(const ValueCard& gemsCard) const;
    void Grant(const ValueCard& cashCard, const ValueCard& gemsCard) const;
};
