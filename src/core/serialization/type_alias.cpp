/*
 * Builds the table of alias names and numbers from the list that also defines the enum.
 */
#include "core/serialization/type_alias.h"

std::span<const EnumMember> MembersOf(TypeAlias) {
    static constexpr EnumMember members[] = {
#define ALIAS(name, number) {#name, number},
#include "core/serialization/type_aliases.inc"
#undef ALIAS
    };
    return members;
}
