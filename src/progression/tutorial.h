#pragma once
#include "core/ecs/entity_builder.h"
#include "core/library/object_database_reference.h"
#include "progression/scenario.h"

class Dimension;

// Which lessons belong to a game or a center, by their blueprints.
class ScenariosComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ScenariosComponent);
    FIELDS(scenarios);
    using Blueprint = Utilities::ObjectDatabaseReference<EntityBuilder>;
    std::vector<Blueprint> scenarios;
    static const ScenarioStepsComponent& StepsOf(const Blueprint& scenario);
};

class TutorialStatusComponent : public Component {
public:
    TYPE_ALIAS(TutorialStatusComponent);
    SAVED(completed);
    std::vector<AuxiliaryTutorialType> completed;  // in the order in which they were
    bool IsCompleted(AuxiliaryTutorialType type) const;
    void OnCompleted(ScenarioInfo info);  // keeps one-shot lessons
};

// Lets the lessons of a game run one at a time, the most urgent first, and knows which ones are over. Their triggers
// see to it that the player has time to play between them.
class Tutorial : public MainController {
public:
    TYPE_ALIAS(Tutorial);
    void SetEntity(const Ref<::Entity>& to) override;
    static inline Weak<Tutorial> Instance;  // of the running game, if there is one

    // A new game that begins with a lesson, until that lesson has taken over.
    static inline Reactive<bool> TutorialMode;

    void Enable();  // the center is ready: all lessons wait for their triggers
    void Reset();   // it goes: none waits or runs until the next one is ready

    // What a list has gained reaches older games too, but for lessons that may come again.
    void CreateScenariosEntities(Dimension& dimension, const ScenariosComponent& list, bool isFirstTime);
    Ref<::Entity> CreateScenarioEntity(Dimension& dimension, int32_t blueprint);  // none for one that is over

    bool IsCompleted(AuxiliaryTutorialType type) const { return status->IsCompleted(type); }
    bool AllCompleted(const std::vector<AuxiliaryTutorialType>& types) const;
    bool IsAnyScenarioActive() const { return bool(activeScenario); }
    const Weak<Scenario>& ActiveScenario() const { return activeScenario; }
    void OnCompleted(ScenarioInfo info);

    // As if they had been played.
    static void MarkOneShotTutorialAsCompleted(Dimension& dimension, const std::vector<AuxiliaryTutorialType>& types);

private:
    void FinishInitialization() override;
    void Add(Scenario& scenario);
    void OnStatus(Scenario& scenario);
    void TryLaunchNextTriggeredScenario();

    Ref<TutorialStatusComponent> status;
    std::vector<Weak<Scenario>> scenarios, triggeredScenarios;  // the latter as they were triggered
    Weak<Scenario> activeScenario;
    Subscriptions listening;
    bool enabled = false;
};

// Makes the lessons that belong to no center, and wakes them.
class LoadGlobalTutorialState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class EnableTutorialState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class DisableTutorialMode : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
