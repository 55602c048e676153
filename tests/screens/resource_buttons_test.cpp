/*
 * Puts single buttons on an otherwise empty screen and checks which taps count, for cash, gems,
 * ads and shop purchases. Where something is paid for, a Purse is created first; it isn't handed
 * to the button, which finds the amounts by itself. Clicks are counted by a subscription the test
 * has to hold, and a click takes nothing from the purse, so the same amount serves a whole test.
 * The ad manager and the services registry are shared beyond a test, so whoever changes them puts
 * them in order at the end.
 */
#include "screens/resource_buttons.h"

#include "core/library/services_registry.h"
#include "economy/ad_action.h"
#include "economy/purse.h"
#include "engine/canvas/image.h"
#include "engine/flow/task.h"
#include "screens/ads_button.h"
#include "services/test_shop.h"
#include "stage/test_content.h"
#include "store_screens/purchase_button.h"
#include "ui/control_looks.h"
#include "ui/ui_test.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::Gt;
using testing::Lt;

namespace {

struct ResourceButtonsTest : UiTest {
    // Creates the named template in the safe area and returns its component T. The lookup is
    // dereferenced, so the template must have one.
    template <class T>
    T& Put(const std::string& part) {
        return *Instantiate(Content::Get<Template>(part)->Root(), {.parent = &*Manager().expandedSafe})->Get<T>();
    }
    // The frames, counted from now, in which there was a click.
    std::vector<int> Frames(int count, const std::function<void(int)>& during = {}) {
        // Clicks from before the call are left out. during(i) runs ahead of frame i, so a change
        // made in it already counts for that frame. Two clicks in frame 7 would give 7 twice.
        int before = clicks;
        std::vector<int> frames;
        for (int i = 1; i <= count; i++) {
            if (during) during(i);
            RunFrames(1, 0.01);
            for (; before < clicks; before++) frames.push_back(i);
        }
        return frames;
    }
    // The count ends with the returned Subscription, so it has to be kept in a variable even
    // though it is not used again.
    Subscription Count(IClickable& button) {
        return button.OnClick().Subscribe([this] { clicks++; });
    }
    int clicks = 0;
};

}  // namespace

TEST_F(ResourceButtonsTest, EveryKeyAnswersTheTouchAtOnce) {
    for (const char* part : {"KeyButton", "SunButton", "QuietButton", "RoundButton", "GameKey", "SumCounter"}) {
        auto& key = Put<TransitionButton>(part);
        // Collects the sprites of the images in the key, so a change in one of them is enough to
        // make two looks differ.
        auto looks = [&] {
            std::vector<Ref<Sprite>> sprites;
            for (const Weak<Image>& image : key.Owner().Below<Image>(true)) sprites.push_back(image->sprite);
            return sprites;
        };
        auto before = looks();
        key.OnPointerDown({});
        EXPECT_NE(looks(), before) << part;  // no frame has passed
        key.OnPointerUp({});
        EXPECT_EQ(looks(), before) << part;
    }
}

TEST_F(ResourceButtonsTest, CashButtonIsOnWhileThereIsEnough) {
    // Exactly the price: the button must be on at 1250, and one coin more on the price or less in
    // the purse has to turn it off.
    Purse purse(1250);
    auto& button = Put<RegularPriceButton>("PriceButton");
    Subscription count = Count(button);
    button.Show(1250);
    EXPECT_TRUE(Sees("1,250"));
    Tap("1,250");
    EXPECT_EQ(clicks, 1);

    // Three obstacles, each with a way to set it and to take it back, so that every round starts
    // from the same state.
    for (auto [what, turn] : std::map<std::string, std::function<void(bool)>>{
             {"too dear", [&](bool off) { button.SetPrice(off ? 1251 : 1250); }},
             {"too poor", [&](bool off) { purse.money->AddMoney(off ? -1 : 1); }},
             {"blocked", [&](bool off) { button.SetBlocked(off); }}}) {
        turn(true);
        Tap("OK");
        EXPECT_EQ(clicks, 1) << what;
        turn(false);
        Tap("OK");
        // The tap after the obstacle is gone brings the count to 2. The exchange compares that and
        // sets it back to 1 for the next round.
        EXPECT_EQ(std::exchange(clicks, 1), 2) << what;
    }

    Drag("OK", {0, 300});  // let go elsewhere
    EXPECT_EQ(clicks, 1);
}

TEST_F(ResourceButtonsTest, HeldButtonBuysEverFaster) {
    Purse purse(1e6f);
    TestContent content;
    auto& button = Put<StickyPriceButton>("HoldPriceButton");
    Subscription count = Count(button);
    button.Show(100);
    // The first click comes with the press itself, so Frames below sees only the repeats.
    Press("OK");
    EXPECT_EQ(clicks, 1);
    std::vector<int> frames = Frames(400);
    // Guards the indexes below, which reach up to frames[19].
    ASSERT_GT(frames.size(), 30);
    std::vector<float> waits;  // seconds
    // Frames last 0.01 seconds, so repeats in frames 30 and 60 are 0.3 seconds apart. waits[0]
    // lies between the first and second repeat, and the last entry is waits[18].
    for (int i = 1; i < 20; i++) waits.push_back(float(frames[i] - frames[i - 1]) / 100);
    // The wait shrinks from 0.3 to 0.06 seconds and then stays there. The tolerance is one frame
    // and a little for rounding, as a click can only fall on a frame.
    for (auto [repeat, seconds] :
         {std::pair(0, 0.3f), {1, 0.3f}, {2, 0.3f}, {3, 0.25f}, {4, 0.2f}, {9, 0.1f}, {16, 0.06f}, {18, 0.06f}})
        EXPECT_NEAR(waits[repeat], seconds, 0.011f) << repeat;
    Release();
    EXPECT_THAT(Frames(100), ElementsAre());
}

TEST_F(ResourceButtonsTest, HeldButtonWaitsForCashButNeverGoesOnByItself) {
    Purse purse(100);
    TestContent content;
    auto& button = Put<StickyPriceButton>("HoldPriceButton");
    Subscription count = Count(button);
    button.Show(100);
    Press("OK");
    // From frame 20 on the purse holds 99, one too few, and from frame 70 on 100 again. One click
    // is expected, in frames 71 to 89. The next would follow 0.3 seconds or 30 frames later, at
    // 101 at the earliest, which is past the hundred counted.
    EXPECT_THAT(Frames(100,
                       [&](int i) {
                           if (i == 20) purse.money->AddMoney(-1);
                           if (i == 70) purse.money->AddMoney(1);
                       }),
                ElementsAre(AllOf(Gt(70), Lt(90))));

    button.SetBlocked(true);  // the finger lifts while the screen is busy
    // The release must end the hold even though the button is blocked, or it would go on buying
    // once it is free again.
    Release();
    button.SetBlocked(false);
    EXPECT_THAT(Frames(100), ElementsAre());
}

TEST_F(ResourceButtonsTest, GemsAreSpentOnlyAfterAYes) {
    Purse purse(0, 12);
    auto& button = Put<GemsButton>("GemsButton");
    button.confirmationRequired = true;
    Subscription count = Count(button);
    // Two subscriptions are compared: OnClick counts what is really spent, while OnEveryClick also
    // tells of taps that merely open the question.
    std::vector<GemsButtonContext> told;
    Subscription all = button.OnEveryClick().Subscribe([&](GemsButtonContext context) { told.push_back(context); });
    button.Show(12);
    // Three ways to decline and one to agree. Declining must leave the button ready to ask again
    // in the next round.
    for (auto& [answer, spent] :
         std::vector<std::pair<std::function<void()>, int>>{{[&] { Tap("Not now"); }, 0},
                                                            {[&] { Back(); }, 0},
                                                            {[&] { Manager().HideAllElements(); }, 0},
                                                            {[&] { Tap("Spend"); }, 1}}) {
        Tap("OK");
        RunSeconds(0.5);
        Keep("SpendGems");
        EXPECT_TRUE(Sees("You have 12 gems."));
        answer();
        RunSeconds(0.5);
        EXPECT_FALSE(Sees("Spend gems?"));
        EXPECT_EQ(std::exchange(clicks, 0), spent);
    }
    using enum GemsButtonContext;
    // Four rounds asked four times, and Spend follows the last question alone.
    EXPECT_THAT(told, ElementsAre(Confirmation, Confirmation, Confirmation, Confirmation, Spend));

    Manager().Disable();  // nobody can ask: the button stays usable
    Tap("OK");
    Manager().Initialize();
    Tap("OK");
    RunSeconds(0.5);
    button.Hide();  // what was to be bought is gone: so is the question
    RunSeconds(0.5);
    EXPECT_FALSE(Sees("Spend gems?"));
    EXPECT_EQ(clicks, 0);
}

TEST_F(ResourceButtonsTest, TooFewGemsLeadToTheStore) {
    TestContent content;
    // The entry is changed in place, so the manager takes the other source when the store is
    // opened. The search relies on Store being listed.
    auto store = std::ranges::find(Manager().elementInfos, UiElementType::Store, &UiElementInfo::elementType);
    store->source = {"TestEmptyStore"};  // the real one needs a game
    // One gem short of the price. The gem added later must be noticed without another Show, so the
    // same tap first leads to the store and then spends.
    Purse purse(0, 899);
    auto& button = Put<GemsButton>("GemsButton");
    Subscription count = Count(button);
    std::vector<GemsButtonContext> told;
    Subscription all = button.OnEveryClick().Subscribe([&](GemsButtonContext context) { told.push_back(context); });
    button.Show(900);
    Keep("TooFewGems");
    Tap("OK");
    purse.gems->AddGems(1, {});
    Tap("OK");
    EXPECT_THAT(told, ElementsAre(GemsButtonContext::ToStore, GemsButtonContext::Spend));
    EXPECT_EQ(clicks, 1);
}

TEST_F(ResourceButtonsTest, AnAdPaysOnceAndOnlyWhenItWasWatched) {
    // Counts how often the button reports an ad as finished or as failed.
    struct Reward : Object, IAdAction {
        int given = 0, failed = 0;
        ::AdSource AdSource() const override { return ::AdSource::FreeCard; }
        void OnFinish() override { given++; }
        void OnFail() override { failed++; }
    };
    Purse purse;
    AppLovinManager::Start();
    // Set before Initialize, so that it holds for the first ad. A tap after one second comes too
    // early; three more make four, and the ad is there.
    AppLovinManager::Service().loading.seconds = 3;
    AppLovinManager::Initialize().Forget();
    Ref<Reward> reward = Make<Reward>();
    auto& button = Put<AdsButton>("AdsButton");
    button.Show(reward);
    RunSeconds(1);
    Tap("Watch");
    EXPECT_FALSE(Sees("Wonderful"));  // none is loaded yet
    RunSeconds(3, 0.1);

    // Leaving after 3 of 5 seconds fails. After 6 the ad is over, so "Skip" then pays just like
    // "Wonderful". That gives two rewards and one failure.
    for (auto [ending, seconds] : {std::pair("Skip", 3), {"Skip", 6}, {"Wonderful", 6}}) {  // it lasts 5
        // A reward can be had once per Show, so each round has to offer it again.
        button.Show(reward);
        Tap("Watch");
        RunSeconds(seconds, 0.1);
        Tap(ending);
        RunSeconds(5, 0.1);
        Tap("Watch");  // nothing is left to be had
        RunSeconds(1);
        EXPECT_FALSE(Sees("Skip"));
    }
    EXPECT_EQ(reward->given, 2);
    EXPECT_EQ(reward->failed, 1);
    EXPECT_EQ(purse.ads->TotalAdsWatched(), 2);

    // With ads bought off, the reward comes at once, but still once: the second "Claim" must not
    // bring given to 4.
    purse.ads->PurchaseNoAds();
    button.Show(reward);
    Tap("Claim");
    Tap("Claim");
    EXPECT_EQ(reward->given, 3);
    EXPECT_FALSE(Sees("Skip"));

    // A new controller on the same entity stands for the next start of the game. It has to find
    // the purchase and the two ads watched; the reward claimed without an ad adds none.
    Ref<AdsController> nextSession = Make<AdsController>();
    nextSession->SetEntity(purse.entity);
    EXPECT_TRUE(nextSession->HasNoAds());
    EXPECT_EQ(nextSession->PreviousSessionAds(), 2);
    AppLovinManager::Start();
}

TEST_F(ResourceButtonsTest, OnlyWhatTheShopSellsCanBeBought) {
    // Knows a single product, and that only once hasStarted is set. For anything else it returns
    // product data that isn't valid.
    struct Shop : TestShop {
        std::vector<std::string> bought;
        bool hasStarted = false;
        ProductData GetProductData(const std::string& id) override {
            if (id != "gems_small" || !hasStarted) return {};
            return {.isValid = true, .id = id, .price = 4.99, .currency = "USD", .priceString = "$4.99"};
        }
        void InitiatePurchase(const std::string& id) override { bought.push_back(id); }
    };
    auto& button = Put<PurchaseButton>("PurchaseButton");
    button.Show(std::string("gems_small"));
    Tap("OK");  // no shop
    Ref<Shop> shop = Make<Shop>();
    Utilities::ServicesRegistry::Register<IPurchasing>(Ref<IPurchasing>(shop));
    button.Show(std::string("gone"));
    // Even when unblocked, the button must not sell a product the shop doesn't know.
    button.SetBlocked(false);
    Tap("OK");
    button.Show(std::string("gems_small"));
    Tap("OK");
    shop->hasStarted = true;  // prices come late
    // There is no Show after this, so the button has to fetch the price by itself when the shop
    // reports a change. Of the four taps this last one alone may reach InitiatePurchase.
    shop->onChange.Publish();
    Tap("$4.99");
    EXPECT_THAT(shop->bought, ElementsAre("gems_small"));
    // The registry would otherwise keep this test's shop for the tests after it.
    Utilities::ServicesRegistry::Unregister<IPurchasing>();
}
