#pragma once
#include <vector>

#include "core/library/messengers.h"
#include "engine/input/pointer_event.h"
#include "ui/ui_element.h"

// The behaviours with which designers make an element come and go. Put beside a `UIElement`, each answers the modes
// of its mask. A delayed effect is dropped when the opposite event comes first.

class Canvas;
class Raycaster;
class Rect;
class Button;
class UIGradientSimple;

class ElementShowHandler : public Behaviour, public IElementShowHandler {
public:
    TransitionMode mode = TransitionMode::Any;
    FIELDS(mode);
    bool CanHandleShow(TransitionMode shown) const override { return ::Any(mode & shown); }
};

class ElementHideHandler : public Behaviour, public IElementHideHandler {
public:
    TransitionMode mode = TransitionMode::Any;
    FIELDS(mode);
    bool CanHandleHide(TransitionMode hidden) const override { return ::Any(mode & hidden); }
};

// Does its work after a delay; the opposite event comes first and drops it.
class DelayedShowHandler : public ElementShowHandler, public IElementHideHandler {
public:
    float delay = 0;  // seconds
    MORE_FIELDS(ElementShowHandler, delay);
    void OnShow(UIElement&, TransitionMode) override;
    bool CanHandleHide(TransitionMode) const override { return true; }
    void OnHide(UIElement&, TransitionMode) override { pending.End(); }

protected:
    virtual void Prepare() {}  // at once
    virtual void Apply() = 0;

private:
    Subscription pending;
};
class DelayedHideHandler : public ElementHideHandler, public IElementShowHandler {
public:
    float delay = 0;
    MORE_FIELDS(ElementHideHandler, delay);
    void OnHide(UIElement&, TransitionMode) override;
    bool CanHandleShow(TransitionMode) const override { return true; }
    void OnShow(UIElement&, TransitionMode) override { pending.End(); }

protected:
    virtual void Prepare() {}
    virtual void Apply() = 0;

private:
    Subscription pending;
};

// Answers every mode, both ways.
class ElementShowHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    bool CanHandleShow(TransitionMode) const override { return true; }
    bool CanHandleHide(TransitionMode) const override { return true; }
};

// ---- objects

class SimpleShowHandler : public ElementShowHandler {
    void OnShow(UIElement& element, TransitionMode) override { element.Owner().SetActive(true); }
};
class SimpleHideHandler : public ElementHideHandler {
    void OnHide(UIElement& element, TransitionMode) override { element.Owner().SetActive(false); }
};

class SendShowScreenEventShowHandler : public ElementShowHandler {  // tells analytics what the player looks at
    void OnShow(UIElement& element, TransitionMode) override;
};

class WorldObjectShowHandler : public DelayedShowHandler {  // off at once, on again after the delay
    void Prepare() override { Owner().SetActive(false); }
    void Apply() override { Owner().SetActive(true); }
};
class WorldObjectHideHandler : public DelayedHideHandler {
    void Apply() override { Owner().SetActive(false); }
};
class DestroyHideHandler : public DelayedHideHandler {
    void Apply() override { Destroy(Owner()); }
};
class WorldObjectsShowHideHandler : public ElementShowHideHandler {
public:
    std::vector<Weak<SceneObject>> worldObjects;
    FIELDS(worldObjects);

private:
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
};
class UiParticlesShowHideHandler : public ElementShowHideHandler {  // they begin when they are switched on
public:
    std::vector<Weak<SceneObject>> uiParticles;
    FIELDS(uiParticles);

private:
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
};

// ---- canvases: what is off is neither drawn nor touched, but stays alive

class CanvasShowHideHandler : public ElementShowHideHandler {
public:
    Weak<Canvas> canvas;
    Weak<Raycaster> raycaster;
    float hideDelay = -1;  // for the canvas alone: nothing can be touched while it fades
    FIELDS(canvas, raycaster, hideDelay);

private:
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
    Subscription pending;
};
class CanvasShowHandler : public DelayedShowHandler {
public:
    Weak<Canvas> canvas;
    Weak<Raycaster> raycaster;
    MORE_FIELDS(DelayedShowHandler, canvas, raycaster);

private:
    void Apply() override;
};
class CanvasHideHandler : public DelayedHideHandler {
public:
    Weak<Canvas> canvas;
    Weak<Raycaster> raycaster;
    MORE_FIELDS(DelayedHideHandler, canvas, raycaster);

private:
    void Prepare() override;
    void Apply() override;
};

// ---- behaviours and layout

class BehavioursEnablerShowHandler : public ElementShowHandler {
public:
    std::vector<Weak<Behaviour>> components;
    MORE_FIELDS(ElementShowHandler, components);

private:
    void OnShow(UIElement&, TransitionMode) override;
};
class BehavioursDisablerHideHandler : public ElementHideHandler {
public:
    std::vector<Weak<Behaviour>> components;
    MORE_FIELDS(ElementHideHandler, components);

private:
    void OnHide(UIElement&, TransitionMode) override;
};
class UiGradientShowHandler : public ElementShowHandler {
public:
    Weak<UIGradientSimple> gradient;
    Color color1 = White, color2 = White;
    MORE_FIELDS(ElementShowHandler, gradient, color1, color2);

private:
    void OnShow(UIElement&, TransitionMode) override;
};
class RebuildLayoutShowHandler : public ElementShowHandler {  // after two frames, when texts have their sizes
public:
    Weak<Rect> target;
    MORE_FIELDS(ElementShowHandler, target);

private:
    void OnShow(UIElement&, TransitionMode) override;
    Subscription pending;
};

// Objects that are on exactly while their trigger overlaps a frame, such as tiles that scroll into view.
class OverlapTarget : public Behaviour {
public:
    Weak<Rect> trigger;  // its own rectangle when none is named
    std::vector<Weak<SceneObject>> targets;
    FIELDS(trigger, targets);
    void Show(bool on);

private:
    void OnAwake() override;
};
class OverlapShowHideHandler : public ElementShowHideHandler {
public:
    Weak<Rect> frame;
    std::vector<Weak<OverlapTarget>> targets;
    FIELDS(frame, targets);

private:
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
    Subscription perFrame;
};

// ---- the back key and other screens

// The back key closes the element, or asks it when it is an `IBackButtonHandler`.
class HideOnBackButton : public ElementShowHideHandler, public IBackButtonHandler {
    void OnShow(UIElement& element, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
    void OnBackButton() override;
    Weak<UIElement> uiElement;
};

// A tap beside the panel does what the back key does.
class BackOnTapBeside : public Behaviour, public IPointerClick {
public:
    Weak<Rect> panel;
    FIELDS(panel);
    void OnPointerClick(PointerEvent event) override;
};
// Hears each finger that touches the window, wherever.
class WaitForClickBehaviour : public Behaviour {
public:
    Observable<>& OnClick() { return onClick; }

private:
    void OnUpdate(float) override;
    Subject<> onClick;
};
// The next click or key closes the element, wherever.
class HideOnAnyClick : public ElementShowHandler {
    void OnShow(UIElement& element, TransitionMode) override;
    Subscriptions watch;  // until the element is hidden
};
// Of all elements that have it only the latest stays open.
class ReplaceShowHandler : public ElementShowHandler {
    void OnShow(UIElement& element, TransitionMode) override;
};
// The back key does nothing while the element is showing.
class BlockBackButton : public ElementShowHideHandler, public IBackButtonHandler {
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
    void OnBackButton() override;
};

// Another screen comes and goes with this one.
class UiElementTypeShowHideHandler : public ElementShowHideHandler {
public:
    ::UiElementType uiElementType = ::UiElementType::Unknown;
    TransitionMode hideMode = TransitionMode::OpenOrClose | TransitionMode::Store;
    FIELDS(uiElementType, hideMode);
    bool CanHandleHide(TransitionMode mode) const override { return ::Any(hideMode & mode); }

private:
    void OnShow(UIElement&, TransitionMode mode) override;
    void OnHide(UIElement&, TransitionMode mode) override;
};

// Closes the element by a button that answers only after a while, so that a quick tap skips nothing.
class DelayedHideElementShowHideHandler : public ElementShowHideHandler {
public:
    TransitionMode mode = TransitionMode::Any;
    Weak<Button> hideButton;
    float delay = 0;
    FIELDS(mode, hideButton, delay);
    bool CanHandleShow(TransitionMode shown) const override { return ::Any(mode & shown); }
    bool CanHandleHide(TransitionMode hidden) const override { return ::Any(mode & hidden); }

private:
    void OnShow(UIElement& element, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override { clicks.End(); }
    Subscription clicks;
};

// Closes the element beside it for a panel somewhere below, which needs not know its screen:
//   Utilities::SendHierarchy(Owner(), HideIntentionMessage{Owner()});
struct HideIntentionMessage {
    Weak<SceneObject> sender;
    TransitionMode mode = TransitionMode::OpenOrClose;
};
class HideIntentionHandler : public Behaviour, public Utilities::IMessageHandler<HideIntentionMessage> {
public:
    void OnMessage(const HideIntentionMessage& message) override { Owner().Get<UIElement>()->Hide(message.mode); }
};
