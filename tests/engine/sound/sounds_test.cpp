/*
 * Plays sounds through SDL's mixer and checks what shows from outside: played and stopped events,
 * reported errors, and the state of the mixer's channels. The fixture writes sounds as JSON into a
 * temporary folder and points the content loader there, so tests make sounds by file name. Tests
 * that look at a channel return early unless the driver is "dummy". The last two tests need no
 * device: they check how notes become a score, and a score samples.
 */
#include "engine/sound/sounds.h"

#include <cstdlib>

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include "engine/sound/sound.h"
#include "engine/sound/sound_emitter.h"
#include "engine/sound/synthesizer.h"
#include "engine/system/files.h"
#include "stage/engine_test.h"

// The parameter is SDL's sound driver: one that is silent, and one that does not exist.
struct SoundsTest : EngineTest, testing::WithParamInterface<const char*> {
    // The driver must be in the environment before SDL opens its audio. Beep is a single step
    // without release, so it lasts exactly 0.5 s, while Alarm loops until it is stopped.
    SoundsTest() {
        setenv("SDL_AUDIODRIVER", GetParam(), 1);
        WriteFile(folder / "Beep.json", R"({ "is": "Sound",
            "tones": [{ "notes": "A4", "step": 0.5, "release": 0 }] })");
        WriteFile(folder / "Alarm.json", R"({ "is": "Sound", "group": "World", "loop": true,
            "tones": [{ "notes": "A4 ." }] })");
        Sounds::RegisterTypes();
        Content::SetFolders({folder.Path()});
    }
    ~SoundsTest() override { Content::SetFolders({}); }
    void Listen(SoundInstance& instance) {
        subscriptions += instance.OnPlayed().Subscribe([this](Unit) { events += "played "; });
        subscriptions += instance.OnStopped().Subscribe([this](Unit) { events += "stopped "; });
    }
    std::string Heard() { return std::exchange(events, ""); }

    TemporaryFolder folder;
    std::string events;
    // Declared after `events`, so it is destroyed before the string its callbacks write to.
    Subscriptions subscriptions;
};
INSTANTIATE_TEST_SUITE_P(Device, SoundsTest, testing::Values("dummy", "none"),
                         [](const auto& info) { return std::string(info.param); });

TEST_P(SoundsTest, EndsAreKnownFromTheLength) {
    Ref<SoundInstance> beep = Sounds::Make("Beep");
    Listen(*beep);
    beep->Start();
    EXPECT_EQ(Heard(), "");
    RunSeconds(0.4, 0.1);
    EXPECT_EQ(Heard(), "played ");
    // 0.4 s of 0.5 s have passed. If the length did not count anew from here, "stopped" would come
    // 0.1 s into the next run.
    beep->Start();
    RunSeconds(0.4, 0.1);
    EXPECT_EQ(Heard(), "played ") << "started again, it begins again";
    // The 5 paused seconds must not count: 0.4 s are used up before them, and the end comes in the
    // 0.2 s after them.
    beep->Pause(true);
    RunSeconds(5, 0.1);
    beep->Pause(false);
    EXPECT_EQ(Heard(), "");
    RunSeconds(0.2, 0.1);
    EXPECT_EQ(Heard(), "stopped ");
}

TEST_P(SoundsTest, LoopsStopAtOnceOrFade) {
    Ref<SoundInstance> alarm = Sounds::Make("Alarm");
    Listen(*alarm);
    alarm->Start();
    alarm->SetVolume(0);
    RunSeconds(60, 0.1);
    EXPECT_EQ(Heard(), "played ") << "muted it runs on";
    alarm->Stop(false);
    RunFrames(1);
    EXPECT_EQ(Heard(), "stopped ");

    alarm->Start();
    RunFrames(1);
    alarm->Stop(true);
    // The fade lasts between 0.4 and 0.6 s, and the instance has to live through it without the
    // test's reference.
    Weak<SoundInstance> fading = alarm;
    alarm = nullptr;
    RunSeconds(0.4, 0.1);
    EXPECT_TRUE(fading) << "needs no owner until it is silent";
    RunSeconds(0.2, 0.1);
    EXPECT_FALSE(fading);
    EXPECT_EQ(Heard(), "played stopped ");
}

TEST_P(SoundsTest, MissingSoundsAreReportedAndSilent) {
    Sounds::PlayOnce("Bep");
    Sounds::PlayOnce("Beep");
    Sounds::PlayOnce("");
    RunFrames(3);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("no sound 'Bep'")));
}

TEST_P(SoundsTest, GroupsHaveTheirVolume) {
    Sounds::SetVolume("vca:/SFX", 0);
    EXPECT_EQ(Sounds::Volume("vca:/SFX"), 0);
    EXPECT_EQ(Sounds::Volume("vca:/Music"), 1);
    Sounds::SetVolume("vca:/SFX", 7);
    EXPECT_EQ(Sounds::Volume("vca:/SFX"), 1);
    EXPECT_THROW(Sounds::SetVolume("Effects", 1), Error);
}

TEST_P(SoundsTest, DistanceAndGroupsMultiply) {
    if (GetParam() != std::string("dummy")) return;  // no voice, no volume to look at
    Weak<SceneObject> object = SceneObject::New("kettle");
    Sounds::SetListener({0, 0, 0});
    Ref<SoundInstance> alarm = Sounds::Make("Alarm");
    alarm->ComeFrom(object);
    alarm->Start();
    // Asking with -1 reads the volume of channel 0 without changing it.
    auto volume = [] { return Mix_Volume(0, -1); };
    int nearby = volume();
    object->SetPosition({0, 0, 30});
    RunFrames(1);
    EXPECT_EQ(volume(), nearby / 4);
    // The group acts at once, with no frame in between. A quarter for the distance times a half
    // for the group makes an eighth.
    Sounds::SetVolume("vca:/SFX", 0.5f);
    EXPECT_EQ(volume(), nearby / 8) << "the world's sounds are effects";
    Sounds::SetVolume("vca:/SFX", 1);
    object->SetPosition({0, 0, 41});
    RunFrames(1);
    EXPECT_EQ(volume(), 0);
}

TEST_P(SoundsTest, WhatHasEndedLeavesItsVoiceToOthers) {
    if (GetParam() != std::string("dummy")) return;
    WriteFile(folder / "Click.json", R"({ "is": "Sound", "tones": [{ "notes": "A4", "step": 0.01, "release": 0 }] })");
    Content::SetFolders({folder.Path()});
    Ref<SoundInstance> click = Sounds::Make("Click"), alarm = Sounds::Make("Alarm");
    // No frame runs between the click's end and the alarm's start, so that end may still be
    // pending when the alarm takes channel 0.
    click->Start();
    while (Mix_Playing(0)) SDL_Delay(1);  // the sound card is done before the next frame
    alarm->Start();
    RunSeconds(0.3, 0.1);
    EXPECT_TRUE(Mix_Playing(0)) << "the click's end is none of the alarm's";
}

TEST_P(SoundsTest, OfAllMusicTheNewestIsHeard) {
    if (GetParam() != std::string("dummy")) return;
    for (const char* name : {"Theme.json", "Night.json"})
        WriteFile(folder / name,
                  R"({ "is": "Sound", "group": "Music", "loop": true, "tones": [{ "notes": "A4 ." }] })");
    Content::SetFolders({folder.Path()});
    Ref<SoundInstance> theme = Sounds::Make("Theme"), night = Sounds::Make("Night");
    auto volumes = [] { return std::pair(Mix_Volume(0, -1), Mix_Volume(1, -1)); };
    theme->Start();
    RunSeconds(0.1, 0.1);
    int loud = Mix_Volume(0, -1);
    EXPECT_GT(loud, 0) << "the first begins at once";
    // The two cross over in about 3 s: near half each after 1.5 s, 0 and full after 3.1 s. The
    // theme keeps its channel while silent, so it can return.
    night->Start();
    RunSeconds(1.5, 0.1);
    EXPECT_NEAR(volumes().first, loud / 2, 5);
    EXPECT_NEAR(volumes().second, loud / 2, 5);
    RunSeconds(1.6, 0.1);
    EXPECT_EQ(volumes(), std::pair(0, loud));
    night->Stop(true);
    RunSeconds(3.2, 0.1);
    EXPECT_EQ(volumes().first, loud) << "what it drowned comes back";
}

TEST_P(SoundsTest, AnEmitterPlaysBeforeItWakesAndStopsWithItsObject) {
    Weak<SceneObject> object = SceneObject::New("kettle");
    object->SetActive(false);
    Weak<SoundEmitter> emitter = object->Add<SoundEmitter>();
    emitter->sound = "Alarm";
    emitter->Play();
    object->SetActive(true);
    RunFrames(3);
    Destroy(*object);
    RunSeconds(1);
}

TEST(Score, ReadsNotesChordsHoldsAndPhrases) {
    Phrases phrases{{"two", {"C4+E4", "A#5"}}};
    // In steps of 0.5 s, A4 starts at 0 and the dash holds it to 1, the dot is silent until 1.5,
    // the chord lasts to 2 and A#5 to 2.5. The chord counts as two notes, which makes four.
    Score score = ReadScore({{.notes = "A4 - . two", .step = 0.5f, .release = 0}}, phrases, 0, false);
    ASSERT_EQ(score.notes.size(), 4u);
    EXPECT_EQ(score.length, 2.5);
    EXPECT_EQ(score.notes[0].frequency, 440);
    EXPECT_EQ(score.notes[0].length, 1);
    EXPECT_EQ(score.notes[1].start, 1.5);
    EXPECT_EQ(score.notes[2].start, 1.5);
    EXPECT_NEAR(score.notes[3].frequency, 932.33, 0.01);
    // "circle" is a phrase that names itself and could be unfolded forever. In the chord, one bad
    // note is enough to refuse it.
    for (const char* wrong : {"H4", "A", "A44", "a4", "circle", "A4+H4"})
        EXPECT_THROW(ReadScore({{.notes = wrong}}, {{"circle", {"A4 circle"}}}, 0, false), Error) << wrong;
}

TEST(Performance, SoundsBitByBitAsTheWholeDoes) {
    Score score =
        ReadScore({{.notes = "A4 - . C5", .step = 0.1f}, {.wave = Wave::Noise, .notes = ". A3 . ."}}, {}, 0.5f, true);
    std::vector<int16_t> whole = Synthesize(score), heard;
    const size_t round = whole.size() / 2;
    Performance performance(score, true);
    performance.Play(round * 20);  // by now it rings on from before, as the whole does
    // Pieces double in size and the last is cut to fit: a round of 10 would be played as 1, 2, 4
    // and 3. Samples come in pairs, hence the factor 2.
    for (size_t played = 0, bit = 1; played < round; played += bit, bit = std::min(bit * 2, round - played)) {
        heard.resize((played + bit) * 2);
        WriteSamples(performance.Play(bit), &heard[played * 2]);
    }
    ASSERT_EQ(heard.size(), whole.size());
    for (size_t i = 0; i < whole.size(); i++) ASSERT_NEAR(heard[i], whole[i], 40) << i;
}
