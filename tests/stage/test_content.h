#pragma once
#include <filesystem>

std::filesystem::path TestsFolder();  // of the checkout

// The game's content together with that of the tests, as long as this lives.
class TestContent {
public:
    TestContent();
    ~TestContent();
};
