/*
 * Starts the log three times in one process and checks that the current file and one older file
 * remain, with the oldest start dropped.
 */
#include "engine/system/log_file.h"

#include "engine/base/log.h"
#include "engine/system/files.h"
#include "stage/engine_test.h"

using testing::HasSubstr;
using testing::Not;

TEST(LogFileTest, KeepsThisStartAndTheLast) {
    // The process number keeps test runs at the same time out of each other's folder.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("wk-log-{}", getpid());
    for (const char* start : {"one", "two", "three"}) {
        KeepLogIn(folder / "Wardkeeper.log");
        Log::Info("This is start {}", start);
    }
    EXPECT_THAT(ReadFile(folder / "Wardkeeper.log"), AllOf(HasSubstr("start three"), Not(HasSubstr("start two"))));
    EXPECT_THAT(ReadFile(folder / "Wardkeeper.1.log"), AllOf(HasSubstr("start two"), Not(HasSubstr("start one"))));
    std::filesystem::remove_all(folder);
}
