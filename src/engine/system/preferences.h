#pragma once
#include <optional>
#include <string>
#include <string_view>

// Small values that belong to this machine and not to a saved game: switches, the language, unfinished purchases.
// T is int, float or std::string; none when the key is missing or holds something else.
template <class T>
std::optional<T> Preference(std::string_view key);

// On disk when the call returns; throws, and changes nothing, when that fails.
void SetPreference(std::string_view key, int value);
void SetPreference(std::string_view key, float value);
void SetPreference(std::string_view key, std::string_view value);
void RemovePreference(std::string_view key);
