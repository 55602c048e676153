/*
 * Checks a battle pass on three levels: the dates of its cycles, the controller alone with
 * authored content and a clock set by hand, and the pass in the running game with its screens. In
 * the second part the pass starts with 5 points, in a cycle from January 15 to February 14, 2026,
 * and unlocking premium claims at once what its ladder has reached. Load() plays the restart
 * there, a second Play() does so in the third part. Both fixtures put services into a shared
 * registry and take them out again in their destructors, so that they don't reach later tests.
 */
#include "progression/monthly_pass.h"

#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_view_mode.h"
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "collection/card_collection.h"
#include "collection/skins.h"
#include "core/core_test.h"
#include "core/library/services_registry.h"
#include "economy/purse.h"
#include "engine/flow/task.h"
#include "modules/module_controller.h"
#include "progression/tutorial.h"
#include "services/test_shop.h"
#include "start/all_types.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

using namespace std::chrono_literals;
using namespace Utilities;
using testing::ElementsAre;
using testing::FieldsAre;

namespace {

// The leading :: picks the global Date. The using-directive above also brings in Utilities::Date,
// which would make the bare name ambiguous.
DateTime Day(int year, int month, int day, int hour = 0) { return ::Date(year, month, day, hour); }

struct PassCycle {
    const char* what;
    Utilities::Date first;
    int days;
    bool repeatable;
    DateTime at, start;  // of the cycle that runs then; `DateTime{}`: none does
};

TEST(PassCycles, CoverTheDaysThatTheyShould) {
    // The end of a cycle is exclusive: January 1 + 30 days is January 31, 0:00, so at noon of that
    // day none runs. If cycles overlap, the later start wins: January 15 + 60 days reaches March
    // 16, yet on February 15 the new one counts. A day that a month lacks becomes its last: the
    // 31st turns into February 28, and 10 days from there still cover March 2. A single cycle of
    // 31 days from December 1 holds on December 31, 23:00, and is over an hour later.
    const PassCycle cases[] = {
        {"each month", {2022, 1, 1}, 30, true, Day(2026, 2, 10), Day(2026, 2, 1)},
        {"a day too short", {2022, 1, 1}, 30, true, Day(2026, 1, 31, 12), {}},
        {"from the middle of a month", {2026, 1, 15}, 30, true, Day(2026, 2, 5), Day(2026, 1, 15)},
        {"the next one takes over", {2026, 1, 15}, 60, true, Day(2026, 2, 15), Day(2026, 2, 15)},
        {"over the end of a year", {2026, 1, 15}, 30, true, Day(2027, 1, 3), Day(2026, 12, 15)},
        {"on a day that few months have", {2026, 1, 31}, 10, true, Day(2026, 3, 2), Day(2026, 2, 28)},
        {"before the first", {2026, 3, 15}, 30, true, Day(2026, 3, 14), {}},
        {"once only", {2026, 12, 1}, 31, false, Day(2026, 12, 31, 23), Day(2026, 12, 1)},
        {"once, and over", {2026, 12, 1}, 31, false, Day(2027, 1, 1), {}},
    };
    for (const PassCycle& one : cases) {
        SkinableBattlePassConfig config;
        config.startDate = one.first;
        config.eventDurationInDays = one.days;
        config.repeatable = one.repeatable;
        // No cycle comes back as an empty optional, which is turned into the default DateTime that
        // the table uses for "none".
        EXPECT_EQ(config.StartOfCycleAt(one.at).value_or(DateTime()), one.start) << one.what;
    }
}

struct Clock : Object, ITimeService {
    DateTime now = Day(2026, 2, 5);
    DateTime Now() const override { return now; }
};

class MonthlyPassTest : public CoreTest {
protected:
    // The order counts: types are registered before content names them, and the clock is in place
    // before the pass is activated. The clock exists by then, though declared further down, since
    // member initializers run before this body.
    MonthlyPassTest() {
        RegisterAllTypes();
        ServicesRegistry::Register<ITimeService>(clock);
        Author("Gems", R"({ "is": "EntityBlueprint", "controller": "CurrencyItemController",
            "components": [ { "is": "CurrencyItemSettings", "currency": "Gems" } ] })");
        // Each rung gives one gem, so the purse tells how many were claimed: 45 points reach the
        // premium rungs 10, 20 and 30, and 1000 gems become 1003.
        AuthorLadder("Simple", {10, 20, 30, 40, 50, 60, 70, 80, 90, 100});
        AuthorLadder("Vip", {10, 20, 30, 50});
        Author("Month", R"({ "is": "SkinableBattlePassConfig", "Type": "Marathon", "StartPoints": 5,
            "simpleBattlepass": "Simple", "vipBattlepass": "Vip", "startDate": { "year": 2026, "month": 1, "day": 15 },
            "eventDurationInDays": 30, "repeatable": true })");
        Author("Pass", R"({ "is": "EntityBlueprint", "controller": "SkinableBattlePassController", "components": [
            { "is": "SkinableBattlePassSettings", "skinableBattlePassList": ["Month"],
              "battlePassPointIncreaseTracker": { "is": "MorlowBattlePassPointIncreaseTracker" } } ] })");
        pass = Content::Get<EntityBlueprint>("Pass")->Generate<SkinableBattlePassController>();
        pass->Activate();
    }
    ~MonthlyPassTest() override { ServicesRegistry::Unregister<ITimeService>(); }

    void AuthorLadder(const char* name, std::vector<int> steps) {
        std::string rows;
        for (int points : steps)
            rows += fmt::format(R"({}{{ "points": {}, "reward": {{ "item": "Gems" }} }})", rows.empty() ? "" : ", ",
                                points);
        Author(name, fmt::format(R"({{ "is": "EntityBlueprint", "controller": "BattlePassController", "components": [
            {{ "is": "BattlePassSettings", "progression": [{}] }} ] }})",
                                 rows));
    }
    // Writes first and deactivates afterwards, so the save holds the pass as it was while running.
    // The old controller must stop before the new one starts, as both would hear the same purse.
    // Subscriptions made earlier stay with the old one.
    void Load() {  // what was saved just now
        BinaryWriter writer;
        writer.Write(pass);
        pass->Deactivate();
        pass = BinaryReader(writer.bytes).Read<Ref<SkinableBattlePassController>>();
        pass->Activate();
    }
    int Points() const { return pass->Points().Value(); }
    double DaysLeft() const { return TotalSeconds(pass->Timer()->TimeLeft()) / 86400; }

    Ref<Clock> clock = Make<Clock>();
    Purse purse{0, 1000};
    Ref<SkinableBattlePassController> pass;
};

// 5 + 90 makes 95, and the flag keeps that step silent. The next 20 are cut off at 100, which
// gives the one message, from 95 to 100. The last 20 change nothing and are not announced.
TEST_F(MonthlyPassTest, PointsEndAtTheLastStep) {
    std::vector<SkinableBattlePassProgressMessage> heard;
    Subscription hearing = pass->OnProgressChanged().Subscribe([&](const auto& message) { heard.push_back(message); });
    pass->AddPoints(90, true);
    EXPECT_FALSE(pass->IsFull());
    pass->AddPoints(20);
    pass->AddPoints(20);
    EXPECT_THAT(heard, ElementsAre(FieldsAre(100, 9, 95, 9)));
    EXPECT_TRUE(pass->IsFull());
}

// The pairs fit one point for every four gems begun, rounded up for each purchase: 1 and 1 bring
// two points, 2 at once only one, 5 bring two. Gems received count for nothing, nor do those spent
// while the pass is inactive, even after it is activated again.
TEST_F(MonthlyPassTest, EachTimeThatGemsAreSpentCountsByItself) {
    Load();  // nobody counts twice
    int before = 5;
    for (auto [spent, points] : std::vector<std::pair<int, int>>{{1, 1}, {1, 1}, {2, 1}, {4, 1}, {5, 2}}) {
        ASSERT_TRUE(purse.gems->TrySpendGems(spent));
        EXPECT_EQ(Points(), before += points) << spent;
    }
    purse.gems->AddGems(50, {});
    EXPECT_EQ(Points(), before);
    pass->Deactivate();
    ASSERT_TRUE(purse.gems->TrySpendGems(50));
    pass->Activate();
    EXPECT_EQ(Points(), before);
}

// The second unlocking must pay nothing: 1003, not 1006. A rung reached after the unlocking is not
// claimed by itself; at 50 points it waits as ready. The save keeps the three claims.
TEST_F(MonthlyPassTest, PremiumGivesAtOnceWhatWasReached) {
    pass->AddPoints(40);
    pass->UnlockPremium();
    pass->UnlockPremium();
    EXPECT_EQ(purse.gems->GemsLeft(), 1003);
    EXPECT_EQ(pass->Vip()->ReadyToClaim(), 0);
    pass->AddPoints(5);
    EXPECT_EQ(pass->Vip()->Points().Value(), 50);
    EXPECT_EQ(pass->Vip()->ReadyToClaim(), 1);
    Load();
    EXPECT_TRUE(pass->HasPremium().Value());
    EXPECT_EQ(pass->Vip()->ClaimedAmount(), 3);
}

// Takes the premium ladder out of the status before saving. Loading has to make a new one and
// bring it up to 45 points; its claims are lost, so the three rungs reached are ready again.
TEST_F(MonthlyPassTest, PremiumOutlivesALadderThatIsGone) {
    pass->AddPoints(40);
    pass->UnlockPremium();
    pass->Entity()->GetComponent<SkinableBattlePassStatus>()->vipBattlepass = nullptr;
    Load();
    EXPECT_TRUE(pass->HasPremium().Value());
    EXPECT_EQ(Points(), 45);
    EXPECT_EQ(pass->Vip()->ReadyToClaim(), 3);
}

// The first gem won adds 10 points while UnlockPremium is still handing out rewards: 45 become 55,
// the rung at 50 is reached and claimed in the same go, and four gems arrive. Take(1) keeps the
// other gems from adding points as well.
TEST_F(MonthlyPassTest, PointsAmongTheRewardsOfPremiumCountForBothTracks) {
    pass->AddPoints(40);
    Subscription won = purse.gems->Gems().Skip(1).Take(1).Subscribe([this] { pass->AddPoints(10); });
    pass->UnlockPremium();
    EXPECT_EQ(pass->Vip()->Points().Value(), 55);
    EXPECT_EQ(purse.gems->GemsLeft(), 1004);
}

TEST_F(MonthlyPassTest, APassThatEndsTakesAllWithIt) {
    std::vector<SkinableBattlePassType> types;
    Subscription watching = pass->CurrentEventType().Subscribe([&](auto type) { types.push_back(type); });
    pass->AddPoints(50);
    pass->UnlockPremium();
    // January 15 + 30 days: the cycle ends on this day at 0:00, and the next begins a day later.
    // In that gap a loaded pass has to stay inactive.
    clock->now = Day(2026, 2, 14);
    RunSeconds(2);
    EXPECT_FALSE(pass->IsActive());
    Load();
    EXPECT_FALSE(pass->IsActive());

    clock->now = Day(2026, 2, 15, 5);  // when the quests of the day turn
    pass->Activate();
    EXPECT_NEAR(DaysLeft(), 30, 0.3);
    EXPECT_EQ(Points(), 5);
    EXPECT_FALSE(pass->HasPremium().Value());
    // The cycle of February 15 ended at this moment, while that of March 15 has run for two days,
    // so 28 of its 30 are left. The pass changes over without another call to Activate.
    clock->now = Day(2026, 3, 17);  // the next one runs already
    RunSeconds(2);
    EXPECT_NEAR(DaysLeft(), 28, 0.01);
    // The subscription belongs to the controller from before Load(), so the later cycles add
    // nothing here.
    EXPECT_THAT(types, ElementsAre(SkinableBattlePassType::Marathon, SkinableBattlePassType::None));
}

// The pass moves to the cycle of February 15, then the clock goes back to a day before that start.
// Points and claim must stay. The time left is held to the full 30 days, not the 40 that lie
// between February 5 and March 17.
TEST_F(MonthlyPassTest, AClockThatWasAheadStopsNoPass) {
    clock->now = Day(2026, 2, 25);
    pass->Activate();
    pass->AddPoints(10);
    pass->Simple()->Claim(*pass->Simple()->Progression()[0]);
    clock->now = Day(2026, 2, 5);
    Load();
    EXPECT_NEAR(DaysLeft(), 30, 0.01);
    EXPECT_EQ(Points(), 15);
    EXPECT_EQ(pass->Simple()->ClaimedAmount(), 1);
}

// ---- in the running game

struct PassShop : TestShop {
    ProductData GetProductData(const std::string& id) override {
        return {.isValid = id == "PassPremium", .price = 6.99, .currency = "EUR", .priceString = "6.99"};
    }
    void InitiatePurchase(const std::string&) override { Game::GameInstanceController->BattlePass()->UnlockPremium(); }
};

class PassInGameTest : public GameTest {
protected:
    PassInGameTest() : GameTest({540, 960}) {}
    ~PassInGameTest() override { ServicesRegistry::Unregister<IPurchasing>(); }
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
    }
    static void OpenShop() { ServicesRegistry::Register<IPurchasing>(Ref<IPurchasing>(Make<PassShop>())); }
    // Asked anew at each use, since a second Play() brings another controller and a kept reference
    // would still mean the old one.
    static SkinableBattlePassController& Pass() { return *Game::GameInstanceController->BattlePass(); }
    static void Claim(int row) { Pass().Simple()->Claim(*Pass().Simple()->Progression()[row]); }
    static bool IsShowing(UiElementType type) { return UiManager::Instance()->IsShowing(type); }
};

TEST_F(PassInGameTest, PremiumOutlivesAKillAndGivesOnce) {
    Play();
    int gems = Gems();
    Pass().AddPoints(40);  // a look at 15, cards at 35
    OpenShop();
    UiManager::Instance()->ShowUiElement(UiElementType::BattlePassOfferScreen);
    RunSeconds(1);
    Tap("6.99");
    RunSeconds(0.5);
    EXPECT_FALSE(IsShowing(UiElementType::BattlePassOfferScreen));
    Play();  // a new process, without a word to the old one
    EXPECT_TRUE(Pass().HasPremium().Value());
    EXPECT_EQ(Pass().Vip()->ClaimedAmount(), 2);
    EXPECT_TRUE(ControllerOfGame<SkinsMechanicController>()->IsUnlocked(StaffSkin::Orderly_Bear));
    Pass().UnlockPremium();
    EXPECT_EQ(Gems(), gems);  // which a second bear would bring
}

TEST_F(PassInGameTest, TheSnowmanComesAtTheEndOfTheYear) {
    webTime = Day(2026, 12, 28);
    Play();
    Pass().AddPoints(1000);
    // 1000 points are meant to fill the whole ladder, so that even its last row can be claimed.
    int last = int(Pass().Simple()->Progression().size()) - 1;
    UiManager::Instance()->ShowUiElement(UiElementType::BattlePassScreen);
    RunSeconds(1);
    Wheel(vec2(270, 480), -100);
    RunSeconds(1);
    Keep("PassSnowman");
    Claim(last);
    EXPECT_EQ(Game::Cards->GetCard(CardId::Snowman)->Shards(), 3);
}

TEST_F(PassInGameTest, PremiumIsOfferedOnceTheClaimedCardWasSeen) {
    Play();
    ServicesRegistry::Unregister<IPurchasing>();
    Tutorial::Instance->Reset();  // no lesson comes in between
    Pass().AddPoints(60);
    Claim(1);  // gems; nobody sells it yet
    RunSeconds(1);
    EXPECT_FALSE(IsShowing(UiElementType::BattlePassOfferScreen));
    OpenShop();
    Claim(0);  // cards
    ASSERT_TRUE(RunUntil([] { return IsShowing(UiElementType::ChestOpening); }, 5));
    RunSeconds(5);
    EXPECT_FALSE(IsShowing(UiElementType::BattlePassOfferScreen));
    // The condition also acts: whenever it is checked, it closes an open chest, until the offer
    // that waited behind the cards appears.
    ASSERT_TRUE(RunUntil(
        [this] {
            if (IsShowing(UiElementType::ChestOpening)) Back();
            return IsShowing(UiElementType::BattlePassOfferScreen);
        },
        20));
    RunSeconds(1);
    Keep("PassOffer");
    EXPECT_TRUE(Sees("Everything up to level 3. You have earned it already."));
    EXPECT_TRUE(Sees("40"));  // gems, for a later level
    Back();
    RunSeconds(1);

    // Almost three days later, two more claims with cards must not bring the offer a second time.
    App::ServerTimeController->AddCheatTimeShift(71h);
    Pass().AddPoints(40);
    Claim(2);
    Claim(3);
    ASSERT_TRUE(RunUntil([] { return IsShowing(UiElementType::ChestOpening); }, 5));
    EXPECT_FALSE(RunUntil(
        [this] {
            if (IsShowing(UiElementType::ChestOpening)) Back();
            return IsShowing(UiElementType::BattlePassOfferScreen);
        },
        8));
}

TEST_F(PassInGameTest, WhoHasPremiumByThenIsNotAskedAgainAndAgain) {
    Play();
    Tutorial::Instance->Reset();
    OpenShop();
    Pass().AddPoints(60);
    Ref<ModuleController> gate = Game::CurrentCenter->GetModules(ModuleType::Admissions).front();
    // An open room holds the offer back, which leaves time to get premium between the claim and
    // the moment the offer would show.
    UiManager::Instance()->ShowUiElement(UiElementType::ModuleBuiltGeneric, gate);
    RunSeconds(0.5);
    int offers = 0;
    // Counts offers as they close. One that shuts at once could slip through between two looks at
    // IsShowing.
    Subscription hears = UiManager::Instance()->OnAfterHide().Subscribe([&](const Ref<UIElement>& element) {
        offers += element->UiElementType() == UiElementType::BattlePassOfferScreen;
    });
    Claim(1);  // the offer waits until he has left the room
    Pass().UnlockPremium();
    for (int i = 0; i < 30; i++) {
        Back();  // also the cards that he has won
        RunSeconds(0.5, 0.1);
    }
    EXPECT_LE(offers, 1) << "it closes at once: the next one would, too";
}

TEST_F(PassInGameTest, AnOpenOfferGoesWithItsPass) {
    Play();
    UiManager::Instance()->ShowUiElement(UiElementType::BattlePassOfferScreen);
    RunSeconds(1);
    EXPECT_TRUE(IsShowing(UiElementType::BattlePassOfferScreen));
    App::ServerTimeController->AddCheatTimeShift(30 * 24h);
    RunSeconds(3);
    EXPECT_FALSE(IsShowing(UiElementType::BattlePassOfferScreen));
    UiManager::Instance()->ShowUiElement(UiElementType::BattlePassOfferScreen);
    RunSeconds(1);
    EXPECT_FALSE(IsShowing(UiElementType::BattlePassOfferScreen));
}

// 12 points are added silently, then 18 gems bring 5 more. 17 points fill the level of 15 and
// leave 2 of the next 20, so the view goes from 12/15 to 2/20. Later, 2 gems bring one point at a
// time: 3/20, then 4/20.
TEST_F(PassInGameTest, TheGameViewCountsWhatGemsHaveBrought) {
    Play();
    Pass().AddPoints(12, true);
    ASSERT_TRUE(Game::GemsController->TrySpendGems(18));  // 5 points, one level
    RunSeconds(0.9);
    EXPECT_TRUE(Sees("12/15"));
    RunSeconds(0.8);
    Keep("PassPoints");
    ASSERT_TRUE(RunUntil([this] { return Sees("2/20"); }, 3));
    Keep("PassPointsNextLevel");
    RunSeconds(2);
    // 5/20 would mean that all five points were put on the new level, though three of them went
    // into filling the old one.
    EXPECT_FALSE(Sees("5/20"));

    // What is won under another screen is counted as soon as that has gone.
    UiManager::Instance()->ShowUiElement(UiElementType::Settings);
    RunSeconds(1);
    ASSERT_TRUE(Game::GemsController->TrySpendGems(2));
    RunSeconds(5);
    EXPECT_FALSE(Sees("3/20"));
    Back();
    EXPECT_TRUE(RunUntil([this] { return Sees("3/20"); }, 3));

    // Nor before the first lessons have shown the key of the pass.
    UiManager::Instance()->ShowUiElement(UiElementType::GameView, GameViewMode::ResourcesOnly);
    Game::GemsController->AddGems(2, {});
    ASSERT_TRUE(Game::GemsController->TrySpendGems(2));
    EXPECT_FALSE(RunUntil([this] { return Sees("4/20"); }, 3));
}

}  // namespace
