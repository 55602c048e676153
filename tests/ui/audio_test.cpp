#include "ui/audio.h"

#include "app/all_types.h"
#include "engine/system/preferences.h"
#include "stage/engine_test.h"

namespace {
struct AudioTest : EngineTest {
    AudioTest() {
        RegisterAllTypes();
        audio->events = {{SoundType::MainMusicTheme, "MainMusicTheme"}, {SoundType::Income, "Income"}};
        audio->Initialize();
    }
    static float Music() { return Sounds::Volume("vca:/Music"); }
    static float Effects() { return Sounds::Volume("vca:/SFX"); }
    Weak<Audio> audio = SceneObject::New("Audio")->Add<Audio>();
};
}  // namespace

TEST_F(AudioTest, FirstStartWritesBothSwitchesAsOn) {
    EXPECT_EQ(Preference<int>("isMusicDisabled"), 0);
    EXPECT_EQ(Preference<int>("isSFXDisabled"), 0);
    EXPECT_EQ(Music() + Effects(), 2);
}

TEST_F(AudioTest, EffectsFallSilentAfterTheSwitchWasHeard) {
    audio->SetSFXEnabled(false);
    RunSeconds(0.1);
    EXPECT_EQ(Effects(), 1);
    RunSeconds(0.2);
    EXPECT_EQ(Effects(), 0);
    audio->SetSFXEnabled(true);
    audio->SetSFXEnabled(false);
    audio->SetSFXEnabled(true);  // cancels the hush on its way
    RunSeconds(1);
    EXPECT_EQ(Effects(), 1);
}

TEST_F(AudioTest, NobodyTurnsOnWhatThePlayerTurnedOff) {
    audio->SetMusicEnabled(false);
    audio->SetVolume(VcaType::Music, 1);
    Loop::SetFocus(false);
    EXPECT_EQ(Effects(), 0);
    Loop::SetFocus(true);
    EXPECT_EQ(Music(), 0);
    EXPECT_EQ(Effects(), 1);
}

TEST_F(AudioTest, PlainPlayDropsTheTimedStopOfTheSameSound) {
    Ref<SoundInstance> sound = audio->PlaySound(SoundType::MainMusicTheme, 3, false);
    int stopped = 0;
    Subscription subscription = sound->OnStopped().Subscribe([&] { stopped++; });
    RunSeconds(1);
    EXPECT_EQ(audio->PlaySound(SoundType::MainMusicTheme), sound);
    int before = stopped;  // starting it again ended the first run
    RunSeconds(5);
    EXPECT_EQ(stopped, before);
    audio->PlaySound(SoundType::TruckHorn);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Audio: event wasn't found"));
}
