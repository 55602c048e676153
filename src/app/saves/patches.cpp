/*
 * Brings the state of an older save up to what this release expects. `PatchesConfig` runs the
 * patches in the order of its list, each on what the earlier ones left, which matters because some
 * count the centers to see whether theirs is missing. Centers are found in the General dimension,
 * their rooms in the dimension of each center.
 */
#include "app/saves/patches.h"

#include <algorithm>
#include <functional>

#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "modules/module_components.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "world/center_controller.h"

// This is a reference to the list itself, not a copy, so add no center while looping over it.
static const std::vector<Ref<Entity>>& CentersOf(const GameState& gameState) {
    return gameState.Get(DimensionName::General)->GetEntitiesByType(CenterController::ClassAlias);
}

static void AddCenter(GameState& gameState, EntityBuilder& blueprint) {
    Ref<Entity> center = gameState.Get(DimensionName::General)->CreateEntity(blueprint);
    center->GetOrAddComponent<CenterStatusComponent>()->centerStatus = CenterStatus::Locked;
}

void Patch::ExpectCenter(const Ref<EntityBuilder>& blueprint) {
    // `AddCenter` uses the blueprint unchecked, and `MatreshkaPatch` reads `CenterModulesSettings`
    // from centers.
    if (!blueprint || !blueprint->GetComponent(CenterModulesSettings::ClassAlias))
        throw Error("This patch brings a hospital: {} is none.", blueprint ? blueprint->Name() : "nothing");
}

void PatchesConfig::PatchGameState(GameState& gameState, int32_t saveVersion) const {
    // A patch with version 10002 changes a save of 10001 and leaves one of 10002 alone.
    for (const Ref<Patch>& patch : patches)
        if (saveVersion < patch->patchVersion) patch->PatchGameState(gameState);
}

void SobakiPatch::PatchGameState(GameState& gameState) const { AddCenter(gameState, *center3); }

// Takes the highest center that is no longer locked, or `Center1` when all are.
void MatreshkaPatch::PatchGameState(GameState& gameState) const {
    CenterType highest = CenterType::Center1;
    for (const Ref<Entity>& center : CentersOf(gameState))
        if (center->GetOrAddComponent<CenterStatusComponent>()->centerStatus > CenterStatus::Locked)
            highest = std::max(highest, center->GetComponent<CenterModulesSettings>()->centerType);

    const auto& games = gameState.Get(DimensionName::General)->GetEntitiesByType(GameInstanceController::ClassAlias);
    if (games.empty()) throw Error("The save holds no game instance.");
    games.front()->GetOrAddComponent<GameInstanceComponent>()->regularCenterMax = highest;
    // Three centers or fewer mean that the fourth is missing; a save that has four gets no second
    // one.
    if (CentersOf(gameState).size() <= 3) AddCenter(gameState, *center4);
}

void NapalmPatch::PatchGameState(GameState& gameState) const {
    if (CentersOf(gameState).size() <= 4) AddCenter(gameState, *center5);
}

void CamelPatch::PatchGameState(GameState& gameState) const {
    if (CentersOf(gameState).size() <= 5) AddCenter(gameState, *center6);
}

static void ChangeLevels(GameState& gameState, const std::vector<NameId>& rooms,
                         const std::function<void(std::vector<int32_t>&)>& change) {
    // The number of a center is also that of its dimension, so the two enums have to agree.
    for (const EnumMember& center : MembersOf(CenterType{}))
        for (const Ref<Entity>& entity : gameState.Get(DimensionName(center.value))->GetAllEntities())
            if (std::ranges::count(rooms, entity->BlueprintId()) > 0)
                change(entity->GetOrAddComponent<FacilitiesStatus>()->facilityTiers);
}

void PeoplePatch::PatchGameState(GameState& gameState) const {
    ChangeLevels(gameState, {room}, [this](std::vector<int32_t>& levels) {
        // With two new pieces, levels 3, 1, 5 become 3, 1, 0, 0, 5. An empty list has no last
        // piece to insert before.
        if (!levels.empty()) levels.insert(levels.end() - 1, newPieces, 0);
    });
}

void WholePatch::PatchGameState(GameState& gameState) const {
    ChangeLevels(gameState, rooms, [this](std::vector<int32_t>& all) {
        // `newLevels` counts in the new numbering, and `level` grows on the way, hence the rising
        // order. With 3 and 6 added, an old 5 becomes 6 and then 7, while a 2 stays.
        for (int32_t& level : all)
            for (int32_t added : newLevels) level += level >= added;
    });
}

void LessonsPatch::PatchGameState(GameState& gameState) const {
    Ref<Dimension> general = gameState.Get(DimensionName::General);
    Ref<Entity> tutorial = Make<Entity>();
    tutorial->AddInstanceComponent(Ref<Component>(Make<TypeComponent>(Tutorial::ClassAlias)));
    general->AddEntity(tutorial);
    TutorialHelper::MarkNewGameTutorialsAsCompleted(*general);
    // Lessons of a center that he has never entered stay open.
    for (const Ref<Entity>& center : CentersOf(gameState))
        if (center->GetOrAddComponent<CenterStatusComponent>()->everLoaded)
            TutorialHelper::MarkOneShotTutorialAsCompleted(*general, TutorialHelper::LessonsOf(*center));
}
