#pragma once
#include "agents/agent_type.h"
#include "agents/indicator_mode.h"
#include "core/ecs/component.h"
#include "core/ecs/main_controller.h"
#include "engine/flow/observable.h"
#include "ui/visual_effect.h"

class Animator;
class BrainController;
class EquipmentController;
class IInteractable;
class ModuleController;
class MovementBehaviour;
class NavAgent;
class WorldSpaceEffect;
enum class CardId : int;

ENUM(Gender, Unknown, Male = 10, Female = 11);

// Anybody who walks about, as rooms, equipment and tasks see him. They keep a `Weak<IAgent>`.
//
//   Make<MoveState>(agent, point)                world/movement.h      walk there
//   InteractionBuilder(spot).Build(agent, 5)     world/interaction.h   walk there and do something for 5 seconds
//   agent.Brain()->ReviewTask(...)               agents/brain.h        give him something to do
class IAgent {
public:
    virtual ::AgentType AgentType() const = 0;
    bool IsPatient() const { return AgentType() == ::AgentType::Patient; }
    virtual float WalkSpeed() const = 0;  // units a second
    virtual float RunSpeed() const = 0;
    virtual float MaxHp() const = 0;
    virtual float HitDamage() const = 0;

    // His body. It throws while there is none.
    virtual SceneObject& Transform() const = 0;
    virtual ::MovementBehaviour& MovementBehaviour() const = 0;
    SceneObject& EffectsRoot() const;  // what is shown above him hangs here
    ::Animator& Animator() const;
    ::NavAgent& NavMeshAgent() const;

    virtual Ref<BrainController> Brain() const = 0;                      // managers have none
    virtual Ref<::EquipmentController> EquipmentController() const = 0;  // what he holds

    Weak<ModuleController> currentModule;  // the room he is in; rooms say so
    Weak<IInteractable> lastInteraction;   // what he used last, so that he takes something else next

protected:
    ~IAgent() = default;
};

// How fast people of a kind are, before the scale of time.
class SpeedComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(SpeedComponent);
    FIELDS(walkSpeed, runSpeed);
    float walkSpeed = 10, runSpeed = 20;
};

class GenderComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(GenderComponent);
    FIELDS(gender);
    Gender gender{};
};

// A person of the hospital: an entity with a brain, and with a body that is but a look: here it learns to walk and to
// carry. Each kind is a class of its own:
//
//   class CookController : public BaseAgentController {
//       TYPE_ALIAS(CookController);
//       ::AgentType AgentType() const override { return ::AgentType::Cook; }
//   };
//
//   auto cook = MainControllerOf<CookController>(*dimension->CreateEntity(blueprint));
//   cook->SetInstantiationInfo({pose, staffRoot});
//   co_await cook->Initialize();
//   cook->Brain()->StartBrain();         until then he stands there
class BaseAgentController : public MainController, public IAgent {
public:
    void SetEntity(const Ref<::Entity>& to) override;
    void SetInstantiationInfo(::InstantiationInfo to) { instantiationInfo = std::move(to); }  // before `Initialize`

    virtual ::Gender Gender() const;
    float WalkSpeed() const override { return speed->walkSpeed; }
    float RunSpeed() const override { return speed->runSpeed; }
    float MaxHp() const override { return 100; }
    float HitDamage() const override { return 0; }

    // Made from a card, not hired or admitted.
    virtual void SetAsSpecial(::CardId card) {
        cardId = card;
        indicators = IndicatorMode::SpecialWorker;
    }
    virtual bool IsSpecial() const { return cardId.has_value(); }
    bool IsRegular() const { return !IsSpecial(); }
    ::CardId CardId() const { return cardId.value(); }

    // The signs above him
    const Reactive<IndicatorMode>& Indicators() const { return indicators; }
    void SetIndicatorsMode(IndicatorMode to) { indicators = to; }

    SceneObject& Transform() const final;
    ::MovementBehaviour& MovementBehaviour() const final;
    Ref<BrainController> Brain() const final { return brain; }
    Ref<::EquipmentController> EquipmentController() const final;

protected:
    ::InstantiationInfo InstantiationInfo() const override;
    void PrimeInitialization() override;
    void DisableSendMessages() override;

private:
    Ref<SpeedComponent> speed;
    std::optional<::InstantiationInfo> instantiationInfo;
    std::optional<::CardId> cardId;
    Reactive<IndicatorMode> indicators;
    Subscription untilAsleep;
    Shown<WorldSpaceEffect> signs;
    Weak<::MovementBehaviour> movement;
    Ref<BrainController> brain;
};
