#include "ui/click_triggers.h"

#include "engine/canvas/canvas.h"
#include "ui/child_click.h"

Observable<>& ClicksOn(SceneObject& object) {
    Weak<PointerClickTrigger> trigger = object.Get<PointerClickTrigger>();
    if (!trigger) trigger = object.Add<PointerClickTrigger>();
    return trigger->OnClick();
}

void ObservablePointerClickWithinThresholdTrigger::OnPointerClick(PointerEvent event) {
    vec2 window = Canvas::WindowSize();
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
