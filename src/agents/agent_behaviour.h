#pragma once
#include "agents/agent.h"
#include "engine/content/content.h"

// Somebody without a brain, such as a manager or the sponsor: whoever lets him appear gives him his tasks, too.
class AgentBehaviour : public Behaviour, public IAgent {
public:
    static Weak<AgentBehaviour> Appear(const Template& look, SceneObject& place);  // he stays a part of that

    float walkSpeed = 5, runSpeed = 10;
    FIELDS(walkSpeed, runSpeed);

    ::AgentType AgentType() const override { return ::AgentType::None; }
    float WalkSpeed() const override { return walkSpeed; }
    float RunSpeed() const override { return runSpeed; }
    float MaxHp() const override { return 100; }
    float HitDamage() const override { return 100; }
    SceneObject& Transform() const override { return Owner(); }
    ::MovementBehaviour& MovementBehaviour() const override;
    Ref<BrainController> Brain() const override { return nullptr; }
    Ref<::EquipmentController> EquipmentController() const override;

private:
    void OnAwake() override;
    Weak<::MovementBehaviour> movement;
};
