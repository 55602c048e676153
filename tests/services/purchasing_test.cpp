/*
 * Checks that what is paid for is given exactly once, whatever happens between payment and
 * delivery. The shop asks the catalogue what a product is, takes payments from the till and has
 * GameStandIn grant them; a payment stays in the till's open list until it is settled. Start makes
 * a new till and shop over the same folder and game, which is how the tests play a restart. The
 * last test drives the card processor alone against a local HTTP server.
 */
#include <set>

#include "engine/base/random.h"
#include "engine/system/http.h"
#include "engine/system/preferences.h"
#include "services/purchasing_implementation.h"
#include "services/services_test.h"
#include "services/store_stand_in.h"
#include "services/yandex_payment.h"
#include "stage/local_server.h"

namespace {

// A game that can be killed: what isn't saved is gone then.
struct GameStandIn : Object, IPurchaseProcessor {
    // Goods are counted under the product id joined with what it was bought for, for example
    // RareLookBear.
    struct State {
        std::map<std::string, int> goods;
        std::set<std::string> transactions;
    };
    // `now` is memory and `saved` is the disk: Save copies one to the other, and a test plays a
    // crash by setting `now` back to `saved`.
    State now, saved;
    bool isAvailable = true, diskIsFull = false;
    // Called between the steps of Grant and Save, so that a test can copy the state as it is
    // there.
    std::function<void()> atEachStep = [] {};

    bool IsAvailable() const override { return isAvailable; }
    bool IsTransactionCompleted(const std::string& transactionId) const override {
        // Looks at `now`, so a transaction that is given but not yet saved counts as completed in
        // this run.
        return now.transactions.contains(transactionId);
    }
    GrantResult Grant(const std::string& transactionId, const std::function<bool()>& give) override {
        atEachStep();
        // The transaction is noted after the goods. If `give` refuses or throws, it stays unknown
        // and can be granted in a later run.
        if (!give()) return GrantResult::Refused;
        now.transactions.insert(transactionId);
        atEachStep();
        // Given means that the goods are in memory and not on disk, so a kill would still lose
        // them.
        return Save() ? GrantResult::Saved : GrantResult::Given;
    }
    bool Save() override {
        if (diskIsFull) return false;
        saved = now;
        atEachStep();
        return true;
    }
};

struct Product : Object, IInAppPurchase {
    std::string id, purpose;
    ::ProductType type = ::ProductType::Consumable;
    Ref<GameStandIn> game;
    bool canBeGiven = true, breaks = false;
    std::string ProductID() const override { return id; }
    ::ProductType ProductType() const override { return type; }
    std::string Title() const override { return id; }
    std::string Purpose() const override { return purpose; }
    bool TryApplyPurchase(const std::string& boughtFor) override {
        // Counted before the throw, so a product that breaks leaves goods behind without a noted
        // transaction.
        if (canBeGiven) game->now.goods[id + boughtFor]++;
        if (breaks) throw Error("Half of it is given.");
        return canBeGiven;
    }
};

struct Catalogue : Object, IInAppSource {
    std::vector<Ref<Product>> products;
    std::vector<Ref<IInAppPurchase>> InAppPurchases() const override { return {products.begin(), products.end()}; }
    Ref<IInAppPurchase> GetInAppPurchase(const std::string& productId) const override {
        for (const Ref<Product>& one : products)
            if (one->id == productId) return one;
        return nullptr;
    }
    void RestorePurchases(const std::function<void(const std::string&)>&) override {}
};

struct Listener : IPurchasingEventsHandler {
    std::vector<std::string> heard;
    void OnInitializeFailed(std::string_view error, std::string_view) override { heard.emplace_back(error); }
    void OnPurchaseInitiated(std::string_view id) override { heard.push_back(fmt::format("{} begins", id)); }
    void OnPurchaseNotAvailable(std::string_view id) override { heard.push_back(fmt::format("{} unknown", id)); }
    void OnProductNotAvailable(std::string_view id) override { heard.push_back(fmt::format("{} not sold", id)); }
    void OnTransactionAlreadyCompleted(std::string_view id) override { heard.push_back(fmt::format("{} known", id)); }
    void OnPurchaseDelayed(std::string_view id) override { heard.push_back(fmt::format("{} comes later", id)); }
    void OnPurchaseFailed(std::string_view id, PurchaseFailureReason reason, std::string_view) override {
        heard.push_back(fmt::format("{} {}", id, reason));
    }
    void OnPurchaseCompleted(std::string_view, std::string_view id, const ProductData&) override {
        heard.push_back(fmt::format("{} here", id));
    }
};

Task<bool> Pay(StoreProduct) { co_return true; }
Task<bool> Refuse(StoreProduct) { co_return false; }

struct PurchasingTest : ServicesTest {
    PurchasingTest() {
        // The tests rely on this order: 0 is GemsHandful, 1 GemsJar, 2 NoAds, and the last
        // RareLook.
        for (const char* id : {"GemsHandful", "GemsJar", "NoAds", "RareLook"}) {
            Ref<Product> product = Make<Product>();
            product->id = id;
            product->game = game;
            catalogue->products.push_back(product);
        }
        Start();
    }

    // A new run of the program, with what lies on disk.
    void Start(Ref<IYandexPayPage> page = nullptr) {
        // `present` and `clock` belong to the till, so a new one needs them again. Source and
        // handler are registered before Initialize, so that payments left open by an earlier run
        // find their product and are heard.
        till = Make<StoreStandIn>();
        till->present = Pay;
        till->clock = clock;
        shop = Make<PurchasingImplementation>(till, Make<YandexPaymentProcessor>(page));
        shop->RegisterSource(catalogue);
        shop->RegisterHandler(listener);
        shop->Initialize(game);
        RunFrames(2);
    }
    std::vector<std::string> Heard() { return std::exchange(listener.heard, {}); }

    Ref<GameStandIn> game = Make<GameStandIn>();
    Ref<Catalogue> catalogue = Make<Catalogue>();
    Listener listener;
    Ref<StoreStandIn> till;
    std::function<DateTime()> clock;
    Ref<PurchasingImplementation> shop;
};

using testing::ElementsAre;

}  // namespace

TEST_F(PurchasingTest, OnePurchaseAtATimeOfEachProductAndARefusalEndsIt) {
    till->seconds = [] { return 2; };
    shop->InitiatePurchase("GemsJar");
    shop->InitiatePurchase("GemsJar");
    EXPECT_TRUE(shop->IsUnderWay("GemsJar"));
    RunSeconds(3);
    EXPECT_THAT(Heard(), ElementsAre("GemsJar begins", "GemsJar here"));
    EXPECT_EQ(game->saved.goods["GemsJar"], 1);
    till->present = Refuse;
    shop->InitiatePurchase("GemsJar");
    shop->InitiatePurchase("GemsJar");
    shop->InitiatePurchase("Elephant");
    EXPECT_THAT(Heard(), ElementsAre("GemsJar begins", "GemsJar UserCancelled", "GemsJar begins",
                                     "GemsJar UserCancelled", "Elephant not sold"));
}

TEST_F(PurchasingTest, WhatArrivesWhileTheGameLoadsWaitsAndIsGivenOnce) {
    till->seconds = [] { return 1; };
    shop->InitiatePurchase("GemsJar");
    game->isAvailable = false;
    RunSeconds(5);
    EXPECT_EQ(game->now.goods["GemsJar"], 0);
    EXPECT_EQ(till->Payments().open.size(), 1u);
    game->isAvailable = true;
    // Waiting payments are tried again about once a second, so 1.1 seconds are enough for one try.
    RunSeconds(1.1);
    EXPECT_EQ(game->saved.goods["GemsJar"], 1);
    EXPECT_TRUE(till->Payments().open.empty());
    EXPECT_FALSE(shop->IsUnderWay("GemsJar"));
}

TEST_F(PurchasingTest, WhatNobodyKnowsOrCanGiveHoldsUpNobody) {
    Ref<Product> look = catalogue->products.back();
    look->canBeGiven = false;
    look->purpose = "Bear";
    shop->InitiatePurchase("RareLook");
    shop->InitiatePurchase("GemsJar");
    till->seconds = [] { return 1; };
    shop->InitiatePurchase("GemsHandful");
    // GemsHandful leaves the catalogue after it is paid for and before its second has passed, so
    // it arrives as a product that nobody knows.
    catalogue->products.erase(catalogue->products.begin());
    RunSeconds(5);
    EXPECT_EQ(game->saved.goods["GemsJar"], 1);
    EXPECT_EQ(till->Payments().open.size(), 2u);
    EXPECT_THAT(Heard(), testing::IsSupersetOf({"RareLook comes later", "GemsHandful comes later"}));
    EXPECT_EQ(TakeErrors().size(), 1u);  // and not one a second

    look->canBeGiven = true;
    look->purpose = "Wizard";  // another is on offer by now
    Start();
    RunSeconds(5);
    // What it was bought for is remembered with the purchase, so Bear counts even after a restart.
    EXPECT_EQ(game->saved.goods["RareLookBear"], 1);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(PurchasingTest, WhatBreaksWhileItIsGivenIsNotGivenEverySecond) {
    Ref<Product> jar = catalogue->products[1];
    jar->breaks = true;
    shop->InitiatePurchase("GemsJar");
    RunSeconds(10);
    EXPECT_EQ(game->now.goods["GemsJar"], 1);
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(till->Payments().open.size(), 1u);
    jar->breaks = false;
    // The half-given jar was never saved, so going back to `saved` drops it and the new run can
    // give it afresh: 0 + 1 makes 1.
    game->now = game->saved;
    Start();
    RunSeconds(5);
    EXPECT_EQ(game->saved.goods["GemsJar"], 1);
    EXPECT_TRUE(till->Payments().open.empty());
}

TEST_F(PurchasingTest, ADamagedBookIsKeptAndTheOneBeforeItCounts) {
    catalogue->products[2]->type = ::ProductType::NonConsumable;
    shop->InitiatePurchase("NoAds");
    RunSeconds(1);
    EXPECT_EQ(Heard().back(), "NoAds here");
    Start();
    // Cut off in the middle of a key, as a broken write would leave it. The receipt must then come
    // from the copy before it, and the bad file is put aside under another name.
    WriteFile(folder / "Till.json", "{ \"paym");
    Start();
    EXPECT_FALSE(shop->GetProductData("NoAds").receipt.empty());
    EXPECT_TRUE(std::filesystem::exists(folder / "Till.json.1.unreadable"));

    std::filesystem::remove(folder / "Till.json");
    std::filesystem::create_directories(folder / "Till.json");
    Start();
    EXPECT_FALSE(shop->GetProductData("NoAds").receipt.empty());
}

TEST_F(PurchasingTest, APurseFillsByTheDayUntilItPaysForTheDearest) {
    DateTime now = Date(2026, 5, 1);
    clock = [&now] { return now; };
    Start();
    double atFirst = till->Purse();
    shop->InitiatePurchase("GemsJar");
    RunSeconds(1);
    EXPECT_EQ(Heard().back(), "GemsJar PaymentDeclined");
    EXPECT_EQ(till->Purse(), atFirst);

    now += std::chrono::hours(24);
    double price = shop->GetProductData("GemsJar").price, saved = till->Purse();
    shop->InitiatePurchase("GemsJar");
    RunSeconds(1);
    EXPECT_EQ(Heard().back(), "GemsJar here");
    Start();
    EXPECT_NEAR(till->Purse(), saved - price, 0.001);

    now += std::chrono::hours(24 * 365);
    for (const auto& [product, dear] : Content::Get<StoreStandInSettings>("StoreStandIn")->prices)
        EXPECT_LE(dear, till->Purse()) << product;

    shop->InitiatePurchase("GemsJar");
    RunSeconds(1);
    now -= std::chrono::hours(24 * 365);
    // With the clock back a year the purse reads 0. A new run begins with the first sum again
    // instead of waiting until the clock has caught up.
    EXPECT_EQ(till->Purse(), 0);
    Start();
    EXPECT_NEAR(till->Purse(), atFirst, 0.001) << "his clock was a year ahead";
}

TEST_F(PurchasingTest, TheShopIsAskedAgainLaterAndLater) {
    till->startFails = "Closed";
    shop->Initialize(game);
    std::vector<double> asked;
    while (asked.size() < 8) {
        RunFrames(1, 0.02);
        if (listener.heard.size() > asked.size()) asked.push_back(FrameTime());
    }
    std::vector<int> pauses;
    for (size_t i = 1; i < asked.size(); i++) pauses.push_back(int(std::lround(asked[i] - asked[i - 1])));
    EXPECT_THAT(pauses, ElementsAre(2, 4, 8, 16, 32, 64, 64));
}

// Kills the program between any two steps, and goes on from what lies on disk then.
TEST_F(PurchasingTest, OfTenThousandPurchasesNoneIsLostOrGivenTwice) {
    // What outlives a kill. `files` and `game` are the program's own; `paid` and `asked` are the
    // test's record, set back with them so that payments made after the kill are not expected.
    struct Disk {
        std::map<std::filesystem::path, std::string> files;
        GameStandIn::State game;
        std::map<std::string, std::string> paid;  // products and what for, by transaction
        std::string asked;                        // for which look
    };
    Random chance(7);
    Disk disk;
    std::optional<Disk> killed;
    int runs = 0;
    std::string asked;
    std::map<std::string, std::string> paid;

    auto note = [&] {
        // emplace keeps the first entry of a transaction, so a look asked for later doesn't change
        // what an open payment was for. The text is built like the key in `goods`: RareLook asked
        // for in round 12 gives RareLook12.
        for (const StoreStandIn::Payment& payment : till->Payments().open)
            paid.emplace(payment.transactionId, payment.productId + (payment.productId == "RareLook" ? asked : ""));
    };
    game->atEachStep = [&] {
        note();
        // Int leaves out its upper bound, so one step in 40 is a kill. The program isn't stopped
        // there: it runs on to the end of the round, the first snapshot stays, and what came after
        // it is thrown away.
        if (killed || chance.Int(0, 40)) return;
        killed = Disk{{}, game->saved, paid, asked};
        for (const auto& file : std::filesystem::directory_iterator(DataFolder()))
            if (file.path().extension() == ".json") killed->files[file.path().filename()] = ReadFile(file.path());
    };
    auto behave = [&] {
        // Refuses one purchase in six; the delays reach from none to three days. Both are set on
        // the till, so each Start needs `behave` after it.
        till->present = [](StoreProduct) -> Task<bool> { co_return Chance().Int(0, 5) != 0; };
        till->seconds = [] { return std::array{0.0, 0.7, 90.0, 3 * 86400.0}[size_t(Chance().Int(0, 4))]; };
    };
    std::filesystem::path memory = "/dev/shm";  // ten thousand files would wear out a disk
    std::filesystem::path runsFolder =
        (std::filesystem::exists(memory) ? memory : folder) / fmt::format("wk-runs-{}", getpid());
    std::filesystem::create_directories(runsFolder / "0");
    SetDataFolder(runsFolder / "0");
    Start();
    behave();
    for (int i = 0; i < 10'000; i++) {
        game->isAvailable = chance.Int(0, 10) != 0;
        game->diskIsFull = chance.Int(0, 10) == 0;
        Ref<Product> product = catalogue->products[size_t(chance.Int(0, 4))];
        // The look changes just while none is being bought, or else `asked` would no longer fit
        // the payment under way.
        if (product->id == "RareLook" && !shop->IsUnderWay("RareLook")) product->purpose = asked = std::to_string(i);
        shop->InitiatePurchase(product->id);
        note();
        // One round in 20 has frames of a day instead of 1.1 seconds, so that long delays run out.
        RunFrames(3, chance.Int(0, 20) ? 1.1 : 86400);
        if (!killed) continue;
        // Each run gets a folder of its own, with the files as they were at the kill and nothing
        // written since.
        std::filesystem::path next = runsFolder / std::to_string(++runs);
        std::filesystem::create_directories(next);
        for (const auto& [name, bytes] : killed->files) WriteFile(next / name, bytes);
        SetDataFolder(next);
        game->now = game->saved = killed->game;
        paid = killed->paid;
        asked = killed->asked;
        // Cleared before Start, so that a kill can also strike while the new run begins.
        killed.reset();
        Start();
        behave();
    }
    EXPECT_GT(runs, 100);
    game->isAvailable = true;
    game->diskIsFull = false;
    // The old function holds references to locals of this test, while `game` lives on in the
    // fixture.
    game->atEachStep = [] {};
    // A hundred days outlast the longest delay of three, so the payments still open can arrive.
    RunFrames(100, 86400);
    std::map<std::string, int> wanted;
    for (const auto& [transaction, what] : paid) wanted[what]++;
    EXPECT_GT(paid.size(), 2000u);
    // Too few would be a lost purchase, too many a double one. `saved` is compared, so what lies
    // in memory alone doesn't count.
    EXPECT_EQ(game->saved.goods, wanted);
    EXPECT_TRUE(till->Payments().open.empty());
    SetDataFolder(folder);
    std::filesystem::remove_all(runsFolder);
}

// ---- by card

namespace {
struct Page : Object, IYandexPayPage {
    // The callbacks are kept, so the test answers when and in the order it likes.
    std::vector<std::pair<std::string, std::function<void(PaymentResult)>>> open;
    std::string Initialize(const YandexPaySettings& settings) override { return "key of " + settings.merchantID; }
    void Pay(const std::string& url, const std::string& key, std::function<void(PaymentResult)> onResult) override {
        open.emplace_back(url + ", " + key, std::move(onResult));
    }
};
}  // namespace

TEST_F(PurchasingTest, PaysByCardOnlyWhereThereIsAPageAndWhatIsPaidArrives) {
    struct Till : Object, IPaymentListener {
        std::vector<std::string> heard;
        bool canTake = true;
        bool ProcessPurchase(PaymentType, const std::string& productId, const std::string& order) override {
            heard.push_back(productId + " " + order);
            // True means that the game can't take it yet, and the processor keeps the order.
            return !canTake;
        }
        void OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason,
                              const std::string& message) override {
            heard.push_back(fmt::format("{} {} {}", productId, reason, message));
        }
    };
    auto answer = [](std::string body) {
        return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", body.size(), body);
    };
    SetHttpStandIn({});
    // Answered in this order: three payment pages, a reply without an address, and a server error.
    // The last two are reported alike.
    LocalServer server({answer(R"({"paymentUrl": "https://pay/1", "orderId": "1"})"),
                        answer(R"({"paymentUrl": "https://pay/2", "orderId": "2"})"),
                        answer(R"({"paymentUrl": "https://pay/3", "orderId": "3"})"), answer("{}"),
                        "HTTP/1.1 500 No\r\nContent-Length: 0\r\n\r\n"});
    Ref<YandexPaySettings> settings = Utilities::ServicesRegistry::Get<YandexPaySettings>();
    std::string before = std::exchange(settings->backendUrl, server.Url() + "api");

    Ref<Page> page = Make<Page>();
    Ref<Till> heard = Make<Till>();
    Ref<YandexPaymentProcessor> card = Make<YandexPaymentProcessor>(page);
    card->listener = heard;
    StoreProduct gems;
    gems.id = "GemsJar";
    gems.title = "A jar of \"gems\"";
    gems.price = 1499.5;
    gems.currency = "XTS";
    EXPECT_FALSE(card->CanHandlePurchase(gems));
    gems.currency = "RUB";
    EXPECT_TRUE(card->CanHandlePurchase(gems));
    EXPECT_FALSE(Make<YandexPaymentProcessor>(nullptr)->CanHandlePurchase(gems));

    auto order = [&](const char* id, auto isAnswered) {
        gems.id = id;
        card->InitiatePurchase(gems);
        // The answer comes over a real connection and not by game time, so each frame is followed
        // by a real millisecond, at most 1000 times.
        for (int i = 0; i < 1000 && !isAnswered(); i++) {
            RunFrames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };
    for (const char* id : {"GemsJar", "GemsHandful", "NoAds"})
        order(id, [&, pages = page->open.size()] { return page->open.size() > pages; });
    EXPECT_THAT(server.Requests()[0], testing::StartsWith("POST /api/create-payment HTTP/1.1\r\n"));
    EXPECT_THAT(server.Requests()[0],
                testing::EndsWith(
                    R"({"cart":{"items":[{"productId":"GemsJar","title":"A jar of \"gems\"","quantity":{"count":"1"},)"
                    R"("unitPrice":"1499.5","total":"1499.5"}],"total":{"amount":"1499.5"}}})"));
    EXPECT_EQ(page->open[0].first, "https://pay/1, key of wardkeeper");
    for (const char* id : {"GemsJar", "GemsJar"})
        order(id, [&, count = heard->heard.size()] { return heard->heard.size() > count; });
    EXPECT_THAT(std::exchange(heard->heard, {}),
                ElementsAre("GemsJar Unknown couldn't reach backend", "GemsJar Unknown couldn't reach backend"));

    // In another order than begun, and only heard once the game has the focus.
    Loop::SetFocus(false);
    heard->canTake = false;
    page->open[2].second({PaymentOutcome::Cancelled, "", ""});
    page->open[1].second({PaymentOutcome::Succeeded, "2", ""});
    page->open[0].second({PaymentOutcome::Succeeded, "somebody else's", ""});
    EXPECT_THAT(heard->heard, ElementsAre());
    Loop::SetFocus(true);
    // GemsJar is missing: its order is 1, and the result named another.
    EXPECT_THAT(std::exchange(heard->heard, {}), ElementsAre("NoAds UserCancelled ", "GemsHandful 2"));

    // The game could not take it yet, and was closed.
    card = Make<YandexPaymentProcessor>(page);
    card->listener = heard;
    heard->canTake = true;
    // A new processor still knows the orders that were paid and not taken, here GemsHandful. Once
    // it is taken, the next processor finds nothing.
    EXPECT_THAT(card->UnderWay(), ElementsAre("GemsHandful"));
    card->DeliverAgain();
    EXPECT_THAT(heard->heard, ElementsAre("GemsHandful 2"));
    EXPECT_THAT(Make<YandexPaymentProcessor>(page)->UnderWay(), ElementsAre());

    // Cut-off JSON counts as no orders, and the text is put aside under another key.
    SetPreference("YandexPay.Pending", "{ \"entries\": [");
    EXPECT_THAT(Make<YandexPaymentProcessor>(page)->UnderWay(), ElementsAre());
    EXPECT_EQ(Preference<std::string>("YandexPay.Damaged"), "{ \"entries\": [");
    settings->backendUrl = before;
}
