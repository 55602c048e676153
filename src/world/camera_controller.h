#pragma once
#include <functional>
#include <string>

#include "engine/scene/scene_object.h"
#include "engine/tween/ease.h"

// A place that lessons name by its tag to show it.
class CameraTarget : public Behaviour {
public:
    std::string cameraTargetTag;
    FIELDS(cameraTargetTag);
};

// The view of the world, as the game moves it. Without a world there is nothing to do.
namespace CameraController {
void SetBounds(const SceneObject& leftBottom, const SceneObject& rightTop);  // see CameraMovementController

void FocusOn(vec3 point);                           // in the middle of the window, at once
void FocusEveryFrame(std::function<vec3()> point);  // and again in each frame, until another focus
void StopFocusEveryFrame();
void SetPositionSpeedBased(vec3 point, float speed, Ease ease);  // units a second
void SetZoomSpeedBased(float size, float speed);                 // half the height it sees

bool PositionIsVisible(vec3 point);
vec3 PointInPlane();  // the ground in the middle of the window
Weak<SceneObject> GetCameraTarget(std::string_view tag);

// While something covers the whole window, the world needs not be drawn.
void TurnOff();
void TurnOn();
}  // namespace CameraController
