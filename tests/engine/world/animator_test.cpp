/*
 * Steps an Animator through hand-built clips and checks the pose of one part, the calls that clip
 * events make and the state it reports. The fixture puts a leg below a body and gives the body a
 * Generator, which records the calls, and an Animator that shares the clips. A test plays a state,
 * runs simulated frames and then reads the leg or the story. Events may stop, replace or destroy
 * what is playing in the middle of a step, so several results depend on where a step broke off.
 * Clips changed by a test go through OnLoaded again before they are played.
 */
#include "engine/world/animator.h"

#include "engine/base/name_hash.h"
#include "engine/content/register.h"
#include "engine/world/camera.h"
#include "engine/world/motion.h"
#include "stage/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The fixture has no clip for idle; the name serves to compare with what State() tells after the
// body wakes.
constexpr int32_t idle = NameHash("Idle"), walk = NameHash("Walk"), attack = NameHash("Attack"),
                  away = NameHash("Away");

// Has the methods that clips call.
struct Generator : Behaviour {
    void OnHit() {
        hits++;
        // The hit is counted before the callback runs, so it stays counted even if the callback
        // destroys the body.
        if (onHit) onHit();
    }
    // Stops the Animator from inside its own step. A test that plays Away past 4 seconds must set
    // speed back to 1 to go on.
    void OnTrackArrived() {
        story.push_back("arrived");
        Owner().Get<Animator>()->speed = 0;
    }
    void OnTrackAway() { story.push_back("away"); }
    void AnimationEvent(const std::string& text) { story.push_back(text); }
    CALLS(OnHit, OnTrackArrived, OnTrackAway, AnimationEvent);
    int hits = 0;
    std::function<void()> onHit;
    std::vector<std::string> story;
};

struct AnimatorTest : EngineTest {
    AnimatorTest() {
        Motion::RegisterTypes();
        Register<Generator>();
        Motion::Start();
        clips = Make<Clips>();
        // The leg rises from 0 to 1 in the first half second and is back at 0 when the round of
        // one second closes.
        clips->states["Walk"] = {
            {.length = 1,
             .loop = true,
             .keys = {{.at = 0, .move = {{"leg", {0, 0, 0}}}}, {.at = 0.5, .move = {{"leg", {0, 1, 0}}}}}}};
        // Moves nothing, so the leg goes to its rest while this plays. One call falls in each
        // round of 0.8 seconds.
        clips->states["Attack"] = {{.length = 0.8, .loop = true, .events = {{.at = 0.3, .call = "OnHit"}}}};
        // Does not loop. The events lie at 4, 7 and at the very end, 10, so that stopping, going
        // on and ending can be told apart.
        clips->states["Away"] = {
            {.length = 10,
             .keys = {{.at = 0, .move = {{"leg", {0, 0, 0}}}}, {.at = 10, .move = {{"leg", {100, 0, 0}}}}},
             .events = {{.at = 4, .call = "OnTrackArrived"},
                        {.at = 7, .call = "OnTrackAway"},
                        {.at = 10, .call = "AnimationEvent", .with = "car_is_back"}}}};
        clips->OnLoaded();
        body = SceneObject::New("body");
        leg = SceneObject::New("leg", body.Get());
        // A rest other than zero shows that moves are added to it: the end of Away is 5 + 100 =
        // 105.
        leg->SetPosition({5, 0, 0});
        generator = body->Add<Generator>();
        animator = body->Add<Animator>();
        animator->clips = clips;
    }
    float Height() { return leg->Local().position.y; }

    Ref<Clips> clips;
    Weak<SceneObject> body, leg;
    Weak<Generator> generator;
    Weak<Animator> animator;
};

}  // namespace

TEST_F(AnimatorTest, PartsOutsideThePictureWaitAndAreRightWhenTheyComeIntoIt) {
    Weak<SceneObject> eye = SceneObject::New("eye");
    eye->SetPosition({0, 0, -100});
    eye->Add<Camera>();
    body->SetPosition({500, 0, 0});
    animator->Play(walk);
    // The body is 500 units to the side. Its time still runs to 0.25, but the leg is not posed and
    // stays at 0.
    RunFrames(25, 0.01);
    EXPECT_EQ(Height(), 0);
    animator->speed = 0;  // he stands still meanwhile
    body->SetPosition({0, 0, 0});
    // With speed 0 this frame adds no time, so the height can only come from the 0.25 seconds
    // passed unseen: halfway to the key at 0.5, hence 0.5.
    RunFrames(1, 0.01);
    EXPECT_NEAR(Height(), 0.5, 0.05);
}

TEST_F(AnimatorTest, WhatAClipSendsFarMovesAlsoWhenItsOwnerIsOutOfThePicture) {
    Weak<SceneObject> eye = SceneObject::New("eye");
    eye->Add<Camera>();
    clips->states["Flight"] = {
        {.length = 4,
         .loop = true,
         .keys = {{.at = 0, .move = {{"leg", {0, 0, 0}}}}, {.at = 2, .move = {{"leg", {-1000, 0, 0}}}}}}};
    clips->OnLoaded();
    body->SetPosition({1000, 0, 0});
    animator->Play(NameHash("Flight"));
    // The body stays at 1000, out of the picture, while the leg comes to 1000 + 5 - 1000 = 5 in
    // the world. Judging by the body alone would leave it unmoved.
    RunSeconds(2);
    EXPECT_NEAR(leg->Local().position.x, -995, 20) << "over the hospital";
}

TEST_F(AnimatorTest, CurveBetweenKeysIsSmoothAndNeverOvershoots) {
    animator->Play(walk);
    float last = 0, fastest = 0;
    for (int i = 0; i < 100; i++) {
        RunFrames(1, 0.01);
        EXPECT_GE(Height(), 0);
        EXPECT_LE(Height(), 1);
        fastest = std::max(fastest, std::abs(Height() - last));
        last = Height();
    }
    EXPECT_NEAR(Height(), 0, 0.01);
    // A straight line would move 1 / 0.5 * 0.01 = 0.02 a frame. The limit lets a smooth curve be
    // up to twice as quick in its middle, but no jump passes.
    EXPECT_LT(fastest, 0.04);
    RunSeconds(0.5, 0.01);
    EXPECT_NEAR(Height(), 1, 0.01);
    EXPECT_FLOAT_EQ(leg->Local().position.x, 5);  // measured from its rest
}

TEST_F(AnimatorTest, PosesAtOnceAndFadesFromThePoseOnScreen) {
    animator->Play(walk, 0.5);
    // No frame has run yet: Play itself sets the pose. Its second argument is a share of the clip,
    // as NormalizedTime() gives it.
    EXPECT_FLOAT_EQ(Height(), 1);
    animator->CrossFade(attack, 0.2);
    // The fade starts from the height of 1 on screen, and half of its 0.2 seconds later half of
    // that is left.
    EXPECT_FLOAT_EQ(Height(), 1);
    RunSeconds(0.1, 0.05);
    EXPECT_NEAR(Height(), 0.5, 0.01);
    RunSeconds(0.1, 0.05);
    EXPECT_NEAR(Height(), 0, 0.01);  // a part that the clip does not name is back at rest
}

TEST_F(AnimatorTest, LoopCallsItsEventInEachRound) {
    animator->Play(attack);
    RunSeconds(2, 0.01);
    // The calls fall at 0.3, 1.1 and 1.9 seconds. Play then starts again from 0, so the single
    // frame of 2 seconds passes the same three.
    EXPECT_EQ(generator->hits, 3);
    animator->Play(attack);
    RunFrames(1, 2);  // one long frame hits as often
    EXPECT_EQ(generator->hits, 6);
}

TEST_F(AnimatorTest, TruckStandsWhereItsEventStoppedIt) {
    animator->Play(away);
    // The frame is long enough for the whole clip, but the event at 4 sets speed to 0. The other 6
    // seconds are dropped, and with them the events at 7 and 10.
    RunFrames(1, 10);
    EXPECT_THAT(generator->story, ElementsAre("arrived"));
    float stands = leg->Local().position.x;
    EXPECT_GT(stands, 30);
    EXPECT_LT(stands, 50);
    RunSeconds(5);
    EXPECT_FLOAT_EQ(leg->Local().position.x, stands);

    animator->speed = 1;
    // The clip goes on from 4, so this ends at 6.9, just before the next event, and the following
    // 0.2 seconds pass it.
    RunSeconds(2.9, 0.1);
    EXPECT_THAT(generator->story, ElementsAre("arrived"));
    RunSeconds(0.2, 0.1);
    EXPECT_THAT(generator->story, ElementsAre("arrived", "away"));
    RunSeconds(9, 0.1);  // one at the very end comes, and only once
    EXPECT_THAT(generator->story, ElementsAre("arrived", "away", "car_is_back"));
    EXPECT_FLOAT_EQ(leg->Local().position.x, 105);

    // Starting at the very end does not call the event there again, so the story keeps its three
    // entries.
    animator->Play(away, 1);
    RunSeconds(1);
    EXPECT_EQ(generator->story.size(), 3u);
}

TEST_F(AnimatorTest, WhomNobodySeesTakesAPoseOnlyForAnEventAndAtTheEnd) {
    // Started this way, playing alone does not pose the leg: after 3 seconds it is still at 5. The
    // event at 4 brings the pose of that moment, and the end brings the last one.
    Motion::Start(false);
    animator->Play(away);
    RunSeconds(3, 0.1);
    EXPECT_FLOAT_EQ(leg->Local().position.x, 5);
    RunSeconds(2, 0.1);
    EXPECT_THAT(generator->story, ElementsAre("arrived"));
    EXPECT_NEAR(leg->Local().position.x, 45, 5);
    animator->speed = 1;
    RunSeconds(7, 0.1);
    EXPECT_THAT(generator->story, ElementsAre("arrived", "away", "car_is_back"));
    EXPECT_FLOAT_EQ(leg->Local().position.x, 105);
}

TEST_F(AnimatorTest, EventMayPlayDisableOrDestroy) {
    animator->Play(attack);
    // Two seconds of Attack would hit three times. The new Play ends that step at the first hit,
    // and Walk stays at 0.5 instead of taking over the time left.
    generator->onHit = [&] { animator->Play(walk, 0.5); };
    RunFrames(1, 2);
    EXPECT_EQ(generator->hits, 1);
    EXPECT_FLOAT_EQ(Height(), 1);  // the rest of the step was dropped

    animator->Play(attack);
    generator->onHit = [&] { body->SetActive(false); };
    RunFrames(1, 2);
    EXPECT_EQ(generator->hits, 2);

    body->SetActive(true);
    animator->Play(attack);
    // Destroying the body would take the Generator with it; this reference keeps its count
    // readable afterwards.
    Ref<Generator> kept(generator.Get());
    generator->onHit = [&] { Destroy(*body); };
    // A second long frame would add hits if anything of the destroyed body were still stepped.
    RunFrames(2, 2);
    EXPECT_EQ(kept->hits, 3);
    kept->onHit = {};
}

TEST_F(AnimatorTest, SleepingObjectKeepsWhatItIsToldButForgetsWhatItDid) {
    animator->Play(walk, 0.5);
    body->SetActive(false);
    // Going to sleep puts the parts back at rest and clears the state. A Play given during sleep
    // is kept, though, and is posed on waking.
    EXPECT_FLOAT_EQ(Height(), 0);
    EXPECT_EQ(animator->State(), 0);
    body->SetActive(true);
    EXPECT_EQ(animator->State(), idle);

    body->SetActive(false);
    animator->Play(walk, 0.5);
    body->SetActive(true);
    EXPECT_EQ(animator->State(), walk);
    EXPECT_FLOAT_EQ(Height(), 1);
}

TEST_F(AnimatorTest, NewClothesGoOnInTheSamePose) {
    animator->Play(walk, 0.4);
    float height = Height();
    Weak<SceneObject> skin = SceneObject::New("skin", body.Get());
    Weak<SceneObject> newLeg = SceneObject::New("leg", skin.Get());
    // Places the new leg ahead of the old one below the body, so that Bind finds it first under
    // the same name.
    skin->SetSiblingIndex(0);
    Ref<Clips> others = Copy(*clips);
    others->OnLoaded();
    animator->clips = others;
    // State and time are read before Bind and handed back to Play after it, which is how the new
    // leg takes over at 0.4.
    int32_t state = animator->State();
    float time = animator->NormalizedTime();
    animator->Bind();
    animator->Play(state, time);
    EXPECT_FLOAT_EQ(newLeg->Local().position.y, height);
    EXPECT_FLOAT_EQ(Height(), 0);
    RunFrames(1, 0.05);
    EXPECT_NEAR(animator->NormalizedTime(), 0.45, 0.001);
}

TEST_F(AnimatorTest, CopyOfAMovingBodyKnowsItsRest) {
    animator->Play(walk, 0.5);
    Weak<SceneObject> copy = Instantiate(*body);
    // The copy is made while the leg is at 1. Were that taken as its rest, the same pose would
    // lift the copy to 2.
    EXPECT_FLOAT_EQ(copy->Find("leg")->Local().position.y, 0);
    copy->Get<Animator>()->Play(walk, 0.5);
    EXPECT_FLOAT_EQ(copy->Find("leg")->Local().position.y, 1);
    EXPECT_FLOAT_EQ(Height(), 1);
}

TEST_F(AnimatorTest, TellsOfStatesAndQueuesTheNext) {
    std::vector<std::string> story;
    Subscriptions subscriptions;
    auto tell = [&](const char* what) {
        return [&story, what](int32_t state) { story.push_back(what + std::string(state == walk ? "walk" : "away")); };
    };
    animator->Play(away);
    // Subscribed after Play, so entering Away is not told.
    subscriptions += animator->OnExit().Subscribe(tell("-"));
    subscriptions += animator->OnEnter().Subscribe(tell("+"));
    animator->Queue(walk);
    RunSeconds(3.9, 0.1);
    EXPECT_THAT(story, IsEmpty());
    // The event at 4 stops the Animator here. Only with speed back at 1 do 6.2 more seconds pass
    // the end at 10 and let the queued state in.
    RunSeconds(0.2, 0.1);
    animator->speed = 1;
    RunSeconds(6.2, 0.1);
    EXPECT_THAT(story, ElementsAre("-away", "+walk"));
}

TEST_F(AnimatorTest, UnknownStateIsLoggedOnceAndChangesNothing) {
    animator->Play(walk, 0.5);
    animator->Play(NameHash("Wlak"));
    animator->CrossFade(NameHash("Wlak"), 1);
    // Two calls with the same unknown name leave a single error, which lists the known states in
    // order.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("They have Attack, Away, Walk")));
    EXPECT_EQ(animator->State(), walk);
}

TEST_F(AnimatorTest, DrawsOneOfSeveralClipsForEachRound) {
    // This clip has no event, so hits count the rounds that drew the other one. An even draw over
    // 40 rounds gives about 20; the bounds leave wide room for chance.
    clips->states["Attack"].push_back({.length = 0.8, .loop = true});
    for (AnimationClip& one : clips->states["Attack"]) one.varies = true;
    clips->OnLoaded();
    animator->Bind();
    animator->Play(attack);
    RunSeconds(0.8 * 40, 0.1);
    EXPECT_GT(generator->hits, 8);
    EXPECT_LT(generator->hits, 32);
}

TEST_F(AnimatorTest, DrawsOneOfSeveralClipsAtEachEntry) {
    clips->states["Attack"].push_back({.length = 1.6, .loop = true});
    clips->OnLoaded();
    animator->Bind();
    int calling = 0;
    for (int i = 0; i < 40; i++) {
        int before = generator->hits;
        animator->Play(attack);
        // Half a second passes the event at 0.3 but ends before the round does, so each entry adds
        // one hit at most.
        RunFrames(1, 0.5);
        calling += generator->hits > before;
    }
    EXPECT_GT(calling, 8);
    EXPECT_LT(calling, 32);
}
