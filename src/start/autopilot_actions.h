#pragma once
#include "agents/agent_type.h"
#include "modules/module_type.h"
#include "start/autopilot.h"

// Builds the first of these rooms that can be had, one of each kind at a time.
class BuildModules : public ActionConfig {
public:
    std::vector<ModuleType> modules;
    MORE_FIELDS(ActionConfig, modules);

private:
    AutopilotActionResult Act() override;
};

// Buys what the sign over a room asks for: a stove for a new kitchen.
class HeedSigns : public ActionConfig {
    AutopilotActionResult Act() override;
};

// As long as the next of these rooms can be paid within so many minutes, nothing that comes later is bought.
class SaveForRooms : public ActionConfig {
public:
    std::vector<ModuleType> modules;
    float minutes = 10;
    int wards = 0;  // only once so many stand: patience grows with the hospital
    MORE_FIELDS(ActionConfig, modules, minutes, wards);

private:
    AutopilotActionResult Act() override;
};

// Raises the cheapest equipment of the first of these rooms where that can be had for cash.
class UpgradeFacilities : public ActionConfig {
public:
    std::vector<ModuleType> modules;
    MORE_FIELDS(ActionConfig, modules);

private:
    AutopilotActionResult Act() override;
};

// Claims one reward after the other: of a quest, or of the whole contract.
class ClaimQuest : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Builds and raises what the active contract asks for.
class CompleteQuests : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Hires builders as long as there is something to build; then they go, one by one.
class ManageBuilders : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Keeps as many workers of a kind as the wards need that are built.
class ManageStaffAmount : public ActionConfig {
public:
    AgentType type{};
    float minPercent = 0.2f;  // of all places, in a hospital without patients
    MORE_FIELDS(ActionConfig, type, minPercent);
    void Init() override;

private:
    AutopilotActionResult Act() override;
    int TargetAgentsAmount(int cap) const;
    int maxPatients = 0;
};

// Takes the free card whenever there is one.
class BuyChest : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Sends cars and shuttles on their way as soon as they are full, and takes what they have brought.
class UseVehicles : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Takes one reward after the other from the road of this event.
class FollowRoad : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Keeps a guest of honour in the house, as far as there are ads and no managers: as if it had watched one for each.
class UseVipCampaign : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Takes what the sponsor offers, likewise.
class UsePatron : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Moves on to the next center as soon as it is open.
class Relocate : public ActionConfig {
    AutopilotActionResult Act() override;
};

// Does nothing but tell the log when it has its turn.
class TestAction : public ActionConfig {
public:
    bool success = false;
    MORE_FIELDS(ActionConfig, success);
    void Init() override;
    void Stop() override;

private:
    AutopilotActionResult Act() override;
};
