#pragma once
#include "modules/module_controller.h"

// To where the player can do what a quest asks for.
void LeadTo(ModuleController& room);
Ref<ModuleController> FirstIn(ModuleState state, const std::vector<Ref<ModuleController>>& rooms);  // or none
