/*
 * Gives enums a table of names and values, built at compile time from the same list that declares
 * them. ENUM writes the enum and a MembersOf overload beside it; NameOf, FromName and the fmt
 * formatter find that overload through the type of their argument and search its table from the
 * front. Use the macros at namespace scope, because a MembersOf inside a class would not be found
 * this way.
 */
#pragma once
#include <concepts>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>

#include <fmt/format.h>

#include "engine/base/for_each.h"

// ENUM(RoomStage, Planned, Building = 5, Open) is an enum class whose members have names at run time:
// for content files, logs and texts. FLAGS is the same for values that are combined with |.
struct EnumMember {
    // Points into the string literal made by the macro, so it stays valid for the whole run.
    std::string_view name;
    int64_t value;
};

namespace detail {
// Swallows the "= 5" of a member, so that its value can be taken from the written list.
template <class E>
struct EnumValue {
    constexpr explicit EnumValue(E value) : value(value) {}
    // Ignores the number and returns the member itself, whose value the compiler has already
    // settled in the enum.
    constexpr const EnumValue& operator=(int64_t) const { return *this; }
    // For an initializer that names another member: outside the enum it has type E, which does not
    // turn into an integer by itself.
    constexpr const EnumValue& operator=(E) const { return *this; }
    constexpr operator int64_t() const { return static_cast<int64_t>(value); }
    E value;
};
// Cuts "Building = 5" at the first space or equals sign; a text with neither is kept whole.
constexpr std::string_view MemberName(std::string_view text) { return text.substr(0, text.find_first_of(" =")); }
}  // namespace detail

// The cast binds tighter than the assignment: `(EnumValue<RoomStage>)RoomStage::Building = 5`
// wraps the member first, then assigns 5 to the wrapper.
#define ENUM_MEMBER(Name, member) EnumMember{detail::MemberName(#member), (detail::EnumValue<Name>)Name::member},

#define ENUM(Name, ...) ENUM_OF(Name, int, __VA_ARGS__)
// The list is expanded twice, once as real enumerators and once as table entries. The parameter of
// MembersOf is unnamed since only its type matters.
#define ENUM_OF(Name, Type, ...)                                                                 \
    enum class Name : Type { __VA_ARGS__ };                                                      \
    inline std::span<const EnumMember> MembersOf(Name) {                                         \
        static constexpr EnumMember members[] = {FOR_EACH_WITH(ENUM_MEMBER, Name, __VA_ARGS__)}; \
        return members;                                                                          \
    }

// Bits are not assigned here: without initializers members count 0, 1, 2, 3, and the last would
// equal the two before it combined. The complement also sets bits that belong to no member, so
// combine it with &.
#define FLAGS(Name, ...)                                                       \
    ENUM(Name, __VA_ARGS__)                                                    \
    constexpr Name operator|(Name a, Name b) { return Name(int(a) | int(b)); } \
    constexpr Name operator&(Name a, Name b) { return Name(int(a) & int(b)); } \
    constexpr Name operator~(Name a) { return Name(~int(a)); }                 \
    constexpr bool Any(Name flags) { return int(flags) != 0; }

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
    { MembersOf(e) } -> std::same_as<std::span<const EnumMember>>;
};
template <class E>
concept NamedFlags = NamedEnum<E> && requires(E e) {
    { Any(e | e) } -> std::same_as<bool>;
};

// Empty for a value without a member.
template <NamedEnum E>
std::string_view NameOf(E value) {
    // Where two members share a value, the first one written gives the name.
    for (const EnumMember& member : MembersOf(value))
        if (member.value == static_cast<int64_t>(value)) return member.name;
    return {};
}

template <NamedEnum E>
std::optional<E> FromName(std::string_view name) {
    // E{} only selects the overload; zero need not be a member.
    for (const EnumMember& member : MembersOf(E{}))
        if (member.name == name) return static_cast<E>(member.value);
    return {};
}

template <NamedEnum E>
struct fmt::formatter<E> : fmt::formatter<std::string_view> {
    // Width and alignment, parsed by the base class, apply to names only. A value without a name,
    // such as two flags combined, is written as a bare number.
    auto format(E value, fmt::format_context& context) const {
        std::string_view name = NameOf(value);
        if (!name.empty()) return fmt::formatter<std::string_view>::format(name, context);
        return fmt::format_to(context.out(), "{}", static_cast<int64_t>(value));
    }
};
