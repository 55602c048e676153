/*
 * Runs the game to see when the question with five stars is asked, what each answer leads to and
 * how long it holds. Rewards are published as messages, days pass by shifting the server's clock,
 * and a new session is imitated by writing the review controller out and reading it back. Play or
 * another start has to come first, since Review() looks the controller up in the running game. The
 * outcome is read from the screens, from CanShowScreen and from the services' log.
 */
#include "screens/rate_screens.h"

#include "app/cycle/old_records.h"
#include "app/game_messages.h"
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "engine/system/files.h"
#include "progression/tutorial.h"
#include "world/center_controller.h"

using namespace std::chrono_literals;

// The question with five stars, in the running game.
class RateScreensTest : public GameTest {
protected:
    // The address is written into the blueprint among the game's content, which outlasts a single
    // test, so it is set again at the end of each.
    ~RateScreensTest() override { SendComplaintsTo(""); }
    static void SendComplaintsTo(const std::string& address) {
        auto blueprint = Content::Get<Utilities::EntityBlueprint>("Review");
        auto settings = blueprint->GetComponent<MorlowInAppReviewSettings>();
        settings->discordURL = settings->email = address;
    }
    // Returns nothing because ASSERT_TRUE can only be used in a function without a result.
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        Tutorial::Instance->Reset();  // no lesson comes between
    }
    // Gives the Ref itself and not just the controller, so that LoadAgain can read a new one into
    // it and a test can set it to null.
    static Ref<Utilities::InAppReviewController>& Review() {
        return Game::GameInstanceController->Entity().GetComponent<GameInstanceStatus>()->inAppReview;
    }
    static void TakeReward(int contract, CenterType where = CenterType::Center1) {
        Game::MessageBroker.Publish(RewardTakenMessage::Contract(where, contract));
    }
    static bool IsShowing(UiElementType type) { return UiManager::Instance()->IsShowing(type); }
    // Returns as soon as the question appears. Expecting that it doesn't appear takes the whole
    // limit of 2.
    bool IsAsked() {
        return RunUntil([] { return IsShowing(UiElementType::Rate); }, 2);
    }
    // What each start of the game does with it.
    static void LoadAgain() {
        // The reader gets the writer's context, so both sides agree on intention and version.
        BinaryWriter writer({SerializationIntention::Default, App::Version()});
        writer.Write(Review());
        BinaryReader reader(writer.bytes, writer.context);
        reader.Read(Review());
    }
    static bool WasTold(int rating, std::string_view result) {
        // Searches the whole log, so it tells that the call was made at some time, not that it was
        // the last.
        return ReadFile(DataFolder() / "Services.log")
                   .find(fmt::format(R"("call":"rate_it_event","rating":{},"result":"{}")", rating, result)) !=
               std::string::npos;
    }
};

TEST_F(RateScreensTest, ANotNowHoldsForTenDaysOfPlay) {
    Play();
    // In the first center neither contract 0 nor 23 is enough, and a quest with the number 24
    // doesn't count as a contract. The question comes with contract 24.
    for (int contract : {0, 23}) TakeReward(contract);
    Game::MessageBroker.Publish(RewardTakenMessage::Quest(CenterType::Center1, 24, 0, 1));
    EXPECT_FALSE(IsAsked());
    TakeReward(24);
    TakeReward(25);
    ASSERT_TRUE(IsAsked());
    RunSeconds(0.5);
    Keep("Rate");
    Back();
    EXPECT_TRUE(WasTold(0, "Skipped"));
    RunSeconds(0.5);
    EXPECT_FALSE(IsAsked()) << "once for both rewards";

    LoadAgain();  // on the same day
    // Each round checks first and then moves the clock, so ten new days have been played when the
    // loop ends. Three loads on one day count once, and so does the jump of 30 days in round 3.
    // Were it counted in full, the check in round 4 would already fail.
    for (int day = 1; day <= 10; day++) {
        EXPECT_FALSE(Review()->CanShowScreen()) << day;
        App::ServerTimeController->AddCheatTimeShift(day == 3 ? 30 * 24h : 24h);  // a month away is one day
        for (int start = 0; start < 3; start++) LoadAgain();
    }
    EXPECT_TRUE(Review()->CanShowScreen());
}

TEST_F(RateScreensTest, FewStarsAskWhatHurtsAndNeverAgain) {
    Play();
    SendComplaintsTo("hello@wardkeeper.example");
    TakeReward(0, CenterType::Center2);  // elsewhere the first will do
    ASSERT_TRUE(IsAsked());
    RunSeconds(0.5);
    Tap("Star2");
    RunSeconds(0.3);
    Keep("Rate, answered");
    EXPECT_TRUE(Sees("Thank you. The walls have heard it."));
    // The feedback screen follows the thanks by itself, without another tap.
    ASSERT_TRUE(RunUntil([] { return IsShowing(UiElementType::RateFeedback); }, 4));
    RunSeconds(0.5);
    Keep("RateFeedback");
    Tap("Write a letter");
    EXPECT_TRUE(Sees("Address copied"));
    Back();
    EXPECT_TRUE(WasTold(2, "BadRatingWithFeedback"));
    // Twelve days are more than the ten after which a "not now" wears off, so the low rating has
    // to hold for longer.
    for (int day = 0; day < 12; day++) {
        App::ServerTimeController->AddCheatTimeShift(24h);
        LoadAgain();
    }
    EXPECT_FALSE(Review()->CanShowScreen());
}

TEST_F(RateScreensTest, AJourneyOnlyDelaysTheQuestion) {
    isSeen = false;  // else a browser opens
    Play();
    KnowAllLessons();
    // This reward is enough for the question, but the journey starts before it is asked. It must
    // then come up after the arrival.
    TakeReward(25);
    Game::GetCenter(CenterType::Center2)->TryUnlock();
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center2; }));
    ASSERT_TRUE(IsAsked());
    RunSeconds(0.5);
    Tap("Star5");
    EXPECT_TRUE(WasTold(5, "GoodRating"));
    EXPECT_FALSE(Review()->CanShowScreen());
}

// Records of games that are older than the question.
TEST_F(RateScreensTest, WhoHadRatedIsNotAsked) {
    Play();
    Entity& game = Game::GameInstanceController->Entity();
    // Puts together what an older game would have saved: a rating already given, and a reminder
    // whose numbers must come through untouched.
    game.GetOrAddComponent<RateAppStatusComponent>()->alreadyRated = true;
    auto reminder = game.GetOrAddComponent<CloudReminderComponent>();
    reminder->lastShownSessionCount = 7;
    reminder->timesShowed = 2;
    // Without the controller the save looks like one from before the question existed.
    Review() = nullptr;
    // The second round starts from what the first one saved, so the old rating has to survive a
    // further save as well.
    for (int start = 0; start < 2; start++) {
        SaveWith(50);
        Start();
        ASSERT_TRUE(EntersGame());
        EXPECT_FALSE(Review()->CanShowScreen());
        // Looked up again after the start, since reminder belongs to the game before it.
        auto same = Game::GameInstanceController->Entity().GetComponent<CloudReminderComponent>();
        EXPECT_EQ(same->lastShownSessionCount, 7);
        EXPECT_EQ(same->timesShowed, 2);
    }
}
