#pragma once
#include <map>
#include <string>

#include "engine/flow/subscription.h"

class GameState;

// A game may be killed right after any save. So what a save says of prizes, purchases and their marks has to hold still
// until its frame is over: what changes later in it belonged to the same act, and would be lost or come again.
class WholeActs {
public:
    WholeActs();
    using Belongings = std::map<std::string, std::string>;  // bytes by kind
    static Belongings Of(const GameState& game);

private:
    static Belongings Now();
    void Compare();
    bool isInFrame = false;
    Belongings saved;
    Subscriptions untilEnd;
    Subscription saves;
};
