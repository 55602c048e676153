#pragma once
#include <cstdint>
#include <string_view>

// Turns a name into the number by which saves, pools and animations know it. It never changes: it is in every save.
constexpr int32_t NameHash(std::string_view name) {
    uint32_t even = 5381, odd = 5381;
    for (size_t i = 0; i < name.size(); i++) {
        uint32_t& half = i % 2 ? odd : even;
        half = (half * 33) ^ static_cast<unsigned char>(name[i]);
    }
    return static_cast<int32_t>(even + odd * 1566083941u);
}

// A field that is written as a name and kept as its hash.
struct NameId {
    int32_t value = 0;
    constexpr operator int32_t() const { return value; }
};
