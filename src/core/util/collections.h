#pragma once
#include <algorithm>
#include <limits>
#include <vector>

#include "engine/base/random.h"

// Picks from lists. What players get depends on these rules, down to each comparison.
// Where there is nothing to pick, the result is a new element: none, or zero.

template <class List>
using ValueOf = typename List::value_type;

template <class List>
ValueOf<List> RandomElement(const List& list) {
    if (list.empty()) return {};
    return list[Chance().Int(0, int(list.size()))];
}

// The first that fits, from a random place on and around.
template <class List, class Condition>
ValueOf<List> RandomElement(const List& list, Condition&& fits) {
    size_t start = Chance().Int(0, int(list.size()));
    for (size_t i = 0; i < list.size(); i++) {
        const auto& element = list[(start + i) % list.size()];
        if (fits(element)) return element;
    }
    return {};
}

// Each with a chance in proportion to its weight. A negative weight, or none at all, and nothing is picked.
template <class List, class Weight>
ValueOf<List> RandomElementByWeight(const List& list, Weight&& weightOf) {
    std::vector<float> sums;  // the weights up to each element
    float total = 0;
    for (const auto& element : list) {
        float weight = weightOf(element);
        if (weight < 0) return {};
        sums.push_back(total += weight);
    }
    if (!(total > 0)) return {};
    float random = Chance().Float(0, total);
    for (size_t i = 0; i < list.size(); i++)
        if (sums[i] >= random) return list[i];
    return {};
}

// All elements, from a random one on and around.
template <class List>
std::vector<ValueOf<List>> IterateFromRandomIndex(const List& list) {
    std::vector<ValueOf<List>> all(list.begin(), list.end());
    std::rotate(all.begin(), all.begin() + Chance().Int(0, int(all.size())), all.end());
    return all;
}

template <class List>
void Shuffle(List& list) {
    for (int left = int(list.size()); left > 1; left--) std::swap(list[left - 1], list[Chance().Int(0, left)]);
}

// The one after the first `current`, and around the end; the first when `current` is not there.
template <class List>
ValueOf<List> NextOrFirst(const List& list, const ValueOf<List>& current) {
    if (list.empty()) return {};
    auto found = std::find(list.begin(), list.end(), current);
    if (found == list.end() || ++found == list.end()) return list.front();
    return *found;
}

// The first with the smallest value. A value that is no finite number is never chosen.
template <class List, class Value>
ValueOf<List> SelectMin(const List& list, Value&& valueOf) {
    ValueOf<List> best{};
    float min = std::numeric_limits<float>::max();
    for (const auto& element : list) {
        float value = valueOf(element);
        if (!(value < min)) continue;
        best = element;
        min = value;
    }
    return best;
}
