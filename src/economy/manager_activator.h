#pragma once
#include "economy/managers.h"
#include "engine/content/content.h"
#include "engine/scene/wired_event.h"

class AgentBehaviour;
class AgentTask;
class HangAroundBehaviour;
struct ManagerPurchasedMessage;

// Where a manager spends his day in a hospital. He is there as soon as he is engaged, and so may other things be.
class GenericManagerActivator : public Behaviour {
public:
    bool isIdleManager = true;  // which of the two types counts
    IdleManagerType idleManagerType{};
    FinancialManagerType financialManagerType{};
    Address<Template> managerAsset;
    Weak<HangAroundBehaviour> hangAroundBehaviour;
    WiredEvent onPurchased, onNotPurchased;  // at the start and whenever that changes
    FIELDS(isIdleManager, idleManagerType, financialManagerType, managerAsset, hangAroundBehaviour, onPurchased,
           onNotPurchased);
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
