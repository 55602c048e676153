#pragma once
#include <algorithm>
#include <vector>

#include "core/serialization/type_alias.h"
#include "engine/base/error.h"

// A map from type alias to T in two arrays sorted by alias. Entries are added or replaced, never removed.
template <class T>
class TypeAliasCollection {
public:
    explicit TypeAliasCollection(int capacity = 0) : capacity(capacity) {}

    // The index of the alias, or the complement (~) of the index at which it would stand.
    int BinarySearch(TypeAlias alias) const {
        int low = 0, high = Size() - 1;
        while (low <= high) {
            int middle = (low + high) / 2;
            if (typeAliases[middle] == alias) return middle;
            if (typeAliases[middle] < alias) low = middle + 1;
            else high = middle - 1;
        }
        return ~low;
    }
    bool HasElement(TypeAlias alias) const { return BinarySearch(alias) >= 0; }
    // Null when absent; good until the next addition.
    const T* Get(TypeAlias alias) const {
        int index = BinarySearch(alias);
        return index >= 0 ? &elements[index] : nullptr;
    }

    void Add(TypeAlias alias, T element) {
        int index = BinarySearch(alias);
        if (index >= 0) throw Error("There is a {} already. Replace it with AddOrReplace.", alias);
        InsertAtIndex(alias, std::move(element), ~index);
    }
    void AddOrReplace(TypeAlias alias, T element) {
        int index = BinarySearch(alias);
        if (index < 0) InsertAtIndex(alias, std::move(element), ~index);
        else elements[index] = std::move(element);
    }
    void InsertAtIndex(TypeAlias alias, T element, int index) {
        EnsureCapacity(Size() + 1);
        typeAliases.insert(typeAliases.begin() + index, alias);
        elements.insert(elements.begin() + index, std::move(element));
    }

    // The call may add entries: the walk goes on by index, up to the size of that moment.
    template <class Action>
    void ForEach(Action&& action) const {
        for (int i = 0; i < Size(); i++) action(typeAliases[i], T(elements[i]));
    }

    int Size() const { return int(typeAliases.size()); }
    // Saves name the capacity, so it follows fixed steps whatever the arrays do.
    int Capacity() const { return capacity; }
    void EnsureCapacity(int min) {
        if (capacity < min) capacity = std::max(capacity ? capacity * 2 : 4, min);
    }

private:
    std::vector<TypeAlias> typeAliases;
    std::vector<T> elements;
    int capacity;
};
