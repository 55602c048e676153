#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum.h"

std::string StringsFrom00To59(int index);                           // "07", for clocks
std::string_view SubstringBefore(std::string_view text, char end);  // the whole text without such an end
std::string LowerCase(std::string_view text);                       // Latin letters

std::string ToStringBase64(std::string_view bytes);
std::string ToBytesArrayFromStringBase64(std::string_view text);  // throws when it is none

// Every value of the enumeration, ascending.
template <NamedEnum E>
std::vector<E> GetEnumValues() {
    std::vector<E> values;
    for (const EnumMember& member : MembersOf(E())) values.push_back(E(member.value));
    std::sort(values.begin(), values.end());
    return values;
}
