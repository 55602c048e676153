#pragma once

// The game's content together with that of the tests, as long as this lives.
class TestContent {
public:
    TestContent();
    ~TestContent();
};
