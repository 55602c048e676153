/*
 * The moves an autopilot can choose from: build rooms, claim the free card, upgrade facilities, go
 * on to the next center. Each does at most one thing and returns Success, or returns Fail so that
 * the next action gets its turn. Building and upgrading share helpers that turn to the energy or
 * water supply when it falls short.
 */
#include "progression/autopilot_actions.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "collection/free_card.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "modules/resource_modules.h"
#include "world/center_controller.h"

using enum AutopilotActionResult;

namespace {

// `deep`: energy may lack water first, and water energy. A circle ends.
AutopilotActionResult UpgradeCheapestFacility(ModuleType type, int deep = 0) {
    const CenterController& center = *Game::CurrentCenter;
    Weak<IFacility> cheapest;
    for (const Ref<ModuleController>& room : center.GetBuiltModules(type))
        if (auto* equipped = dynamic_cast<FacilitiesModuleController*>(room.Get()))
            for (const Weak<IFacility>& facility : equipped->Facilities()) {
                // The final tier is ruled out first, before a next cost is asked for. Upgrades for
                // gems are left out.
                if (facility->IsFinalTier() || facility->NextTierCost().currency == Currency::Gems) continue;
                // Among equal costs the last one found wins.
                if (!cheapest || facility->NextTierCost() <= cheapest->NextTierCost()) cheapest = facility;
            }
    // For example, an upgrade lacks energy (0), energy lacks water (1), water lacks energy (2),
    // and the next call, at 3, gives up.
    if (!cheapest || deep > 2) return Fail;

    FacilityTier current = cheapest->CurrentTierInfo(), next = cheapest->NextTierInfo();
    if (!center.Energy()->CanUpgrade(current, next)) return UpgradeCheapestFacility(ModuleType::Energy, deep + 1);
    if (!center.Water()->CanUpgrade(current, next)) return UpgradeCheapestFacility(ModuleType::Water, deep + 1);
    if (!cheapest->CanUpgrade(false)) return Fail;
    // Nobody waits for the task, so Success means that the upgrade was started.
    cheapest->Upgrade(false).Forget();
    return Success;
}

AutopilotActionResult BuildModule(ModuleController& room) {
    const CenterController& center = *Game::CurrentCenter;
    // Success may therefore mean that a supply was upgraded and the room is still not built; a
    // later tick tries it again.
    if (!center.Energy()->CanConstruct(room)) return UpgradeCheapestFacility(ModuleType::Energy);
    if (!center.Water()->CanConstruct(room)) return UpgradeCheapestFacility(ModuleType::Water);
    return room.StartConstruction() ? Success : Fail;
}

AutopilotActionResult BuildModuleOfType(ModuleType type) {
    std::vector<Ref<ModuleController>> rooms = Game::CurrentCenter->GetModules(type);
    for (const Ref<ModuleController>& room : rooms)
        if (room->CurrentState() == ModuleState::Constructing) return Fail;
    for (const Ref<ModuleController>& room : rooms)
        if (room->CurrentState() == ModuleState::Available && !room->IsBlocked().Value() &&
            BuildModule(*room) == Success)
            return Success;
    return Fail;
}

}  // namespace

AutopilotActionResult BuildModules::Act() {
    // The order of the list is the priority: later types get a turn only when the earlier ones
    // fail.
    for (ModuleType type : modules)
        if (BuildModuleOfType(type) == Success) return Success;
    return Fail;
}

AutopilotActionResult BuyChest::Act() {
    if (Game::FreeCardMechanic->CardState().Value() != FreeCardState::Available) return Fail;
    Game::FreeCardMechanic->ClaimCard();
    return Success;
}

AutopilotActionResult UpgradeFacilities::Act() {
    for (ModuleType type : modules)
        if (UpgradeCheapestFacility(type) == Success) return Success;
    return Fail;
}

AutopilotActionResult Relocate::Act() {
    // Goes by the order of the enum; past the last center, or while the next is locked, it stays
    // here.
    CenterType next = CenterType(int(Game::CurrentCenter->CenterType()) + 1);
    Weak<CenterController> center = Game::GetCenter(next);
    if (!center || center->Status() == CenterStatus::Locked) return Fail;
    App::GameCycleController->SwitchToCenter(next);
    return Success;
}

void TestAction::Init() { Log::Info("TestAction Init"); }
void TestAction::Stop() { Log::Info("TestAction Stop"); }
AutopilotActionResult TestAction::Act() {
    Log::Info("TestAction Perform result: {}", success);
    // Changes nothing in the game; when set to succeed, it ends the tick for the actions after it.
    return success ? Success : Fail;
}
