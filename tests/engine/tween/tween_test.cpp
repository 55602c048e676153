/*
 * Drives tweens and sequences with frames of chosen length and compares the values they write with
 * those worked out by hand. A played tween takes its first state in the next frame without using
 * up that frame's time, which is why many tests run one frame before they count seconds. Callbacks
 * leave words in `said`, so their order and number can be checked.
 */
#include "engine/tween/tween.h"

#include "engine/scene/scene_object.h"
#include "stage/engine_test.h"

using testing::ElementsAre;

namespace {

struct Panel : Behaviour {
    float alpha = 0, width = 0;
};

struct TweenTest : EngineTest {
    // Each test needs the tweens running in its own loop before it plays one.
    TweenTest() { StartTweens(); }
    // Linear, so that the expected value is simply the share of the time that has passed.
    Ref<Tween> Fade(float to, float seconds) {
        return TweenTo(*panel, &Panel::alpha, to, seconds)->SetEase(Ease::Linear);
    }
    std::function<void()> Say(const char* what) {
        return [this, what] { said.push_back(what); };
    }
    Weak<SceneObject> object = SceneObject::New("panel");
    Weak<Panel> panel = object->Add<Panel>();
    std::vector<std::string> said;
};

}  // namespace

TEST(Eases, StartAndEndExactlyAndInOutIsSymmetric) {
    for (const EnumMember& member : MembersOf(Ease{})) {
        Ease ease = Ease(member.value);
        EXPECT_EQ(Eased(ease, 0), 0) << member.name;
        EXPECT_EQ(Eased(ease, 1), 1) << member.name;
        EXPECT_NEAR(Eased(ease, 0.001f), 0, 0.05) << member.name;
        EXPECT_NEAR(Eased(ease, 0.999f), 1, 0.05) << member.name;
        if (!member.name.starts_with("InOut")) continue;
        // Values at mirrored times must add up to 1, as those at 0.3 and 0.7 do here.
        EXPECT_NEAR(Eased(ease, .3f) + Eased(ease, .7f), 1, 1e-5) << member.name;
    }
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, .5f), .75f);
    EXPECT_GT(Eased(Ease::OutBack, .7f), 1);
    EXPECT_NEAR(Punch(.25f, 1, .5f), .75f, 1e-6);
    EXPECT_NEAR(Punch(.75f, 1, .5f), -.125f, 1e-6);
}

TEST_F(TweenTest, FirstStateShowsInTheFrameOfTheStart) {
    panel->alpha = 1;
    Ref<Sequence> show = Make<Sequence>(*panel);
    show->Append(Fade(1, 1));
    show->CallFirst([&] { panel->alpha = 0; });
    // Starts the show late in the first frame, and just once. The callback must still set alpha to
    // 0 in that frame. The fade then runs from 0 to 1; had it noted its start value when it was
    // made, it would stay at 1.
    Subscription late = Loop::On(Phase::Late).Subscribe([&, once = false]() mutable {
        if (!std::exchange(once, true)) show->Play();
    });
    RunFrames(1, 0.5);
    EXPECT_EQ(panel->alpha, 0);
    RunFrames(1, 0.5);
    EXPECT_FLOAT_EQ(panel->alpha, .5f);
}

TEST_F(TweenTest, JoinedStepsRunBesideTheLastAppendedOne) {
    Ref<Sequence> steps = Make<Sequence>(*panel);
    steps->Append(Fade(1, 1));
    // Runs from 0 to 0.5 s beside the first fade. The next Append follows the fade's end, so it
    // covers 1 to 3 s: at 2 s alpha is halfway from 1 to 3.
    steps->Join(TweenTo(*panel, &Panel::width, 10, .5f)->SetEase(Ease::Linear));
    steps->Append(Fade(3, 2));
    steps->OnComplete(Say("done"));
    steps->Play();
    RunFrames(1);
    RunSeconds(.25);
    EXPECT_NEAR(panel->width, 5, 1e-4);
    EXPECT_NEAR(panel->alpha, .25, 1e-4);
    RunSeconds(1.75);
    EXPECT_NEAR(panel->alpha, 2, 1e-4);
    RunSeconds(.95);
    EXPECT_TRUE(steps->IsPlaying());
    RunSeconds(.05);
    EXPECT_EQ(panel->alpha, 3);
    EXPECT_THAT(said, ElementsAre("done"));
}

TEST_F(TweenTest, DelayCountsInEveryRestartAndAStepInASequenceWaitsToo) {
    // The delay and the fade make 1.5 s, so "after" is missing at 1.45 s and there at 1.5 s. In
    // the second round alpha must first go back from 1 to 0.
    Ref<Tween> fade = Fade(1, 1)->SetDelay(.5f);
    Ref<Sequence> steps = Make<Sequence>(*panel);
    steps->Append(fade);
    steps->Call(Say("after"));
    for (int round = 0; round < 2; round++) {
        steps->Restart();
        RunFrames(1);
        EXPECT_EQ(panel->alpha, 0);
        RunSeconds(.5);
        EXPECT_NEAR(panel->alpha, 0, 1e-4);
        RunSeconds(.95);
        EXPECT_EQ(said.size(), size_t(round));
        RunSeconds(.05);
        EXPECT_EQ(said.size(), size_t(round) + 1);
    }
}

TEST_F(TweenTest, PulseRestartedInTheMiddleEndsWhereItBegan) {
    Ref<Tween> pulse = TweenScale(*object, vec3(1.1f), .2f)->SetLoops(2, true);
    pulse->Play();
    RunFrames(1);
    RunSeconds(.1);
    EXPECT_GT(object->Scale().x, 1.05f);
    // The scale is between 1 and 1.1 here. Were this taken as the new start, the pulse would not
    // end at 1. Two rounds of 0.2 s, there and back, fill the 0.4 s.
    pulse->Restart();
    RunFrames(1);
    RunSeconds(.4);
    EXPECT_EQ(object->Scale(), vec3(1));
    EXPECT_FALSE(pulse->IsPlaying());
}

TEST_F(TweenTest, CallbackThatPausesItsSequenceStopsItThere) {
    Ref<Sequence> all = Make<Sequence>(*panel);
    all->Wait(.5f);
    all->Call([&] {
        said.push_back("first");
        all->Pause();
    });
    all->Wait(.1f);
    all->Call(Say("second"));
    all->Insert(0, Fade(1, 1));
    all->Play();
    RunFrames(1);
    // One frame covers the full second, yet the sequence must halt at 0.5 s, where the callback
    // pauses it. So alpha is 0.5 and the call at 0.6 s has to wait for the next Play.
    RunFrames(1, 1);
    EXPECT_THAT(said, ElementsAre("first"));
    EXPECT_NEAR(panel->alpha, .5, 1e-4);
    all->Play();
    RunFrames(2, 1);
    EXPECT_THAT(said, ElementsAre("first", "second"));
    EXPECT_EQ(panel->alpha, 1);
}

TEST_F(TweenTest, CompleteSkipsCallbacksAndRunsTheCompletionActionOnce) {
    Ref<Sequence> steps = Make<Sequence>(*panel);
    steps->Append(Fade(1, 1));
    steps->Call(Say("skipped"));
    steps->OnComplete(Say("done"));
    steps->Play();
    RunFrames(1);
    RunSeconds(.3);
    steps->Complete();
    EXPECT_EQ(panel->alpha, 1);
    // The tween has already ended, so a second Complete does not run the action again.
    steps->Complete();
    RunSeconds(2);
    EXPECT_THAT(said, ElementsAre("done"));

    Ref<Tween> neverPlayed = Fade(7, 1)->OnComplete(Say("jumped"));
    // Complete must note the start value even if the tween was never played, or Rewind could not
    // bring alpha back from 7 to 1.
    neverPlayed->Complete();
    EXPECT_EQ(panel->alpha, 7);
    EXPECT_EQ(said.back(), "jumped");
    neverPlayed->Rewind();
    EXPECT_EQ(panel->alpha, 1);
}

TEST_F(TweenTest, DoorPlayedBackwardsWaitsAndCloses) {
    Ref<Sequence> door = Make<Sequence>(*object);
    door->Append(TweenPosition(*object, {0, 4, 0}, .5f));
    door->Wait(.5f);
    auto height = [&] { return object->Local().position.y; };
    for (int round = 0; round < 2; round++) {
        door->Play();
        RunFrames(1);
        RunSeconds(1);
        EXPECT_EQ(height(), 4);
        // Backwards the pause comes first: the door stays at 4 for 0.5 s and then closes in the
        // other 0.5 s.
        door->PlayBackwards();
        RunFrames(1);
        RunSeconds(.5);
        EXPECT_EQ(height(), 4);
        RunSeconds(.25);
        EXPECT_GT(height(), 1);
        RunSeconds(.25);
        EXPECT_EQ(height(), 0);
        EXPECT_FALSE(door->IsPlaying());
    }
}

TEST_F(TweenTest, LoopsCallInEachRoundAndEndlessOnesIgnoreComplete) {
    Ref<Sequence> steps = Make<Sequence>(*panel);
    steps->Append(Fade(1, .5f));
    steps->Call(Say("round"));
    steps->Wait(.5f);
    steps->SetLoops(-1)->Play();
    RunFrames(1);
    // A round lasts 1 s with its call at 0.5 s, so one frame of 2.75 s passes the calls at 0.5,
    // 1.5 and 2.5 s. Another 0.5 s leads to 3.25 s, a quarter second into a fade that began again
    // at 0.
    RunFrames(1, 2.75);
    EXPECT_THAT(said, ElementsAre("round", "round", "round"));
    EXPECT_EQ(panel->alpha, 1);
    RunFrames(1, .5);
    EXPECT_NEAR(panel->alpha, .5, 1e-4);
    steps->Complete();
    EXPECT_TRUE(steps->IsPlaying());
}

TEST_F(TweenTest, LaterStartWinsAndTheTargetMayBePaused) {
    Ref<Tween> up = Fade(1, 1)->Play(), down = Fade(-1, 1)->Play();
    RunFrames(2, .5);
    EXPECT_LT(panel->alpha, 0);
    // Both tweens write alpha, and what is written last stays. A restart counts as a new start, so
    // `up` now comes after `down`.
    up->Restart();
    RunFrames(2, .5);
    EXPECT_GT(panel->alpha, 0);
    PauseTweensOf(*panel);
    EXPECT_FALSE(up->IsPlaying() || down->IsPlaying());
}

TEST_F(TweenTest, EndsWithoutAWordWhenItsTargetIsGone) {
    Weak<SceneObject> other = SceneObject::New("other");
    Ref<Sequence> steps = Make<Sequence>(*panel);
    steps->Append(TweenScale(*other, vec3(2), 1)->OnComplete(Say("scaled")));
    steps->Call(Say("next"));
    steps->Play();
    Fade(1, 1)->OnComplete(Say("faded"))->Play();
    RunFrames(2, .5);
    // The sequence belongs to the panel and goes on without the lost step, which still takes its
    // time: "next" comes at 1 s. Destroying the panel's own object below ends both tweens
    // silently.
    Destroy(*other);
    RunFrames(1, .5);
    EXPECT_THAT(said, ElementsAre("next", "faded"));  // only the step of the lost object is skipped

    steps->Restart();
    Fade(2, 1)->OnComplete(Say("never"))->Play();
    RunFrames(1);
    Destroy(*object);
    RunFrames(3, 1);
    EXPECT_EQ(said.size(), 2u);
}

TEST_F(TweenTest, CompletionActionMayRestartOrDropItsTween) {
    Ref<Tween> fade = Fade(1, .5f);
    int rounds = 0;
    fade->OnComplete([&] {
        EXPECT_EQ(panel->alpha, 1);
        if (++rounds < 3) fade->Restart();
        else fade = nullptr;
    });
    fade->Play();
    RunFrames(10, .5);
    EXPECT_EQ(rounds, 3);
}

TEST_F(TweenTest, FirstStepMayPauseWhatStartsInTheSameFrame) {
    Ref<Sequence> first = Make<Sequence>(*object);
    // Runs in the frame in which the fade would also begin. The pause must hold for a tween whose
    // turn has not yet come, so alpha stays at 0.
    first->CallFirst([&] { PauseTweensOf(*panel); });
    first->Play();
    Ref<Tween> fade = Fade(1, 1)->Play();
    RunFrames(2, 0.5);
    EXPECT_FALSE(fade->IsPlaying());
    EXPECT_EQ(panel->alpha, 0);
}
