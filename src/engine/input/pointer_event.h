#pragma once
#include "engine/base/math.h"

// Where a finger or the mouse went down and where it is: window pixels, y up.
struct PointerEvent {
    vec2 pressed{0}, now{0};
};

// What a behaviour may hear of pointers. Each kind goes to the nearest object upwards with a receiver of that kind,
// and there to all of them. Whatever began gets its end; only a destroyed object hears nothing.
struct IPointerPress {
    virtual void OnPointerDown(PointerEvent) {}
    virtual void OnPointerExit(PointerEvent) {}  // left the object, or lost it to a drag; the up still comes
    virtual void OnPointerUp(PointerEvent) {}
};
// Pressed and released without leaving the object.
struct IPointerClick {
    virtual void OnPointerClick(PointerEvent) {}
};
struct IPointerDrag {
    virtual void OnBeginDrag(PointerEvent) {}
    virtual void OnDrag(PointerEvent) {}
    virtual void OnEndDrag(PointerEvent) {}
};
struct IPointerWheel {
    virtual void OnWheel(PointerEvent, float) {}  // notches, up is positive
};
