/*
 * Checks that preferences survive a restart, a damaged file and a folder that can't be written.
 * Values are held in memory once read, so a test that wants to see what is on disk calls Restart
 * first.
 */
#include "engine/system/preferences.h"

#include "engine/system/files.h"
#include "stage/engine_test.h"

struct PreferencesTest : EngineTest {
    // What the next start of the game would find.
    void Restart() {
        // Reading from another folder makes the preferences drop what they hold, and after the
        // switch back the next read loads the file again. The value read in between does not
        // matter.
        std::filesystem::path folder = DataFolder();
        SetDataFolder(folder / "elsewhere");
        Preference<int>("");
        SetDataFolder(folder);
    }
};

TEST_F(PreferencesTest, OutliveTheProgram) {
    SetPreference("isMusicDisabled", 0);
    SetPreference("volume", 0.3f);
    SetPreference("pending", "{\"id\": \"ü\n\\\"}");
    SetPreference("gone", 1);
    RemovePreference("gone");
    Restart();
    // A stored 0 must come back as 0, distinct from the empty result of a key that was never set.
    EXPECT_EQ(Preference<int>("isMusicDisabled"), 0);
    EXPECT_EQ(Preference<float>("volume"), 0.3f);
    EXPECT_EQ(Preference<std::string>("pending"), "{\"id\": \"ü\n\\\"}");
    EXPECT_EQ(Preference<int>("gone"), std::nullopt);
    EXPECT_EQ(Preference<int>("never set"), std::nullopt);
    EXPECT_EQ(Preference<int>("pending"), std::nullopt) << "a text is no number";
}

TEST_F(PreferencesTest, ADamagedFileIsKeptAsideAndTheGameGoesOn) {
    WriteFile(DataFolder() / "preferences.json", "{\"Language\": 12, \"tim");
    EXPECT_EQ(Preference<int>("Language"), std::nullopt);
    EXPECT_EQ(TakeErrors().size(), 1u);
    SetPreference("Language", 3);
    Restart();
    EXPECT_EQ(Preference<int>("Language"), 3);
    EXPECT_EQ(ReadFile(DataFolder() / "preferences.json.broken"), "{\"Language\": 12, \"tim");
}

TEST_F(PreferencesTest, AFileThatCanNotEvenBeLookedAtKeepsNobodyOut) {
    std::filesystem::path file = DataFolder() / "preferences.json";
    std::filesystem::create_directories(DataFolder());
    // Following the link fails with an error instead of a plain "not there", so even the question
    // whether the file exists can't be answered.
    std::filesystem::create_symlink(file.filename(), file);  // leads to itself
    EXPECT_EQ(Preference<int>("Language"), std::nullopt);
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_TRUE(SetPreference("Language", 3));
}

TEST_F(PreferencesTest, WhatCanNotBeWrittenHoldsForTheRun) {
    SetPreference("gems", 5);
    std::filesystem::path folder = DataFolder();
    std::filesystem::remove_all(folder);
    WriteFile(folder, "a file where the folder was");
    EXPECT_FALSE(SetPreference("gems", 6));
    EXPECT_EQ(Preference<int>("gems"), 6);
    std::filesystem::remove(folder);
    // Memory already holds 6 but the disk does not, so setting an equal value still has to write.
    EXPECT_TRUE(SetPreference("gems", 6));
    Restart();
    EXPECT_EQ(Preference<int>("gems"), 6);
}
