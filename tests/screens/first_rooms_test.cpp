#include <algorithm>

#include "app/game_test.h"
#include "economy/money.h"
#include "economy/vault.h"
#include "engine/canvas/rect.h"
#include "engine/flow/task.h"
#include "modules/resource_modules.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

namespace {

// Plays as a new player does: only by taps on what there is to see.
// To look at it, upright and wide: WARDKEEPER_PICTURES=folder wardkeeper_tests --gtest_filter=*FirstRooms*
struct FirstRoomsTest : GameTest, testing::WithParamInterface<ivec2> {
    FirstRoomsTest() : GameTest(GetParam()) {}

    void Enter() {
        Start();
        ASSERT_TRUE(EntersGame());
        Wait(2);
    }
    void Wait(double seconds) { RunSeconds(seconds, 0.1); }  // drawing the world takes its time
    void TapSign(const std::string& text) {                  // hangs over the room, and lets the tap through
        Box sign = Rect::Of(Find(text))->World();
        Tap(vec2(sign.x + sign.width / 2, sign.y + sign.height / 2));
        Wait(1);
    }
    const char* MainButton() {
        std::vector<std::string> texts = Texts();
        for (const char* button : {"Buy", "Upgrade"})
            if (std::ranges::find(texts, button) != texts.end()) return button;
        return "NextOne";
    }
    int Paid(const char* button) {
        int before = Game::MoneyController->MoneyLeftInt();
        Tap(button);
        return before - Game::MoneyController->MoneyLeftInt();
    }
    static int EnergyLeft() { return Game::CurrentCenter->Energy()->EnergyLeft(); }
};

std::vector<ivec2> Windows() {
    if (!Picture::AreWanted()) return {{270, 480}};
    return {{1080, 1920}, {1920, 1080}};
}

}  // namespace

TEST_P(FirstRoomsTest, FromAFreePlotToTheLastOfTheEnergy) {
    Enter();
    Game::MoneyController->AddMoney(1e7f);
    CenterController& center = *Game::CurrentCenter;
    for (ModuleType before : {ModuleType::DiningHall, ModuleType::Yard})
        center.GetModules(before).front()->ForceBuild();
    for (int level = 0; level < 2; level++) center.Water()->Facilities()[0]->Upgrade(true).Forget();
    center.Energy()->Facilities()[0]->Upgrade(true).Forget();  // for a laboratory
    float vault = Game::VaultController->CurrentMoney();
    Keep("01 hospital");

    // It says what it gives and costs.
    TapSign("Kitchen");
    EXPECT_TRUE(Sees("1m 15s"));
    Keep("02 to build");

    // Paid for once, also by an impatient player
    ModuleController& kitchen = *Game::CurrentCenter->GetModules(ModuleType::Kitchen).front();
    int energy = EnergyLeft(), gems = Gems(), paid = kitchen.ConstructionCostInfo().cost;
    EXPECT_EQ(Paid("Build"), paid);
    EXPECT_EQ(Paid("Finish now"), 0);
    EXPECT_FLOAT_EQ(Game::VaultController->CurrentMoney(), vault + 0.05f * float(paid));
    EXPECT_EQ(EnergyLeft(), energy - kitchen.SelfEnergyConsumption());
    Wait(3);
    EXPECT_TRUE(Sees("1m 11s"));
    Keep("04 constructing");

    // Gems are spent only when there are enough, and after a yes.
    Game::GemsController->AddGems(-gems, {});
    Tap("Finish now");
    Wait(0.5);
    Keep("05 too few gems");
    EXPECT_TRUE(Sees("A handful"));  // what the store has against it
    Tap("×");
    Wait(0.5);
    Game::GemsController->AddGems(gems, {});
    Tap("Finish now");
    Wait(0.5);
    Keep("06 finish now");
    EXPECT_EQ(Gems(), gems);
    EXPECT_TRUE(Sees("Kitchen, right now?"));
    Tap("Finish");
    Wait(1);
    EXPECT_EQ(Gems(), gems - 2);
    EXPECT_FALSE(Sees("Finish now"));
    Keep("07 built");

    // Its equipment
    Tap("Kitchen");
    Wait(1);
    Keep("08 equipment");
    for (const char* button : {"Buy", "Upgrade"}) {
        int price = Paid(button);
        EXPECT_GT(price, 0);
        paid += price;
        Wait(0.5);
    }
    Wait(1);
    EXPECT_TRUE(Sees("Level 2"));
    Keep("09 upgraded");
    Back();
    Wait(1);

    // The laboratory takes more energy than is left by now.
    Weak<IFacility> battery = As<FacilitiesModuleController>(Game::CurrentCenter->Energy())->Facilities()[1];
    paid += battery->NextTierCost().cost;
    battery->Upgrade(true).Forget();

    // What is being built when the window closes is there tomorrow.
    TapSign("Laboratory");
    paid += Paid("Build");
    Wait(2);
    Back();
    Wait(1);
    Quit();
    webTime += std::chrono::hours(20);
    Enter();
    EXPECT_EQ(Game::CurrentCenter->GetBuiltModules(ModuleType::Laboratory).size(), 1);
    EXPECT_FLOAT_EQ(Game::VaultController->CurrentMoney(), vault + 0.05f * float(paid));
    ASSERT_TRUE(RunUntil([this] { return Sees("Daily gift"); }, 5));
    Tap("Claim");
    for (Wait(1); !UiManager::Instance()->IsNothingRead(); Wait(1)) Back();  // a card is looked at, too
    Keep("10 tomorrow");

    // Until there is no energy left
    Tap("Laboratory");
    Wait(1);
    for (int step = 0; step < 40 && !Sees("Not enough energy"); step++) {
        Tap(MainButton());
        Wait(0.5);
    }
    EXPECT_TRUE(Sees("Not enough energy"));
    EXPECT_EQ(Paid("Upgrade"), 0);  // which says why it is grey
    Keep("11 no energy");

    // which comes from here.
    Tap("Show me");
    Wait(1);
    EXPECT_TRUE(Sees("Generator"));
    energy = EnergyLeft();
    EXPECT_GT(Paid("Upgrade"), 0);
    EXPECT_GT(EnergyLeft(), energy);
    Wait(0.5);
    Keep("12 energy");
    Tap("Info");
    Wait(0.2);
    Keep("13 about");
}

INSTANTIATE_TEST_SUITE_P(Windows, FirstRoomsTest, testing::ValuesIn(Windows()));
