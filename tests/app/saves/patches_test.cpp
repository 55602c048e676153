/*
 * Checks how patches add the hospitals that a save is too old to have. The first test hands bare
 * game states to `PatchGameState` with a version and counts the centers afterwards. The second
 * goes through a real start, where the patches come from the shared `PatchesConfig` asset and the
 * version from the save, and also covers a patch that fails.
 */
#include "app/saves/patches.h"

#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "engine/system/files.h"
#include "services/cloud_saves.h"
#include "world/center_controller.h"

namespace {

class PatchesTest : public GameTest {
protected:
    PatchesTest() {
        auto sobaki = Make<SobakiPatch>();
        auto matreshka = Make<MatreshkaPatch>();
        auto napalm = Make<NapalmPatch>();
        auto camel = Make<CamelPatch>();
        sobaki->patchVersion = 1000;
        matreshka->patchVersion = 2000;
        napalm->patchVersion = 10100;
        camel->patchVersion = 10900;
        sobaki->center3 = matreshka->center4 = napalm->center5 = camel->center6 = Blueprint("Center2Blueprint");
        config.patches = {sobaki, matreshka, napalm, camel};
    }
    static Ref<EntityBuilder> Blueprint(const char* name) { return Content::Get<EntityBuilder>(name); }
    static const std::vector<Ref<Entity>>& Centers(const GameState& game) {
        return game.Get(DimensionName::General)->GetEntitiesByType(TypeAlias::CenterController);
    }
    PatchesConfig config;
};

TEST_F(PatchesTest, OldGamesGetTheCentersThatCameLater) {
    struct Case {
        int version, centers, expected;
    };
    // A patch is due when the save's version is below its own, and adds nothing if its center is
    // there. At 999 all four are due: 2 + 4 = 6. At 1000 the first is not, so 3 + 3 = 6. At 1999
    // three are due, but the fourth center exists, so 4 becomes 6 and not 7. At 10100 just the
    // last is due, so 4 becomes 5 and the gap stays.
    for (const Case& one : {Case{999, 2, 6},
                            {1000, 3, 6},
                            {1999, 4, 6},
                            {2000, 4, 6},
                            {10100, 5, 6},
                            {10100, 4, 5},
                            {10899, 6, 6},
                            {10900, 5, 5}}) {
        GameState game;
        Dimension& general = *game.Get(DimensionName::General);
        Ref<Entity> instance = general.CreateEntity(*Blueprint("GameInstance"));
        for (int i = 0; i < one.centers; i++) {
            Ref<Entity> center = general.CreateEntity(*Blueprint(i ? "Center2Blueprint" : "Center1Blueprint"));
            center->GetOrAddComponent<CenterStatusComponent>()->centerStatus = CenterStatus::NotActive;
        }
        config.PatchGameState(game, one.version);
        EXPECT_EQ(Centers(game).size(), one.expected) << one.version;
        if (one.version < 2000) {
            EXPECT_EQ(instance->GetComponent<GameInstanceComponent>()->regularCenterMax, CenterType::Center2);
        }
        if (one.expected > one.centers) {
            EXPECT_EQ(Centers(game).back()->GetComponent<CenterStatusComponent>()->centerStatus, CenterStatus::Locked);
        }
    }
}

TEST_F(PatchesTest, ASaveIsPatchedWhenItIsLoaded) {
    CloudSavesManager::Service().opening.works = false;
    Start();
    ASSERT_TRUE(EntersGame());
    SaveWith(50);
    // Version 2.16 lies below the 21700 given to the patch, so the patch is due. `SaveWith` in the
    // loop then writes today's version, and the second start must add nothing.
    std::string save = WithVersion(ReadFile(SavePath()), 2, 16);
    WriteFile(SavePath(), save);
    Ref<PatchesConfig> used = Content::Only<PatchesConfig>();
    used->patches = {config.patches.front()};
    used->patches.front()->patchVersion = 21700;
    size_t centers = Centers(*Game::GameState).size();
    for (int i = 0; i < 2; i++) {  // once
        Start();
        ASSERT_TRUE(EntersGame());
        SaveWith(60);
        EXPECT_EQ(Centers(*Game::GameState).size(), centers + 1);
    }

    // A patch that can't do its work is no fault of the save.
    WriteFile(SavePath(), save);
    As<SobakiPatch>(used->patches.front())->center3 = nullptr;
    Start();
    ASSERT_TRUE(RunUntil([&] { return Sees("Try again"); }));
    EXPECT_FALSE(TakeErrors().empty());
    RunSeconds(1);
    // The failed start must leave the file byte for byte as it was, so that the second try,
    // without the patch, still finds the 50 gems.
    EXPECT_EQ(ReadFile(SavePath()), save);
    used->patches.clear();
    Tap("Try again");
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 50);
}

}  // namespace
