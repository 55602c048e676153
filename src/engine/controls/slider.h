#pragma once
#include "engine/canvas/rect.h"
#include "engine/controls/value_control.h"
#include "engine/input/pointer_event.h"

// Chooses a number between two others; follows the finger along its rectangle.
class Slider : public ValueControl<float>, public IPointerPress, public IPointerDrag {
public:
    float minimum = 0, maximum = 1;
    bool wholeNumbers = false;
    Weak<Rect> handle, filled;  // moved and stretched through their anchors
    FIELDS(value, minimum, maximum, wholeNumbers, handle, filled);

    void OnPointerDown(PointerEvent event) override { Follow(event); }
    void OnDrag(PointerEvent event) override { Follow(event); }

private:
    void Follow(PointerEvent event);
    void Show() override;
};
