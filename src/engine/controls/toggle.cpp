/*
 * Switches a toggle and keeps its group to one that is on. The others go off, and tell so, before
 * this one goes on.
 */
#include "engine/controls/toggle.h"

#include "engine/controls/button.h"

void Toggle::Set(bool to) {
    if (Weak<ToggleGroup> group = Owner().Above<ToggleGroup>(); group && to)
        for (const Weak<Toggle>& other : group->Owner().Below<Toggle>(true))
            if (other && other.Get() != this) other->Set(false);
    ValueControl::Set(to);
}

void Toggle::OnPointerClick(PointerEvent) {
    // In a group this is always true.
    if (AnswersPointer(Owner())) Set(!value || Owner().Above<ToggleGroup>());
}

void Toggle::Show() {
    if (mark) mark->SetActive(value);
}
