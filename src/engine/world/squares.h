#pragma once
#include <algorithm>
#include <array>
#include <vector>

#include "engine/base/math.h"

// Many things by the square of ground on which each lies, so that a question about a place looks only around it.
template <class T, int side = 8>
class Squares {
public:
    void Clear() {
        for (auto& list : lists) list.clear();  // the memory stays
    }
    void Add(vec3 at, T thing) {
        ivec2 square = Of(at);
        ListOf(square).push_back({square, std::move(thing)});
    }
    // The one that lies at the same place as when it was added.
    template <class Which>
    void Remove(vec3 at, const Which& isIt) {
        std::vector<Entry>& list = ListOf(Of(at));
        auto found = std::ranges::find_if(list, [&](const Entry& entry) { return isIt(entry.thing); });
        if (found == list.end()) return;
        if (&*found != &list.back()) *found = std::move(list.back());
        list.pop_back();
    }
    // Into all squares that the ground between two corners touches.
    void AddBetween(vec3 low, vec3 high, const T& thing) {
        ivec2 from = Of(low), to = Of(high);
        for (int x = from.x; x <= to.x; x++)
            for (int z = from.y; z <= to.y; z++) ListOf({x, z}).push_back({{x, z}, thing});
    }
    // Those in all squares that the ground between two corners touches.
    template <class Visit>
    void EachBetween(vec3 low, vec3 high, const Visit& visit) const {
        AnyBetween(low, high, [&](const T& thing) { return visit(thing), false; });
    }
    template <class Test>
    bool AnyBetween(vec3 low, vec3 high, const Test& test) const {
        ivec2 from = Of(low), to = Of(high);
        for (int x = from.x; x <= to.x; x++)
            for (int z = from.y; z <= to.y; z++)
                for (const Entry& entry : const_cast<Squares*>(this)->ListOf({x, z}))
                    if (entry.square == ivec2(x, z) && test(entry.thing)) return true;
        return false;
    }

private:
    struct Entry {
        ivec2 square;
        T thing;
    };
    static ivec2 Of(vec3 at) { return ivec2(glm::floor(vec2(at.x, at.z) / float(side))); }
    std::vector<Entry>& ListOf(ivec2 square) {
        return lists[(size_t(square.x) * 73856093 ^ size_t(square.y) * 19349663) % lists.size()];
    }
    std::array<std::vector<Entry>, 1024> lists;  // far squares may share one
};
