#pragma once
#include "modules/module_controller.h"

class FacilitiesModuleController;

// To where the player can do what a quest asks for.
void LeadTo(ModuleController& room);                 // and to what that lacks, if anything
void LeadTo(ModuleController& room, int equipment);  // to one piece of it
bool LeadToBetter(ModuleType type);                  // the first of these rooms that cash can still improve; or none
void LeadToBeds();                                   // more of them, or better ones
void LeadToCures();  // more beds, an admission that fills them sooner, or else what the patients lack
Ref<ModuleController> FirstIn(ModuleState state, const std::vector<Ref<ModuleController>>& rooms);  // or none

// The player needs more of what the room gives: opens it with the cheapest step chosen.
void ShowForMore(const Ref<FacilitiesModuleController>& room);
