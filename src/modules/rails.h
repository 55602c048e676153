#pragma once
#include "core/ecs/component.h"
#include "core/state_machines/states.h"
#include "engine/base/fields.h"
#include "modules/module_type.h"

class ModuleController;

// Names a room of a center: the how manieth of its kind, from 1. Of workshops and garages always the first.
struct ModuleEntry {
    ModuleType moduleType{};
    int number = 0;
    FIELDS(moduleType, number);
    bool Names(const ModuleController& room) const;
};

// The order in which a center's rooms may be built.
struct RailsEntry {
    ModuleEntry targetModule, blockingModule;  // the first waits for the second
    FIELDS(targetModule, blockingModule);
};
class RailsSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(RailsSettingsComponent);
    FIELDS(rails);
    std::vector<RailsEntry> rails;
};

// Not saved: after every load the rooms are blocked anew.
class ActivateRailsState : public InstantState {
public:
    void Enter(SequenceSSM& machine) override;
};
