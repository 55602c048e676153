/*
 * Buys things in a running game, for real prices through a toy till and for gems, and checks that
 * each purchase is delivered once. Purchases start either from a tapped price or from
 * InitiatePurchase, then pass through the till to a thank-you or a refusal, while the tests
 * compare gems, managers and cash before and after. Calling Play again inside a test stands for a
 * killed and restarted game, so whatever is expected afterwards must have survived the restart.
 * The vault tests rely on it keeping a twentieth of each payment.
 */
#include "app/game_test.h"
#include "collection/chest_mechanic.h"
#include "core/library/services_registry.h"
#include "economy/ads_controller.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/vault.h"
#include "engine/base/number_text.h"
#include "engine/canvas/rect.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "services/dev_to_dev.h"
#include "services/purchasing.h"
#include "store_screens/selling_screens.h"
#include "store_screens/store_longread.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// The store in the running game, and its toy till.
class StoreTest : public GameTest {
protected:
    StoreTest() : GameTest({540, 960}) {}
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
    }
    void Open(StoreTab tab) {
        UiManager::Instance()->ShowUiElement(UiElementType::Store, StoreShowContext::Tab(tab));
        RunSeconds(0.8);
    }
    static SceneObject& Page() { return UiManager::Instance()->GetActiveUiElement<StoreLongread>()->Owner(); }
    static IPurchasing& Shop() { return *Utilities::ServicesRegistry::Get<IPurchasing>(); }
};

TEST_F(StoreTest, WhatIsPaidForIsHereAlsoAfterAKill) {
    Play();
    int before = Gems();
    Open(StoreTab::Gems);
    Keep("Store gems");
    Tap(" 1");
    RunSeconds(0.5);
    Keep("Till");
    EXPECT_TRUE(Sees("On its way")) << "where the price was";
    Back();  // refuses, though "one moment" has opened behind it
    // The answer of the till comes after a delay, so the test waits up to 5 seconds for it instead
    // of a fixed time.
    ASSERT_TRUE(RunUntil([this] { return Sees("You changed your mind. Nothing has happened."); }, 5));
    EXPECT_TRUE(Sees("Another time, then"));
    Keep("Purchase failed");
    Back();
    RunSeconds(0.5);

    Tap(" 1");
    RunSeconds(0.5);
    Tap("Pay  1");
    ASSERT_TRUE(RunUntil([this] { return Sees("Thank you"); }, 5));
    Keep("Purchase succeeded");
    EXPECT_EQ(Gems(), before + 80);
    // The gems must already be saved when the thank-you shows, because no time is given for a
    // later save.
    Play();  // killed at once
    EXPECT_EQ(Gems(), before + 80);

    Shop().InitiatePurchase("HireCeo");
    RunSeconds(0.5);
    Tap("Pay  6");
    RunSeconds(0.4);  // and killed before the shop has answered
    Play();
    // The payment was made but unanswered when the game stopped, so the manager has to be
    // delivered after the restart.
    ASSERT_TRUE(RunUntil([] { return Game::IdleManagersController->HasManager(IdleManagerType::CEO); }, 5));
    RunSeconds(3);
    // The unchanged count shows that the gems bought earlier are not handed out a second time with
    // the late delivery.
    EXPECT_EQ(Gems(), before + 80);
}

TEST_F(StoreTest, ThanksFollowTheOpening) {
    Play();
    KnowAllLessons();
    RunSeconds(1);
    Shop().InitiatePurchase("StarterLook");
    RunSeconds(0.5);
    Tap("Pay  2");
    ASSERT_TRUE(RunUntil([] { return UiManager::Instance()->IsShowing(UiElementType::ChestOpening); }, 5));
    RunSeconds(3);
    // While the chest opening is on screen the thank-you has to wait; it may appear only after
    // Back has ended the opening.
    EXPECT_FALSE(Sees("Thank you"));
    Back();
    EXPECT_TRUE(RunUntil([this] { return Sees("Thank you"); }, 3));
}

TEST_F(StoreTest, ShowsWhatCanBeBoughtNow) {
    Play();
    Open(StoreTab::Combos);
    Keep("Store offers");
    for (StoreTab tab : {StoreTab::IdleManagers, StoreTab::FinancialManagers, StoreTab::Chests}) {
        UiManager::Instance()->GetActiveUiElement<StoreLongread>()->FocusOnTab(tab);
        RunSeconds(0.8);
        Keep(fmt::format("Store {}", NameOf(tab)));
    }
    Open(StoreTab::Combos);
    EXPECT_TRUE(Sees("A quiet start"));
    EXPECT_FALSE(Sees("Yours already"));
    // The offer holds more than this manager. Owning one part marks that part and keeps the offer
    // on sale; it goes only when the analyst is owned as well.
    Game::IdleManagersController->PurchaseIdleManager(IdleManagerType::Virologist);
    RunSeconds(0.1);
    EXPECT_TRUE(Sees("A quiet start"));
    EXPECT_TRUE(Sees("Yours already")) << "its night";
    Game::MasterOfCoins->PurchaseFinancialManager(FinancialManagerType::Analyst);
    RunSeconds(0.1);
    EXPECT_FALSE(Sees("A quiet start"));
    Back();
    RunSeconds(0.5);
    EXPECT_FALSE(UiManager::Instance()->IsShowing(UiElementType::Store));
}

TEST_F(StoreTest, ATabTakesThePageThere) {
    Play();
    Open(StoreTab::Combos);
    const Rect& page = *Rect::Of(*Page().Find("Column/List/Content"));
    // The content's y grows as the page moves down, so the three readings order the sections:
    // combos first, then the night, then the looks.
    float top = page.position.y;
    Tap("Looks");
    RunSeconds(0.8);
    float looks = page.position.y;
    EXPECT_GT(looks, top);
    Tap("Night");
    RunSeconds(0.8);
    EXPECT_GT(page.position.y, top);
    EXPECT_LT(page.position.y, looks);
    Tap("Time");
    RunSeconds(0.8);
    EXPECT_TRUE(Sees("Night hours, at once"));
}

TEST_F(StoreTest, GemsAreSpentOnceAndOnlyWhenMeant) {
    Play();
    Game::GemsController->AddGems(100, CurrencyAccrualType::Earned);
    int gems = Gems();
    // The second tap follows before anything has run on, at the place where the key was. On a
    // price it must not confirm the question that the first tap opened; on "Spend" it must not pay
    // twice.
    auto tapTwice = [this](const SceneObject& key) {
        Box box = Rect::Of(key)->World();
        for (int i = 0; i < 2; i++) Tap(vec2(box.x + box.width / 2, box.y + box.height / 2));
        RunSeconds(0.5);
    };
    Open(StoreTab::Chests);
    tapTwice(*Page().Find("Column/List/Content/Chests/Regular/Common/Buy"));
    Keep("Chest question");
    // The price only asks; no gems leave until "Spend" is tapped.
    EXPECT_EQ(Gems(), gems);
    tapTwice(Find("Spend"));
    EXPECT_EQ(Gems(), gems - Game::Chests->ChestConfig(ChestType::Common).gemsCost);
}

TEST_F(StoreTest, TheVaultIsEmptiedForGemsAndNeverForNothing) {
    Play();
    Game::GemsController->AddGems(100, CurrencyAccrualType::Earned);
    int gems = Gems();
    // An empty vault refuses the purchase and reports so, without taking gems.
    EXPECT_FALSE(Game::VaultController->PurchaseVault());
    EXPECT_EQ(Gems(), gems);
    EXPECT_TRUE(Sees("Vault"));  // also while it is empty
    const SceneObject& key = Find<VaultButtonEffectHandler>("Vault").Owner();
    // Together 2,000,000 are paid in, of which the vault keeps 5%: 100,000. Each payment, small or
    // large, must make the key swell and return to its exact size.
    for (int payment : {10'000, 1'990'000}) {
        Game::VaultController->AddMoney(float(payment));
        RunSeconds(0.1, 0.02);
        EXPECT_GT(key.Scale().x, 1) << payment;
        RunSeconds(0.5);
        EXPECT_FLOAT_EQ(key.Scale().x, 1);
    }
    float cash = Game::MoneyController->MoneyLeft();
    Tap("Vault");
    RunSeconds(0.8);
    Keep("Vault");
    EXPECT_TRUE(Sees("100,000/" + Grouped(Game::VaultController->Cap())));
    Tap("Empty it");
    RunSeconds(0.5);
    EXPECT_TRUE(Sees("+100,000 cash, for gems?"));
    Keep("Vault, asked");
    Tap("Spend");
    RunSeconds(0.5);
    EXPECT_EQ(Gems(), gems - Game::VaultController->GemsPrice());
    // The game runs on for almost two seconds between the two readings of the cash, so they are
    // compared with a tolerance of 50.
    EXPECT_NEAR(Game::MoneyController->MoneyLeft(), cash + 100'000, 50);
    EXPECT_EQ(Game::VaultController->CurrentMoney(), 0);
}

TEST_F(StoreTest, TheVaultPaysIntoEventsToo) {
    // The date is set before the game starts, so that the game comes up on that day, the one on
    // which the test travels to the event.
    webTime = Date(2024, 1, 5, 12);
    Play();
    KnowAllLessons();
    auto isIn = [](CenterType center) { return IsInGame() && Game::CurrentCenter->CenterType() == center; };
    EventHelper::GetEventController(CenterType::Event1)->TravelToEventCenter();
    ASSERT_TRUE(RunUntil([&] { return isIn(CenterType::Event1); }));
    RunSeconds(1);
    EXPECT_TRUE(Sees("Vault"));
    Keep("Vault of an event");
    Game::VaultController->AddMoney(10'000);
    Game::GemsController->AddGems(100, CurrencyAccrualType::Earned);
    // No time passes between this reading and the purchase, so the difference is the vault's share
    // alone: 5% of 10,000 is 500.
    float cash = Game::MoneyController->MoneyLeft();
    EXPECT_TRUE(Game::VaultController->PurchaseVault());
    EXPECT_FLOAT_EQ(Game::MoneyController->MoneyLeft(), cash + 500);
}
