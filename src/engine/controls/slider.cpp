/*
 * Maps the pointer to a value and the value to anchors. On a box from 100 to 300, a pointer at 150
 * in a range of 0 to 10 gives 2.5, or 3 in whole numbers.
 */
#include "engine/controls/slider.h"

#include "engine/controls/button.h"

void Slider::Follow(PointerEvent event) {
    Box box = Rect::Of(Owner())->World();
    if (box.width <= 0 || !AnswersPointer(Owner())) return;
    float to = glm::mix(minimum, maximum, std::clamp((event.now.x - box.x) / box.width, 0.f, 1.f));
    Set(wholeNumbers ? std::round(to) : to);
}

void Slider::Show() {
    float part = maximum > minimum ? std::clamp((value - minimum) / (maximum - minimum), 0.f, 1.f) : 0;
    if (handle) handle->anchorMin.x = handle->anchorMax.x = part;
    if (filled) filled->anchorMax.x = part;
}
