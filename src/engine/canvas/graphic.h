#pragma once
#include <span>

#include "engine/base/enum.h"
#include "engine/draw/vertex.h"
#include "engine/scene/scene_object.h"

class CanvasRenderer;

// Something visible that fills the rectangle of its object.
class Graphic : public Behaviour {
public:
    Color color = White;
    bool takesPointer = true;  // whatever its colour
    FIELDS(color, takesPointer);

    virtual void Draw(CanvasRenderer&, const Box&) {}  // the box lies around the pivot, in units
};

// Rewrites the corners of everything that the graphics beside it draw.
class MeshEffect : public Behaviour {
public:
    virtual void Modify(std::span<Vertex> vertices, const Box& box) = 0;
};

ENUM(EffectMode, None, Grayscale);
// A filter on the graphics beside it and all below, switched per state of a control.
class UiEffect : public Behaviour {
public:
    EffectMode mode{};
    FIELDS(mode);
};
