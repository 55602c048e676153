#pragma once
#include "app/time/timer.h"
#include "progression/scenario.h"

enum class CenterType : int;

// When lessons may begin, in general. Each says when it fires.

class InstantTrigger : public ScenarioTrigger {  // at once
public:
    FIELDS();
    void Enable(Entity&) override { InvokeOnTrigger(); }
};
class NeverTrigger : public ScenarioTrigger {
public:
    FIELDS();
    void Enable(Entity&) override {}
};
class InGameTrigger : public ScenarioTrigger {  // as soon as the player is in the game
public:
    FIELDS();
    void Enable(Entity&) override;
};
// As soon as he sees the game view, his hands rest and nothing else wants him, no other lesson either: among steps it
// never fires.
class OnGameViewScreenTrigger : public ScenarioTrigger {
public:
    FIELDS();
    void Enable(Entity&) override;
    bool WantsNoLesson() const override { return true; }

private:
    virtual bool IsTime() const { return true; }  // what else has to be so at that moment
};
class SessionNumberTrigger : public ScenarioTrigger {  // at once, from this start of the game on
public:
    int sessionNumber = 2;
    FIELDS(sessionNumber);
    void Enable(Entity&) override;
};
class ScenarioCompletedTrigger : public ScenarioTrigger {  // as soon as all of these are over
public:
    std::vector<AuxiliaryTutorialType> types;
    FIELDS(types);
    void Enable(Entity&) override;
};
class AnyQuestCompletedTrigger : public ScenarioTrigger {  // with each quest, from this center on
public:
    CenterType center{};
    FIELDS(center);
    void Enable(Entity&) override;
};
class QuestCompletedTrigger : public ScenarioTrigger {  // with each quest of one contract, from this one on
public:
    CenterType center{};
    int contractIndex = 0, questNumber = 0;
    FIELDS(center, contractIndex, questNumber);
    void Enable(Entity&) override;
};
class ContractRewardTakenTrigger : public ScenarioTrigger {  // with the next contract that is claimed
public:
    FIELDS();
    void Enable(Entity&) override;
};
class WaitTrigger : public ScenarioTrigger {  // after so many seconds of game time
public:
    float time = 5;
    FIELDS(time);
    void Enable(Entity&) override;
    void Cancel() override;

private:
    Ref<SimpleTimer> simpleTimer;
};
class SetupTrigger : public ScenarioTrigger {  // when these steps are done
public:
    std::vector<Ref<ScenarioStep>> steps;
    FIELDS(steps);
    void Enable(Entity& activator) override;
    void Cancel() override;

private:
    Ref<SequenceSSM> ssm;
};
class TriggersQueue : public ScenarioTrigger {  // after the last of these; each is armed when the one before has fired
public:
    std::vector<Ref<ScenarioTrigger>> triggers;
    FIELDS(triggers);
    void Enable(Entity& activator) override;
    void Cancel() override;

private:
    void EnableNext();
    Weak<Entity> activator;
    Ref<ScenarioTrigger> activeTrigger;
    size_t next = 0;
};
