#pragma once
#include "modules/module_type.h"
#include "progression/autopilot.h"

// Builds the first of these rooms that can be had, one of each kind at a time.
class BuildModules : public ActionConfig {
public:
    std::vector<ModuleType> modules;
    MORE_FIELDS(ActionConfig, modules);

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

// Takes the free card whenever there is one.
class BuyChest : public ActionConfig {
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
