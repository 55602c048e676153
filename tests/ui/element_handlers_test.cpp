#include "ui/element_handlers.h"

#include "engine/canvas/canvas.h"
#include "stage/engine_test.h"
#include "ui/transition_handlers.h"

namespace {

struct Plain : UIElement {
    void OnShow(const UiContext&, TransitionMode) override {}
};

struct ElementHandlersTest : EngineTest {
    ElementHandlersTest() { StartTweens(); }
    Weak<SceneObject> object = SceneObject::New("element");
    Weak<Plain> element = object->Add<Plain>();
};

}  // namespace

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

TEST_F(ElementHandlersTest, ObjectGoesOffAndOnAgainAfterItsDelay) {
    object->Add<WorldObjectShowHandler>()->delay = 0.5f;
    element->Show();
    EXPECT_FALSE(object->Active());
    RunSeconds(0.6);
    EXPECT_TRUE(object->Active());
}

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
    Utilities::SendHierarchy(*panel, HideIntentionMessage{panel});
    EXPECT_FALSE(element->IsShowing());
}

TEST_F(ElementHandlersTest, ShortFadeOutIsNotUndoneByALongFadeIn) {
    Weak<CanvasGroup> group = object->Add<CanvasGroup>();
    Weak<CanvasGroupShowHideHandler> handler = object->Add<CanvasGroupShowHideHandler>();
    handler->canvasGroup = group;
    handler->showTransition.enable = handler->hideTransition.enable = true;
    handler->showTransition.duration = 1;
    element->Show();
    RunSeconds(0.3);
    element->Hide();
    EXPECT_FALSE(group->interactable);
    RunSeconds(2);
    EXPECT_EQ(group->alpha, 0);
}
