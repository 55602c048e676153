#pragma once
#include <algorithm>

#include "engine/base/random.h"

// Chance that keeps its word: of `no` + `yes` draws exactly `yes` are one, in any order. Then it is filled anew.
struct ShuffleBag {
    int no = 0, yes = 0;  // still in it

    bool Draw(int allNo, int allYes) {
        auto isWithin = [](int left, int all) { return left >= 0 && left <= all; };  // or others decide on the odds now
        if (!isWithin(no, allNo) || !isWithin(yes, allYes) || no + yes == 0)
            no = std::max(allNo, 0), yes = std::max(allYes, 0);
        if (no + yes == 0) return false;
        bool isYes = Chance().Int(0, no + yes) >= no;
        (isYes ? yes : no)--;
        return isYes;
    }
};
