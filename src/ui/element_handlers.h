#pragma once
#include <vector>

#include "engine/flow/loop.h"
#include "ui/ui_element.h"

// The behaviours with which designers make an element come and go. Put beside a `UIElement`, each answers the modes
// of its mask. A delayed effect is dropped when the opposite event comes first.

class Canvas;
class Raycaster;
class Rect;
class Button;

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

// Off at once, on again after the delay.
class WorldObjectShowHandler : public ElementShowHandler, public IElementHideHandler {
public:
    float delay = 0;
    MORE_FIELDS(ElementShowHandler, delay);

private:
    void OnShow(UIElement&, TransitionMode) override;
    bool CanHandleHide(TransitionMode) const override { return true; }
    void OnHide(UIElement&, TransitionMode) override { pending.End(); }
    Subscription pending;
};
class WorldObjectHideHandler : public ElementHideHandler, public IElementShowHandler {
public:
    float delay = 0;
    MORE_FIELDS(ElementHideHandler, delay);

private:
    void OnHide(UIElement&, TransitionMode) override;
    bool CanHandleShow(TransitionMode) const override { return true; }
    void OnShow(UIElement&, TransitionMode) override { pending.End(); }
    Subscription pending;
};
class WorldObjectsShowHideHandler : public ElementShowHideHandler {
public:
    std::vector<Weak<SceneObject>> worldObjects;
    FIELDS(worldObjects);

private:
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
};
class DestroyHideHandler : public ElementHideHandler, public IElementShowHandler {
public:
    float delay = 0;
    MORE_FIELDS(ElementHideHandler, delay);

private:
    void OnHide(UIElement&, TransitionMode) override;
    bool CanHandleShow(TransitionMode) const override { return true; }
    void OnShow(UIElement&, TransitionMode) override { pending.End(); }
    Subscription pending;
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
class CanvasShowHandler : public ElementShowHandler, public IElementHideHandler {
public:
    Weak<Canvas> canvas;
    Weak<Raycaster> raycaster;
    float delay = 0;
    MORE_FIELDS(ElementShowHandler, canvas, raycaster, delay);

private:
    void OnShow(UIElement&, TransitionMode) override;
    bool CanHandleHide(TransitionMode) const override { return true; }
    void OnHide(UIElement&, TransitionMode) override { pending.End(); }
    Subscription pending;
};
class CanvasHideHandler : public ElementHideHandler, public IElementShowHandler {
public:
    Weak<Canvas> canvas;
    Weak<Raycaster> raycaster;
    float delay = 0;
    MORE_FIELDS(ElementHideHandler, canvas, raycaster, delay);

private:
    void OnHide(UIElement&, TransitionMode) override;
    bool CanHandleShow(TransitionMode) const override { return true; }
    void OnShow(UIElement&, TransitionMode) override { pending.End(); }
    Subscription pending;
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
class RebuildLayoutShowHandler : public ElementShowHandler {  // after two frames, when texts have their sizes
public:
    Weak<Rect> target;
    MORE_FIELDS(ElementShowHandler, target);

private:
    void OnShow(UIElement&, TransitionMode) override;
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
