/*
 * Lets the autopilot play a hospital with hand-picked actions and checks what has become of the
 * game. Play does a whole round: it makes an autopilot of the actions, starts it as if a center
 * had loaded, waits, and stops it as if the center were unloaded. In between the time scale is 10,
 * afterwards 1 again. The actions are shared objects, so a test can change them between two rounds
 * and read their counters.
 */
#include "start/autopilot_actions.h"

#include <algorithm>

#include "agents/staff_controller.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/time/time_scale.h"
#include "collection/free_card.h"
#include "progression/contracts.h"
#include "screens/hospital_test.h"
#include "start/unseen_play.h"

namespace {

// Counts its turns and answers with a result that the test chooses.
struct Counted : ActionConfig {
    AutopilotActionResult result{};
    int turns = 0;
    AutopilotActionResult Act() override { return turns++, result; }
};

struct AutopilotTest : HospitalTest {
    void Play(std::vector<Ref<ActionConfig>> actions, double seconds) {
        auto config = Make<AutopilotConfig>();
        config->actions = std::move(actions);
        auto autopilot = Make<MorlowAutopilot>(config);
        autopilot->OnCenterLoad();
        EXPECT_EQ(TimeScale::Scale, 10);
        Wait(seconds);
        autopilot->OnCenterUnload();
        EXPECT_EQ(TimeScale::Scale, 1);
    }
};

}  // namespace

TEST_F(AutopilotTest, TheFirstActionThatSucceedsEndsTheTick) {
    auto rare = Make<Counted>(), usual = Make<Counted>(), never = Make<Counted>();
    // With its default result, rare lets the tick go on to the next action, while usual ends it
    // before never has a turn. For 10 turns of usual, rare gets 10 / 3 = 3.
    rare->ticksInterval = 3;
    usual->result = AutopilotActionResult::Success;
    Play({rare, Make<TestAction>(), usual, never}, 2.2);  // it only tells the log
    EXPECT_NEAR(usual->turns, 10, 1);                     // 2 s of a game ten times as fast
    EXPECT_EQ(rare->turns, usual->turns / 3);
    EXPECT_EQ(never->turns, 0);
}

TEST_F(AutopilotTest, TakesTheFreeCardAndClosesWhatIsShownForIt) {
    Play({Make<BuyChest>()}, 4);
    EXPECT_EQ(Game::FreeCardMechanic->CurrentCard()->Shards(), 1);
    EXPECT_FALSE(Manager().IsLocked());
}

TEST_F(AutopilotTest, BuildsAndEquipsWhatItCanPay) {
    center->MoneyController()->AddMoney(1e6f);
    Room("Center1Yard").ForceBuild();  // comes first
    auto build = Make<BuildModules>();
    build->modules = {ModuleType::Laboratory};
    auto equip = Make<UpgradeFacilities>();
    equip->modules = {ModuleType::Laboratory};
    int energy = center->Energy()->CurrentTiers();
    auto& laboratory = dynamic_cast<FacilitiesModuleController&>(Room("Laboratory"));
    // Construction runs ten times as fast, hence the division; the 30 seconds on top leave time
    // for the energy and the facilities.
    Play({build, equip}, laboratory.ConstructionTime() / 10 + 30);
    EXPECT_TRUE(laboratory.IsBuilt());
    EXPECT_GT(laboratory.CurrentTiers(), 5);
    EXPECT_GT(center->Energy()->CurrentTiers(), energy);  // first what the laboratory needs
}

TEST_F(AutopilotTest, SavesForARoomThatIsNotFarAway) {
    auto save = Make<SaveForRooms>();
    auto later = Make<Counted>();
    save->modules = {ModuleType::Block};  // dearer than what a new hospital has
    save->minutes = 1;
    Play({save, later}, 1);
    EXPECT_GT(later->turns, 0);
    // The same counter goes into the second round, so it has to start from zero again. With the
    // long horizon save holds every tick, and later has no turn.
    later->turns = 0;
    save->minutes = 10000;
    Play({save, later}, 1);
    EXPECT_EQ(later->turns, 0);
}

TEST_F(AutopilotTest, TakesWhoeverWatchesIntoNewRooms) {
    auto config = Make<AutopilotConfig>();
    config->visitTime = 3;
    // Play isn't used here, because it would wait through the visit without looking.
    auto autopilot = Make<MorlowAutopilot>(config);
    autopilot->OnCenterLoad();
    Room("Kitchen").ForceBuild();
    auto sees = [] { return Manager().IsShowing(UiElementType::ModuleBuiltGeneric); };
    EXPECT_TRUE(RunUntil(sees, 4));
    // Two seconds in, the visit of 3 is still on; after two more it is over.
    Wait(2);
    EXPECT_TRUE(sees());
    Wait(2);
    EXPECT_FALSE(sees());
    autopilot->OnCenterUnload();
}

TEST_F(AutopilotTest, DoesWhatTheContractAsksAndClaimsIt) {
    center->MoneyController()->AddMoney(1e5f);
    auto contracts = center->GetMechanic<ContractsController>();
    Play({Make<ClaimQuest>(), Make<CompleteQuests>()}, 30);
    EXPECT_GE(contracts->Status().activeContractIndex, 2);
}

TEST_F(AutopilotTest, KeepsTheStaffThatTheWardsNeed) {
    center->MoneyController()->AddMoney(1e5f);
    auto keep = Make<ManageStaffAmount>();
    keep->type = AgentType::Orderly;
    keep->minPercent = 1;
    Ref<GuildController> orderlies = center->StaffController()->GetGuild(AgentType::Orderly);
    Play({keep}, 10);
    int most = orderlies->CurrentRegular();
    EXPECT_GT(most, 2);
    // This round begins with the orderlies that the first one hired, so a smaller number shows
    // that the action also lets people go.
    keep->minPercent = 0;
    Play({keep}, 10);
    EXPECT_LT(orderlies->CurrentRegular(), most);  // two of many cells are built
}

TEST_F(AutopilotTest, TellsEachMinuteHowTheHospitalDoes) {
    Game::GameInstanceController->SessionState() = SessionState::InGame;
    testing::internal::CaptureStdout();
    PlayUnseen(2);
    std::string table = testing::internal::GetCapturedStdout();
    // One line of names and one for each of the two minutes make three, with 18 tabs apiece, 54 in
    // all.
    EXPECT_EQ(std::ranges::count(table, '\n'), 3) << table;  // the names first
    EXPECT_EQ(std::ranges::count(table, '\t'), 3 * 18) << table;
}
