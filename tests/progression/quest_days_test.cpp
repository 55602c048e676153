/*
 * Checks the daily and weekly quests inside a whole running game, mostly by moving time. Pass
 * shifts the server's clock while the game runs, whereas PlayAgain saves, moves `webTime` and
 * starts the game anew. A bare second Play starts anew without that save, which stands for a
 * killed process. The helpers fetch the controllers from the current game at each call, so a
 * reference from before a Play must not be used after it.
 */
#include "progression/quest_days.h"

#include "app/cycle/controller_of_game.h"
#include "app/game_messages.h"
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "economy/ads_controller.h"
#include "economy/money.h"
#include "engine/base/type_name.h"
#include "engine/flow/task.h"
#include "events/events_availability.h"
#include "modules/facilities_module.h"
#include "modules/junk.h"
#include "modules/resource_modules.h"
#include "progression/contracts.h"
#include "progression/tutorial_helper.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

using namespace std::chrono_literals;

// The quests of the day and the week in the running game.
class QuestDaysTest : public GameTest {
protected:
    QuestDaysTest() { isSeen = false; }
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        // Only the first start of a test completes the lessons and activates the quests. Later
        // starts have to find both in what was saved.
        if (std::exchange(isNew, false)) {
            KnowAllLessons();
            ControllerOfGame<PeriodicQuestsOfflineController>()->Activate();
        }
    }
    // The save is made before the time moves. `later` may be negative, for a clock that is set
    // back.
    void PlayAgain(TimeSpan later) {  // a new process, after a save
        SaveWith(Gems());
        webTime += later;
        Play();
    }
    static void Pass(TimeSpan time) { App::ServerTimeController->AddCheatTimeShift(time); }
    static Utilities::PeriodicQuestsController& Daily() { return *Game::GameInstanceController->DailyQuests(); }
    static Utilities::PeriodicQuestsController& Weekly() { return *Game::GameInstanceController->WeeklyQuests(); }
    // A wrong name throws, so a misspelt quest cannot pass for one without progress.
    static Utilities::IntQuestController& Quest(const Utilities::PeriodicQuestsController& of, std::string_view name) {
        for (const auto& quest : of.Quests().Quests())
            if (quest->Entity()->Blueprint().Config()->Name() == name) return *quest;
        throw Error("There is no quest {}.", name);
    }
    static int Visits() { return Quest(Weekly(), "WeeklyVisits").CurrentValue().Value(); }
    static double HoursLeft() { return TotalSeconds(Daily().Timer()->TimeLeft()) / 3600; }

private:
    bool isNew = true;
};

TEST_F(QuestDaysTest, ADayCountsOnceHoweverOftenOneComes) {
    Play();  // on a Monday at noon
    EXPECT_EQ(Visits(), 1);
    for (int i = 0; i < 3; i++) {
        PlayAgain(1h);
        // It goes to Center2, Center1 and Center2, so each round is a real change of center, and
        // that must not count as a visit either.
        App::GameCycleController->SwitchToCenter(i % 2 ? CenterType::Center1 : CenterType::Center2);
        RunSeconds(1);
        ASSERT_TRUE(EntersGame());
        EXPECT_EQ(Visits(), 1);
    }
    PlayAgain(13h + 50min);  // at 04:50
    EXPECT_EQ(Visits(), 1);
    EXPECT_TRUE(Quest(Daily(), "DailyVisit").IsClaimable());
    // These ten points are there to be lost: after the turn of the day the ladder has to stand at
    // 0 again.
    Daily().Quests().Claim(Quest(Daily(), "DailyVisit"));
    EXPECT_EQ(Daily().BattlePass().Points().Value(), 10);

    Pass(10min);  // the day turns while one plays
    RunSeconds(2);
    EXPECT_EQ(Visits(), 2);
    EXPECT_TRUE(Quest(Daily(), "DailyVisit").IsClaimable());
    EXPECT_EQ(Daily().BattlePass().Points().Value(), 0);
    EXPECT_NEAR(HoursLeft(), 24, 0.01);

    // The days between are skipped and add nothing, so the count rises by one to 3. At 05:50 there
    // are 23 h 10 min left until 05:00, about 23.17 hours and within the tolerance.
    PlayAgain(73h);  // at 05:50
    EXPECT_EQ(Visits(), 3);
    EXPECT_NEAR(HoursLeft(), 23, 0.2);
}

TEST_F(QuestDaysTest, AClaimOutlivesAKillAndComesOnce) {
    Play();
    int gems = Gems();
    Daily().Quests().Claim(Quest(Daily(), "DailyVisit"));
    Play();  // a new process, without a word to the old one
    // Were the quest claimable a second time on top of the first, the points would be 20.
    Daily().Quests().Claim(Quest(Daily(), "DailyVisit"));
    EXPECT_EQ(Daily().BattlePass().Points().Value(), 10);
    // It asks for the ladder at each call, since the Play in between replaces the game. The first
    // step pays 3 gems, and two claims must bring them once.
    auto claim = [] { Daily().BattlePass().Claim(*Daily().BattlePass().Progression().front()); };
    claim();
    Play();
    claim();
    EXPECT_EQ(Gems(), gems + 3);

    auto contract = [] { return ContractsController::ActiveContractOf(*Game::CurrentCenter); };
    contract()->ForceCompleteQuests();
    Ref(contract()->ActiveQuests().front())->Claim();
    Play();
    EXPECT_EQ(contract()->QuestsCompleted(), 1);
}

TEST_F(QuestDaysTest, AClockThatWasAheadCostsNothingAndGivesNothing) {
    webTime += 240h;
    Play();
    Daily().Quests().Claim(Quest(Daily(), "DailyVisit"));
    // Back to the first day. A window still tied to the time ahead would have some 240 hours more
    // to run, hence the check against 24. The claimed quest stays claimed, and the return is no
    // new visit.
    PlayAgain(-240h);
    EXPECT_LE(HoursLeft(), 24);
    EXPECT_EQ(Daily().BattlePass().Points().Value(), 10);
    EXPECT_EQ(Quest(Daily(), "DailyVisit").State().Value(), Quests::QuestState::RewardTaken);
    EXPECT_EQ(Visits(), 1);
    PlayAgain(24h);
    EXPECT_EQ(Visits(), 2);
}

TEST_F(QuestDaysTest, GoalsCountWhatHappensInTheHospital) {
    Play();
    auto progress = [](const char* quest) { return Quest(Daily(), quest).CurrentValue().Value(); };
    // Cures and dirt are compared with their values at the start, so whatever the hospital has
    // counted by then does no harm.
    int cured = progress("DailyCured"), dirt = progress("DailyDirt");
    Game::MessageBroker.Publish(CuredMessage{3});
    Game::MessageBroker.Publish(JunkCleanedMessage{});
    Game::AdsController->OnAddViewed();
    EXPECT_EQ(progress("DailyCured"), cured + 3);
    EXPECT_EQ(progress("DailyDirt"), dirt + 1);
    EXPECT_EQ(progress("DailyAds"), 1);

    Game::MoneyController->AddMoney(100000);
    auto energy = As<FacilitiesModuleController>(Game::CurrentCenter->Energy());
    // The upgrade is not waited for here, so the progress is watched for up to ten seconds. One
    // upgrade must count for the day and for the week.
    energy->Facilities().front()->Upgrade(true).Forget();
    EXPECT_TRUE(RunUntil([&] { return progress("DailyUpgrades") == 1; }, 10));
    EXPECT_EQ(Quest(Weekly(), "WeeklyUpgrades").CurrentValue().Value(), 1);

    Daily().Quests().Claim(Quest(Daily(), "DailyVisit"));
    EXPECT_EQ(Quest(Weekly(), "WeeklyTasks").CurrentValue().Value(), 1);
}

TEST_F(QuestDaysTest, WhoLearnsOfEventsGetsTheirQuestAtOnce) {
    Play();
    const Utilities::IntQuestController& quest = Quest(Weekly(), "WeeklyEvents");
    EXPECT_EQ(quest.State().Value(), Quests::QuestState::None);
    auto& events = *ControllerOfGame<EventsAvailabilityController>();
    auto knows = events.Entity().GetComponent<EventsAvailabilityComponent>();
    knows->contractCheck = knows->sessionsCheck = true;
    // From noon this leads to 01:00, before the day turns at 05:00, so the quest cannot owe its
    // start to a new window.
    Pass(13h);
    events.EvaluateEventsAvailability();
    EXPECT_EQ(quest.State().Value(), Quests::QuestState::Active);
}

TEST_F(QuestDaysTest, GoLeadsSomewhere) {
    Play();
    int opened = 0;
    Subscription watching = UiManager::Instance()->OnAfterShow().Subscribe([&] { opened++; });
    auto goals = Content::Only<Utilities::QuestDescriptionService>();
    for (const auto& entry : goals->entries) {
        std::string name = TypeName(typeid(*entry.objective));
        std::function<void()> go = entry.objective->HelperAction();
        if (!go) continue;
        // Set to zero before each action, so that a screen from an earlier round is not counted
        // for this one.
        opened = 0;
        go();
        RunSeconds(1);
        bool hasRoom = name != "WorkshopIncomeObjective";  // this hospital has no workshops
        // Checked both ways: an action must open something, and the one without a room must open
        // nothing.
        EXPECT_EQ(opened > 0, hasRoom) << name;
        if (opened) Back();
        RunSeconds(0.5);
    }
}

TEST_F(QuestDaysTest, ALessonGivesThemToWhoeverPlays) {
    isSeen = true;
    // Play is avoided here because it would complete all lessons, including the one under test.
    Start();
    ASSERT_TRUE(EntersGame());  // as if the lessons of the first hospital were over
    // The key must still be missing after about 231 s and appear within the next 30. The short
    // waits after that catch it first in flight and then at rest.
    Pass(230s);
    RunSeconds(1);
    EXPECT_FALSE(Sees("Quests"));
    ASSERT_TRUE(RunUntil([this] { return Sees("Quests"); }, 30));
    RunSeconds(0.4);
    Keep("QuestsKeyFlies");
    RunSeconds(2.5);
    Keep("QuestsKeyTaught");
    EXPECT_EQ(Visits(), 1);
    Tap(vec2(135, 240));
    RunSeconds(1);
    EXPECT_TRUE(TutorialHelper::IsPeriodicQuestsUnlocked());
    EXPECT_TRUE(Sees("Quests"));
    Keep("QuestsKey");
}
