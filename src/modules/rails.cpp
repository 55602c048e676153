/*
 * Turns the rails of a center's blueprint into blocks between its rooms: a target that is neither
 * built nor under construction is held back by its blocker for as long as that one is not built.
 */
#include "modules/rails.h"

#include "app/game.h"
#include "core/ecs/entity.h"
#include "modules/resource_modules.h"
#include "world/center_controller.h"

bool ModuleEntry::Names(const ModuleController& room) const {
    if (moduleType == ModuleType::Generic || moduleType == ModuleType::ShuttleStop) return false;
    if (room.ModuleType() != moduleType) return false;
    // A room numbered 0 matches whatever number the entry has.
    return moduleType == ModuleType::Garage || !room.Number() || room.Number() == number;
}

void ActivateRailsState::Enter(SequenceSSM& machine) {
    const CenterController& center = *Game::CurrentCenter;
    if (Ref<RailsSettingsComponent> settings = center.Entity().GetComponent<RailsSettingsComponent>()) {
        for (const auto& [targetModule, blockingModule] : settings->rails) {
            Ref<ModuleController> target = center.GetModule(targetModule), blocker = center.GetModule(blockingModule);
            // A rail whose rooms are not both in this center is skipped.
            if (target && !target->IsBuiltOrConstructing() && blocker && !blocker->IsBuilt())
                target->SetBlockingModule(blocker);
        }
    }
    machine.StateCompleted(*this);
}
