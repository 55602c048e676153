#pragma once
#include <filesystem>
#include <vector>

// The whole program, off screen, with the HUD open: in a new game of its own, or in a copy of a saved one.
class RunningGame {
public:
    explicit RunningGame(std::vector<std::filesystem::path> content = {"content", "tests/content"}, bool isSeen = true,
                         const std::filesystem::path& save = {});
    ~RunningGame();
};
