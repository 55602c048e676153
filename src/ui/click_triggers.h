#pragma once
#include "engine/flow/observable.h"
#include "engine/input/pointer_event.h"
#include "engine/scene/scene_object.h"
#include "ui/clickable.h"
#include "ui/hold_repeat.h"

class BoxArea;

// Every click on its object.
class PointerClickTrigger : public Behaviour, public IPointerClick, public IClickable {
public:
    void OnPointerClick(PointerEvent) override { onClick.Publish(); }
    Observable<>& OnClick() override { return onClick; }

private:
    Subject<> onClick;
};
Observable<>& ClicksOn(SceneObject& object);  // adds the trigger when it is missing

// Only clicks whose finger hardly travelled, so that a drag of the view opens no room.
class ObservablePointerClickWithinThresholdTrigger : public Behaviour, public IPointerClick, public IClickable {
public:
    float threshold = 0.02f;  // of the smaller side of the window
    FIELDS(threshold);
    void OnPointerClick(PointerEvent event) override;
    Observable<>& OnClick() override { return onClick; }

private:
    Subject<> onClick;
};

// Clicks at once, and again while held.
class ObservableStickClickTrigger : public Behaviour, public IPointerPress {
public:
    HoldRepeat repeat;
    FIELDS(repeat);
    Observable<>& OnStickClick() { return onStickClick; }
    void OnPointerDown(PointerEvent) override;
    void OnPointerUp(PointerEvent) override { stick = false; }
    void Stop() { stick = false; }

private:
    void OnUpdate(float seconds) override;
    void OnDisable() override { stick = false; }
    Subject<> onStickClick;
    bool stick = false;
};

// Hands the clicks of a trigger to the nearest object above that wants them, such as the room it stands in.
struct IClickDispatcher {
    virtual ~IClickDispatcher() = default;
};
class ClickWithinThresholdDispatcher : public Behaviour, public IClickDispatcher {
public:
    Weak<ObservablePointerClickWithinThresholdTrigger> clickTrigger;
    FIELDS(clickTrigger);

private:
    void OnEnable() override;
};

Weak<BoxArea> ClickedBox(const SceneObject& object);  // where such clicks find it: all that it takes up; or none
