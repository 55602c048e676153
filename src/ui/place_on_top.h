#pragma once
#include "engine/scene/scene_object.h"

class Canvas;
class Raycaster;

// Lifts a control above the rest of the interface as long as this lives, so that a lesson can point at it.
class PlacedOnTop {
public:
    explicit PlacedOnTop(SceneObject& object);
    PlacedOnTop(const PlacedOnTop&) = delete;
    ~PlacedOnTop();

private:
    Weak<Canvas> canvas;
    Weak<Raycaster> raycaster;
    bool ownCanvas, ownRaycaster;  // made here, so taken away again
    std::optional<int> orderBefore;
};
