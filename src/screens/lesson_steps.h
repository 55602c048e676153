#pragma once
#include "agents/agent.h"
#include "core/state_machines/states.h"
#include "modules/facility_type.h"
#include "screens/facility_panel.h"
#include "screens/game_view.h"

// What lessons do with the screens of the game. Designers write these steps into their lessons.

// Each shows a part of the game view that a lesson began without. They complete also while there is no game view.
class ShowGameViewElement : public InstantState {
public:
    std::vector<GameViewElement> elements;
    FIELDS(elements);
    void Enter(SequenceSSM& machine) override;
};
class ShowMoneyPanel : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
class ShowTimePanel : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
class ShowSchedulePanel : public ShowTimePanel {};
class ShowСuredPanel : public InstantState {  // lessons name it so: its "С" is Cyrillic
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// Leaves only some equipment to be raised on the room's screen that is open.
class RestrictModuleScreen : public InstantState {
public:
    ModuleScreenRestrictionMode restrictionMode;
    FIELDS(restrictionMode);
    void Enter(SequenceSSM& machine) override;
};

// Turns the schedule that is open to the day of the staff.
class SwitchScheduleToStaffTab : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// Brings a chapter of the help that is open into view, and lets lessons single it out as "faq_chapter".
class PrepareFAQScreen : public InstantState {
public:
    int sectionIndex = 2, chapterIndex = 0;
    FIELDS(sectionIndex, chapterIndex);
    void Enter(SequenceSSM& machine) override;
};

// Until equipment of one of these kinds is raised.
class WaitForFacilityUpgrade : public InterruptibleState {
public:
    std::vector<FacilityType> facilityTypes;
    FIELDS(facilityTypes);

private:
    void PerformState() override;
};

// Until somebody of this kind is hired.
class WaitForStaffHired : public InterruptibleState {
public:
    AgentType agentType = AgentType::Scientist;
    FIELDS(agentType);

private:
    void PerformState() override;
};
