/*
 * Tests how saves are written, checked, copied and recovered when files are damaged or the disk
 * refuses them. `Play` starts a game and saves it with a number of gems, and that number later
 * tells which save was loaded. A start copies a readable autosave to the backup, so some tests
 * need two starts before both files exist. Tests that concern the disk alone switch the cloud off,
 * since it could supply the game instead.
 */
#include "app/saves/save_files.h"

#include <unistd.h>

#include "app/game_test.h"
#include "core/core_test.h"
#include "core/localization/localization.h"
#include "economy/money.h"
#include "engine/system/files.h"
#include "modules/resource_modules.h"
#include "services/cloud_saves.h"
#include "stage/test_content.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

namespace fs = std::filesystem;

struct _XDisplay;
// Declared by hand in place of Xlib's header, so it must match the library's signature. It
// installs a handler and returns the one that was there before.
extern "C" int (*XSetIOErrorHandler(int (*)(_XDisplay*)))(_XDisplay*);

namespace {

class SaveFilesTest : public GameTest {
protected:
    void Play(int gems) {
        Start();
        ASSERT_TRUE(EntersGame());
        SaveWith(gems);
    }
    // The file must be longer than 30 bytes, because the size is unsigned and would wrap round.
    static void Truncate(std::string_view save) { fs::resize_file(SavePath(save), fs::file_size(SavePath(save)) - 30); }
    // A folder that is not empty can't be replaced by a file.
    static void BlockAutosave() {
        fs::remove(SavePath());
        fs::create_directories(SavePath() / "in the way");
    }
};

TEST_F(SaveFilesTest, TheHeadTellsWhatASaveIs) {
    webTime = Date(2024, 1, 1);
    Play(50);
    std::string save = ReadFile(SavePath());
    auto bytes = [&](size_t from, size_t count) {
        std::string text;
        for (char byte : save.substr(from, count)) text += fmt::format("{:02x} ", uint8_t(byte));
        return text;
    };
    // Numbers stand with the lowest byte first: 1c 57 is 0x571c, or 22300. That is version 2.23.0,
    // whose parts follow below as 02 17 00, with 0x17 for 23.
    EXPECT_EQ(bytes(0, 12), "ef 03 01 00 00 00 1c 57 00 00 e9 03 ");      // 1007, 1, 22300, 1001
    EXPECT_EQ(bytes(16, 10), "14 00 ee 03 14 05 88 13 bf 0b ");           // `AppTemp`, 5 of 20 components, 3007
    EXPECT_EQ(bytes(26, 13), "8b 13 01 00 00 00 90 13 02 17 00 92 13 ");  // version 2.23.0, then the date
    EXPECT_EQ(bytes(47, 2) + bytes(57, 4),
              "9d 13 "
              "f2 03 e8 03 ");  // play time; 1010, 1000
}

TEST_F(SaveFilesTest, WhatCanNotBeReadIsNeverLost) {
    Play(50);
    Start();
    ASSERT_TRUE(EntersGame());
    CloudSavesManager::Service().opening.works = false;
    Truncate("autosave");
    Truncate("backup");
    std::string backup = ReadFile(SavePath("backup"));
    for (int i = 0; i < 2; i++) {  // the first start begins a new game, the second copies it to the backup
        Start();
        if (i == 0) {
            ASSERT_TRUE(RunUntil([&] { return Sees("New game"); }));
            RunSeconds(1);
            Tap("New game");
        }
        ASSERT_TRUE(EntersGame());
        SaveWith(20 + i);
    }
    // The second start needed the place for its own copy, so the damaged backup must have been
    // moved aside, not overwritten.
    EXPECT_EQ(ReadFile(SavePath("backup").string() + ".1.unreadable"), backup);
}

TEST_F(SaveFilesTest, EveryTurnedBitIsFound) {
    Play(50);
    const std::string save = ReadFile(SavePath()), content(SaveFiles::ContentOf(save));
    for (size_t bit = 0; bit < save.size() * 8; bit++) {
        std::string damaged = save;
        damaged[bit / 8] ^= char(1 << bit % 8);
        // The eight bytes behind the content mark a save as signed. With a bit turned there it
        // passes for an old one without a checksum, so `ContentOf` lets it through and `SaveMeta`
        // has to refuse it.
        bool inMark = bit / 8 >= content.size() && bit / 8 < content.size() + 8;  // as if it had no checksum
        if (inMark) EXPECT_THROW(SaveMeta{damaged}, SerializationError) << bit;
        else EXPECT_THROW(SaveFiles::ContentOf(damaged), SerializationError) << bit;
    }
}

TEST_F(SaveFilesTest, WhatStandsBehindTheEndIsNotCopiedOn) {
    CloudSavesManager::Service().signingIn.works = false;
    Play(50);
    const std::string save = ReadFile(SavePath());
    const std::string old = ReadFile(TestsFolder() / "app/saves/games/2.17.1/NewGame.sve");  // without a checksum
    for (const std::string& start : {save, old}) {
        WriteFile(SavePath(), start + "and something else");
        Start();
        ASSERT_TRUE(EntersGame());
        // The added text must be gone from the backup. An old save also gets a checksum on the
        // way, so its copy is the signed form.
        EXPECT_EQ(ReadFile(SavePath("backup")), start == old ? SaveFiles::Sign(old) : save);
    }
}

TEST_F(SaveFilesTest, ACopyIsWholeAlsoWhenTheFileHasGrownSinceItWasRead) {
    Play(50);
    const std::string save = ReadFile(SavePath());
    SaveMeta loaded(save, SavePath());
    ASSERT_FALSE(loaded.ReadSaveData().error);
    // Signed again, since the old checksum does not fit the longer content.
    const std::string longer = SaveFiles::Sign(std::string(SaveFiles::ContentOf(save)) + "and more");
    WriteFile(SavePath(), longer);
    EXPECT_EQ(loaded.Bytes(), longer);
}

TEST_F(SaveFilesTest, AGameThatCanNotBeWrittenGoesOn) {
    CloudSavesManager::Service().opening.works = false;
    Play(50);
    BlockAutosave();
    SaveWith(60);
    RunSeconds(1);
    EXPECT_TRUE(Sees("That did not work"));
    Keep("NotSaved");
    Tap("Continue");
    RunSeconds(20, 0.1);
    EXPECT_FALSE(Sees("That did not work"));  // said once

    SaveWith(70);
    Loop::SetFocus(false);
    Loop::PassRealTime(121);
    Loop::SetFocus(true);  // loads the save again: the one that is on no disk
    ASSERT_FALSE(IsInGame());
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 70);

    SaveWith(80);
    // Takes away the folder that was in the way. Nothing calls `SaveWith` after this, so the game
    // itself must try again within the 16 seconds.
    fs::remove_all(SavePath());
    RunSeconds(16, 0.1);
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 80);
}

TEST_F(SaveFilesTest, ADiskThatIsFullAtTheStartKeepsNobodyOut) {
    Play(50);
    // New content goes first to a file with the process id in its name, and a folder of that name
    // makes the writing fail.
    for (const fs::path& file : {SavePath("backup"), DataFolder() / "userData.dat"})
        fs::create_directories(fmt::format("{}.{}.new", file.string(), getpid()));  // in the way of what is written
    Start();
    EXPECT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 50);
}

TEST_F(SaveFilesTest, WhatNoDiskTakesIsInTheCloud) {
    Play(50);
    BlockAutosave();
    SaveWith(60);
    RunSeconds(60, 0.1);
    // With the local files gone, the 60 gems can come only from the cloud.
    fs::remove_all(SavePath().parent_path());
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 60);
}

TEST_F(SaveFilesTest, ClosingARoomSaves) {
    Play(50);
    UiManager::Instance()->ShowUiElement(UiElementType::ModuleBuiltGeneric, Ref(Game::CurrentCenter->Energy()));
    RunSeconds(1);
    // Removed while the window is open, so a file found later must have been written on closing.
    fs::remove(SavePath());
    Back();
    RunSeconds(1);
    EXPECT_TRUE(fs::exists(SavePath()));
}

TEST_F(SaveFilesTest, LeavingAGameThatCanNotBeWrittenAsksFirst) {
    CloudSavesManager::Service().opening.works = false;
    Play(50);
    BlockAutosave();
    std::string warning = Localization::Localize("{quit.unsaved}");
    // Setting null is just a way to get hold of the game's own handler, which is put back below.
    // `EXPECT_EXIT` calls it in a child process, so the exit with code 1 does not end the tests.
    auto leave = XSetIOErrorHandler(nullptr);
    EXPECT_EXIT(leave(nullptr), testing::ExitedWithCode(1), "") << "his display is gone, and nobody can be asked";
    XSetIOErrorHandler(leave);
    Loop::RequestClose();
    RunSeconds(1);
    EXPECT_FALSE(Loop::Quitting());
    Keep("Leaving unsaved");
    EXPECT_TRUE(Sees(warning));
    Tap("Stay");
    RunSeconds(1);

    Back();
    RunSeconds(1);
    EXPECT_TRUE(Sees(warning));
    Tap("Leave");
    EXPECT_TRUE(RunUntil(Loop::Quitting, 5));
}

}  // namespace
