#pragma once
#include "economy/managers.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"

class AgentBehaviour;
class AgentTask;
class HangAroundBehaviour;
struct ManagerPurchasedMessage;

// Where a manager spends his day in a hospital. He is there as soon as he is engaged.
class GenericManagerActivator : public Behaviour {
public:
    bool isIdleManager = true;  // which of the two types counts
    IdleManagerType idleManagerType{};
    FinancialManagerType financialManagerType{};
    Address<Template> managerAsset;
    Weak<HangAroundBehaviour> hangAroundBehaviour;
    FIELDS(isIdleManager, idleManagerType, financialManagerType, managerAsset, hangAroundBehaviour);
    bool IsFor(const ManagerPurchasedMessage& engaged) const;
    const Weak<AgentBehaviour>& Agent() const { return agent; }  // none: not engaged, or still on his way

private:
    void OnEnable() override;
    void OnDisable() override;
    Task<> Appear();
    Subscription status;
    Weak<AgentBehaviour> agent;
    Ref<AgentTask> task;
    bool isComing = false;
};
