#pragma once
#include "engine/base/enum.h"
#include "engine/flow/observable.h"
#include "engine/input/pointer_event.h"
#include "engine/scene/scene_object.h"

ENUM(ButtonState, Normal, Pressed, Disabled);

// Can be clicked, and shows in which state it is; the look of the states is up to a derived class.
// There is no state for a pointer that merely lies on it: after a click it would look pressed for ever.
class Button : public Behaviour, public IPointerPress, public IPointerClick {
public:
    bool Interactable() const { return interactable; }
    void SetInteractable(bool on);   // off: also ends a press
    void SetLooksPossible(bool on);  // off: looks disabled, but can be clicked
    void CancelPress();              // no click will follow; others on the object go on hearing the pointer
    Observable<>& OnClick() { return onClick; }
    FIELDS(interactable);

    void OnPointerDown(PointerEvent) override;
    void OnPointerExit(PointerEvent) override { CancelPress(); }
    void OnPointerUp(PointerEvent) override;
    void OnPointerClick(PointerEvent) override;

protected:
    void OnEnable() override;
    void OnDisable() override { pressed = false; }
    virtual void DoStateTransition(ButtonState) {}

private:
    void ShowState();
    Subject<> onClick;
    ButtonState shown{};
    bool interactable = true, looksPossible = true, pressed = false, held = false;
};

// Whether controls on this object answer the pointer: the button beside them and all groups above allow it.
bool AnswersPointer(const SceneObject& object);
