#pragma once
#include <string>

#include "engine/base/enum.h"

// The hospital's locations: six to move through, and two that open for an event. Numbered as their dimensions.
ENUM(CenterType, Center1 = 40, Center2, Center3, Center4, Center5, Center6, Event1 = 50, Event2);

namespace CenterExtensions {
constexpr bool IsRegular(CenterType type) { return type < CenterType::Event1; }
constexpr bool IsEvent(CenterType type) { return !IsRegular(type); }
constexpr bool IsEvent2(CenterType type) { return type == CenterType::Event2; }
constexpr int EventSkinIndex(CenterType type) { return IsEvent(type) ? int(type) - 50 : 999; }

constexpr std::string_view ToAnalytics(CenterType type) {
    return type == CenterType::Event1   ? "rusty_wastelands"
           : type == CenterType::Event2 ? "dark_mesa"
                                        : "general_center";
}
constexpr int OrdinalNumber(CenterType type) { return int(type) - 39; }  // 1 for the first
// The part of the catalog that the center needs: "c2", "e1"; none for the first, which comes with the program.
std::string ContentLabel(CenterType type);
}  // namespace CenterExtensions
