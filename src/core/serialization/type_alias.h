#pragma once
#include <concepts>
#include <cstdint>

#include "engine/base/enum.h"

// Not an ENUM: 288 members in a header that everybody includes would cost each file half a second.
enum class TypeAlias : uint16_t {
#define ALIAS(name, number) name = number,
#include "core/serialization/type_aliases.inc"
#undef ALIAS
};
std::span<const EnumMember> MembersOf(TypeAlias);

// Inside a class, in its public part: TYPE_ALIAS(Wallet); is its number in saves.
#define TYPE_ALIAS(name)                                         \
    static constexpr ::TypeAlias ClassAlias = ::TypeAlias::name; \
    ::TypeAlias TypeAlias() const { return ClassAlias; }

// Holds for the class that names the number, not for those derived from it.
template <class T>
concept HasTypeAlias = requires { T::ClassAlias; } && std::same_as<decltype(&T::TypeAlias), TypeAlias (T::*)() const>;
