#pragma once
#include "ui/element_handlers.h"

// What screens do with the view of the world while they are showing.

// For a screen that covers the whole window: the world behind it needs not be drawn.
class CameraToggleShowHideHandler : public ElementShowHideHandler {
public:
    float turnOffDelay = 0.4f;  // seconds, until the screen has faded in
    FIELDS(turnOffDelay);

private:
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
    Subscription turnOff;
};

// Goes back to the zoom that the player had when the element opened.
class RestoreZoomHideHandler : public ElementShowHideHandler {
public:
    float zoomSpeed = 60;  // units a second
    FIELDS(zoomSpeed);

private:
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
    float targetZoom = 0;
};
