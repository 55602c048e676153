#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "app/saves/game_saver.h"
#include "app/saves/save_files.h"
#include "collection/card_collection.h"
#include "core/library/services_registry.h"
#include "economy/balancy_controller.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/products.h"
#include "engine/base/random.h"
#include "engine/system/files.h"
#include "progression/skinable_battle_pass.h"
#include "services/purchasing_implementation.h"
#include "services/store_stand_in.h"
#include "services/yandex_payment.h"

namespace {

// The store, the shop and the save of the game itself; only the till asks nobody.
class RealPurchasesTest : public GameTest {
protected:
    RealPurchasesTest() {
        isSeen = false;
        BalancyManager::Service() = {};
    }
    // Has to run before a test touches till or shop. Each call makes a new till, so a test that
    // replaces present or seconds must do it again afterwards. Open payments outlive the old till
    // and turn up in the new one.
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        Utilities::ServicesRegistry::Unregister<IPurchasing>();  // whose till asks
        till = Make<StoreStandIn>();
        // Int leaves out its end, so the roll is 0 to 7 and about one order in eight is declined.
        till->present = [](StoreProduct) -> Task<bool> { co_return Chance().Int(0, 8) != 0; };
        // A round of the long test takes about 1.14 seconds. A delay of 3 seconds outlasts two of
        // them, so payments overlap and can finish in another order than they began.
        till->seconds = [] { return std::array{0.0, 0.7, 3.0}[size_t(Chance().Int(0, 3))]; };
        shop = Make<PurchasingImplementation>(till, Make<YandexPaymentProcessor>(nullptr));
        const Ref<InAppStore>& store = Utilities::ServicesRegistry::Get<InAppStore>();
        shop->RegisterSource(store->LocalInApps());
        shop->RegisterHandler(*store);
        shop->Initialize(store);
        RunFrames(2);
    }

    // A live offer for 90 gems.
    void BuyCards() {
        BalancyManager::Begin("doctors_round");
        RunFrames(2, 0.02);
        // ActiveOffers is searched after two short frames, which give the offer time to become
        // live. TryBuy counts as 1 in offers only when it succeeds.
        for (const Ref<OfferInstance>& offer : BalancyController::Current()->ActiveOffers())
            if (offer->Offer().unnyId == "doctors_round") offers += offer->TryBuy();
    }

    // If the program was killed now: the save has the goods of just those payments that it knows, and what gems bought.
    void ExamineDisk() {
        // A finished payment leaves the till's open list, so each one is noted while it is there.
        // The map keeps its product for all later examinations.
        for (const StoreStandIn::Payment& payment : till->Payments().open)
            paid[payment.transactionId] = payment.productId;
        // Read from the file and not from the running game, whose gems may already be ahead of the
        // disk.
        Ref<GameState> state = SaveMeta(ReadFile(SavePath())).ReadSaveData().gameState;
        const Entity& game = *state->Get(DimensionName::General)->GetEntitiesByType(TypeAlias::GameInstance).front();
        auto status = game.GetComponent<InAppsStatusComponent>();
        int gems = 0;
        // Counted anew each time, so that after the last examination it can be compared with the
        // number of payments.
        given = 0;
        for (const auto& [transaction, product] : paid) {
            // A payment the save doesn't know is no fault in itself, but then its gems must be
            // missing from the save too.
            if (!status || !status->TransactionCompleted(transaction)) continue;
            gems += gemsIn.at(product);
            given++;
        }
        auto bought = game.GetComponent<BalancyOffersStatusComponent>();
        // The save numbers the purchases of the offer from 1, so the loop counts up to the first
        // number that is missing.
        int times = 0, shards = 0;
        while (bought && bought->IsOfferPurchased(fmt::format("doctors_round_{}", times + 1))) times++;
        if (auto cards = game.GetComponent<CardCollectionsStatus>())
            for (const Ref<CardData>& card : cards->data) shards += card->shards;
        // With GemsHandful and GemsPocketful noted and the offer bought twice, the save must hold
        // 80 + 260 - 180 = 160 gems and 24 shards. Goods without their note, or a note without its
        // goods, would break the sum.
        EXPECT_EQ(game.GetComponent<GemsStatusComponent>()->gems, gems - 90 * times);
        EXPECT_EQ(shards, 12 * times);
        examined++;
    }

    // The long test also picks its orders from these keys. Products without gems need their entry
    // with 0, because at() throws for a missing key.
    const std::map<std::string, int> gemsIn{{"GemsHandful", 80}, {"GemsPocketful", 260}, {"GemsJar", 460},
                                            {"Combo1", 300},     {"Combo3", 1000},       {"Combo4", 2000},
                                            {"NoAds", 0},        {"HireCeo", 0},         {"HireCfo", 0}};
    std::map<std::string, std::string> paid;  // products by transaction
    size_t given = 0;
    int offers = 0;
    int examined = 0;
    Ref<StoreStandIn> till;
    Ref<PurchasingImplementation> shop;
};

}  // namespace

TEST_F(RealPurchasesTest, GoodsAndPaymentsReachTheDiskTogetherWheneverTheGameIsKilled) {
    Play();
    // ExamineDisk has no term for gems owned at the start, so there must be none.
    SaveWith(0);
    Random chance(7);
    for (int i = 1; i <= 250; i++) {
        Subscriptions moments;
        // Looks at the disk on each change of gems, each purchase status and just before a save,
        // when memory may hold what the file doesn't yet. Map turns the different messages into
        // Unit so that one list can hold them all.
        for (auto moment : {App::MessageBroker.Receive<GemsBalanceMessage>().Map([](const auto&) { return Unit(); }),
                            App::MessageBroker.Receive<PurchaseStatusMessage>().Map([](const auto&) { return Unit(); }),
                            Game::MessageBroker.Receive<BeforeSaveMessage>().Map([](const auto&) { return Unit(); })})
            moments += moment.Subscribe([this] { ExamineDisk(); });
        shop->InitiatePurchase(std::next(gemsIn.begin(), chance.Int(0, int(gemsIn.size())))->first);
        BuyCards();
        RunFrames(1, 1.1);
        // Happens in rounds 100 and 200, when payments may still be open.
        if (i % 100 == 0) Play();  // killed, and on from there
    }
    // No more orders come, and ten seconds outlast the longest delay, so nothing may stay open
    // after this.
    RunSeconds(10, 1);
    ExamineDisk();
    // These floors catch a run in which so little happened that the other checks passed for want
    // of work.
    EXPECT_GT(examined, 1000);
    EXPECT_GT(given, 75u);
    EXPECT_EQ(given, paid.size());
    EXPECT_GT(offers, 100);
    EXPECT_TRUE(till->Payments().open.empty());
}

TEST_F(RealPurchasesTest, WhatBreaksKeepsNothingBackAndComesLaterAlone) {
    auto play = [this] {
        Play();
        till->present = [](StoreProduct) -> Task<bool> { co_return true; };
        RunSeconds(1);
    };
    play();
    SaveWith(0);
    auto team = Content::Get<ManagersComboPurchaseConfig>("Combo3");
    // Stands for a manager the game can't give, so one part of the bundle fails while the others
    // can be handed over. The change is made in the loaded content and lasts through the restarts
    // below.
    IdleManagerType first = std::exchange(team->idles.front(), IdleManagerType(99));
    shop->InitiatePurchase("Combo3");
    for (int start = 0; start < 3; start++) {
        RunSeconds(10, 1);
        // Each start tries the payment again, as the errors show, but the gems come once: 1000,
        // never 2000.
        EXPECT_EQ(Gems(), 1000) << start;
        EXPECT_TRUE(Game::IdleManagersController->HasManager(team->idles.back()));
        EXPECT_EQ(till->Payments().open.size(), 1u);
        EXPECT_FALSE(TakeErrors().empty());
        play();  // killed
    }
    TakeErrors();
    team->idles.front() = first;  // the next release has mended it
    play();
    RunSeconds(10, 1);
    // The same payment now gives the manager that was still owed, adds no gems and leaves the open
    // list.
    EXPECT_TRUE(Game::IdleManagersController->HasManager(first));
    EXPECT_EQ(Gems(), 1000);
    EXPECT_TRUE(till->Payments().open.empty());
}

TEST_F(RealPurchasesTest, WhatIsRestoredReachesTheDiskWithItsNote) {
    Play();
    int saves = 0, gems = Gems();
    // This message comes before the file is written, so the note and the goods must both be in
    // memory by then. Together with the count of one save, it shows that no save holds the one
    // without the other.
    Subscription saving = Game::MessageBroker.Receive<BeforeSaveMessage>().Subscribe([&] {
        saves++;
        EXPECT_TRUE(InAppsStatusComponent::Current()->IsPurchased("Combo3"));
        EXPECT_EQ(Gems(), gems + 1000);
    });
    EXPECT_TRUE(
        Utilities::ServicesRegistry::Get<InAppStore>()->LocalInApps()->GetInAppPurchase("Combo3")->TryApplyPurchase(
            ""));
    EXPECT_EQ(saves, 1);
}

TEST_F(RealPurchasesTest, ASaveThatIsDamagedLaterCostsNothingThatWasPaidFor) {
    Play();
    SaveWith(0);
    Play();  // there is a backup of that
    till->present = [](StoreProduct) -> Task<bool> { co_return true; };
    shop->InitiatePurchase("GemsJar");
    RunSeconds(10, 1);
    ASSERT_TRUE(till->Payments().open.empty());
    ASSERT_EQ(Gems(), gemsIn.at("GemsJar"));
    // The backup may be older than the payment, so falling back to it isn't enough: the 460 gems
    // have to be there as well.
    WriteFile(SavePath(), "damaged");
    Play();
    EXPECT_EQ(Gems(), gemsIn.at("GemsJar"));
    // This time the whole folder goes, so nothing that lay beside the save can help.
    std::filesystem::remove_all(SavePath().parent_path());  // he goes on elsewhere
    Play();
    EXPECT_EQ(Gems(), gemsIn.at("GemsJar"));
    TakeErrors();
}

TEST_F(RealPurchasesTest, NobodyPaysTwiceForWhatIsOnItsWay) {
    Play();
    till->present = [](StoreProduct) -> Task<bool> { co_return true; };
    // Long enough that the five orders below, a second each, are all still open when the next one
    // is tried.
    till->seconds = [] { return 20.0; };
    // True if one more payment is open a second later. It compares counts, so an earlier payment
    // that finished within that second would hide the new one.
    auto orders = [this](const char* product) {
        size_t before = till->Payments().open.size();
        shop->InitiatePurchase(product);
        RunSeconds(1);
        return till->Payments().open.size() > before;
    };
    // Play took the registered shop out, so game code that asks for IPurchasing finds this one.
    Utilities::ServicesRegistry::Register<IPurchasing>(Ref<IPurchasing>(shop));
    SaveWith(1000);
    BalancyManager::Begin("small_hours");
    RunFrames(2, 0.02);
    const auto& live = BalancyController::Current()->ActiveOffers();
    auto forGems = std::ranges::find(live, "small_hours", [](const auto& one) { return one->Offer().unnyId; });
    ASSERT_NE(forGems, live.end());
    Ref<OfferInstance> virologist = *forGems;
    EXPECT_TRUE(orders("HireVirologist"));
    // The offer sells for gems the manager who is already on his way for money, so it is refused
    // and the gems stay.
    EXPECT_FALSE(virologist->TryBuy());
    EXPECT_EQ(Gems(), 1000);

    EXPECT_TRUE(orders("HireCeo"));
    EXPECT_TRUE(shop->IsUnderWay("Combo4"));  // he is among them
    EXPECT_FALSE(orders("Combo4"));
    EXPECT_TRUE(orders("NoAds"));
    EXPECT_TRUE(orders("GemsJar"));
    RunSeconds(40, 1);
    EXPECT_TRUE(Game::IdleManagersController->HasManager(IdleManagerType::CEO));
    // The CEO is owned by now, but the bundle has more managers to give. Once it is ordered the
    // CFO is on his way with it and can't be ordered alone.
    EXPECT_TRUE(orders("Combo4"));  // for the others
    EXPECT_FALSE(orders("HireCfo"));
}

// Paid in the last minutes of January, and here in February.
TEST_F(RealPurchasesTest, PremiumGivesWhatWasReachedInItsMonth) {
    webTime = Date(2026, 1, 20, 12);
    Play();
    KnowAllLessons();
    auto pass = [] { return Game::GameInstanceController->BattlePass(); };
    auto product = Utilities::ServicesRegistry::Get<InAppStore>()->LocalInApps()->GetInAppPurchase("PassPremium");
    pass()->AddPoints(40);  // a look at 15, cards at 35
    // Taken while January's pass is running; handed back in February, it tells which month was
    // paid for.
    std::string january = product->Purpose();
    SaveWith(0);
    webTime = Date(2026, 2, 3, 12);
    Play();
    // If the new pass had reached the look by itself, unlocking it below would say nothing about
    // January.
    ASSERT_LT(pass()->Points().Value(), 15);
    EXPECT_FALSE(ControllerOfGame<SkinsMechanicController>()->IsUnlocked(StaffSkin::Orderly_Bear));
    EXPECT_TRUE(product->TryApplyPurchase(january));
    EXPECT_TRUE(ControllerOfGame<SkinsMechanicController>()->IsUnlocked(StaffSkin::Orderly_Bear));
    // The pass that is running now becomes premium too.
    EXPECT_TRUE(pass()->HasPremium().Value());
}

// A clock that was wrong moves the dates of the pass. It is the same one, and gives nothing twice.
TEST_F(RealPurchasesTest, PremiumOfAPassThatWasMovedGivesAllOnce) {
    webTime = Date(2026, 1, 20, 12);
    Play();
    KnowAllLessons();
    auto pass = [] { return Game::GameInstanceController->BattlePass(); };
    auto product = Utilities::ServicesRegistry::Get<InAppStore>()->LocalInApps()->GetInAppPurchase("PassPremium");
    pass()->AddPoints(200);
    std::string purpose = product->Purpose();
    SaveWith(0);
    std::vector<int> gems;
    // Starts twice from the same save, once with the clock as it was and once a month earlier. The
    // file is put back after each start, so the gems of both can be compared.
    for (DateTime next : {webTime, Date(2025, 12, 20, 12)}) {
        std::string before = ReadFile(SavePath());
        webTime = next;
        Play();
        EXPECT_TRUE(product->TryApplyPurchase(purpose));
        gems.push_back(Gems());
        WriteFile(SavePath(), before);
    }
    EXPECT_GT(gems.front(), 0);
    EXPECT_EQ(gems.back(), gems.front());
}
