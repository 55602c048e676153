#pragma once
#include "progression/scenario.h"

class ShowElementsButton;

// He taps the key of the guest of honour, which opens nothing yet; or he leaves a room with little cash; or he comes
// for the third time.
class VipCampaignTrigger : public ScenarioTrigger {
public:
    int moneyThreshold = 0;
    FIELDS(moneyThreshold);
    void Enable(Entity& activator) override;
    void Cancel() override { Purge(); }

private:
    void WatchKey();
    void Triggered(bool byKey);  // leaves the key on the lesson's entity if that was it
    void Purge();
    Weak<Entity> activator;
    Weak<ShowElementsButton> key;
    Subscription gameView;
};

// What is said depends on what the trigger found. Who has engaged a manager needs no guest, and no lesson.
class VipCampaignDecision : public InstantState {
public:
    std::vector<Ref<ScenarioStep>> buttonCase, notEnoughMoneyCase, commonContinueSteps;
    FIELDS(buttonCase, notEnoughMoneyCase, commonContinueSteps);
    void Enter(SequenceSSM& machine) override;
};

// Offers the ad anew on the guest's screen: a lesson may have changed what it costs.
class RefreshVipCampaignClaim : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
