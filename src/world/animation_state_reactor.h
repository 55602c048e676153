#pragma once
#include <string>
#include <vector>

#include "engine/scene/wired_event.h"

class Animator;

// Calls what is wired to the beginning and the end of a movement, such as the lights of a machine that runs.
//   "AnimationStateReactor": { "states": ["Action"],
//     "onEnter": [{ "on": "/Lights", "call": "SetActive", "with": true }],
//     "onExit": [{ "on": "/Lights", "call": "SetActive", "with": false }] }
class AnimationStateReactor : public Behaviour {
public:
    Weak<Animator> animator;  // none: its own
    std::vector<std::string> states;
    WiredEvent onEnter, onExit;
    FIELDS(animator, states, onEnter, onExit);

private:
    void OnEnable() override;
};
