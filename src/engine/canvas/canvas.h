#pragma once
#include <optional>

#include "engine/canvas/rect.h"

// A sheet on which graphics are drawn. The outermost one fills the window; its objects are laid out, drawn and hit only
// while it is on. Equal orders, and all inside one canvas, follow the hierarchy, later siblings on top.
class Canvas : public Behaviour {
public:
    std::optional<int> sortingOrder;  // none: drawn in its place in the hierarchy; else also outside the masks above
    FIELDS(sortingOrder);

    static Weak<SceneObject> Pick(vec2 pixel);  // the topmost object that takes the pointer there
    static float PixelsPerUnit();               // 1080 x 1920 units always fit into the window
    static vec2 WindowSize();                   // in pixels

    static void FitWindow();                     // takes over its size; each frame begins with it
    static const std::vector<Canvas*>& Roots();  // the outermost ones that are on

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Beside a canvas: its graphics take the pointer.
class Raycaster : public Behaviour {
public:
    bool ofWorld = false;  // they are touched like things of the world: a drag that begins on one moves the view
    FIELDS(ofWorld);
};

// Fades and switches everything below.
class CanvasGroup : public Behaviour {
public:
    float alpha = 1;            // multiplied with those above
    bool interactable = true;   // off: controls ignore the pointer but keep their look
    bool blocksPointer = true;  // off: the pointer falls through
    FIELDS(alpha, interactable, blocksPointer);
};

// Shows what is below only inside its rectangle; so does the pointer. Masks inside one another intersect.
class RectMask : public Behaviour {
public:
    float softness = 0;  // units over which the edge fades
    FIELDS(softness);
};
