#pragma once
#include "modules/module_controller.h"

// To where the player can do what a quest asks for.
void LeadTo(ModuleController& room, int equipment = 0);
void LeadToFirst(ModuleType type);
void LeadToBeds();   // the next ward to build; without one, the first that stands
void LeadToCures();  // the next ward to build; without one, the list of patients
Ref<ModuleController> FirstIn(ModuleState state, const std::vector<Ref<ModuleController>>& rooms);  // or none
