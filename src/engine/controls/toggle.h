#pragma once
#include "engine/controls/value_control.h"
#include "engine/input/pointer_event.h"

// A switch that each click turns over.
class Toggle : public ValueControl<bool>, public IPointerClick {
public:
    Weak<SceneObject> mark;  // to be seen while it is on
    FIELDS(value, mark);

    void Set(bool to);
    void OnPointerClick(PointerEvent) override;

private:
    void Show() override;
};

// Of the toggles below, one is on: turning one on turns the others off, and no click turns it off again.
class ToggleGroup : public Behaviour {};
