/*
 * Runs the calls wired to an event, finding each method by name on its target.
 */
#include "engine/scene/wired_event.h"

#include "engine/content/class_info.h"

void WiredEvent::operator()() const {
    for (const Wire& wire : std::vector<Wire>(wires))  // a call may change or destroy the owner
        if (wire.on) CallByName(*wire.on, wire.call, wire.with);
}

bool CallByName(SceneObject& on, std::string_view method, std::string_view with) {
    if (method == "SetActive") {
        // Any text but "true" switches off.
        on.SetActive(with == "true");
        return true;
    }
    for (const Ref<Behaviour>& behaviour : on.Behaviours()) {
        const CallInfo* call = behaviour->Class() ? behaviour->Class()->Call(method) : nullptr;
        if (!call) continue;
        // Keeps the behaviour through a call that may destroy it; returning afterwards avoids
        // walking a changed list.
        Ref<Behaviour> alive = behaviour;
        call->call(*alive, with);
        return true;
    }
    return false;
}
