/*
 * Checks the file functions on real folders: contents come back byte for byte, failures throw an
 * error that names the reason, and an interrupted write leaves a whole file. The number of
 * directory entries is compared too, because a leftover helper file would not show in the
 * contents.
 */
#include "engine/system/files.h"

#include <csignal>

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/error.h"
#include "stage/temporary_folder.h"

namespace fs = std::filesystem;

TEST(Files, HoldWhatWasWritten) {
    // The length is given because the text contains a zero byte, at which a plain literal would
    // end.
    std::string bytes("a\0b\n\xFF", 5);
    auto meanwhile = [](const fs::path& file, std::string_view text) {
        WriteFileMeanwhile(file, std::string(text)).get();
    };
    // The plus turns the lambda into a function pointer, so the three writers share one type.
    for (auto write : {WriteFile, WriteFileQuickly, +meanwhile}) {
        TemporaryFolder folder;
        write(folder / "deep/down/file", bytes);
        EXPECT_EQ(ReadFile(folder / "deep/down/file"), bytes);
        write(folder / "deep/down/file", "");
        EXPECT_EQ(ReadFile(folder / "deep/down/file"), "");
        EXPECT_EQ(std::distance(fs::directory_iterator(folder / "deep/down"), {}), 1) << "nothing else is left behind";
    }
}

TEST(Files, FailuresSayWhatAndWhyAndLeaveTheOldFile) {
    TemporaryFolder folder;
    auto message = [](auto&& call) -> std::string {
        try {
            call();
        } catch (const Error& error) {
            return error.what();
        }
        // Without an error the message is empty, which fails the checks for a reason.
        return "";
    };
    EXPECT_THAT(message([&] { ReadFile(folder / "none"); }), testing::HasSubstr("none can't be read: No such file"));
    EXPECT_THAT(message([&] { FlushFile(folder / "none"); }), testing::HasSubstr("No such file")) << "money is lost";

    fs::create_directories(folder / "taken/by a folder");
    EXPECT_THAT(message([&] { WriteFile(folder / "taken", "new"); }), testing::HasSubstr("Is a directory"));
    WriteFile(folder / "file", "old");
    EXPECT_THAT(message([&] { WriteFile(folder / "file/below", "new"); }), testing::HasSubstr("Not a directory"));
    EXPECT_EQ(ReadFile(folder / "file"), "old");
    EXPECT_EQ(std::distance(fs::directory_iterator(folder / ""), {}), 2);
}

TEST(Files, AKilledWriterLeavesTheOldBytesOrTheNewOnes) {
    TemporaryFolder folder;
    fs::path file = folder / "Autosave.sve";
    // Length and letter both differ, so a shortened or mixed file equals neither version.
    const std::string versions[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
    WriteFile(file, versions[0]);
    for (int run = 0; run < 40; run++) {
        pid_t writer = fork();
        if (writer == 0)
            for (int i = 0;; i++) WriteFile(file, versions[i % 2]);
        // The pause varies from 0.5 to about 4.5 ms, so the kill hits the writer at different
        // points of its work.
        usleep(useconds_t(500 + run * 137 % 4000));
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        std::string found = ReadFile(file);
        ASSERT_TRUE(found == versions[0] || found == versions[1]) << found.size() << " bytes in run " << run;
    }
    // A killed writer may leave a helper file behind, but not one with the ending of a save.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder / ""))
        EXPECT_TRUE(entry.path() == file || entry.path().extension() != ".sve") << "would be listed as a save";
}

TEST(Files, TheDataFolderBelongsToOneRunningGame) {
    TemporaryFolder folder;
    fs::path before = DataFolder();
    SetDataFolder(folder / "new");
    EXPECT_TRUE(ClaimDataFolder());
    EXPECT_FALSE(ClaimDataFolder());
    SetDataFolder(before);
}
