#pragma once
#include <functional>

#include "engine/base/enum.h"
#include "engine/base/math.h"
#include "engine/flow/observable.h"

class SceneObject;

ENUM(GestureKind, SwipeStart, Swipe, SwipeEnd, Pinch, PinchIn, PinchOut, PinchEnd);

// What one or two fingers, the left button or the wheel do to the view.
struct Gesture {
    GestureKind kind{};
    vec2 start{0}, now{0};  // window pixels, y up; of a pinch: between the fingers
    float delta = 0;        // of a pinch: how far it went, in a window whose smaller side is 1080; never below 0
    int touches = 0;
    bool overInterface = false;  // where it began
};

// What the game asks and decides about pointers and keys. Who wants the events of an object implements
// `IPointerPress` and its likes.
namespace Input {
// May this object be touched? Asked before each event; none: everything may.
void SetGate(std::function<bool(const SceneObject&)> allows);

void SetGestures(bool on);  // off: running ones end
Observable<Gesture>& OnGesture();

// In this frame
bool BackDown();
bool AnyKeyDown();
bool PointerDown();
bool PointerUp();
}  // namespace Input
