/*
 * Checks a chain of tween steps on one scene object that carries both the tween constructor and a
 * canvas group. The fixture starts the tweens, a test fills the list of steps, and then either
 * asks for the total duration or builds the tween with GetTween, restarts it and lets frames pass.
 * Results are read from the object itself: its scale, its alpha or its anchors.
 */
#include "ui/tween_constructor.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/rect.h"
#include "stage/engine_test.h"

namespace {
struct TweenConstructorTest : EngineTest {
    TweenConstructorTest() { StartTweens(); }
    Weak<SceneObject> object = SceneObject::New("panel");
    Weak<CanvasGroup> group = object->Add<CanvasGroup>();
    TweenConstructorBehaviour& owner = *object->Add<TweenConstructorBehaviour>();
    TweenConstructor& tween = owner.tweenConstructor;

    // Linear easing lets the value at a given moment be worked out by hand: half the time is half
    // the way.
    SequenceStep Scale(float to, float seconds, TweenMode mode = TweenMode::Append, float delay = 0) {
        SequenceStep step{.stepType = StepType::Tween, .mode = mode};
        step.tweenInfo = {
            .type = TweenType::Scale, .transform = object, .floatValue = to, .duration = seconds, .delay = delay};
        step.tweenInfo.ease = Ease::Linear;
        return step;
    }
};
}  // namespace

TEST_F(TweenConstructorTest, JoinedStepsRunBesideTheFirstOfTheirGroup) {
    Weak<CanvasGroupTweenComponent> fade = object->Add<CanvasGroupTweenComponent>();
    fade->duration = 0.5f;
    fade->startAlpha = 0;
    // The fade joins the first scale, so both begin at 0 s and the second scale follows at 1 s: 1
    // + 2 = 3 seconds. At 0.5 s the fade is over and the scale is 1.5; at 2 s the second scale is
    // halfway from 2 to 4, which is 3.
    tween.steps = {
        Scale(2, 1), {.stepType = StepType::Component, .mode = TweenMode::Join, .tweenComponent = fade}, Scale(4, 2)};
    EXPECT_EQ(tween.TotalDuration(), 3);
    tween.GetTween(owner)->Restart();
    RunFrames(1);  // shows the start
    RunSeconds(0.5, 0.1);
    EXPECT_NEAR(group->alpha, 1, 1e-3);
    EXPECT_NEAR(object->Scale().x, 1.5, 1e-3);
    RunSeconds(1.5, 0.1);
    EXPECT_NEAR(object->Scale().x, 3, 1e-3);
}

TEST_F(TweenConstructorTest, DurationCountsDelaysAndPasses) {
    struct Case {
        std::vector<SequenceStep> steps;
        bool loop;
        int cycles;
        double duration;
    };
    // A step counts its delay and its duration, and the sum is taken once for each pass: 0.5 + 1 =
    // 1.5 and (1 + 2) * 3 = 9. A delay below zero adds nothing, and -1 cycles has no end.
    const Case cases[] = {
        {{Scale(1, 1, TweenMode::Append, 0.5f)}, false, 0, 1.5},
        {{Scale(1, 1, TweenMode::Append, -1)}, false, 0, 1},
        {{Scale(1, 1), {.interval = 2, .mode = TweenMode::Join}}, false, 0, 3},  // a wait can't join
        {{Scale(1, 1), Scale(1, 2)}, true, 3, 9},
        {{Scale(1, 1)}, true, -1, INFINITY},
    };
    for (const Case& one : cases) {
        tween.steps = one.steps;
        tween.loop = one.loop;
        tween.loopCycles = one.cycles;
        EXPECT_EQ(tween.TotalDuration(), one.duration);
    }
}

TEST_F(TweenConstructorTest, FastForwardLeavesEverythingAsIfItHadPlayed) {
    Weak<CanvasGroupTweenComponent> fade = object->Add<CanvasGroupTweenComponent>();
    fade->targetAlpha = 0;
    Weak<TweenConstructorBehaviour> other = object->Add<TweenConstructorBehaviour>();
    other->tweenConstructor.steps = {{.stepType = StepType::Component, .tweenComponent = fade}};
    tween.steps = {Scale(2, 1), {.stepType = StepType::OtherSequence, .otherSequence = other}};
    tween.FastForward();  // nothing was built yet
    EXPECT_TRUE(group->interactable);
    // No frame runs between the restart and the fast forward, so what is checked below is the work
    // of FastForward alone, also for the fade inside the other sequence.
    tween.GetTween(owner)->Restart();
    tween.FastForward();
    EXPECT_FALSE(group->interactable);
    EXPECT_EQ(group->alpha, 0);
    EXPECT_EQ(object->Scale().x, 2);
}

TEST_F(TweenConstructorTest, PanelSlidesByItsAnchors) {
    Weak<Rect> rect = object->Add<Rect>();
    Weak<AnchorsTweenComponent> slide = object->Add<AnchorsTweenComponent>();
    slide->ease = Ease::Linear;
    slide->duration = 1;
    // The order is min x, min y, max x, max y: the panel starts one full height above its place,
    // so halfway its y anchors are 0.5 and 1.5.
    slide->startAnchors = {0, 1, 1, 2};
    tween.steps = {{.stepType = StepType::Component, .tweenComponent = slide}};
    tween.GetTween(owner)->Restart();
    RunFrames(1);
    RunSeconds(0.5, 0.1);
    EXPECT_NEAR(rect->anchorMin.y, 0.5, 1e-3);
    EXPECT_NEAR(rect->anchorMax.y, 1.5, 1e-3);
    // 0.5 + 0.6 seconds is past the duration of 1, so the end can be compared exactly.
    RunSeconds(0.6, 0.1);
    EXPECT_EQ(rect->anchorMin, vec2(0));
    EXPECT_EQ(rect->anchorMax, vec2(1));
}
