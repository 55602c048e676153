#pragma once
#include "core/ecs/entity_streams.h"
#include "core/ecs/main_controller.h"
#include "core/state_machines/states.h"
#include "progression/tutorial_type.h"

// A step of a lesson is any step that designers can write: derive from `InstantState` or `InterruptibleState`, name its
// FIELDS and register it. The steps of one lesson know its entity, where they leave each other objects:
//   AddObjectRef(machine.Entity(), patient, RefContext::Agent);
using ScenarioStep = IStackState;

// What is written in content is never run itself, but a copy of it each time: steps may keep what they need.
SequenceSSM::States FreshSteps(const std::vector<Ref<ScenarioStep>>& authored);

// Decides when a lesson may begin. Among the steps of one it is a step that waits.
class ScenarioTrigger : public IInterruptibleState {
public:
    // Arms it. It may fire at once, and some fire again and again. What it found for the steps it leaves on
    // `activator`.
    virtual void Enable(Entity& activator) = 0;
    virtual void Cancel() { waiting.Clear(); }  // disarms it
    Observable<>& OnTrigger() { return onTrigger; }
    virtual bool WantsNoLesson() const { return false; }  // it never fires while one runs

    void Enter(SequenceSSM& machine) final;
    void Interrupt(SequenceSSM& machine, InterruptionMode mode) final;

protected:
    void InvokeOnTrigger();
    Subscriptions waiting;

private:
    Weak<SequenceSSM> stackStateMachine;  // where it is a step
    Subject<> onTrigger;
};

FLAGS(ScenarioStatus, None = 0, WaitForTrigger = 1, Triggered = 2, InProgress = 4, Finished = 8, Canceled = 16);

struct ScenarioInfo {
    AuxiliaryTutorialType type{};
    bool oneShot = false;  // never again, once it is over
    FIELDS(type, oneShot);
    static ScenarioInfo OneShot(AuxiliaryTutorialType type) { return {type, true}; }
};

// On both brokers: the lesson is over, or counts as known.
struct ScenarioCompletedMessage {
    ScenarioInfo info;
};

// A lesson as designers write it.
class ScenarioStepsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ScenarioStepsComponent);
    FIELDS(priority, info, triggers, steps);
    int priority = 0;  // the highest goes first when several want to begin
    ScenarioInfo info;
    std::vector<Ref<ScenarioTrigger>> triggers;  // all have to fire, in whatever order
    std::vector<Ref<ScenarioStep>> steps;
    void OnRead() const;
};

class ScenarioStatusComponent : public Component {
public:
    TYPE_ALIAS(ScenarioStatusComponent);
    SAVED(status);
    ScenarioStatus status{};
};

// One lesson of this game. Begun and not finished, it waits for its triggers again after a load.
class Scenario : public MainController {
public:
    TYPE_ALIAS(Scenario);
    void SetEntity(const Ref<::Entity>& to) override;
    AuxiliaryTutorialType TutorialType() const { return scenarioSteps->info.type; }
    int Priority() const { return scenarioSteps->priority; }
    ScenarioStatus Status() const { return scenarioStatusComponent->status; }
    bool InStatus(ScenarioStatus anyOf) const { return Any(Status() & anyOf); }

    void Enable();    // it waits for its triggers
    void Activate();  // its turn has come
    void Cancel();
    void Disable() override;  // a finished one leaves the game, any other is cancelled

private:
    void FinishInitialization() override { PublishInitialized(*this); }
    void SetStatus(ScenarioStatus to);
    void OnTrigger();
    void OnStatesFinished(const SequenceSSM& machine);
    void DropTriggers();
    void PutBack();
    void Finish();

    Ref<ScenarioStepsComponent> scenarioSteps;
    Ref<ScenarioStatusComponent> scenarioStatusComponent;
    std::vector<Ref<ScenarioTrigger>> scenarioTriggers;
    Subscriptions triggerSubs;
    Ref<SequenceSSM> stateMachine;
    size_t triggered = 0;
};

// Several steps as one; a file of its own may hold it for lessons that share them.
class CompositeStep : public InstantState {
public:
    std::vector<Ref<ScenarioStep>> steps;
    FIELDS(steps);
    void Enter(SequenceSSM& machine) override { machine.ReplaceState(FreshSteps(steps)); }
};

// Steps for who has not had another lesson yet.
class UnlessCompletedStep : public InstantState {
public:
    AuxiliaryTutorialType type{};
    std::vector<Ref<ScenarioStep>> steps;
    FIELDS(type, steps);
    void Enter(SequenceSSM& machine) override;
};

// Steps side by side. It is done when all are.
class WhenAllStep : public InstantState {
public:
    std::vector<Ref<ScenarioStep>> branches;
    FIELDS(branches);
    void Enter(SequenceSSM& machine) override { machine.ReplaceState(Make<WhenAllState>(FreshSteps(branches))); }
};
