/*
 * Follows cash that a worker carries from one hospital to the next. A test raises a worker's card
 * in the first centre, switches to the second, builds the headquarters there and starts a trip,
 * through the screen or directly. The money leaves the earlier centre at once and waits in the new
 * one until it is claimed. Restarts with a shifted clock check that a trip ends in time and does
 * not grow longer, and the last test walks through the lesson that introduces the whole thing.
 */
#include "economy/cash_transport.h"

#include <algorithm>

#include "agents/staff_controller.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/special_worker_cards.h"
#include "economy/money.h"
#include "engine/system/desktop.h"
#include "modules/facility.h"
#include "modules/module_scene.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "ui/input_controller.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

namespace {

class CashTransportTest : public GameTest {
protected:
    CashTransportTest() : GameTest({540, 960}) {}
    static CashTransportMechanic& Mechanic() { return *ControllerOfGame<CashTransportMechanic>(); }
    // Needs a current centre that has a headquarters module: front() on an empty list is
    // undefined, so tests switch to the second centre before they call this.
    static FacilitiesModuleController& Headquarters() {
        return *As<FacilitiesModuleController>(Game::CurrentCenter->GetModules(ModuleType::Headquarters).front());
    }
    // Brings the card to the given level by adding only the shards it still lacks, then hands it
    // back for use in a trip.
    static Ref<ISpecialWorkerCard> Worker(CardId id, int level) {
        auto card = Game::Cards->GetCard<ISpecialWorkerCard>(id);
        card->AddShards(LevelData::ShardsToLevel(level) - card->Shards());
        return card;
    }
    bool GoTo(CenterType center, bool withLessons = false) {
        // Lessons of the target centre are marked as done before the switch, since they would
        // start on arrival and get in the way of the taps. The test of the lesson itself passes
        // true to keep them.
        if (!withLessons)
            Tutorial::MarkOneShotTutorialAsCompleted(*Game::GameState->Get(DimensionName::General),
                                                     TutorialHelper::LessonsOf(Game::GetCenter(center)->Entity()));
        App::GameCycleController->SwitchToCenter(center);
        return RunUntil([&] { return IsInGame() && Game::CurrentCenter->CenterType() == center; });
    }
    bool Hears(const std::string& words) {
        auto says = [&](const std::string& text) { return text.find(words) != text.npos; };
        return RunUntil([&] { return std::ranges::any_of(Texts(), says); }, 10);
    }
    void OpenHeadquarters() {
        CameraController::FocusOn(Headquarters().WorldObject()->World().position);
        RunFrames(5);
        Headquarters().WorldObject()->Get<ModuleInputHandler>()->OpenModuleScreen();
        RunSeconds(1);
    }
};

TEST_F(CashTransportTest, CashComesFromTheHospitalBeforeAndWaitsToBeClaimed) {
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    // Stands for "there is no centre before this one", which differs from an earlier centre whose
    // cash is 0.
    EXPECT_EQ(Mechanic().CashTotalInPreviousCenter(), -1);
    // Held on purpose across the switch: from then on Game::MoneyController belongs to the second
    // centre, while this reference still shows what is taken from the first.
    MoneyController& first = *Game::MoneyController;
    Worker(CardId::Willie, 3);
    ASSERT_TRUE(GoTo(CenterType::Center2));
    Headquarters().ForceBuild();
    RunSeconds(2);

    // As much as he can carry, or as much as there is.
    struct Case {
        float cash;
        int withdrawal, receive;
    };
    Ref<ISpecialWorkerCard> worker = Game::Cards->GetCard<ISpecialWorkerCard>(CardId::Willie);
    int ratio = Mechanic().Settings().GetRatio(worker->Rarity());
    // At level 3 Willie carries up to 3,000,000. Less than that is taken whole, and of 4,000,000
    // the last million stays behind. What arrives is divided by the ratio of his rarity, in whole
    // numbers.
    for (const Case& one :
         {Case{100, 100, 100 / ratio}, {2.5e6f, 2500000, 2500000 / ratio}, {4e6f, 3000000, 3000000 / ratio}}) {
        // The difference may be negative; either way the first centre then holds exactly the cash
        // of this case.
        first.AddMoney(one.cash - first.MoneyLeft());
        CashTransportInfo info = Mechanic().GetTransportationInfo(worker, 0);
        EXPECT_EQ(info.cashWithdrawal, one.withdrawal);
        EXPECT_EQ(info.cashToReceive, one.receive);
    }
    // A factor of 1.6, whose float is a little less.
    EXPECT_EQ(Mechanic().GetTransportationInfo(Worker(CardId::Dunmerrow, 3), 0).cashToReceive, 960000);

    OpenHeadquarters();
    Keep("Headquarters");
    Tap("Send");
    RunSeconds(1);
    Keep("Who carries cash");
    Tap(std::string_view(worker->Config().title.Localize()));
    RunSeconds(0.5);
    Keep("He carries cash");
    Tap("Send Willie");
    RunSeconds(1.5);
    Keep("Cash on its way");
    Ref<CashTransportationData> trip = Mechanic().TransportationOf(worker->CardId());
    ASSERT_TRUE(trip);
    // The last case left 4,000,000 there, and 3,000,000 went with him when the trip began, not
    // when it ends.
    EXPECT_EQ(first.MoneyLeftInt(), 1000000);
    EXPECT_EQ(Mechanic().Status(*worker), TransporterStatus::TransportingToThisCenter);
    // Whoever is on the road can't be sent a second time.
    EXPECT_FALSE(Mechanic().StartTransportation(Mechanic().GetTransportationInfo(worker, 0)));

    SaveWith(50);
    webTime += std::chrono::hours(1);
    Start();
    ASSERT_TRUE(EntersGame());
    // The arrival is noticed while the game runs, not necessarily in its first frame, so the test
    // waits for it.
    ASSERT_TRUE(RunUntil([] { return Mechanic().RewardIn(CenterType::Center2) > 0; }));
    OpenHeadquarters();
    Keep("Cash has arrived");
    float cash = Game::MoneyController->MoneyLeft();
    Mechanic().ClaimAllTransportation();
    Mechanic().ClaimAllTransportation();  // once
    // The second claim must add nothing, and the trip is forgotten so that he can travel again.
    EXPECT_FLOAT_EQ(Game::MoneyController->MoneyLeft(), cash + float(3000000 / ratio));
    EXPECT_FALSE(Mechanic().TransportationOf(worker->CardId()));
}

// Without time servers the game has only the clock of the machine, and that can be turned.
TEST_F(CashTransportTest, NobodyIsLongerOnTheRoadBecauseTheClockWasTurnedBack) {
    // Set before Start, so that the first synchronisation already has no other source.
    timeSettings->sources = {TimeSyncSource::Local};
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    Game::MoneyController->AddMoney(100000);
    Ref<ISpecialWorkerCard> worker = Worker(CardId::Willie, 3);
    ASSERT_TRUE(GoTo(CenterType::Center2));
    Headquarters().ForceBuild();
    RunSeconds(2);
    ASSERT_TRUE(Mechanic().StartTransportation(Mechanic().GetTransportationInfo(worker, 0)));
    TimeSpan trip = Mechanic().TransportationOf(worker->CardId())->timer->TimeLeft();
    SaveWith(50);
    TurnMachineClock(-std::chrono::hours(24));
    Start();
    ASSERT_TRUE(EntersGame());
    // If the arrival were kept as a plain moment, a clock turned back by 24 hours would add a day
    // to the trip. What is left may be at most what was left before.
    EXPECT_LE(Mechanic().TransportationOf(worker->CardId())->arriveTime - App::Time(), trip);
}

TEST_F(CashTransportTest, ALessonBringsSomebodyWhoFetchesCash) {
    Start();
    ASSERT_TRUE(EntersGame());
    ASSERT_TRUE(GoTo(CenterType::Center2, true));
    ASSERT_TRUE(Hears("earns without you"));
    RunSeconds(1, 0.05);
    Tap(vec2(270, 500));
    RunSeconds(2, 0.05);
    Headquarters().ForceBuild();
    RunSeconds(2);
    OpenHeadquarters();
    ASSERT_TRUE(Hears("likes to travel"));
    RunSeconds(1, 0.05);
    Keep("Lesson of the headquarters");
    auto isOver = [] { return Tutorial::Instance->IsCompleted(AuxiliaryTutorialType::headquarters); };
    // The number of taps depends on how many texts and cards come up, so it taps until the lesson
    // is over. The limit of twelve keeps a stuck lesson from looping forever.
    for (int i = 0; i < 12 && !isOver(); i++) {  // his card is shown
        Tap(vec2(270, 300));
        RunSeconds(1, 0.05);
        Keep(fmt::format("Lesson of the headquarters {}", i));
    }
    EXPECT_TRUE(Game::Cards->GetCard(CardId::Pellavoy)->IsUnlocked());
    RunSeconds(5);
    EXPECT_TRUE(Tutorial::Instance->IsCompleted(AuxiliaryTutorialType::headquarters));
    // A lesson limits what can be touched; if that limit outlived it, the player could do nothing
    // else.
    EXPECT_FALSE(InputController::Instance()->RestrictedMode());
}

}  // namespace
