#pragma once

// What the interface over the hospital begins with.
namespace GameViewMode {
constexpr int Default = 0;
constexpr int Hidden = 1;         // a lesson shows one panel after the other
constexpr int ResourcesOnly = 2;  // behind the greeting of a player who comes back
}  // namespace GameViewMode
