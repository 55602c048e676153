/*
 * Two rectangles overlap when their world boxes cross on both axes at once.
 */
#include "ui/rect_tools.h"

#include "engine/canvas/rect.h"

bool Overlaps(const Rect& target, const Rect& area) {
    Box a = target.World(), b = area.World();
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}
