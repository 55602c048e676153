#pragma once
#include "core/state_machines/states.h"
#include "screens/lesson_steps.h"
#include "ui/element_handlers.h"
#include "ui/place_on_top.h"

class Event_1Screen;

// What the lessons of events do with screens. Designers write these steps into their lessons.

// On a panel of the event's screen: lifts it above the words that explain it, to where they don't cover it.
class TutorialModeEventPanel : public Behaviour, public IElementHideHandler {
public:
    int yOffsetTutorial = 0;
    float transitionTime = 0.3f;  // seconds, back
    FIELDS(yOffsetTutorial, transitionTime);
    void Enable();
    void Dim();      // it stays there, in the shade of the next one
    void Disable();  // back to its place
    bool CanHandleHide(TransitionMode) const override { return true; }
    void OnHide(UIElement&, TransitionMode) override { Disable(); }  // the screen may be closed before the lesson ends

private:
    std::optional<PlacedOnTop> lifted;
    std::optional<float> yOffsetDefault;  // none: it is in its place
};

// These explain the event's screen one panel after the other, and need it to be open.
class Event_1ScreenStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) final;

protected:
    virtual void ProceedEvent_1Screen(Event_1Screen& screen) = 0;
};
class Event_1ShowRoadmapOnly : public Event_1ScreenStep {  // the others come with their own steps
    void ProceedEvent_1Screen(Event_1Screen& screen) override;
};
class Event_1ShowWheel : public Event_1ScreenStep {
    void ProceedEvent_1Screen(Event_1Screen& screen) override;
};
class Event_1ShowCard : public Event_1ScreenStep {
    void ProceedEvent_1Screen(Event_1Screen& screen) override;
};
class Event_1ShowTimer : public Event_1ScreenStep {
    void ProceedEvent_1Screen(Event_1Screen& screen) override;
};
class Event_1CancelAllHighlights : public Event_1ScreenStep {
    void ProceedEvent_1Screen(Event_1Screen& screen) override;
};

// Nobody fetches water, so that the player has somebody to give work to.
class PrepareLaborScreen : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// Chooses a piece of equipment on the room's screen that is open.
class SelectFacilityStep : public InstantState {
public:
    int facilityIndex = 5;
    FIELDS(facilityIndex);
    void Enter(SequenceSSM& machine) override;
};
