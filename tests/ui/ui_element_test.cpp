/*
 * Checks how an interface element comes and goes: its own OnShow and OnHide, the handlers beside
 * it on the same object, its subscriptions, and a root that holds several elements. The small
 * classes here write a line into the shared story when they are called, and most tests compare the
 * whole story, so the order matters as much as the calls. The story outlives a single test, which
 * is why the fixture empties it.
 */
#include "ui/ui_element.h"

#include "engine/flow/observable.h"
#include "stage/engine_test.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> story;

struct Panel : ElementOf<int> {
    // Runs inside OnShow, so a test can act while the element is still being shown.
    std::function<void()> onShow;
    void OnShow(const int& context) override {
        story.push_back(fmt::format("shows {}", context));
        if (onShow) onShow();
    }
    void OnHide(TransitionMode) override { story.push_back("hides"); }
    using UIElement::untilPurge;
};

struct Fader : Behaviour, IElementShowHandler, IElementHideHandler {
    // Refusing a forced show makes it visible in the story: the element is shown and no fade
    // follows.
    bool CanHandleShow(TransitionMode mode) const override { return mode != TransitionMode::Force; }
    bool CanHandleHide(TransitionMode) const override { return true; }
    void OnShow(UIElement&, TransitionMode) override { story.push_back("fades in"); }
    void OnHide(UIElement&, TransitionMode) override { story.push_back("fades out"); }
};

struct Screen : UiElementsRoot {
    void ShowSelf(const UiContext&, TransitionMode) override { story.push_back("screen shows"); }
    void HideSelf(TransitionMode) override { story.push_back("screen hides"); }
};

struct UiElementTest : EngineTest {
    UiElementTest() {
        story.clear();
        // Members are initialised before this body runs, so the object already exists and carries
        // the panel.
        object->Add<Fader>();
    }
    Weak<SceneObject> object = SceneObject::New("panel");
    Weak<Panel> panel = object->Add<Panel>();
};

}  // namespace

TEST_F(UiElementTest, HandlersRunOnlyWhenItComesAndGoes) {
    panel->Hide();  // a fresh one takes its hidden look
    panel->Hide();
    panel->Show(1);
    panel->Show(2);
    panel->Hide();
    panel->Show(3, TransitionMode::Force);
    // The element's own methods run at each call, so the second Hide writes "hides" again. The
    // fader is called only when the state changes: Show(2) fills a panel that is already there and
    // brings no second "fades in".
    EXPECT_THAT(story, ElementsAre("fades out", "hides", "hides", "shows 1", "fades in", "shows 2", "fades out",
                                   "hides", "shows 3"));
}

TEST_F(UiElementTest, SwitchedOffHandlersStayOut) {
    object->Get<Fader>()->SetEnabled(false);
    panel->Show(1);
    EXPECT_THAT(story, ElementsAre("shows 1"));
}

TEST_F(UiElementTest, HidesForAContextOfAnotherKind) {
    // The panel takes an int, so an empty context, a float and an object each hide it and never
    // reach its OnShow.
    for (const UiContext& other : {UiContext(), UiContext(1.5f), UiContext(object)}) {
        panel->Show(1);
        panel->Show(other);
        EXPECT_FALSE(panel->IsShowing());
    }
    EXPECT_EQ(std::ranges::count(story, "shows 1"), 3);
    EXPECT_EQ(std::ranges::count(story, "hides"), 3);
}

TEST_F(UiElementTest, SubscriptionsEndWithTheNextShowOrHide) {
    Subject<> ticks;
    int heard = 0;
    // Each show subscribes again. If Show(2) did not end the subscription of Show(1), the first
    // tick would be heard twice; if Hide did not end the other, the second tick would be heard
    // too.
    panel->onShow = [&] { panel->untilPurge += ticks.Subscribe([&] { heard++; }); };
    panel->Show(1);
    panel->Show(2);
    ticks.Publish();
    panel->Hide();
    ticks.Publish();
    EXPECT_EQ(heard, 1);
}

TEST_F(UiElementTest, OneThatClosesItselfWhileItIsFilledWasNeverShown) {
    panel->Hide();
    story.clear();
    panel->onShow = [&] { panel->Hide(); };
    panel->Show(1);
    EXPECT_FALSE(panel->IsShowing());
    // The fader was never told to come, so it isn't told to go either.
    EXPECT_THAT(story, ElementsAre("shows 1", "hides"));
}

TEST_F(UiElementTest, ScreenShowsBeforeItsPartsAndHidesAfterThem) {
    Weak<Screen> screen = SceneObject::New("screen")->Add<Screen>();
    // The screen hands its context, 7, on to the panel, and hiding runs in the exact reverse of
    // showing.
    screen->uiElements = {panel};
    screen->Show(7);
    screen->Hide();
    EXPECT_THAT(story, ElementsAre("screen shows", "shows 7", "fades in", "fades out", "hides", "screen hides"));
}
