/*
 * Sends taps, drags and back keys through the real input path and checks who gets them. The input
 * controller stands in the middle: it keeps the back key handlers, the things allowed while input
 * is locked, and the tagged objects a lesson can wait for. Tests put boxes on the ground in front
 * of a camera centred on the origin, touch them by name and count the clicks that arrive. Waiting
 * is tested by running an awaited step in a sequence and looking at how it ends.
 */
#include "engine/content/content.h"
#include "engine/input/pointer_input.h"
#include "engine/world/click_area.h"
#include "ui/click_triggers.h"
#include "ui/element_handlers.h"
#include "ui/input_controller.h"
#include "ui/ui_test.h"
#include "world/camera_controller.h"

struct InputTest : UiTest {
    InputTest() : UiTest({200, 400}) {
        Instantiate(Content::Get<Template>("WorldCamera")->Root());
        CameraController::FocusOn({0, 0, 0});
    }
    static InputController& Controller() { return *InputController::Instance(); }
    // Hands out a plain reference to an object the scene owns, so it is good only until that
    // object is destroyed.
    static SceneObject& Thing(const std::string& name, vec3 at, SceneObject* parent = nullptr) {
        Weak<SceneObject> thing = SceneObject::New(name, parent);
        thing->SetPosition(at);
        thing->Add<ClickArea>()->size = vec3(6);
        return *thing;
    }
    // The tag is set after the component was added, so a test runs a frame before it asks the
    // controller for the object by tag.
    template <class T>
    static T& InputObjectOn(SceneObject& thing, std::string tag) {
        Weak<T> object = thing.Add<T>();
        object->inputObjectTag = tag.c_str();
        return *object;
    }
};

struct PlainHandler : Object, IBackButtonHandler {
    void OnBackButton() override { calls++; }
    int calls = 0;
};

// Each handler is used up by its call: the first key goes to the newer one, the second to the
// older one, and the third finds nobody. A key pressed while input is locked is lost and uses up
// no handler.
TEST_F(InputTest, BackKeyGoesToTheNewestHandlerOnce) {
    Ref<PlainHandler> older = Make<PlainHandler>(), newer = Make<PlainHandler>();
    Controller().AddBackButtonHandler(*older);
    Controller().AddBackButtonHandler(*newer);
    Controller().AddBackButtonHandler(*older);  // keeps its place
    Controller().SwitchToRestricted();
    Back();
    EXPECT_EQ(older->calls + newer->calls, 0) << "input is locked";
    Controller().SwitchToRegular();
    Back();
    EXPECT_EQ(newer->calls, 1);
    Back();
    Back();
    EXPECT_EQ(newer->calls, 1);
    EXPECT_EQ(older->calls, 1);
}

// The key hides the screen, and hiding destroys the object that holds the handler, so the handler
// goes away as a result of its own call.
TEST_F(InputTest, BackKeyClosesAScreenThatFreesItself) {
    struct Plain : UIElement {
        void OnShow(const UiContext&, TransitionMode) override {}
    };
    Weak<SceneObject> screen = SceneObject::New("screen");
    Weak<Plain> element = screen->Add<Plain>();
    screen->Add<HideOnBackButton>();
    screen->Add<DestroyHideHandler>();
    element->Show();
    Back();
    EXPECT_FALSE(screen);
}

TEST_F(InputTest, LockedInputReachesOnlyWhatIsAllowed) {
    // The bed is a child of the room and the tree is not, so allowing the room lets the bed
    // through and keeps the tree out.
    SceneObject &room = Thing("Room", {0, 0, 0}), &bed = Thing("Bed", {12, 0, 12}, &room),
                &tree = Thing("Tree", {-12, 0, -12});
    int bedClicks = 0, treeClicks = 0;
    Subscription bedClick = ClicksOn(bed).Subscribe([&] { bedClicks++; });
    Subscription treeClick = ClicksOn(tree).Subscribe([&] { treeClicks++; });
    auto tapBoth = [&] { Tap("Bed"), Tap("Tree"); };

    Controller().SwitchToRestricted();
    tapBoth();
    EXPECT_EQ(bedClicks + treeClicks, 0);
    Controller().AddAllowed(room);  // with all that is in it
    tapBoth();
    EXPECT_EQ(bedClicks, 1);
    EXPECT_EQ(treeClicks, 0);
    Drag(vec2(100, 100), {60, 0});
    EXPECT_EQ(CameraController::PointInPlane(), vec3(0)) << "gestures are locked, too";

    Controller().SwitchToRegular();
    tapBoth();
    EXPECT_EQ(treeClicks, 1);
    Controller().SwitchToRestricted();  // and what was allowed is forgotten
    tapBoth();
    // The second bed click came while input was regular. Locking again adds none, although the
    // room had been allowed before.
    EXPECT_EQ(bedClicks, 2);
}

// The limit goes with the width of the window, and a travel of exactly the limit still counts: 4
// pixels give a click, 5 give none.
TEST_F(InputTest, AClickMayTravelItsThresholdAndNoFurther) {
    Weak<ObservablePointerClickWithinThresholdTrigger> trigger =
        Thing("Room", {0, 0, 0}).Add<ObservablePointerClickWithinThresholdTrigger>();
    int clicks = 0;
    Subscription click = trigger->OnClick().Subscribe([&] { clicks++; });
    for (float travel : {4.f, 5.f}) {  // 4 of 200 pixels are allowed
        PointerInput::Down({100, 200});
        PointerInput::Move({100 + travel, 200});
        PointerInput::Up({100 + travel, 200});
        RunFrames(1);
    }
    EXPECT_EQ(clicks, 1);
}

TEST_F(InputTest, ALessonWaitsForItsClicks) {
    auto& button = InputObjectOn<ButtonInputObject>(Thing("Bed", {0, 0, 0}), "bed");
    button.interactionsCount = 3;
    button.backButtonCounts = true;
    RunFrames(1);
    ASSERT_EQ(Controller().GetInputObject("bed").Get(), &button);
    EXPECT_FALSE(Controller().GetInputObject(""));

    // Two taps and one back key make the three interactions. The sequence is still waiting after
    // the first two, and in the second round as well, so no count is carried over.
    for (int lesson : {1, 2}) {  // each begins to count anew
        auto steps = SequenceSSM::CreateAndRun({Controller().GetInputObject("bed")->Await()});
        Tap("Bed");
        Back();
        RunFrames(5);
        EXPECT_FALSE(steps->IsFinished()) << lesson;
        Tap("Bed");
        RunFrames(5);
        EXPECT_TRUE(steps->IsCompleted()) << lesson;
    }
    auto dropped = SequenceSSM::CreateAndRun({button.Await()});
    dropped->Cancel();
    EXPECT_TRUE(dropped->IsFailed());

    // The order matters: the bed is first only switched off and waited for once more while
    // inactive, and destroyed last, since button refers to a component on it. The plus signs turn
    // both lambdas into function pointers, so that they share one type in the list.
    for (auto leave : {+[](SceneObject& bed) { bed.SetActive(false); }, +[](SceneObject& bed) { Destroy(bed); }}) {
        auto steps = SequenceSSM::CreateAndRun({button.Await()});
        leave(button.Owner());
        RunFrames(5);
        EXPECT_TRUE(steps->IsCompleted()) << "nobody can touch it any more";
    }
    EXPECT_FALSE(Controller().GetInputObject("bed"));
}

TEST_F(InputTest, OnlyWhatCanBeClickedCanBeWaitedFor) {
    SceneObject& tree = Thing("Tree", {0, 0, 0});
    auto& object = InputObjectOn<ClickInputObject>(tree, "tree");
    // Nothing on the tree reports clicks yet, so waiting fails at once with one error instead of
    // hanging forever.
    EXPECT_TRUE(SequenceSSM::CreateAndRun({object.Await()})->IsFailed());
    EXPECT_EQ(TakeErrors().size(), 1);
    // Called for its side effect: it gives the tree what reports its clicks.
    ClicksOn(tree);
    auto steps = SequenceSSM::CreateAndRun({object.Await()});
    Tap("Tree");
    RunFrames(5);
    EXPECT_TRUE(steps->IsCompleted());
}

TEST_F(InputTest, HoldingClicksFasterAndFaster) {
    auto trigger = Thing("Bed", {0, 0, 0}).Add<ObservableStickClickTrigger>();
    int clicks = 0;
    Subscription click = trigger->OnStickClick().Subscribe([&] { clicks++; });
    Press("Bed");
    EXPECT_EQ(clicks, 1);
    RunSeconds(1, 0.01);
    // One click came with the press and three more in the first second. At that pace there would
    // be about 16 after five seconds, so more than 30 shows that the clicks speed up.
    EXPECT_EQ(clicks, 4);
    RunSeconds(4, 0.01);
    EXPECT_GT(clicks, 30);
    Release();
    int held = clicks;
    RunSeconds(1);
    EXPECT_EQ(clicks, held);
}
