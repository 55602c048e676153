/*
 * Each change is made to the items first, then to the count, and `added` or `removed` speaks last,
 * so whoever listens finds the list already changed.
 */
#pragma once
#include <algorithm>
#include <vector>

#include "engine/flow/observable.h"

// An ordered list that tells what comes and goes. `Clear` reports only the count: nothing in it was used up.
template <class T>
class ReactiveList {
public:
    void Add(T item) {
        items.push_back(item);
        count = int(items.size());
        // Says its own copy, since a listener to the count may have changed the list by now.
        added.Publish(item);
    }
    void Remove(const T& item) {
        auto found = std::find(items.begin(), items.end(), item);
        if (found == items.end()) return;
        // Taken out before erasing: `item` may refer into this very list and would then name
        // another element.
        T gone = std::move(*found);
        items.erase(found);
        count = int(items.size());
        removed.Publish(gone);
    }
    void Clear() {
        items.clear();
        count = 0;
    }
    const Reactive<int>& Count() const { return count; }
    Observable<T> OnAdd() const { return added; }
    Observable<T> OnRemove() const { return removed; }

    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    const T& operator[](size_t index) const { return items.at(index); }

private:
    std::vector<T> items;
    Reactive<int> count{0};
    Subject<T> added, removed;
};
