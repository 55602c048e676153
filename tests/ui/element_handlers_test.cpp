/*
 * Checks the small components that sit beside an element and act when it is shown or hidden:
 * switching objects, canvases and behaviours, fading groups, destroying, and laying out rows. The
 * fixture gives each test one object with a bare element on it; a test adds the handlers it needs,
 * calls Show or Hide and lets time run. Much of it is about delays and fades that are still under
 * way when the opposite call comes, where the later call has to win.
 */
#include "ui/element_handlers.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect.h"
#include "stage/engine_test.h"
#include "ui/gradients.h"
#include "ui/tab_scroll.h"
#include "ui/transition_handlers.h"

namespace {

// Does nothing when shown, so whatever a test observes was done by the handlers.
struct Plain : UIElement {
    void OnShow(const UiContext&, TransitionMode) override {}
};

// Tweens are started here because delays and fades need them to get on. The object has to be
// declared before the element that is added to it.
struct ElementHandlersTest : EngineTest {
    ElementHandlersTest() { StartTweens(); }
    Weak<SceneObject> object = SceneObject::New("element");
    Weak<Plain> element = object->Add<Plain>();
};

}  // namespace

// The first Hide would switch the canvas off at 0.5 seconds. Show comes at 0.4 and has to cancel
// it, so the canvas is still on a second later. With nothing in between, the second Hide does its
// work within 0.6 seconds.
TEST_F(ElementHandlersTest, ADelayedEffectIsDroppedByTheOppositeEvent) {
    Weak<Canvas> canvas = SceneObject::New("canvas")->Add<Canvas>();
    Weak<CanvasShowHideHandler> handler = object->Add<CanvasShowHideHandler>();
    handler->canvas = canvas;
    handler->hideDelay = 0.5f;
    element->Show();
    element->Hide();
    RunSeconds(0.4);
    EXPECT_TRUE(canvas->Enabled());
    element->Show();
    RunSeconds(1);
    EXPECT_TRUE(canvas->Enabled());
    element->Hide();
    RunSeconds(0.6);
    EXPECT_FALSE(canvas->Enabled());
}

// The handler sits on the very object it switches off, so its delay must go on counting while that
// object is inactive.
TEST_F(ElementHandlersTest, ObjectGoesOffAndOnAgainAfterItsDelay) {
    object->Add<WorldObjectShowHandler>()->delay = 0.5f;
    element->Show();
    EXPECT_FALSE(object->Active());
    RunSeconds(0.6);
    EXPECT_TRUE(object->Active());
}

// Show drops the pending destruction. The second Hide is left alone, and after its delay the weak
// handle is empty.
TEST_F(ElementHandlersTest, ReopenedElementIsNotDestroyed) {
    object->Add<DestroyHideHandler>()->delay = 0.5f;
    element->Hide();
    element->Show();
    RunSeconds(1);
    EXPECT_TRUE(object);
    element->Hide();
    RunSeconds(1);
    EXPECT_FALSE(object);
}

TEST_F(ElementHandlersTest, LastTransitionThatFitsTheModeIsPlayed) {
    Weak<CanvasGroup> group = object->Add<CanvasGroup>(), other = object->Add<CanvasGroup>();
    Weak<CanvasGroupShowHideHandlerV2> handler = object->Add<CanvasGroupShowHideHandlerV2>();
    auto fade = [](Weak<CanvasGroup> group, TransitionMode mode) {
        CanvasGroupShowTransition transition;
        transition.canvasGroup = group;
        transition.info.mode = mode;
        return transition;
    };
    // A plain Show fits the first two entries and not the third. The later of the two wins, so
    // group starts from 0 while other keeps its alpha of 1.
    handler->showTransitions = {fade(other, TransitionMode::Any), fade(group, TransitionMode::OpenOrClose),
                                fade(other, TransitionMode::Next)};
    EXPECT_TRUE(handler->CanHandleShow(TransitionMode::Next));
    element->Show();
    EXPECT_EQ(group->alpha, 0);
    EXPECT_EQ(other->alpha, 1);
    RunSeconds(0.3);
    EXPECT_EQ(group->alpha, 1);
}

TEST_F(ElementHandlersTest, PanelClosesTheScreenItLiesOnWithoutKnowingIt) {
    object->Add<HideIntentionHandler>();
    Weak<SceneObject> panel = SceneObject::New("panel", object.Get());
    element->Show();
    // The message starts at the panel and climbs to the parent, where the handler hides the
    // element; the panel holds no reference to that screen.
    Utilities::SendHierarchy(*panel, HideIntentionMessage{panel});
    EXPECT_FALSE(element->IsShowing());
}

// The fade in would last until 1 second, but Hide comes at 0.3. Waiting 2 more seconds goes past
// that end, so a fade in that was still running would have brought alpha back to 1.
TEST_F(ElementHandlersTest, ShortFadeOutIsNotUndoneByALongFadeIn) {
    Weak<CanvasGroup> group = object->Add<CanvasGroup>();
    Weak<CanvasGroupShowHideHandler> handler = object->Add<CanvasGroupShowHideHandler>();
    handler->canvasGroup = group;
    handler->showTransition.enable = handler->hideTransition.enable = true;
    handler->showTransition.duration = 1;
    element->Show();
    RunSeconds(0.3);
    element->Hide();
    // Touches are refused as soon as hiding begins, not when the fade is over.
    EXPECT_FALSE(group->interactable);
    RunSeconds(2);
    EXPECT_EQ(group->alpha, 0);
}

// The handlers name things on another object and not on their own. Showing a second time proves
// that hiding can be undone, and it leaves the gradient on with the colour its show handler gave
// it.
TEST_F(ElementHandlersTest, WhatAnElementNamesComesAndGoesWithIt) {
    Weak<SceneObject> named = SceneObject::New("named");
    Weak<Canvas> canvas = named->Add<Canvas>();
    Weak<UIGradientSimple> gradient = named->Add<UIGradientSimple>();
    object->Add<WorldObjectsShowHideHandler>()->worldObjects = {named};
    object->Add<CanvasShowHandler>()->canvas = canvas;
    object->Add<CanvasHideHandler>()->canvas = canvas;
    object->Add<BehavioursEnablerShowHandler>()->components = {gradient};
    object->Add<BehavioursDisablerHideHandler>()->components = {gradient};
    Weak<UiGradientShowHandler> colours = object->Add<UiGradientShowHandler>();
    colours->gradient = gradient;
    colours->color2 = Color(1, 0, 0, 1);
    for (bool shows : {true, false, true}) {
        if (shows) element->Show();
        else element->Hide();
        EXPECT_EQ(named->Active(), shows);
        EXPECT_EQ(canvas->Enabled(), shows);
        EXPECT_EQ(gradient->Enabled(), shows);
    }
    EXPECT_EQ(gradient->color2, Color(1, 0, 0, 1));
}

TEST_F(ElementHandlersTest, RowsBelowNoCanvasAreLaidOutWhenTheyComeUp) {
    Weak<SceneObject> page = SceneObject::New("page");
    page->Add<Rect>();
    auto row = [&page] {
        Weak<SceneObject> made = SceneObject::New("row", page.Get());
        made->Add<Rect>();
        // The row takes the width of its content: two texts of 70 make 140.
        made->Add<LayoutGroup>()->fitToContent = true;
        for (int i = 0; i < 2; i++) {
            Weak<SceneObject> text = SceneObject::New("text", made.Get());
            text->Add<Rect>();
            text->Add<LayoutElement>()->preferred.x = 70;
        }
        return made;
    };
    Weak<SceneObject> shown = row(), switchedOn = row();
    object->Add<RebuildLayoutShowHandler>()->target = Rect::Of(*shown);
    element->Show();
    switchedOn->Add<AutoRebuildLayoutHandler>();
    // Showing only asks for the layout, so the row still has its first width of 100 here and gets
    // its 140 in the frames that follow.
    EXPECT_EQ(Rect::Of(*shown)->Size().x, 100);
    RunFrames(3);
    EXPECT_EQ(Rect::Of(*shown)->Size().x, 140);
    // This row was never named by the element; the handler on the row itself had it laid out.
    EXPECT_EQ(Rect::Of(*switchedOn)->Size().x, 140);
}
