#pragma once
#include "agents/agent.h"
#include "app/time/time_values.h"
#include "engine/content/content.h"
#include "screens/scenario_triggers.h"

class GameViewScreen;
class SuppliesPanel;

// When the lessons of the first hospital begin, and what only they do. What a trigger has found for the steps of its
// lesson lies on the lesson's entity.

class CellClickTrigger : public ScenarioTrigger {  // he looks at the plot of a cell
public:
    FIELDS();
    void Enable(Entity&) override;
};
class InfoButtonTutorialTrigger : public ScenarioTrigger {  // he looks into a room, and nothing else goes on
public:
    FIELDS();
    void Enable(Entity&) override;
    bool WantsNoLesson() const override { return true; }
};
// Somebody is well, and nothing else goes on. He waits for the player then.
class CuredTutorialTrigger : public ScenarioTrigger {
public:
    FIELDS();
    void Enable(Entity& activator) override;
    bool WantsNoLesson() const override { return true; }
};
// He sees the game view, and somebody can come to live here. At one moment: a truck soon fills a free bed.
class SpecialPatientTrigger : public OnGameViewScreenTrigger {
public:
    Gender gender{};
    IntradayTime notBefore;
    FIELDS(gender, notBefore);

private:
    bool IsTime() const override;
};
// He asks for energy or water. Until then the rooms that bring them don't open.
class SuppliesTutorialTrigger : public ScenarioTrigger {
public:
    void Enable(Entity&) override;
    void Cancel() override { Purge(); }

protected:
    virtual void WatchGameView(GameViewScreen& view);
    virtual void Purge();
    void Triggered();

private:
    Weak<SuppliesPanel> suppliesPanel;
    Weak<SceneObject> energy, water;
};
class ResourcesTutorialTrigger : public SuppliesTutorialTrigger {  // or lacks them
public:
    FIELDS();

private:
    void WatchGameView(GameViewScreen& view) override;
};

// Of the next cell, if there is one. Never in place of a room that the player looks at.
class ShowCellConstructionScreen : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
// Shows that the patient of the lesson is well, until the player taps it.
class ShowCuredNotification : public InstantState {
public:
    Address<Template> pointer;
    FIELDS(pointer);
    void Enter(SequenceSSM& machine) override;
};

class ToggleFreeAdClaims : public InstantState {  // what ads pay is given without one
public:
    bool grantClaim = false;
    FIELDS(grantClaim);
    void Enter(SequenceSSM& machine) override;
};
