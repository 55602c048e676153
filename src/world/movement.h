#pragma once
#include <optional>

#include "agents/agent.h"
#include "core/state_machines/states.h"
#include "engine/base/name_hash.h"
#include "engine/tween/tween.h"
#include "engine/world/animator.h"
#include "engine/world/nav_agent.h"

ENUM(MoveMode, Walk, Run, Custom);

namespace NavMeshSystem {
bool PointIsOnNavMesh(vec3 point, uint16_t areaMask = 1);  // 1: where anybody may walk
}

// Sends a body about, beside its NavAgent and its Animator. Tasks use `MoveState`.
class MovementBehaviour : public Behaviour {
public:
    struct Way {
        vec3 target{0};
        float speed = 0;                       // units a second, before the scale of time
        int32_t animation = NameHash("Walk");  // while he goes; he stands in "Idle" afterwards
        float fadeTime = -1;                   // of both; seconds
        // How near is there. Unless said, it is the agent's own distance, and he stops beside whoever stands there
        // already.
        std::optional<float> arriveDistance;
    };
    // `whenOver` hears true when he is there: at once, if he is there already. It hears false when there is no way,
    // also not after a moment. A second call silences the first.
    void MoveTo(const Way& way, std::function<void(bool arrived)> whenOver);
    void InterruptMovement();  // stops, and nobody is told
    bool PerformingMovement() const { return bool(whenOver); }
    bool IsFree(vec3 place) const;  // for him: nobody else is there, or on his way there

    // He hops onto a chair, a bed or into a car, off the navigation mesh if need be. The next `MoveTo` brings him back
    // to where he walked last.
    void PutAt(const Pose& pose);
    bool WarpTo(vec3 point);  // on the navigation mesh, without a walk; false: it is not near there

    SceneObject& EffectsRoot() const { return *effectsRoot; }  // on his head
    void BindHead(SceneObject& look);                          // of other clothes: what is shown above him moves there
    ::Animator& Animator() const { return *animator; }
    ::NavAgent& NavMeshAgent() const { return *navMeshAgent; }

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Hop(const Pose& to, std::function<void()> then = {});
    void Start();
    void Go(bool lastTry);
    bool TryClimbOut();
    void TakePlace(vec3 at);  // others keep clear of it until he takes another one
    void TakePlace() { TakePlace(Owner().World().position); }
    void LeavePlace();
    vec3 FreePlaceAt(vec3 wanted) const;
    void StandStill(float fadeTime);
    void End(bool arrived);

    Weak<::Animator> animator;
    Weak<::NavAgent> navMeshAgent;
    Weak<SceneObject> effectsRoot;
    Way way;
    std::optional<vec3> place;  // where he stands, or is going to
    std::function<void(bool)> whenOver;
    Subscription nextTry;
    Ref<Tween> hop;
};

// Goes somewhere and is over on arrival; fails when there is no way.
//   Make<MoveState>(agent, bed)
//   Make<MoveState>(agent, gate, MoveState::Options{.mode = MoveMode::Run, .arriveDistance = 3})
class MoveState : public InterruptibleState {
public:
    struct Options {
        MoveMode mode = MoveMode::Walk;
        float customSpeed = 3.5f;                  // in the mode `Custom`,
        int32_t animation = 0;                     // and its movement; 0: "Walk", or "Run" if faster than he walks
        float fadeTime = -1;                       // seconds
        std::optional<float> arriveDistance = {};  // how near is there
        std::optional<float> completeTime = {};    // over after so many seconds, there or not
    };
    MoveState(IAgent& agent, vec3 destination) : MoveState(agent, destination, Options()) {}
    MoveState(IAgent& agent, vec3 destination, Options options);

protected:
    void PerformState() override;
    void InterruptAndComplete() override;
    void Cancel() override;

private:
    Weak<IAgent> agent;
    vec3 destination;
    Options options;
};

// On the navigation mesh, without a walk.
class NavMeshWarp : public InstantState {
public:
    NavMeshWarp(IAgent& agent, vec3 point) : agent(agent), point(point) {}
    void Enter(SequenceSSM& machine) override;

private:
    Weak<IAgent> agent;
    vec3 point;
};
