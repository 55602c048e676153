#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"

// What a designer wired to an event: methods of objects in the same template, called by name.
//   "onPurchased": [{ "on": "/Sign", "call": "SetActive", "with": true }]
class WiredEvent {
public:
    struct Wire {
        Weak<SceneObject> on;
        std::string call, with;
    };
    void operator()() const;
    std::vector<Wire> wires;
};

// Calls a method that the class of one of the object's behaviours lists in `CALLS`; every object offers "SetActive".
// False when nobody there has it.
bool CallByName(SceneObject& on, std::string_view method, std::string_view with = {});

// Goes to the nearest object upwards, the start included, that has running handlers of the kind. All handlers on
// that object get it, nobody above does.
template <class Handler>
bool SendUp(const SceneObject& from, const std::function<void(Handler&)>& call) {
    for (const SceneObject* at = &from; at; at = at->Parent().Get()) {
        bool heard = false;
        for (const Weak<Handler>& handler : at->All<Handler>()) {
            Behaviour* behaviour = dynamic_cast<Behaviour*>(handler.Get());  // an earlier one may have ended it
            if (!behaviour || !behaviour->Running()) continue;
            heard = true;
            call(*handler);
        }
        if (heard) return true;
    }
    return false;
}
