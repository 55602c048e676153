#include "modules/rails.h"

#include "app/game.h"
#include "core/ecs/entity.h"
#include "modules/resource_modules.h"
#include "world/center_controller.h"

void ActivateRailsState::Enter(SequenceSSM& machine) {
    const CenterController& center = *Game::CurrentCenter;
    if (Ref<RailsSettingsComponent> settings = center.Entity().GetComponent<RailsSettingsComponent>()) {
        for (const auto& [targetModule, blockingModule] : settings->rails) {
            Ref<ModuleController> target = center.GetModule(targetModule), blocker = center.GetModule(blockingModule);
            if (!target || target->IsBuiltOrConstructing()) continue;
            if (blocker && !blocker->IsBuilt()) target->SetBlockingModule(blocker);
        }
    }
    machine.StateCompleted(*this);
}
