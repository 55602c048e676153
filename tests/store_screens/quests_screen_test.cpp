/*
 * Plays the daily and weekly quests screen in a running game: claiming quests, collecting ladder
 * rewards, the turn of the day and the choice of tab. Tests change state either by tapping tiles
 * or directly through the quest controllers, and then read the visible tiles back as text. Claimed
 * quests feed points to the ladder of their own period, and claimed tiles travel to the end of the
 * list with a delay, which is why the waits between steps matter.
 */
#include "store_screens/periodic_quests_screen.h"

#include "app/cycle/controller_of_game.h"
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "progression/quest_days.h"
#include "store_screens/battle_pass_panel.h"
#include "ui/ui_manager.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using Utilities::PeriodicQuestsController;
using Utilities::QuestState;

class QuestsScreenTest : public GameTest {
protected:
    QuestsScreenTest() : GameTest({540, 960}) { isSeen = Picture::AreWanted(); }
    void Play() {  // on a Monday at noon: "Come to work" is done at once
        Start();
        ASSERT_TRUE(EntersGame());
        KnowAllLessons();
        ControllerOfGame<PeriodicQuestsOfflineController>()->Activate();
    }
    void Open(UiContext context = {}) {
        UiManager::Instance()->ShowUiElement(UiElementType::PeriodicQuestsScreen, std::move(context));
        RunSeconds(0.7);
    }
    static bool IsOpen() { return UiManager::Instance()->IsShowing(UiElementType::PeriodicQuestsScreen); }
    static PeriodicQuestsController& Daily() { return *Game::GameInstanceController->DailyQuests(); }
    static PeriodicQuestsController& Weekly() { return *Game::GameInstanceController->WeeklyQuests(); }

    // Whatever else the list asks for.
    static Utilities::IntQuestController& First(QuestState state, const PeriodicQuestsController& of) {
        for (const auto& quest : of.Quests().Quests())
            if (quest->State().Value() == state) return *quest;
        throw Error("No quest is {}.", NameOf(state));
    }

    // Of the tab that one sees, from top to bottom.
    template <class T>
    static std::vector<Weak<T>> Tiles() {
        return UiManager::Instance()->GetActiveUiElement<PeriodicQuestsScreen>()->Owner().Below<T>(false);
    }
    // Reads the descriptions in tile order, so front and back tell where a quest stands in the
    // list at this moment.
    static std::vector<std::string> Quests() {
        std::vector<std::string> all;
        for (const auto& tile : Tiles<PeriodicQuestPanel>()) all.push_back(tile->description->text);
        return all;
    }
    void TapOn(const Button& button) {
        Box box = Rect::Of(button.Owner())->World();
        Tap(vec2(box.x + box.width / 2, box.y + box.height / 2));
    }
};

TEST_F(QuestsScreenTest, QuestsAndTheirLadderAreClaimedOnce) {
    Play();
    int gems = Gems();
    Open();
    Keep("Quests");
    // The quests change 17 hours after noon; the few seconds already played make it 16h 59m.
    EXPECT_TRUE(Sees("New ones in 16h 59m"));
    ASSERT_EQ(Quests().size(), Daily().Quests().Quests().size());
    EXPECT_EQ(Quests().front(), "Come to work");
    EXPECT_TRUE(Sees("Claim it today"));
    const Button& claim = *Tiles<PeriodicQuestPanel>().front()->claimButton;
    TapOn(claim);
    TapOn(claim);
    RunSeconds(0.3);
    Keep("QuestClaimed");
    // Two taps, yet the quest's 10 points are counted once.
    EXPECT_EQ(Daily().BattlePass().Points().Value(), 10);
    // The claimed tile needs this time to leave its place and come back at the end of the list.
    RunSeconds(2);
    EXPECT_EQ(Quests().back(), "Come to work");
    EXPECT_EQ(Tiles<BattlePassPanel>().front()->points->text, "10");

    const Button& reward = *Tiles<BattlePassRewardPanel>().front()->claimButton;
    Keep("RewardReady");
    TapOn(reward);
    TapOn(reward);
    // The ladder reward is worth 3 gems, and the second tap must not add another 3.
    EXPECT_EQ(Gems(), gems + 3);
    RunSeconds(0.3);
    Keep("RewardClaimed");
    EXPECT_FALSE(Sees("Claim"));
}

TEST_F(QuestsScreenTest, ADayThatTurnsBringsItsQuestsAtOnce) {
    Play();
    Open();
    Daily().Quests().Claim(
        First(QuestState::AwaitingForClaim, Daily()));  // its tile is on its way out when the day ends
    // Noon plus 17 hours is just past the change, so the countdown starts over at nearly 24 hours
    // and the ladder is back at 0 points.
    App::ServerTimeController->AddCheatTimeShift(17h);
    RunSeconds(2);
    Keep("NextDay");
    EXPECT_EQ(Quests().front(), "Come to work");
    EXPECT_TRUE(Sees("Claim"));
    EXPECT_TRUE(Sees("New ones in 23h 59m"));
    EXPECT_EQ(Tiles<BattlePassPanel>().front()->points->text, "0");
}

TEST_F(QuestsScreenTest, AListThatIsShownAnewForgetsWhatWasAboutToMove) {
    Play();
    Open();
    Daily().Quests().Claim(First(QuestState::AwaitingForClaim, Daily()));
    RunSeconds(1);  // its tile has shrunk, and waits for the finger to rest
    // Showing the screen again without closing it must sort the list at once, instead of leaving
    // the claimed tile to its pending move.
    Open();
    EXPECT_EQ(Quests().back(), "Come to work");
}

TEST_F(QuestsScreenTest, OpensWhereAQuestCanBeClaimedAndLeadsToTheOthers) {
    Play();
    // With the daily quest claimed by hand, nothing in the daily list waits, while a weekly quest
    // is about to.
    Daily().Quests().Claim(First(QuestState::AwaitingForClaim, Daily()));
    // The progress is far larger than needed, so that the quest is complete whatever amount it
    // asks for.
    First(QuestState::Active, Weekly()).UpdateProgressByDelta(1'000'000);
    Open();
    Keep("Week");
    EXPECT_TRUE(Sees("Points this week"));
    auto& screen = *UiManager::Instance()->GetActiveUiElement<PeriodicQuestsScreen>();
    EXPECT_TRUE(screen.dailyNotification->Active());  // its ladder has something
    // Taking the ladder's first reward clears the daily mark without reopening the screen; the
    // weekly mark stays because its quest is still unclaimed.
    Daily().BattlePass().Claim(*Daily().BattlePass().Progression().front());
    EXPECT_FALSE(screen.dailyNotification->Active());
    EXPECT_TRUE(screen.weeklyNotification->Active());
    Tap("Today");
    RunSeconds(0.5);
    EXPECT_TRUE(Sees("Points today"));
    auto tiles = Tiles<PeriodicQuestPanel>();
    // Only tiles whose go button is active lead elsewhere, so the claimed quest is passed over.
    auto first = std::ranges::find_if(tiles, [](const auto& tile) { return tile->goButton->Owner().Active(); });
    TapOn(*(*first)->goButton);
    RunSeconds(0.5);
    EXPECT_FALSE(IsOpen());
    // A tab given in the context wins over the weekly quest that still waits to be claimed.
    Open(int(PeriodicQuestsScreen::Daily));
    EXPECT_TRUE(Sees("Points today"));
    Back();
    RunSeconds(0.5);
    EXPECT_FALSE(IsOpen());
}
