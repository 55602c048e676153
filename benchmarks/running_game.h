#pragma once
#include <filesystem>
#include <vector>

// The whole program, off screen, in a new game of its own with the HUD open.
class RunningGame {
public:
    explicit RunningGame(std::vector<std::filesystem::path> content = {"content", "tests/content"}, bool isSeen = true);
    ~RunningGame();
};
