#pragma once
#include <optional>
#include <string>
#include <string_view>

// Small values that belong to this machine and not to a saved game: switches, the language, unfinished purchases.
// T is int, float or std::string; none when the key is missing or holds something else.
template <class T>
std::optional<T> Preference(std::string_view key);

// True: it is on disk. Else it holds for this run, and the next change tries again.
bool SetPreference(std::string_view key, int value);
bool SetPreference(std::string_view key, float value);
bool SetPreference(std::string_view key, std::string_view value);
bool RemovePreference(std::string_view key);
