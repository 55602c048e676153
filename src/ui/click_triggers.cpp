/*
 * Turns pointer input into observable clicks under three rules: any click counts, only one whose
 * finger stayed close counts, or a press counts and repeats while held. The dispatcher subscribes
 * when enabled and passes clicks of the second kind up the hierarchy.
 */
#include "ui/click_triggers.h"

#include "core/util/world_object_extensions.h"
#include "engine/canvas/canvas.h"
#include "engine/world/box_area.h"
#include "ui/child_click.h"

Observable<>& ClicksOn(SceneObject& object) {
    Weak<PointerClickTrigger> trigger = object.Get<PointerClickTrigger>();
    if (!trigger) trigger = object.Add<PointerClickTrigger>();
    return trigger->OnClick();
}

void ObservablePointerClickWithinThresholdTrigger::OnPointerClick(PointerEvent event) {
    vec2 window = Canvas::WindowSize();
    // Measured against the smaller side, so the limit is the same share of any window: 0.02 of
    // 1920 by 1080 allows 21.6 of travel.
    if (glm::distance(event.pressed, event.now) <= threshold * std::min(window.x, window.y)) onClick.Publish();
}

void ObservableStickClickTrigger::OnPointerDown(PointerEvent) {
    repeat.Start();
    stick = true;
    onStickClick.Publish();
}

void ObservableStickClickTrigger::OnUpdate(float seconds) {
    if (stick && repeat.Advance(seconds)) onStickClick.Publish();
}

void ClickWithinThresholdDispatcher::OnEnable() {
    untilDisabled += clickTrigger->OnClick().Subscribe([this] { ChildClick<IClickDispatcher>(*this, Owner()); });
}

Weak<BoxArea> ClickedBox(const SceneObject& object) {
    Weak<SceneObject> clicked = WorldObjectExtensions::FindGrandChild(object, "ClickDispatcher");
    return clicked ? clicked->Get<BoxArea>() : nullptr;
}
