#pragma once
#include "core/state_machines/states.h"
#include "engine/base/name_hash.h"
#include "engine/world/animator.h"

// The movements that rules ask for by name.
namespace AnimHashes {
constexpr int32_t Idle = NameHash("Idle"), Walk = NameHash("Walk"), Run = NameHash("Run"), Action = NameHash("Action"),
                  happy = NameHash("happy"), walk_with_something = NameHash("walk_with_something");
}

// How a movement begins.
struct AnimationStart {
    bool randomizeTime = false;  // somewhere in its clip, or a crowd moves as one
    float fadeTime = -1;         // seconds from the pose on screen; below 0 at once
};

// A walk ends, work begins, somebody resets a pose, all in one frame: only the last wish for an animator counts.
class AnimationCommandBuffer {
public:
    static void PlayState(Weak<Animator> animator, int32_t state, AnimationStart start = {});

private:
    static void Apply();
};

// Hears the texts that clips call out at a moment of theirs: a kick that hits the ball, a car that is back.
//   WorldObjectExtensions::GetOrAddComponent<AnimationsCallbackReceiver>(agent.Transform())->OnCallback()
class AnimationsCallbackReceiver : public Behaviour {
public:
    Observable<std::string>& OnCallback() { return onCallback; }
    void AnimationEvent(const std::string& text) { onCallback.Publish(text); }
    CALLS(AnimationEvent);

private:
    Subject<std::string> onCallback;
};

class SetAnimationsState : public InstantState {
public:
    SetAnimationsState(Weak<Animator> animator, int32_t state, AnimationStart start = {})
        : animator(animator), state(state), start(start) {}
    void Enter(SequenceSSM& machine) override;

private:
    Weak<Animator> animator;
    int32_t state;
    AnimationStart start;
};
