#pragma once
#include "modules/module_controller.h"

// To where the player can do what a quest asks for.
void LeadTo(ModuleController& room, int equipment = 0);
void LeadToFirst(ModuleType type);
void LeadToBeds();  // the next ward to build; once all stand, the first one
Ref<ModuleController> FirstIn(ModuleState state, const std::vector<Ref<ModuleController>>& rooms);  // or none
