#pragma once
#include "agents/agent.h"
#include "app/assets/world_object_source.h"
#include "core/state_machines/states.h"
#include "engine/content/asset_name.h"
#include "engine/tween/tween.h"
#include "ui/world_effects.h"
#include "ui/world_space_effect.h"

class Item;
class OutbreakInstance;
class ProgressBar;
class Sound;

ENUM(FightState, None, Fighting, Fallen);

// What lets somebody fight. On everybody's body, and idle until an outbreak calls `Prepare`.
class FightingController : public Behaviour {
public:
    std::string runState = "Run", attackState = "Attack", fallState = "Fall";
    std::vector<Ref<WorldObjectSource>> weapons;  // he grabs one of them
    AssetName<Template> hpBar;
    WorldEffectInfo receiveDamageEffect, deathEffect;
    std::vector<AssetName<Sound>> hitSounds;           // any of these
    float attackRange = 2.5f, lostTargetDistance = 3;  // an enemy in between is hit, but nobody begins to
    FIELDS(runState, attackState, fallState, weapons, hpBar, receiveDamageEffect, deathEffect, hitSounds, attackRange,
           lostTargetDistance);

    void Prepare(IAgent& agent);
    void ExitFightMode();
    const Reactive<FightState>& State() const { return state; }
    bool IsFighting() const { return state.Value() == FightState::Fighting; }
    bool IsFallen() const { return state.Value() == FightState::Fallen; }
    const Reactive<float>& HpRate() const { return hpRate; }  // 0 to 1
    bool IsInvincible = false;                                // he takes part, but never falls

    // His enemy
    void SetTarget(Weak<FightingController> enemy);
    const Weak<FightingController>& Target() const { return target; }
    float DistanceTo(const FightingController& other) const;
    int WeightOf(const FightingController& enemy) const;  // the heaviest is attacked
    void OnHit();                                         // called by his clip
    CALLS(OnHit);
    void ReceiveDamage(float damage);

private:
    void OnDisable() override { ExitFightMode(); }
    void Fall();
    void Flinch();
    void DropWeapon();

    Weak<IAgent> agent;
    Reactive<FightState> state;
    Reactive<float> hpRate{1};
    float hp = 0, maxHp = 0, damage = 0;
    Weak<FightingController> target;
    std::vector<Weak<FightingController>> attackers;  // who has chosen him since he is here
    Shown<WorldSpaceEffect> bar;
    Ref<Tween> flinch;
    Weak<Item> dropped;
};

// Over somebody who has been hurt. Shown with him.
class HpBar : public WorldSpaceEffect {
public:
    Weak<ProgressBar> progress;
    MORE_FIELDS(WorldSpaceEffect, progress);

private:
    void OnPlay(const UiContext& context) override;
    void OnStop() override { changes.End(); }
    Subscription changes;
};

// Somebody's part in an outbreak: he runs to where his side gathers, then to an enemy, hits him until he falls, and
// looks for the next one. It ends with the outbreak.
class FightingBrainState : public InterruptibleState {
public:
    FightingBrainState(IAgent& agent, OutbreakInstance& outbreak, vec3 gathering);

private:
    void PerformState() override;
    void Cancel() override;
    void Look();
    Weak<FightingController> NextTarget() const;
    void Pursue();
    void Attack();
    void Rest();

    Weak<IAgent> agent;
    Weak<FightingController> fighter;
    Weak<OutbreakInstance> outbreak;
    vec3 gathering, goal{0};
    enum { Gathering, Waiting, Pursuing, Attacking, Resting } doing = Gathering;
};
