#pragma once
#include "engine/base/math.h"
#include "engine/tween/ease.h"

// Moves the view of the world by itself.
namespace CameraController {
void FocusOn(vec3 point);                                        // in the middle of the window, at once
void SetPositionSpeedBased(vec3 point, float speed, Ease ease);  // units a second
void SetZoomSpeedBased(float size, float speed);                 // half the height it sees
void Stop();                                                     // leaves it where it is
}  // namespace CameraController
