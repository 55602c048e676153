/*
 * Checks that Tell reaches a running instance in the same data folder, and reports false for
 * another folder, after Ignore and after the instance's end.
 */
#include "engine/system/second_start.h"

#include <future>

#include "engine/system/files.h"
#include "stage/temporary_folder.h"

#include <gtest/gtest.h>

TEST(SecondStart, TellsTheGameThatRunsInTheSameFolder) {
    TemporaryFolder folder;
    std::filesystem::path before = DataFolder();
    SetDataFolder(folder / "one");
    EXPECT_FALSE(SecondStart::Tell()) << "nobody is there";
    {
        std::promise<void> heard;
        SecondStart running([&] { heard.set_value(); });
        EXPECT_TRUE(SecondStart::Tell());
        // Waits without a limit, since the callback need not have run when Tell returns.
        heard.get_future().wait();
        SetDataFolder(folder / "another");
        EXPECT_FALSE(SecondStart::Tell());
        SetDataFolder(folder / "one");
        SecondStart::Ignore();
        EXPECT_FALSE(SecondStart::Tell()) << "it is closing";
    }
    EXPECT_FALSE(SecondStart::Tell()) << "it has ended";
    SetDataFolder(before);
}
