#include "stage/engine_test.h"

#include <cmath>

EngineTest::EngineTest() {
    before = Log::SetListener([this](LogLevel level, std::string_view text) {
        if (level == LogLevel::Error) errors.emplace_back(text);
    });
    Loop::Start();
}

EngineTest::~EngineTest() {
    Loop::Stop();
    Log::SetListener(before);
    for (const std::string& error : errors) ADD_FAILURE() << "Logged: " << error;
}

void EngineTest::RunFrames(int count, double seconds) {
    for (int i = 0; i < count; i++) Loop::Frame(seconds);
}

void EngineTest::RunSeconds(double seconds, double frame) { RunFrames(int(std::lround(seconds / frame)), frame); }
