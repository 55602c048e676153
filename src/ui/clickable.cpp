/*
 * Borrows the click stream of a component on the object; the caller doesn't own it.
 */
#include "ui/clickable.h"

#include "engine/controls/button.h"

Observable<>* ClicksOf(const SceneObject& object) {
    if (Weak<IClickable> clickable = object.Get<IClickable>()) return &clickable->OnClick();
    Weak<Button> button = object.Get<Button>();
    return button ? &button->OnClick() : nullptr;
}
