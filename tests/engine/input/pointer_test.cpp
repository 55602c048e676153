/*
 * Feeds presses, moves, keys and wheel turns to PointerInput and checks which scene objects and
 * gesture subscribers hear of them. No picture is needed, because the fixtures hand
 * PointerInput::Start functions that name the object under a pixel. Behaviours write the owner's
 * name and the event into a shared list, which Frame and Tap empty after running a frame. Gestures
 * are collected apart from that, by a subscription in their own fixture.
 */
#include "engine/input/pointer_event.h"

#include "engine/input/input.h"
#include "engine/input/pointer_input.h"
#include "engine/scene/scene_object.h"
#include "stage/engine_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Shared by all behaviours, which do not know the fixture; the fixture's constructor empties it so
// that nothing is left from an earlier test.
std::vector<std::string> heard;

struct Listener : Behaviour {
    void Say(const char* what) {
        // Recorded before the hook runs, because the hook may destroy the owner whose name is read
        // here.
        heard.push_back(Owner().Name() + " " + what);
        if (then) then(what);
    }
    std::function<void(std::string_view what)> then;
};
// Presses, clicks and drags have separate receivers, so a test can put them on different objects
// and see where each kind ends up.
struct Presser : Listener, IPointerPress {
    void OnPointerDown(PointerEvent) override { Say("down"); }
    void OnPointerExit(PointerEvent) override { Say("exit"); }
    void OnPointerUp(PointerEvent) override { Say("up"); }
};
struct Clicker : Listener, IPointerClick {
    void OnPointerClick(PointerEvent) override { Say("click"); }
};
struct Dragger : Listener, IPointerDrag {
    void OnBeginDrag(PointerEvent) override { Say("begins"); }
    void OnDrag(PointerEvent) override { Say("drags"); }
    void OnEndDrag(PointerEvent) override { Say("ends"); }
};

// A list with a button in it that fills x 0..100; everything right of it is the world.
struct PointerTest : EngineTest {
    PointerTest() {
        heard.clear();
        // Gives the innermost object, so events have to climb from the icon to reach the button or
        // the list. The null right of x 100 leaves the touch to the world.
        auto interface = [this](vec2 pixel) { return pixel.x < 100 ? icon : nullptr; };
        auto world = [this](vec2) { return room; };
        PointerInput::Start({interface, world, [] { return ivec2(1920, 1080); }});
    }
    std::vector<std::string> Frame() {
        RunFrames(1);
        // Empties the list while returning it, so each call yields just what was heard since the
        // last one.
        return std::exchange(heard, {});
    }
    // Each object is the parent of the next, which is why the order matters: list, button, icon.
    // The room stands apart from that tree.
    Weak<SceneObject> list = SceneObject::New("list"), button = SceneObject::New("button", list.Get()),
                      icon = SceneObject::New("icon", button.Get()), room = SceneObject::New("room");
};

}  // namespace

TEST_F(PointerTest, EachKindClimbsToItsNearestReceiverAndAllOfThemThere) {
    button->Add<Presser>();
    button->Add<Presser>();
    list->Add<Clicker>();
    list->Add<Presser>();
    // The icon has no receiver, so the press climbs to the button and both Pressers there hear it,
    // but not the one on the list. The click climbs on its own: the button has no Clicker, so the
    // list gets it.
    PointerInput::Down({50, 50});
    EXPECT_THAT(Frame(), ElementsAre("button down", "button down"));
    EXPECT_TRUE(Input::PointerDown());
    PointerInput::Up({55, 50});
    EXPECT_THAT(Frame(), ElementsAre("button up", "button up", "list click"));
    EXPECT_TRUE(Input::PointerUp() && !Input::PointerDown());
}

namespace {
// A button that opens a popup over itself, whose key closes it.
struct QuickTapTest : PointerTest {
    QuickTapTest() {
        popup->SetActive(false);
        button->Add<Clicker>()->then = [this](std::string_view) { popup->SetActive(opens); };
        popup->Add<Clicker>()->then = [this](std::string_view) { popup->SetActive(false); };
        // Evaluated at each call, so a second tap at the same place would find whatever the first
        // has just opened or uncovered.
        auto interface = [this](vec2) { return popup->ActiveInHierarchy() ? popup : button; };
        // Replaces the functions that the base constructor has already passed in.
        PointerInput::Start({interface, [](vec2) { return nullptr; }, [] { return ivec2(1920, 1080); }});
    }
    std::vector<std::string> Tap(vec2 pixel = {50, 50}, double frame = 1.0 / 60) {
        PointerInput::Down(pixel);
        // Down and up both come before the frame, as with a finger faster than the frame rate.
        PointerInput::Up(pixel);
        RunFrames(1, frame);
        return std::exchange(heard, {});
    }
    Weak<SceneObject> popup = SceneObject::New("popup");
    bool opens = true;
};
}  // namespace

TEST_F(QuickTapTest, TheSecondOfTwoIsNotForWhatTheFirstHasOpenedOrUncovered) {
    // In the first round the button opens the popup, in the second the popup closes itself. Both
    // times the tap a frame later meets a different object and must be dropped.
    for (const char* hit : {"button click", "popup click"}) {
        EXPECT_THAT(Tap(), ElementsAre(hit));
        EXPECT_THAT(Tap({52, 50}), IsEmpty());
        // A pause long enough for the next tap to count as a new one.
        RunSeconds(0.4);
    }
    Tap();
    // Just as quick, but 40 pixels away from the first, so it counts as meant for the popup.
    EXPECT_THAT(Tap({90, 50}), ElementsAre("popup click")) << "aimed at";
    RunSeconds(0.4);
    Tap();
    // The frame that handles this tap lasts longer than the pauses above, and still the tap must
    // be dropped.
    EXPECT_THAT(Tap({50, 50}, 0.5), IsEmpty()) << "while the popup took its time to appear";
}

TEST_F(QuickTapTest, AllAreForWhatStaysUnderTheFinger) {
    // The hook now leaves the popup closed, so the button stays on top and even taps one frame
    // apart all count.
    opens = false;
    for (int i = 0; i < 10; i++) EXPECT_THAT(Tap(), ElementsAre("button click"));
}

TEST_F(QuickTapTest, ADragMayBeginWhereAClickWas) {
    popup->Add<Dragger>();
    Tap();
    // A quick tap here would be dropped, since the popup has only just opened, but the move of 40
    // pixels makes it a drag, which the popup must receive.
    PointerInput::Down({50, 50});
    PointerInput::Move({50, 90});
    EXPECT_THAT(Frame(), ElementsAre("popup begins", "popup drags"));
}

TEST_F(PointerTest, LeavingSendsExitAndTheUpStillComesWithoutClick) {
    button->Add<Presser>();
    button->Add<Clicker>();
    PointerInput::Down({50, 50});
    PointerInput::Move({150, 50});
    // Coming back does not revive the press: there is no second down, and no click although the
    // finger lifts over the button.
    PointerInput::Move({50, 50});
    PointerInput::Up({50, 50});
    EXPECT_THAT(Frame(), ElementsAre("button down", "button exit", "button up"));
}

TEST_F(PointerTest, DragTakenByTheListEndsThePress) {
    button->Add<Presser>();
    button->Add<Clicker>();
    list->Add<Dragger>();
    PointerInput::Down({50, 50});
    // Nine pixels are too few for a drag; the 50 reached by the next move are enough.
    PointerInput::Move({50, 59});
    EXPECT_THAT(Frame(), ElementsAre("button down"));
    PointerInput::Move({50, 100});
    // The button is released before the list begins, and lifting the finger later then tells it
    // nothing more.
    EXPECT_THAT(Frame(), ElementsAre("button exit", "button up", "list begins", "list drags"));
    PointerInput::Up({50, 100});
    EXPECT_THAT(Frame(), ElementsAre("list ends"));
}

TEST_F(PointerTest, WorldIsTouchedWhereNoInterfaceIs) {
    room->Add<Clicker>();
    PointerInput::Down({500, 50});
    PointerInput::Up({500, 50});
    EXPECT_THAT(Frame(), ElementsAre("room click"));
}

TEST_F(PointerTest, GateLetsOnlyAllowedObjectsHearAndEndsWhatItCloses) {
    list->Add<Clicker>();
    button->Add<Presser>();
    button->Add<Clicker>();
    Weak<SceneObject> allowed = button;
    // Reads allowed at each call, so changing that variable moves the gate without setting it
    // again.
    Input::SetGate([&](const SceneObject& object) { return &object == allowed.Get(); });
    PointerInput::Down({50, 50});
    EXPECT_THAT(Frame(), ElementsAre("button down"));
    // Closes the gate for everything. The press under way must end in the next frame although the
    // finger is still down, and the real lift afterwards adds nothing.
    allowed = nullptr;
    EXPECT_THAT(Frame(), ElementsAre("button exit", "button up"));
    PointerInput::Up({50, 50});
    EXPECT_THAT(Frame(), IsEmpty());
    // Opens the gate for the room alone, while the touch still lands on the icon, so button and
    // list stay silent.
    allowed = room;
    PointerInput::Down({50, 50});
    PointerInput::Up({50, 50});
    EXPECT_THAT(Frame(), IsEmpty());
}

TEST_F(PointerTest, CallbackMaySwitchOffOrDestroyWhatIsPressed) {
    Weak<Presser> first = button->Add<Presser>();
    button->Add<Clicker>();
    PointerInput::Down({50, 50});
    // Throws away the down, so the next check sees only what switching off causes.
    Frame();
    // The pressed button is switched off through its parent, which must end the press just the
    // same.
    list->SetActive(false);
    EXPECT_THAT(Frame(), ElementsAre("button exit", "button up"));
    PointerInput::Up({50, 50});
    EXPECT_THAT(Frame(), IsEmpty());

    list->SetActive(true);
    button->Add<Presser>();
    first->then = [&](std::string_view what) {
        // The button dies in the first up, so the second Presser gets no up and the Clicker no
        // click.
        if (what == "up") Destroy(*button);
    };
    PointerInput::Down({50, 50});
    PointerInput::Up({50, 50});
    EXPECT_THAT(Frame(), ElementsAre("button down", "button down", "button up"));
}

TEST_F(PointerTest, FingersCountBeforeTheMouse) {
    button->Add<Presser>();
    PointerInput::Down({50, 50}, 1);
    // Without a finger number this is the mouse, which is ignored while finger 1 is down.
    PointerInput::Down({60, 50});
    PointerInput::Up({60, 50});
    EXPECT_THAT(Frame(), ElementsAre("button down"));
    PointerInput::Cancel(1);
    EXPECT_THAT(Frame(), ElementsAre("button exit", "button up"));
}

TEST_F(PointerTest, KeysAreTrueForOneFrame) {
    PointerInput::Key('a');
    RunFrames(1);
    EXPECT_TRUE(Input::AnyKeyDown() && !Input::BackDown());
    PointerInput::Key(PointerInput::Escape);
    RunFrames(1);
    EXPECT_TRUE(Input::AnyKeyDown() && Input::BackDown());
    // A frame without a new key clears both flags; Escape had set both, the letter only the first.
    RunFrames(1);
    EXPECT_FALSE(Input::AnyKeyDown() || Input::BackDown());
}

namespace {
struct GestureTest : PointerTest {
    GestureTest() {
        subscription = Input::OnGesture().Subscribe([this](const Gesture& gesture) {
            kinds.push_back(gesture.kind);
            // Keeps a copy, because the reference is certain to be valid only during the call.
            last = gesture;
        });
    }
    std::vector<GestureKind> Kinds() {
        RunFrames(1);
        return std::exchange(kinds, {});
    }
    std::vector<GestureKind> kinds;
    Gesture last;
    // Declared last and so destroyed first, before the members its callback writes to.
    Subscription subscription;
};
}  // namespace

TEST_F(GestureTest, SwipeBeginsAfterTheTravelOfAClick) {
    room->Add<Clicker>();
    PointerInput::Down({500, 500});
    // With 21 pixels of travel this is still a click; the 22 further down begin a swipe instead.
    PointerInput::Move({521, 500});
    PointerInput::Up({521, 500});
    EXPECT_THAT(Kinds(), IsEmpty());
    EXPECT_THAT(heard, ElementsAre("room click"));

    PointerInput::Down({500, 500});
    PointerInput::Move({522, 500});
    EXPECT_THAT(Kinds(), ElementsAre(GestureKind::SwipeStart));
    // The start is where the finger went down, not where the swipe was recognised.
    EXPECT_EQ(last.start, vec2(500, 500));
    EXPECT_FALSE(last.overInterface);
    PointerInput::Move({530, 500});
    PointerInput::Up({530, 500});
    EXPECT_THAT(Kinds(), ElementsAre(GestureKind::Swipe, GestureKind::SwipeEnd));
}

TEST_F(GestureTest, SecondFingerPinchesAndTheLastOneSwipesOn) {
    PointerInput::Down({500, 500}, 1);
    PointerInput::Move({600, 500}, 1);
    PointerInput::Down({700, 500}, 2);
    PointerInput::Move({650, 500}, 2);
    EXPECT_THAT(Kinds(),
                ElementsAre(GestureKind::SwipeStart, GestureKind::SwipeEnd, GestureKind::Pinch, GestureKind::PinchIn));
    // The fingers go from 100 pixels apart to 50, and the delta is expected to be positive even
    // though they close in.
    EXPECT_FLOAT_EQ(last.delta, 50);
    EXPECT_EQ(last.touches, 2);
    PointerInput::Up({650, 500}, 2);
    // The new swipe starts at 600, where this finger stood when the other one left, and not at its
    // first touch at 500.
    PointerInput::Move({700, 500}, 1);
    EXPECT_THAT(Kinds(), ElementsAre(GestureKind::PinchEnd, GestureKind::SwipeStart));
    EXPECT_EQ(last.start, vec2(600, 500));
}

TEST_F(GestureTest, WheelIsAWholePinch) {
    // One turn gives a beginning, a change and an end in the same frame, as there is no finger
    // whose lifting could end the pinch.
    PointerInput::Wheel({50, 50}, 1);
    EXPECT_THAT(Kinds(), ElementsAre(GestureKind::Pinch, GestureKind::PinchOut, GestureKind::PinchEnd));
    EXPECT_TRUE(last.overInterface);
    Input::SetGestures(false);
    PointerInput::Wheel({50, 50}, -1);
    EXPECT_THAT(Kinds(), IsEmpty());
}
