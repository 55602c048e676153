/*
 * Checks the world camera under fingers and wheel, within bounds, on moves started by code and on
 * visits to rooms. Input goes in as pointer events in a window of 200 by 400 pixels, frames are
 * run, and the result is read as points on the ground: PointInPlane for the place looked at, Under
 * for what lies beneath a pixel. The fixture looks at (10, 0, 20) at first. Hands, focus and
 * visits all move the same view, so many tests start one motion and check what a later one makes
 * of it.
 */
#include "engine/world/camera.h"
#include "engine/content/content.h"
#include "engine/input/pointer_input.h"
#include "stage/stage.h"
#include "world/camera_controller.h"
#include "world/camera_movement.h"
#include "world/camera_states.h"

using namespace CameraController;

struct WorldCameraTest : Stage {
    WorldCameraTest() : Stage({200, 400}) {
        camera = Instantiate(Content::Get<Template>("WorldCamera")->Root())->Get<Camera>();
        FocusOn({10, 0, 20});
    }
    static Weak<SceneObject> Mark(vec3 at) {
        Weak<SceneObject> mark = SceneObject::New("Mark");
        mark->SetPosition(at);
        return mark;
    }
    vec3 Under(vec2 pixel) { return camera->PixelRay(pixel).OnGround(); }
    void ExpectSees(vec3 point) {
        EXPECT_LT(glm::distance(PointInPlane(), point), 0.1f) << PointInPlane().x << " " << PointInPlane().z;
    }

    Weak<Camera> camera;
};

TEST_F(WorldCameraTest, LandStaysUnderTheFingerAndGlidesOn) {
    vec3 held = Under({100, 200});
    Press(vec2(100, 200));
    DragBy({40, 60});
    // The finger rests before it lets go, so no speed is left to glide with. It moved by (40, 60),
    // and the land it held now lies under (140, 260).
    RunSeconds(1);
    EXPECT_LT(glm::distance(Under({140, 260}), held), 0.2f);
    Release();
    RunSeconds(0.1);
    EXPECT_LT(glm::distance(Under({140, 260}), held), 0.2f) << "glides although the finger had come to rest";

    // Let go while still moving, the land glides on, but it has to be at rest within three
    // seconds.
    Drag(vec2(100, 200), {-60, 0});
    vec3 released = PointInPlane();
    RunSeconds(3);
    vec3 rest = PointInPlane();
    EXPECT_GT(glm::distance(released, rest), 3);
    RunSeconds(1);
    ExpectSees(rest);
}

TEST_F(WorldCameraTest, GlidesEquallyFarAtAnySpeedOfTheMachine) {
    float glided[2];
    for (int fast : {0, 1}) {
        // The same drag at 300 and at 60 frames a second: 400 pixels a second for 0.2 seconds
        // takes the finger from 100 to 20.
        double frame = fast ? 1 / 300.0 : 1 / 60.0;
        PointerInput::Down({100, 200});
        for (double time = 0; time < 0.2; time += frame) {
            PointerInput::Move({100 - 400 * float(time), 200});
            RunFrames(1, frame);
        }
        PointerInput::Up({20, 200});
        vec3 released = PointInPlane();
        RunSeconds(3, frame);
        glided[fast] = glm::distance(released, PointInPlane());
    }
    // Without this, two glides of almost nothing could pass as equal.
    EXPECT_GT(glided[0], 3);
    EXPECT_NEAR(glided[1] / glided[0], 1, 0.1);
}

TEST_F(WorldCameraTest, AClickMovesNothing) {
    Press(vec2(100, 200));
    // A few pixels of trembling are still a click and must not move the land.
    PointerInput::Move({103, 201});
    PointerInput::Up({103, 201});
    RunSeconds(0.5);
    ExpectSees({10, 0, 20});
}

TEST_F(WorldCameraTest, ZoomsBetweenItsEndsAndDragsNothingMeanwhile) {
    PointerInput::Down({50, 200}, 1);
    PointerInput::Down({150, 200}, 2);
    // The fingers part from 100 to 140 pixels, which brings the land nearer: the size falls below
    // the 43 it starts with.
    PointerInput::Move({190, 200}, 2);
    RunSeconds(0.2);
    EXPECT_LT(camera->size, 43);
    PointerInput::Up({50, 200}, 1);
    PointerInput::Up({190, 200}, 2);

    // A hundred notches would go far beyond either end. The size stops at 16 and at 104, and one
    // set by code is held to the same limit.
    Wheel(vec2(100, 200), 100);
    EXPECT_EQ(camera->size, 16);
    Wheel(vec2(100, 200), -100);
    EXPECT_EQ(camera->size, 104);
    SetZoomSpeedBased(500, 1000);
    RunSeconds(1);
    EXPECT_EQ(camera->size, 104);
}

TEST_F(WorldCameraTest, WhatLiesUnderThePointerStaysThereWhileOneZooms) {
    for (float notches : {3.f, -2.f}) {
        vec3 held = Under({160, 90});
        Wheel(vec2(160, 90), notches);
        EXPECT_LT(glm::distance(Under({160, 90}), held), 0.01f);
    }
    vec3 held = Under({110, 300});  // between the fingers
    PointerInput::Down({70, 300}, 1);
    PointerInput::Down({150, 300}, 2);
    // Both fingers move one pixel at a time, so their middle stays at 110 but for half a pixel
    // while only the first has moved. That is why more slack is allowed here than for the wheel.
    for (float apart = 41; apart < 60; apart++) {
        PointerInput::Move({110 - apart, 300}, 1);
        PointerInput::Move({110 + apart, 300}, 2);
    }
    EXPECT_LT(glm::distance(Under({110, 300}), held), 0.5f);
}

TEST_F(WorldCameraTest, ShowsNothingBeyondItsBounds) {
    const quat yaw = Turn({0, 135, 0});
    struct {
        quat turn;  // of the rectangle
        vec3 half;
    } cases[] = {{yaw, {100, 0, 150}}, {quat(1, 0, 0, 0), {150, 0, 150}}};
    for (auto& one : cases) {
        // The marks are two opposite corners, turned together with the rectangle.
        SetBounds(*Mark(one.turn * -one.half), *Mark(one.turn * one.half));
        for (vec2 way : {vec2(1, 0), vec2(-1, 0), vec2(0, 1), vec2(0, -1)})
            for (float size : {24.f, 60.f}) {
                camera->size = size;
                // Twelve drags of 90 pixels push the view well against the edge on that side.
                for (int i = 0; i < 12; i++) Drag(vec2(100, 200), way * 90.f);
                for (vec2 corner : {vec2(0, 0), vec2(200, 0), vec2(0, 400), vec2(200, 400)}) {
                    // Turned back, the rectangle lies along the axes, and each corner of the
                    // window can be compared with half its sides.
                    vec3 seen = glm::abs(glm::inverse(one.turn) * Under(corner));
                    EXPECT_LE(seen.x, one.half.x + 0.1f);
                    EXPECT_LE(seen.z, one.half.z + 0.1f);
                }
            }
    }
}

TEST_F(WorldCameraTest, ViewWiderThanItsBoundsRests) {
    // The bounds are only 10 units wide and their corners come in the other order. No place can
    // satisfy both sides, so the camera has to settle on one and not jump between them from frame
    // to frame.
    SetBounds(*Mark({5, 0, 5}), *Mark({-5, 0, -5}));
    RunFrames(1);
    vec3 rest = PointInPlane();
    RunFrames(1);
    ExpectSees(rest);
}

TEST_F(WorldCameraTest, TheLatestWishWins) {
    SetPositionSpeedBased({100, 0, 0}, 10, Ease::Linear);
    RunSeconds(0.5);
    auto focus = SequenceSSM::CreateAndRun({Make<FocusCameraOnWorldObjectState>(
        Mark({-20, 5, 8}), Focus{.offset = {1, 2}, .instantFocus = true, .changeZoom = true, .zoom = 60})});
    RunSeconds(0.5);
    // (-20, 8) plus the offset (1, 2) is (-19, 10) on the ground. The height of the mark doesn't
    // count, and the older move to (100, 0, 0) no longer pulls.
    ExpectSees({-19, 0, 10});
    EXPECT_FALSE(focus->IsFinished()) << "still zooming";
    RunSeconds(1);
    EXPECT_TRUE(focus->IsCompleted());
    EXPECT_EQ(camera->size, 60);

    Weak<SceneObject> walker = Mark({0, 0, 0});
    FocusEveryFrame(walker, {2, 0});
    // The walker moves after the following has begun, and one frame is enough to catch up: 30 + 2
    // = 32.
    walker->SetWorld({vec3(30, 0, 0), quat(1, 0, 0, 0)});
    RunFrames(1);
    ExpectSees({32, 0, 0});
    Drag(vec2(100, 200), {0, 80});  // the player's hand takes it away
    RunSeconds(1);
    EXPECT_GT(glm::distance(PointInPlane(), vec3(32, 0, 0)), 5);
    SetPositionSpeedBased({0, 0, 40}, 1000, Ease::OutQuad);
    StopFocusEveryFrame();
    RunSeconds(0.2);
    Drag(vec2(100, 200), {0, 80});  // the player's hand ends it
    RunSeconds(1);
    EXPECT_GT(glm::distance(PointInPlane(), vec3(0, 0, 40)), 5);
}

TEST_F(WorldCameraTest, AThingMayNameWhatIsShownInItsPlace) {
    // Focusing on an object that carries this leads to another one, here from the room at -20 to
    // the mark at 30.
    struct Signpost : Behaviour, ICameraFocus {
        Weak<SceneObject> to;
        Weak<SceneObject> GetTarget() const override { return to; }
    };
    Weak<SceneObject> room = Mark({-20, 0, 8});
    room->Add<Signpost>()->to = Mark({30, 0, 4});
    // With instantFocus the camera is there before a single frame has run.
    SequenceSSM::CreateAndRun({Make<FocusCameraOnWorldObjectState>(room, Focus{.instantFocus = true})});
    ExpectSees({30, 0, 4});
}

TEST_F(WorldCameraTest, LeavingARoomGivesBackTheSizeAndKeepsThePlace) {
    camera->size = 70;
    // The second room is entered without leaving the first. The size given back is the 70 from
    // before both, not the 30 of the first room, while the place stays that of the last.
    for (float x : {30.f, 60.f}) {
        Visit({.point = {x, 0, 0}, .size = x});
        RunSeconds(1);
    }
    EndVisit();
    RunSeconds(1);
    ExpectSees({60, 0, 0});
    EXPECT_EQ(camera->size, 70);
}

TEST_F(WorldCameraTest, WhatCoversTheWindowMayOutlastARoom) {
    Visit({.point = {30, 0, 0}, .size = 20});
    RunSeconds(1);
    EXPECT_NEAR(Camera::Newest()->size, 20, 0.01);
    // The room is seen through a camera of its own, so this one keeps its size meanwhile.
    EXPECT_EQ(camera->size, 43);
    TurnOff();
    EXPECT_FALSE(Camera::Newest());
    // Rooms may be left and entered while the view is off, without turning it on. TurnOn then
    // shows the room entered last.
    EndVisit();
    RunSeconds(1);
    Visit({.point = {40, 0, 0}, .size = 30});
    EXPECT_FALSE(Camera::Newest());
    TurnOn();
    RunSeconds(1);
    EXPECT_NEAR(Camera::Newest()->size, 30, 0.01);
    EndVisit();
    RunSeconds(1);
    EXPECT_EQ(Camera::Newest(), camera.Get());
    EXPECT_NEAR(camera->size, 43, 0.01);
}

TEST_F(WorldCameraTest, InARoomThePictureSlidesAlongAsOutside) {  // else all of it is drawn anew
    Visit({.point = {30, 0, 0}, .size = 20});
    RunSeconds(1);
    mat4 before = Camera::Newest()->View();
    vec3 place = PointInPlane();
    Drag(vec2(100, 200), {-60, 20});
    RunSeconds(1);
    EXPECT_GT(glm::distance(PointInPlane(), place), 3);
    mat4 after = Camera::Newest()->View();
    // The first three columns of the view hold its turn and have to stay exactly the same; only
    // the fourth, the shift, may change.
    for (int axis : {0, 1, 2}) EXPECT_EQ(after[axis], before[axis]);
}

TEST_F(WorldCameraTest, AHandThatEndsTheWayBackKeepsWhatItSees) {
    Visit({.point = {30, 0, 0}, .size = 20});
    RunSeconds(1);
    EndVisit();
    // Short enough that the way back from 20 to 43 is still going on when the finger comes down.
    RunSeconds(0.2);
    Press(vec2(100, 200));
    DragBy({20, 0});
    float size = Camera::Newest()->size;
    EXPECT_LT(size, 40);
    RunSeconds(1);
    // The outer camera has taken over with the size the hand stopped at, and doesn't go on to 43.
    EXPECT_EQ(Camera::Newest(), camera.Get());
    EXPECT_EQ(camera->size, size);
    Release();
}

TEST_F(WorldCameraTest, NoWayBackFromARoomLeadsAwayFromSomethingElse) {
    camera->size = 70;
    Visit({.point = {10, 0, 0}, .size = 30});
    RunSeconds(1);
    // Both wishes are newer than the size of 70 from before the visit, so leaving the room must
    // not overrule them.
    SetZoomSpeedBased(40, 1000);
    SetPositionSpeedBased({-20, 0, 0}, 1000, Ease::Linear);
    EndVisit();
    RunSeconds(1);
    ExpectSees({-20, 0, 0});
    EXPECT_EQ(camera->size, 40);
}

TEST_F(WorldCameraTest, FocusEndsAtOnceWhenCutShort) {
    auto focusOn = [&](Weak<SceneObject> object) {
        return SequenceSSM::CreateAndRun({Make<FocusCameraOnWorldObjectState>(object, Focus{})});
    };
    auto completed = focusOn(Mark({50, 0, 0}));
    // To complete means to be there at once: no frame runs before the place is checked.
    completed->Interrupt(InterruptionMode::Complete);
    EXPECT_TRUE(completed->IsCompleted());
    ExpectSees({50, 0, 0});

    auto there = focusOn(Mark({50, 0, 0}));  // no way to go
    RunSeconds(0.1);
    EXPECT_TRUE(there->IsCompleted());

    auto cancelled = focusOn(Mark({-50, 0, 0}));
    // To cancel means to stay: half a second later the camera still looks at the former place.
    cancelled->Cancel();
    RunSeconds(0.5);
    EXPECT_TRUE(cancelled->IsFailed());
    ExpectSees({50, 0, 0});

    auto taken = focusOn(Mark({-50, 0, 0}));
    RunSeconds(0.1);
    // A drag takes the camera away from the focus, which then counts as completed and not as
    // failed.
    Drag(vec2(100, 200), {0, 40});
    RunSeconds(0.1);
    EXPECT_TRUE(taken->IsCompleted()) << "or a lesson would wait for ever";
}
