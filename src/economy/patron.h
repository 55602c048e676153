#pragma once
#include "core/ecs/component.h"
#include "core/ecs/main_controller.h"
#include "engine/content/content.h"
#include "engine/flow/observable.h"
#include "world/center_life.h"

class AgentBehaviour;
class AgentTask;
class HangAroundBehaviour;
class SimpleTimer;
enum class CenterType : int;

ENUM(PromotionState, NotAvailable, Available, Active, Cooldown);

// How generous the sponsor is in one center, and how often he calls.
struct PatronCenterSettings {
    float minFactor = 1, maxFactor = 1.5f;             // of the cash, by chance
    float cooldownBase = 60, cooldownDispersion = 20;  // seconds between two calls, give or take
    float guaranteedIncome = 20;                       // he takes no center for poorer
    float squareIncomeFactor = 150;                    // the larger, the more small centers get
    FIELDS(minFactor, maxFactor, cooldownBase, cooldownDispersion, guaranteedIncome, squareIncomeFactor);
    float CooldownTime() const;
    int Cash(float hourlyBalance, float random) const;  // `random`: 0 to 1
};

class PatronMechanicSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(PatronMechanicSettings);
    FIELDS(regular, events);
    std::vector<PatronCenterSettings> regular = std::vector<PatronCenterSettings>(6);  // one for each center
    std::vector<PatronCenterSettings> events = std::vector<PatronCenterSettings>(2);
    const PatronCenterSettings& Of(CenterType center) const;
};

// The sponsor in the scene of a center, and where he waits with an offer and without one.
class PatronMechanicBehaviour : public EntityBehaviour {
public:
    TYPE_ALIAS(PatronMechanicBehaviour);
    Address<Template> look;
    Weak<HangAroundBehaviour> notActiveMode, activeMode;
    Weak<SceneObject> clickObject;  // goes with him while he can be tapped
    FIELDS(look, notActiveMode, activeMode, clickObject);

    Task<> Appear();
    void Wait(bool withOffer);
    void Leave();

private:
    void OnUpdate(float) override;
    Weak<AgentBehaviour> agent;
    Ref<AgentTask> task;
    bool hasOffer = false;
};

// A rich man who calls now and then: cash for an ad.
class PatronMechanicController : public MainController, public ICenterLife {
public:
    TYPE_ALIAS(PatronMechanicController);
    void Disable() override;
    void Activate() override;  // the first call comes soon, once the first lesson is over
    void Deactivate() override;
    void ForceSetAvailableState();

    const Reactive<PromotionState>& State() const { return state; }
    int UsualCash() const { return Cash(0.5f); }  // halfway between the least and the most
    void OnMakingDecision();                      // the player looks at the offer: only now it is drawn
    int Reward() const { return reward; }
    void OnReward();
    void OnReject() { SetCooldown(); }

private:
    Task<Weak<SceneObject>> CustomWorldObjectInit() override;
    void SetCooldown();
    void SetState(PromotionState to);
    const PatronCenterSettings& Numbers() const;
    int Cash(float random) const;  // `random`: 0 to 1
    PatronMechanicBehaviour& Scene() const { return *WorldObject()->Get<PatronMechanicBehaviour>(); }

    Reactive<PromotionState> state;
    int reward = 0;
    Ref<SimpleTimer> cooldownTimer;
    Subscription unlocked;
};
