/*
 * Checks how the audio component mixes the player's switches, the focus of the game, alarms and
 * screens into the volumes of two channels, music and effects. Each test plays sounds or flips
 * switches, lets time run, and reads the volumes or the reported errors. Sounds that were not
 * registered report an error, and several tests use this as proof that a sound was asked for.
 */
#include "ui/audio.h"

#include "app/game.h"
#include "app/game_messages.h"
#include "engine/system/preferences.h"
#include "stage/engine_test.h"
#include "start/all_types.h"

namespace {
struct AudioTest : EngineTest {
    AudioTest() {
        RegisterAllTypes();
        StartTweens();
        // Only these three sounds are known; Loss and TruckHorn are left out, and tests count on
        // the errors that follow.
        audio->events = {{SoundType::MainMusicTheme, "MainMusicTheme"},
                         {SoundType::Income, "Income"},
                         {SoundType::OutbreakAlarm, "OutbreakAlarm"}};
        audio->withoutMusic = {SoundType::OutbreakAlarm};
        // The lists are filled before Initialize is called, so it already finds the events.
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
    // The hush is delayed: after 0.1 seconds the click of the switch can still be heard, after 0.3
    // it is silent.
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
    // A volume set from elsewhere must not override the music switch, nor may the focus coming
    // back.
    audio->SetVolume(VcaType::Music, 1);
    Loop::SetFocus(false);
    EXPECT_EQ(Effects(), 0);
    Loop::SetFocus(true);
    EXPECT_EQ(Music(), 0);
    EXPECT_EQ(Effects(), 1);
}

TEST_F(AudioTest, MoneyIsHeard) {
    Subject<int> income, ofNextGame;
    audio->OnGameInited(income);
    // The second game replaces the first as the source. Of 0, 5 and -5 only the loss has no sound
    // and reports an error; the -5 sent to the old source must stay unheard, so one error remains.
    audio->OnGameInited(ofNextGame);
    for (int amount : {0, 5, -5}) ofNextGame.Publish(amount);
    income.Publish(-5);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1)) << "there is no Loss here";
}

TEST_F(AudioTest, MusicMakesWayForAnAlarmThatIsHeard) {
    audio->PlaySound(SoundType::OutbreakAlarm);
    RunFrames(2);
    EXPECT_EQ(Music(), 0);
    audio->StopSound(SoundType::OutbreakAlarm, false);
    RunSeconds(2.5);
    // The music returns gradually, and 2.5 seconds after the alarm it is about halfway.
    EXPECT_NEAR(Music(), 0.5, 0.05);
    audio->SetMusicEnabled(false);  // while it is coming back
    RunSeconds(1);
    EXPECT_EQ(Music(), 0);
    audio->SetMusicEnabled(true);
    RunSeconds(2);
    EXPECT_EQ(Music(), 1);
    audio->PlaySound(SoundType::OutbreakAlarm);
    // With effects off the alarm itself is silent, so the music has no reason to give way.
    audio->SetSFXEnabled(false);
    RunSeconds(0.3);
    EXPECT_EQ(Music(), 1);
}

TEST_F(AudioTest, PlainPlayDropsTheTimedStopOfTheSameSound) {
    Ref<SoundInstance> sound = audio->PlaySound(SoundType::MainMusicTheme, 3, false);
    int stopped = 0;
    Subscription subscription = sound->OnStopped().Subscribe([&] { stopped++; });
    RunSeconds(1);
    // The same instance is used again, and the five seconds below pass the original limit of 3,
    // which would have stopped it.
    EXPECT_EQ(audio->PlaySound(SoundType::MainMusicTheme), sound);
    int before = stopped;  // starting it again ended the first run
    RunSeconds(5);
    EXPECT_EQ(stopped, before);
    audio->PlaySound(SoundType::TruckHorn);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Audio: event wasn't found"));
}

TEST_F(AudioTest, ScreensAndButtonsHaveSoundsOfTheirOwn) {
    Weak<SceneObject> screen = SceneObject::New("screen");
    Weak<GenericElementsContainer> element = screen->Add<GenericElementsContainer>();
    // The two numbers are the volume on showing and the volume on hiding.
    screen->Add<VcaShowHideHandler>()->vcaInfos = {{VcaType::Music, 0.25f, 0.75f}};
    element->Show();
    EXPECT_EQ(Music(), 0.25f);
    element->Hide();
    EXPECT_EQ(Music(), 0.75f);

    Weak<SceneObject> above = SceneObject::New("above");
    Weak<GenericElementsContainer> upper = above->Add<GenericElementsContainer>();
    above->Add<VcaShowHideHandler>()->vcaInfos = {{VcaType::Music, 0.1f, 1}};
    element->Show();
    upper->Show();
    EXPECT_EQ(Music(), 0.1f);
    upper->Hide();
    EXPECT_EQ(Music(), 0.25f) << "the one below is still open";
    element->Hide();

    Weak<AudioTransition> button = screen->Add<AudioTransition>();
    button->onNormalSounds = {"Up"};
    button->onPressedSounds = {"Down"};
    button->onDisabledSounds = {"Off"};
    for (auto [state, sound] :
         {std::pair(ButtonState::Pressed, "Down"), {ButtonState::Normal, "Up"}, {ButtonState::Disabled, "Off"}}) {
        button->Show(state);
        // Each error names the missing sound, which shows that the state asked for its own one.
        EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr(sound)));  // none of them is there
    }
}
