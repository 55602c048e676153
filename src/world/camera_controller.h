#pragma once
#include <functional>
#include <string>

#include "engine/scene/scene_object.h"
#include "engine/tween/ease.h"
#include "ui/lesson_tags.h"

struct Bounds;

// A place that lessons name by its tag to show it.
class CameraTarget : public Behaviour {
public:
    LessonTag cameraTargetTag;
    FIELDS(cameraTargetTag);
};

// On a thing that is shown by something else: a room by who is treated there.
struct ICameraFocus {
    virtual Weak<SceneObject> GetTarget() const = 0;
};

// What one sees of the world.
struct CameraView {
    vec3 point{0};   // on the ground, in the middle of the window
    float size = 0;  // half the height that is seen
};

// The view of the world, as the game moves it. Without a world there is nothing to do.
namespace CameraController {
void SetBounds(const SceneObject& leftBottom, const SceneObject& rightTop);  // see CameraMovementController

void FocusOn(vec3 point);  // in the middle of the window, at once
// Keeps it there while it moves, until the view is led elsewhere, the player drags it or the thing is gone. The offset
// lies along x and z.
void FocusEveryFrame(Weak<SceneObject> object, vec2 offset = vec2(0));
void StopFocusEveryFrame();
void StopFollowing(const SceneObject& object);                   // if it is still this one
void SetPositionSpeedBased(vec3 point, float speed, Ease ease);  // units a second
void SetZoomSpeedBased(float size, float speed);                 // half the height it sees

// A thing stands whole in a part of the window, 0..1: in its middle and as large as it gets, or with the least change.
CameraView Framing(const Bounds& thing, const Box& part);
CameraView Revealing(const Bounds& thing, const Box& part);

// Looking into rooms, one after the other: each flight takes the same short time. In the end the player sees as much as
// before the first, and stays where he is.
void Visit(const CameraView& view);
void EndVisit();
void EndVisitAt(vec3 point);  // or where something is about to happen

bool PositionIsVisible(vec3 point);
vec3 PointInPlane();  // the ground in the middle of the window
Weak<SceneObject> GetCameraTarget(std::string_view tag);

// While something covers the whole window, the world needs not be drawn.
void TurnOff();
void TurnOn();
}  // namespace CameraController
