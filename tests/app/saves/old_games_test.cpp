/*
 * Opens saves of earlier releases with today's game and checks that nothing in them is lost.
 * `Open` puts a file from `games/` where the autosave belongs and starts the game on it. Several
 * tests also read the same bytes straight into a `GameState` and compare that with the running
 * game, finding each room by its blueprint's name or each entity by its id. Levels that have been
 * renumbered since go through `LevelsNow` first. A fatal failure inside a helper ends just the
 * helper, which is what `ASSERT_NO_FATAL_FAILURE` around the calls is for.
 */
#include "agents/outbreak.h"
#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "app/saves/save_files.h"
#include "core/core_test.h"
#include "core/ecs/entity_bindings.h"
#include "core/register_type.h"
#include "core/serialization/binary_serializer.h"
#include "economy/money.h"
#include "engine/base/name_hash.h"
#include "engine/engine.h"
#include "engine/system/files.h"
#include "engine/system/window.h"
#include "modules/facilities_module.h"
#include "patients/patients_fellowship.h"
#include "progression/tutorial.h"
#include "services/cloud_saves.h"
#include "stage/temporary_folder.h"
#include "stage/test_content.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace fs = std::filesystem;
using testing::ElementsAre;

namespace {

// What a later release could make of a room. Their numbers belong to no class of the game.
struct OwnKitchen : GenericModuleController {
    TYPE_ALIAS(OffersComponent);
    ::ModuleType ModuleType() const override { return ::ModuleType::Kitchen; }
    void PrepareModule() override {
        if (isBroken) throw Error("The stove is cold.");
    }
    static inline bool isBroken = false;
};
struct Cooks : EntityController {
    TYPE_ALIAS(RateAppSettings);
    void OnAfterCreated() override { hired++; }
    static inline int hired = 0;
};

// Games that players have. `games/` holds some of every release that changed what is saved: add yours.
class OldGamesTest : public GameTest {
protected:
    OldGamesTest() {
        // The fixture is built anew for each test, but a static initialiser runs once per process,
        // so both classes are registered a single time.
        static bool registered = (RegisterType<OwnKitchen>(), RegisterType<Cooks>(), true);
        (void)registered;
        CloudSavesManager::Service().signingIn.works = false;
    }
    static fs::path Saved(std::string_view game) { return TestsFolder() / "app/saves/games" / game; }
    // Clears the whole save folder first, so that no backup of the game before can stand in for
    // this one. The clock is set five seconds past the date in the save, which keeps the time away
    // short and equal for games of any age.
    void Open(const fs::path& game) {
        fs::remove_all(SavePath().parent_path());
        std::string bytes = ReadFile(game);
        webTime = SaveMeta(bytes).SaveDateTime() + Seconds(5);
        WriteFile(SavePath(), bytes);
        Start();
        ASSERT_TRUE(EntersGame())
            << game << " does not open. Is there a new saved field? It needs a `Since`, see docs/adding.md.";
    }
    // The 50 gems are a mark: finding them after the start shows that the save just written was
    // read, not an older one.
    void SaveAndOpenAgain() {
        SaveWith(50);
        Start();
        ASSERT_TRUE(EntersGame());
        EXPECT_EQ(Gems(), 50);
    }
    // "Kitchen" is "Center2Kitchen" in the second hospital.
    static Ref<ModuleController> Room(std::string_view name) {
        for (const Ref<ModuleController>& room : Game::CurrentCenter->InnerModules())
            if (Content::NameOf(room->Entity().BlueprintId()).ends_with(name)) return room;
        return nullptr;
    }
    static std::vector<int32_t> Levels(const Entity& room) {
        return room.GetComponent<FacilitiesStatus>()->facilityTiers;
    }
    // What gave so much when `games/` were played. Since then there are more levels in between.
    static std::vector<int32_t> LevelsNow(const Entity& before) {
        // Only cells were renumbered. Levels 0 to 4 are looked up, and higher ones move up by as
        // much as level 4 did. In an early hospital {1, 3, 4, 6} becomes {1, 5, 7, 9}, since 6 + 7
        // - 4 = 9; in the fifth or sixth it becomes {1, 5, 8, 10}.
        std::vector<int32_t> levels = Levels(before);
        std::string_view room = Content::NameOf(before.BlueprintId());
        if (!room.ends_with("Cell")) return levels;
        bool isLate = room == "Center5Cell" || room == "Center6Cell";
        const std::array<int, 5> now = isLate ? std::array{0, 1, 3, 5, 8} : std::array{0, 1, 2, 5, 7};
        for (int32_t& level : levels) level = level < 5 ? now[level] : level + now[4] - 4;
        return levels;
    }
};

TEST_F(OldGamesTest, WhoHadCuredEnoughForTodaysGoalFindsTheNextHospitalOpen) {
    Open(Saved("2.22.0/Grown.sve"));
    EXPECT_EQ(Game::CurrentCenter->Next()->Status(), CenterStatus::NotActive);
}

TEST_F(OldGamesTest, EachOpensAndGoesOn) {
    int games = 0;
    for (const fs::directory_entry& game : fs::recursive_directory_iterator(Saved(""))) {
        if (!game.is_regular_file()) continue;
        ASSERT_NO_FATAL_FAILURE(Open(game.path()));
        RunSeconds(20, 0.1);
        if (Weak<Scenario> lesson = Tutorial::Instance->ActiveScenario())
            EXPECT_EQ(lesson->TutorialType(), AuxiliaryTutorialType::interstitial)
                << "for beginners, in " << game.path();
        ASSERT_NO_FATAL_FAILURE(SaveAndOpenAgain()) << game.path();
        games++;
    }
    // Without this count, a folder that has lost its games would pass, as the loop would have
    // nothing to open.
    EXPECT_GE(games, 3);
}

// Other tests draw a frame now and then. Here is one hour of the hospital's clock as players see it.
TEST_F(OldGamesTest, AnHourIsDrawnFrameByFrame) {
    for (const char* game : {"2.21.0/Grown.sve", "2.21.0/Mesa.sve"}) {
        ASSERT_NO_FATAL_FAILURE(Open(Saved(game)));
        Engine::DrawOnRequest(false);
        int frames = 0;
        Subscription drawn = Window::OnDrawn().Subscribe([&] { frames++; });
        RunSeconds(30, 0.1);
        // 30 seconds at 0.1 each make 300 steps, so more than 250 frames means that nearly every
        // step was drawn.
        EXPECT_GT(frames, 250) << game;
    }
}

// In whatever hospital somebody is, and whether or not there were lessons when he began.
TEST_F(OldGamesTest, ALessonForAllPlayersReachesEachGameOnce) {
    TemporaryFolder folder;
    WriteFile(folder / "LessonForAll.json", R"({ "is": "EntityBuilder", "components": [
        { "is": "TypeComponent", "alias": "Scenario" },
        { "is": "ScenarioStepsComponent", "info": { "type": "periodic_quests", "oneShot": true },
          "triggers": [ { "is": "ScenarioCompletedTrigger", "types": ["new_game_outbreak"] } ],
          "steps": [ { "is": "WaitForNoScreensOpened" } ] } ] })");
    Content::SetFolders({TestsFolder().parent_path() / "content", folder.Path()});
    auto game = Content::Get<EntityBuilder>("GameInstance");  // changed as long as somebody holds it
    auto list = As<ScenariosComponent>(game->GetComponent(ScenariosComponent::ClassAlias));
    list->scenarios.clear();
    list->scenarios.emplace_back(Content::Get<EntityBuilder>("LessonForAll"));
    for (const char* name : {"2.17.1/Rich.sve", "2.17.1/Building.sve", "2.19.0/TwoHours.sve"}) {
        ASSERT_NO_FATAL_FAILURE(Open(Saved(name)));
        auto isKnown = [] { return Tutorial::Instance->IsCompleted(AuxiliaryTutorialType::periodic_quests); };
        EXPECT_TRUE(RunUntil(isKnown, 5)) << name;
        ASSERT_NO_FATAL_FAILURE(SaveAndOpenAgain());
        EXPECT_TRUE(isKnown());
        // Being completed is not enough: a lesson that had begun again would stand here as an
        // entity.
        EXPECT_TRUE(Game::GameState->Get(DimensionName::General)->GetEntitiesByType(Scenario::ClassAlias).empty());
    }
    Content::SetFolders({});
}

TEST_F(OldGamesTest, AllRoomsKeepTheirLevelsWhateverTheyAreCalledNow) {
    auto [info, old] = BinarySerializerRuntime::LoadFromBytes<Entity, GameState>(ReadFile(Saved("2.17.1/Rich.sve")));
    ASSERT_NO_FATAL_FAILURE(Open(Saved("2.17.1/Rich.sve")));
    int rooms = 0;
    for (int center = int(CenterType::Center1); center <= int(CenterType::Center6); center++) {
        App::GameCycleController->SwitchToCenter(CenterType(center));
        // Switching takes a while. `IsInGame` is asked first, so that `CurrentCenter` is read only
        // once a game is running again.
        ASSERT_TRUE(RunUntil([&] { return IsInGame() && int(Game::CurrentCenter->CenterType()) == center; }));
        EXPECT_TRUE(Game::CurrentCenter->GetMechanic<OutbreakController>()) << "came later";
        for (const Ref<Entity>& before : old->Get(DimensionName(center))->GetAllEntities()) {
            std::string_view name = Content::NameOf(before->BlueprintId());
            Ref<ModuleController> room = Room(name);
            ASSERT_TRUE(room) << center << name;
            EXPECT_TRUE(room->IsBuilt()) << center << name;
            std::vector<int32_t> levels = Levels(room->Entity());
            // Only the room called exactly "Laboratory" is held to this; for any other name the
            // first half is already true. It has to come before the zeros are erased, which can
            // change what stands last.
            EXPECT_TRUE(name != "Laboratory" || levels.back() == Levels(*before).back()) << "the transformer";
            // Equipment added since then has level 0, so {1, 2, 0, 1} shrinks to {1, 2, 1}. The
            // old list keeps its zeros, so this comparison needs a save in which each piece had a
            // level.
            std::erase(levels, 0);  // what came later
            EXPECT_EQ(levels, LevelsNow(*before)) << center << name;
            rooms++;
        }
    }
    EXPECT_EQ(rooms, 8 + 5 * 5);
}

// One grown game in each of the six.
TEST_F(OldGamesTest, EachHospitalStillHasAllThatItHad) {
    std::set<CenterType> seen;
    for (const fs::directory_entry& game : fs::directory_iterator(Saved("2.20.0"))) {
        auto [info, old] = BinarySerializerRuntime::LoadFromBytes<Entity, GameState>(ReadFile(game.path()));
        ASSERT_NO_FATAL_FAILURE(Open(game.path()));
        CenterController& here = *Game::CurrentCenter;
        seen.insert(here.CenterType());
        for (const Ref<Entity>& before :
             old->Get(DimensionName::General)->GetEntitiesByType(TypeAlias::CenterController)) {
            // Ids survive saving, so the id of the old entity leads to its successor in the
            // running game.
            auto center = As<CenterController>(ExistingMainController(*before->EntityId().Entity()));
            ASSERT_TRUE(center) << before->ToString();
            bool isHere = center.Get() == &here;  // some seconds have passed there
            float cash = center->MoneyController()->MoneyLeft(),
                  had = before->GetComponent<MoneyStatusComponent>()->money;
            // The hospital on the screen goes on working and may have spent a little: of 1000 at
            // least 950 must be left, and more is fine. In the others no time passes, so their
            // money must match exactly.
            EXPECT_TRUE(isHere ? cash >= had * 0.95f : cash == had) << cash << " instead of " << had;
            EXPECT_EQ(center->Cured().Value(), before->GetComponent<CenterStatusComponent>()->curedPoints.Value());
            // Whole days are compared because the clock on the screen has already moved on. The
            // other hospitals must match exactly, below.
            auto day = [](DateTime time) { return std::chrono::floor<std::chrono::days>(time); };
            DateTime clock = before->GetComponent<CenterTimeStatus>()->centerTime;
            EXPECT_EQ(day(center->CenterTimeController()->CenterDateTime()), day(clock));
            if (!isHere) EXPECT_EQ(center->CenterTimeController()->CenterDateTime(), clock);
        }
        Dimension& rooms = *old->Get(here.BoundedDimension());
        for (const Ref<Entity>& before : rooms.GetAllEntities()) {
            Ref<Entity> now = before->EntityId().Entity();
            auto state = before->GetComponent<ModuleStateComponent>();
            bool stood = state && (state->moduleState.Value() == ModuleState::Built ||
                                   state->moduleState.Value() == ModuleState::Constructing);
            if (stood && before->GetComponent<FacilitiesStatus>()) {  // a plot follows today's design
                std::vector<int32_t> had = LevelsNow(*before), has = Levels(*now);
                // Compares place by place: if there were three pieces and now there are five, the
                // last two are dropped. This is right only while new equipment goes to the end of
                // the list, which PlacesTest watches over.
                has.resize(had.size());  // without what came later
                EXPECT_EQ(has, had) << now->ToString();
            }
        }
        EXPECT_EQ(here.PatientsFellowship()->PatientsAmount().Value(),
                  std::ranges::count_if(rooms.GetEntitiesByType(TypeAlias::PatientController), [](const auto& patient) {
                      // The parameter is `auto`, so the compiler needs the word `template` to read
                      // the `<` as the start of an argument list.
                      return patient->template GetComponent<PatientStatusComponent>()->cellStatus ==
                             PatientCellStatus::SettledDown;
                  }));
    }
    EXPECT_EQ(seen.size(), 6u);
}

TEST_F(OldGamesTest, HeadquartersStandInHospitalsThatAreOlder) {
    ASSERT_NO_FATAL_FAILURE(Open(Saved("2.17.1/Rich.sve")));
    App::GameCycleController->SwitchToCenter(CenterType::Center2, true);
    // `Room` reads `CurrentCenter` without a check, so it has to be tested first while one
    // hospital gives way to the other.
    ASSERT_TRUE(RunUntil([] { return Game::CurrentCenter && Room("Headquarters"); }, 20));
    EXPECT_TRUE(Room("Headquarters")->IsBuilt());
}

TEST_F(OldGamesTest, BuildersGoOn) {
    ASSERT_NO_FATAL_FAILURE(Open(Saved("2.17.1/Building.sve")));
    Ref<ModuleController> site = Room("Kitchen");
    // Makes sure that the save really holds a building site; a finished kitchen would pass the
    // wait below at once.
    EXPECT_EQ(site->CurrentState(), ModuleState::Constructing);
    EXPECT_TRUE(RunUntil([&] { return site->IsBuilt(); }, 150));
}

TEST_F(OldGamesTest, ARoomGetsTheClassAndTheControllersOfItsBlueprint) {
    auto kitchen = Content::Get<EntityBuilder>("Kitchen");  // changed as long as somebody holds it
    // This is the alias that `OwnKitchen` carries. The save is left alone, so the room must take
    // its class from the blueprint.
    kitchen->FromJson(R"([{ "component": "TypeComponent", "value": { "alias": "OffersComponent" } }])");
    auto beside = CastTo<InitializedComponent>(kitchen->GetComponent(InitializedComponent::ClassAlias));
    beside->initializedControllers = {Cooks::ClassAlias};
    Cooks::hired = 0;

    ASSERT_NO_FATAL_FAILURE(Open(Saved("2.17.1/Rich.sve")));
    EXPECT_TRUE(As<OwnKitchen>(Room("Kitchen")));
    EXPECT_TRUE(GetExistingController<Cooks>(Room("Kitchen")->Entity()));
    EXPECT_GT(Cooks::hired, 0);
    std::vector<int32_t> levels = Levels(Room("Kitchen")->Entity());
    EXPECT_THAT(levels, ElementsAre(1, 2, 1));

    // One that can't wake keeps nobody out of the hospital, and comes back with the next release.
    OwnKitchen::isBroken = true;
    SaveWith(50);
    Start();
    ASSERT_TRUE(EntersGame());
    // The flag is static and outlives this start; left on, it would break the kitchen in the next
    // one too.
    OwnKitchen::isBroken = false;
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("The stove is cold.")));  // and quests that miss it
    EXPECT_FALSE(Room("Kitchen"));
    EXPECT_TRUE(Room("Laboratory")->IsBuilt());
    // The kitchen had no controller in this session, yet its entity must have gone into the save,
    // or its levels could not return.
    ASSERT_NO_FATAL_FAILURE(SaveAndOpenAgain());
    EXPECT_EQ(Levels(Room("Kitchen")->Entity()), levels);
}

TEST_F(OldGamesTest, ARoomWithoutABlueprintSleepsInTheSave) {
    ASSERT_NO_FATAL_FAILURE(Open(Saved("2.17.1/Rich.sve")));
    // The `Ref` keeps the old entity alive after its game is gone, so that the loaded one can be
    // compared with it.
    Ref<Entity> kitchen(Room("Kitchen")->Entity());
    kitchen->SetBlueprint(NameHash("a kitchen that designers took back"));
    ASSERT_NO_FATAL_FAILURE(SaveAndOpenAgain());
    EXPECT_FALSE(Room("Kitchen")->IsBuilt());  // a new one
    EXPECT_TRUE(Room("Laboratory")->IsBuilt());
    Ref<Entity> sleeper = kitchen->EntityId().Entity();
    EXPECT_EQ(Levels(*sleeper), Levels(*kitchen));
}

}  // namespace

TEST_F(OldGamesTest, InABusyHospitalEverybodyHasHisOwnBed) {
    ASSERT_NO_FATAL_FAILURE(Open(Saved("2.19.0/TwoHours.sve")));
    std::set<std::tuple<int, int, int, bool>> beds;
    for (const Ref<PatientController>& patient : Game::CurrentCenter->PatientsFellowship()->AllPatients()) {
        auto [sector, block, cell] = patient->CellId();
        beds.emplace(sector, block, cell, patient->PatientStatus().upperBed);
    }
    // A set drops duplicates, so 15 entries for 15 patients mean that no two share a bed.
    // `upperBed` belongs to the key because two patients may have the same cell.
    EXPECT_EQ(beds.size(), 15u);
    EXPECT_EQ(Game::CurrentCenter->PatientsFellowship()->PatientsAmount().Value(), 15);
}
