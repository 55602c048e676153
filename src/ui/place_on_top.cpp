/*
 * Raises an object's canvas to a fixed high order on construction and undoes on destruction just
 * what it did, adding a canvas and a raycaster where the object has none.
 */
#include "ui/place_on_top.h"

#include "engine/canvas/canvas.h"

namespace {
constexpr int topmost = 10000;
template <class T>
Weak<T> GetOrAdd(SceneObject& object, bool& added) {
    Weak<T> found = object.Get<T>();
    added = !found;
    return found ? found : object.Add<T>();
}
}  // namespace

PlacedOnTop::PlacedOnTop(SceneObject& object) {
    canvas = GetOrAdd<Canvas>(object, ownCanvas);
    raycaster = GetOrAdd<Raycaster>(object, ownRaycaster);
    orderBefore = std::exchange(canvas->sortingOrder, topmost);
}

PlacedOnTop::~PlacedOnTop() {
    if (raycaster && ownRaycaster) Destroy(*raycaster);
    // The object may have gone first; then there is no order to give back.
    if (!canvas) return;
    if (ownCanvas) Destroy(*canvas);
    else canvas->sortingOrder = orderBefore;
}
