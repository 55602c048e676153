#pragma once
#include <algorithm>
#include <vector>

#include "engine/base/object.h"

// The behaviours of one class that are on, in the order in which they were switched on.
// While they are called others may come and go: whoever is gone is skipped, whoever is new waits for the next round.
template <class T>
class RunningList {
public:
    void Add(T& one) { all.emplace_back(one); }
    void Remove(T& one) {
        auto found = std::find_if(all.begin(), all.end(), [&](const Ref<T>& other) { return other.Get() == &one; });
        if (found == all.end()) return;
        if (!calling) all.erase(found);
        else *found = nullptr;
    }
    template <class Call>
    void Each(const Call& call) {
        calling++;
        for (size_t i = 0, count = all.size(); i < count; i++)
            if (Ref<T> one = all[i]) call(*one);
        if (--calling == 0) std::erase(all, nullptr);
    }
    bool Empty() const { return all.empty(); }

private:
    std::vector<Ref<T>> all;
    int calling = 0;
};
