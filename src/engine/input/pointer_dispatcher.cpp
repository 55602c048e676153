/*
 * Follows each finger from down to up and tells scene objects about it. Down finds what was hit
 * and chooses the receivers of press and click separately; the receiver of a drag is sought later,
 * from the same hit, once the finger has moved far enough. The choices stay in one Held per
 * finger, as weak references, since a callback may destroy the object. EndPress and EndDrag empty
 * their reference before they deliver, so no end is told twice. BeginFrame has to run before the
 * events of its frame.
 */
#include "engine/input/pointer_dispatcher.h"

#include "engine/base/log.h"
#include "engine/flow/observable.h"
#include "engine/scene/scene_object.h"

namespace {
constexpr float dragDistance = 10;      // pixels; a trembling finger neither drags nor leaves
constexpr double doubleClick = 0.18;    // seconds from one click to the next: who aims takes longer;
constexpr float doubleClickReach = 24;  // and pixels between them

// To all receivers on the object. Each is looked at again: an earlier one may have ended it.
template <class Receiver, class... Args>
void Deliver(const Weak<SceneObject>& to, void (Receiver::*call)(PointerEvent, Args...), PointerEvent event,
             Args... args) {
    if (!to) return;
    for (const Weak<Receiver>& receiver : to->All<Receiver>()) {
        // The Ref keeps the behaviour in memory while its own callback runs, even if that destroys
        // it.
        Ref<Behaviour> behaviour(dynamic_cast<Behaviour*>(receiver.Get()));
        if (behaviour && behaviour->Enabled())
            Guard("a pointer event", std::source_location::current(), [&] { ((*receiver).*call)(event, args...); });
    }
}
}  // namespace

Weak<SceneObject> PointerDispatcher::Pick(vec2 pixel) const {
    Weak<SceneObject> hit = around.interface(pixel);
    return hit ? hit : around.world(pixel);
}

PointerDispatcher::Held* PointerDispatcher::Find(int64_t finger) {
    auto found = std::find_if(all.begin(), all.end(), [&](const Held& held) { return held.finger == finger; });
    return found == all.end() ? nullptr : &*found;
}

bool PointerDispatcher::Allows(const Weak<SceneObject>& object) const { return object && (!gate || gate(*object)); }

// The nearest object upwards that listens, if it may be touched.
template <class Receiver>
Weak<SceneObject> PointerDispatcher::Nearest(const Weak<SceneObject>& from) const {
    // The first running receiver decides. If the gate refuses its object the search stops with
    // nothing, so a touch on a blocked button doesn't fall through to a parent that listens too.
    for (SceneObject* at = from.Get(); at; at = at->Parent().Get())
        for (const Ref<Behaviour>& behaviour : at->Behaviours())
            if (behaviour->Running() && dynamic_cast<Receiver*>(behaviour.Get()))
                return Allows(at) ? Weak<SceneObject>(at) : nullptr;
    return nullptr;
}

void PointerDispatcher::BeginFrame(float length) {
    eventsSince = FrameTime() - length;
    for (Held& held : all) {
        auto lost = [&](const Weak<SceneObject>& object) {
            return object && (!object->ActiveInHierarchy() || !Allows(object));
        };
        // A click has no end to tell, so it is just forgotten. References to destroyed objects are
        // empty already and count as not lost.
        if (lost(held.click)) held.click = nullptr;
        if (lost(held.press)) EndPress(held);
        if (lost(held.drag)) EndDrag(held);
    }
}

bool PointerDispatcher::IsAimedAt(const Weak<SceneObject>& click, vec2 pixel) const {
    // Measured from the start of the frame, so that a long frame can't hide a quick second click.
    // After a click at 10.00, a frame of 0.20 seconds at 10.30 gives 10.10 - 10.00 = 0.10, which
    // is below 0.18 and counts as the second of two.
    bool isSecondOfTwo = eventsSince - last.at < doubleClick && glm::distance(last.pixel, pixel) < doubleClickReach;
    return !isSecondOfTwo || (click && click == last.on);
}

void PointerDispatcher::Down(vec2 pixel, int64_t finger) {
    // A finger that goes down twice without an up first ends its old hold, so Find has at most one
    // entry for each finger.
    Cancel(finger);
    Weak<SceneObject> hit = Pick(pixel), click = Nearest<IPointerClick>(hit);
    Held held{finger, {pixel, pixel}, hit};
    if (IsAimedAt(click, pixel)) {
        held.press = Nearest<IPointerPress>(hit);
        held.click = click;
    }
    all.push_back(held);
    Deliver(held.press, &IPointerPress::OnPointerDown, held.event);
}

void PointerDispatcher::Move(vec2 pixel, int64_t finger) {
    Held* held = Find(finger);
    if (!held || held->event.now == pixel) return;
    held->event.now = pixel;
    if (held->drag) return Deliver(held->drag, &IPointerDrag::OnDrag, held->event);
    if (glm::distance(held->event.pressed, pixel) < dragDistance) return;

    // There is one attempt for each hold: if nothing takes the drag at this moment, later moves
    // don't look again.
    if (std::exchange(held->mayDrag, false)) BeginDrag(*held);
    if (!held->press && !held->click) return;
    Weak<SceneObject> over = Pick(pixel);
    // Press and click may belong to a parent of what was hit, so being over a child counts as
    // well.
    auto isOver = [&over](const Weak<SceneObject>& held) { return over && held && over->IsWithin(*held); };
    if (!isOver(held->click)) held->click = nullptr;
    if (held->press && !held->left && !isOver(held->press)) {
        // Final for this hold: coming back brings neither a second exit nor the click.
        held->left = true;
        Deliver(held->press, &IPointerPress::OnPointerExit, held->event);
    }
}

void PointerDispatcher::BeginDrag(Held& held) {
    held.drag = Nearest<IPointerDrag>(held.hit);
    if (!held.drag) return;
    held.click = nullptr;
    // If the same object takes the drag, its press stays open and gets its up after OnEndDrag.
    if (!(held.drag == held.press)) EndPress(held);
    Deliver(held.drag, &IPointerDrag::OnBeginDrag, held.event);
    Deliver(held.drag, &IPointerDrag::OnDrag, held.event);
}

void PointerDispatcher::Up(vec2 pixel, int64_t finger) {
    // The last position counts like any move: a finger lifted 50 pixels away without a report in
    // between still starts a drag or loses its click.
    Move(pixel, finger);
    Held* found = Find(finger);
    if (!found) return;
    Held held = *found;
    all.erase(all.begin() + (found - all.data()));
    if (held.click) last = {held.click, pixel, FrameTime()};
    EndDrag(held);
    Deliver(held.press, &IPointerPress::OnPointerUp, held.event);
    // Asked again, because OnPointerUp may just have switched the object off.
    if (held.click && held.click->ActiveInHierarchy() && Allows(held.click))
        Deliver(held.click, &IPointerClick::OnPointerClick, held.event);
}

void PointerDispatcher::Cancel(int64_t finger) {
    Held* found = Find(finger);
    if (!found) return;
    Held held = *found;
    all.erase(all.begin() + (found - all.data()));
    EndDrag(held);
    EndPress(held);
}

void PointerDispatcher::Wheel(vec2 pixel, float notches) {
    Deliver(Nearest<IPointerWheel>(Pick(pixel)), &IPointerWheel::OnWheel, {pixel, pixel}, notches);
}

void PointerDispatcher::EndPress(Held& held) {
    held.click = nullptr;
    Weak<SceneObject> press = std::exchange(held.press, {});
    if (!held.left) Deliver(press, &IPointerPress::OnPointerExit, held.event);
    Deliver(press, &IPointerPress::OnPointerUp, held.event);
}

void PointerDispatcher::EndDrag(Held& held) {
    Deliver(std::exchange(held.drag, {}), &IPointerDrag::OnEndDrag, held.event);
}
