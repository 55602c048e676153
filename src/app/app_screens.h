#pragma once
#include <functional>

// What the shell shows before anybody plays. The interface fills this in at its start; tests do it for themselves.
struct AppScreens {
    static inline std::function<void(float progress, bool reset)> ShowLoading;  // 0 to 1; `reset` empties the bar first
    static inline std::function<void(std::function<void()> onRetry)> ShowNoInternet;
};
