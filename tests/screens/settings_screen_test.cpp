#include "engine/world/camera.h"
#include "screens/hospital_test.h"
#include "ui/audio.h"

struct SettingsScreenTest : HospitalTest {
    SettingsScreenTest() : HospitalTest({540, 960}) {}
};

TEST_F(SettingsScreenTest, TheMenuKeyOpensSwitchesAndLanguages) {
    Keep("Game view");
    Tap("Menu");
    Wait(0.5);
    Keep("Menu");
    Tap("Settings");
    Wait(1);
    Keep("Settings");
    EXPECT_FALSE(Camera::Newest());  // nothing of the world is seen
    Tap("MusicSwitch");
    EXPECT_FALSE(Audio::Instance()->IsMusicEnabled());
    Tap("Choice");
    Wait(0.2);
    Keep("Settings languages");
    Back();  // closes the list alone
    Wait(0.5);
    EXPECT_FALSE(Sees("Русский"));
    EXPECT_TRUE(Sees("Settings"));
    Tap("Choice");
    Wait(0.2);
    Tap("Русский");
    Wait(0.5);
    Keep("Settings new language");
    EXPECT_EQ(Localization::Current().SavedLanguage().Value()->Name(), "Russian");
    EXPECT_TRUE(Sees("New language"));
    Tap("OK");
    Wait(0.5);
    EXPECT_FALSE(Sees("New language"));
    EXPECT_TRUE(Sees("Settings"));  // in the language of this run
    Tap("Close");
    Wait(0.5);
    EXPECT_FALSE(Sees("Settings"));
    EXPECT_TRUE(Camera::Newest());
}
