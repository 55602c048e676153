#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/flow/subscription.h"

class GameState;
enum class CenterType : int;

// A game may be killed right after any save. So what a save says of prizes, purchases and their marks has to hold still
// until its frame is over: what changes later in it belonged to the same act, and would be lost or come again. Cash and
// rooms change all the time; there only a price on one side of the save and its goods on the other are a fault.
class WholeActs {
public:
    WholeActs();
    using Belongings = std::map<std::string, std::string>;  // bytes by kind
    static Belongings Of(const GameState& game);

private:
    struct Hospital {
        CenterType center;
        float cash;
        int gems, rooms;  // and levels of their equipment
        static std::optional<Hospital> Now();
        bool HasPaidSince(const Hospital& before) const { return cash < before.cash || gems < before.gems; }
        bool HasGrownSince(const Hospital& before) const { return rooms > before.rooms; }
    };
    static Belongings Now();
    void Compare();
    void CompareHospital();
    bool isInFrame = false;
    Belongings saved;
    std::optional<Hospital> hospitalAtFirst, savedHospital;
    Subscriptions untilEnd;
    Subscription saves;
};
