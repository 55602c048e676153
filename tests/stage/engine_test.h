#pragma once
#include <string>
#include <vector>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "stage/temporary_folder.h"

// A fresh frame loop, an empty scene and an empty data folder for each test; the same chance, English, no network, no
// sound. Whatever logs an error fails its test, unless the test takes the errors it provoked with `TakeErrors`.
class EngineTest : public testing::Test {
protected:
    EngineTest();
    ~EngineTest() override;

    void RunFrames(int count, double seconds = 1.0 / 60);
    void RunSeconds(double seconds, double frame = 1.0 / 60);  // whole frames
    std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }

private:
    TemporaryFolder data;
    std::vector<std::string> errors;
    Log::Listener before;
};
