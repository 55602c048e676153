/*
 * Plays offers from their first appearance to the purchase, on the game view, in the store, on
 * their own pages and on the info screen. PlayWith enters a game with 1000 more gems, begins the
 * named offers and waits until they are active. A test then opens a screen, taps its keys and
 * checks gems, managers and what can still be read. The fixture's Find looks up an offer by its id
 * and hides the stage's Find, so objects are reached through UiManager or FindFirst. The last test
 * needs no game and checks the arithmetic of discounts.
 */
#include "app/cycle/controller_of_game.h"
#include "app/game_test.h"
#include "collection/skins.h"
#include "core/library/services_registry.h"
#include "economy/ads_controller.h"
#include "economy/balancy_controller.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/patron.h"
#include "economy/store_show_context.h"
#include "engine/canvas/rect.h"
#include "screens/resource_buttons.h"
#include "services/dev_to_dev.h"
#include "store_screens/live_offer_panels.h"
#include "store_screens/offer_carousels.h"
#include "store_screens/offer_purchase_buttons.h"
#include "store_screens/reward_descriptions.h"
#include "ui/pager.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// What is on offer, on the game view, in the store and on its pages.
class OffersTest : public GameTest {
protected:
    // Emptied before a game starts, so that nothing a former test left in it is on offer.
    OffersTest() : GameTest({540, 960}) { BalancyManager::Service() = {}; }
    void PlayWith(std::initializer_list<const char*> offers) {
        Start();
        ASSERT_TRUE(EntersGame());
        Game::GemsController->AddGems(1000, CurrencyAccrualType::Earned);
        for (const char* offer : offers) BalancyManager::Begin(offer);
        auto isThere = [](const char* offer) { return bool(Find(offer)); };
        // all_of holds for an empty list, so PlayWith({}) goes on at once.
        ASSERT_TRUE(RunUntil([&] { return std::ranges::all_of(offers, isThere); }, 5));
        RunSeconds(0.5);
        // An offer may open this popup by itself, and it would lie over what the tests want to
        // tap.
        UiManager::Instance()->HideUiElement(UiElementType::GenericOfferPopup);
        RunSeconds(0.5);
    }
    // Gives null when no active offer has this id; the tests use that to see that an offer is
    // gone.
    static Ref<OfferInstance> Find(std::string_view id) {
        for (const Ref<OfferInstance>& offer : BalancyController::Current()->ActiveOffers())
            if (offer->Offer().unnyId == id) return offer;
        return nullptr;
    }
    void Open(UiElementType type, UiContext context = {}) {
        UiManager::Instance()->ShowUiElement(type, std::move(context));
        RunSeconds(0.8);
    }
    template <class T>
    static size_t Count(UiElementType screen) {
        return UiManager::Instance()->GetActiveUiElement(screen)->Owner().Below<T>(false).size();
    }
};

TEST_F(OffersTest, TheWelcomeParcelOpensByItselfUntilItIsTaken) {
    auto opens = [] { return UiManager::Instance()->IsShowing(UiElementType::GenericOfferPopup); };
    // PlayWith isn't used here, since it would hide the very popup that is awaited.
    Start();
    ASSERT_TRUE(EntersGame());
    ASSERT_TRUE(RunUntil(opens, 10));
    RunSeconds(0.5);
    EXPECT_TRUE(Sees("A welcome parcel"));
    EXPECT_TRUE(Sees("Parcel")) << "on its key";
    Keep("Free parcel");
    int gems = Gems();
    Tap("Claim");
    RunSeconds(0.5);
    EXPECT_FALSE(opens());
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::ChestOpening));
    Start();  // killed while the chest opens
    ASSERT_TRUE(EntersGame());
    // The 30 gems outlive the restart although nobody watched the chest to its end, so the claim
    // itself must have granted and saved them.
    EXPECT_EQ(Gems(), gems + 30);
    EXPECT_FALSE(RunUntil(opens, 5));
    EXPECT_FALSE(Find("welcome_parcel"));
}

TEST_F(OffersTest, IsPaidForInTheShopWhereItCostsRealMoney) {
    PlayWith({"double_shift_week"});
    Open(UiElementType::OfferCarouselPopup, Find("double_shift_week"));
    int gems = Gems();
    // Real money takes two taps, one on the price and one on the shop's question. The goods may
    // come some time after the second, hence RunUntil and no fixed wait.
    Tap(" 8");
    RunSeconds(0.7);
    Tap("Pay  8");
    ASSERT_TRUE(RunUntil([] { return Game::IdleManagersController->HasManager(IdleManagerType::Leader); }, 6));
    EXPECT_TRUE(Game::MasterOfCoins->HasManager(FinancialManagerType::CFO));
    EXPECT_EQ(Gems(), gems + 500);
    RunSeconds(0.5);
    EXPECT_FALSE(Find("double_shift_week"));
    EXPECT_FALSE(Sees("Double shift")) << "neither the offer nor the bundle that it replaced";
}

TEST_F(OffersTest, IsTakenOnceAndThenGoneEverywhere) {
    PlayWith({"small_hours", "seven_chests"});
    Keep("Offers key");
    Open(UiElementType::Store, StoreShowContext::Element("small_hours"));
    Keep("Offers store");
    EXPECT_TRUE(Sees("The small hours"));
    Back();
    RunSeconds(0.5);
    // The reference is kept beyond the purchase, when Find would no longer give the offer, to try
    // it a second time.
    Ref<OfferInstance> offer = Find("small_hours");
    Open(UiElementType::OfferCarouselPopup, Ref<ICarouselOfferInstance>(offer));
    Keep("Offers page");
    int gems = Gems();
    const CarouselLayout& pages = *UiManager::Instance()->GetActiveUiElement<OfferCarouselPopup>()->offersLayout;
    // The carousel holds the pages of several offers, so the index of this one leads to its page
    // and to the gems button on it.
    SceneObject& page = pages.Panels()[size_t(pages.IndexOf(*offer))].Item->Owner();
    Box buy = Rect::Of(page.Below<GemsButton>(false).front()->Owner())->World();
    Tap(vec2(buy.x + buy.width / 2, buy.y + buy.height / 2));  // "300" stands on other pages, too
    RunSeconds(0.5);
    Tap("Spend");
    RunSeconds(0.5);
    EXPECT_EQ(Gems(), gems - 300);
    EXPECT_TRUE(Game::IdleManagersController->HasManager(IdleManagerType::Virologist));
    EXPECT_FALSE(Sees("The small hours")) << "its page is taken out";
    // The game began with 1000 gems more and 300 are spent, so a lack of gems can't be the reason
    // for the refusal.
    EXPECT_FALSE(offer->TryBuy()) << "who holds it still can't buy it again";
    EXPECT_EQ(Gems(), gems - 300);
}

TEST_F(OffersTest, WhatIsOverLeavesOpenPagesAloneThatAreStillRead) {
    PlayWith({"seven_chests", "doctors_round", "gems_and_as_many"});
    Ref<OfferInstance> read = Find("doctors_round"), other = Find("seven_chests");
    Open(UiElementType::OfferCarouselPopup, Ref<ICarouselOfferInstance>(read));
    // Bought directly, not by a tap, so that the page of the other offer stays open meanwhile.
    EXPECT_TRUE(other->TryBuy());
    RunSeconds(0.5);
    // The chests that were bought open their own screen, which has to go before the page below can
    // be checked.
    UiManager::Instance()->HideUiElement(UiElementType::ChestOpening);
    RunSeconds(0.5);
    EXPECT_TRUE(Sees("The doctor’s round"));
    EXPECT_FALSE(other->IsActive());
}

TEST_F(OffersTest, PromisesNoSavingsOnceSomebodyOfItWorksHere) {
    PlayWith({"third_hospital"});
    Open(UiElementType::OfferCarouselPopup, Ref<ICarouselOfferInstance>(Find("third_hospital")));
    EXPECT_TRUE(Sees("more for the same play money"));
    EXPECT_FALSE(Sees("Yours already"));
    // Hired past the offer, so the open page has to notice by itself that part of it is no longer
    // new.
    Game::IdleManagersController->PurchaseIdleManager(IdleManagerType::ChiefPhysician);
    RunSeconds(0.5);
    Keep("Offers with somebody who is here");
    EXPECT_FALSE(Sees("more for the same play money"));
    EXPECT_TRUE(Sees("Yours already"));
}

TEST_F(OffersTest, SaysWhatItGivesInAFewLinesAndBehindTheSignInAll) {
    PlayWith({"whole_team_week"});
    Ref<OfferInstance> offer = Find("whole_team_week");
    Open(UiElementType::OfferCarouselPopup, Ref<ICarouselOfferInstance>(offer));
    Keep("Offers team");
    Weak<UIElement> popup = UiManager::Instance()->GetActiveUiElement(UiElementType::OfferCarouselPopup);
    std::vector<Weak<OfferItemDescription>> tiles = popup->Owner().Below<OfferItemDescription>(false);
    // The popup has such descriptions in other places, too; the row to be measured is made of
    // those directly below an object named Tiles.
    std::erase_if(tiles, [](const auto& tile) { return tile->Owner().Parent()->Name() != "Tiles"; });
    // The loop reads tiles[1] and tiles[2], so with fewer than three the test must stop here.
    ASSERT_GE(tiles.size(), 3u);
    for (int i : {1, 2}) {
        Box first = Rect::Of(tiles[0]->Owner())->World(), other = Rect::Of(tiles[i]->Owner())->World();
        EXPECT_NEAR(first.y, other.y, 0.01) << "side by side";
        EXPECT_NEAR(first.width, other.width, 0.01);
    }
    Open(UiElementType::OfferInfoScreen, offer);
    Keep("Offers info");
    // The page shows a selection, while the info screen has to list all 8.
    EXPECT_EQ(Count<OfferItemDescription>(UiElementType::OfferInfoScreen), 8u);
    EXPECT_TRUE(Sees("The hospital earns longer while you are away"));
    Tap("No ads");
    RunSeconds(0.3);
    EXPECT_TRUE(Sees("Rewards for ads come without the ad"));
}

TEST_F(OffersTest, PromisesRicherHospitalsOnlyWithWhoMakesThemSo) {
    PlayWith({"first_night"});
    Open(UiElementType::OfferInfoScreen, Find("first_night"));
    Keep("Offers info of one manager");
    EXPECT_TRUE(Sees("The hospital earns longer while you are away"));
    // The check above would also pass if each offer showed the same lines; this one makes sure
    // that a line without its manager is left out.
    EXPECT_FALSE(Sees("Every hospital earns more"));
}

TEST_F(OffersTest, WhoPaysForTheLookOfTheDayGetsTheOneHeSaw) {
    PlayWith({});
    const SkinsMechanicController& looks = *ControllerOfGame<SkinsMechanicController>();
    // Noted before anything is paid, because the check at the end is about this look and not about
    // whatever is on offer by then.
    StaffSkin seen = looks.SkinOfferModel()->SkinId();
    ASSERT_NE(seen, StaffSkin::Default);
    Open(UiElementType::Store, StoreShowContext::Element("look_offer"));
    EXPECT_TRUE(Sees("The first look"));
    // Starts the purchase at the service and not by a key, so the shop's question comes up without
    // a tap in the store.
    Utilities::ServicesRegistry::Get<IPurchasing>()->InitiatePurchase("StarterLook");
    RunSeconds(0.7);
    Tap("Pay  2");
    ASSERT_TRUE(RunUntil([&] { return looks.IsUnlocked(seen); }, 6));
    RunSeconds(0.5);
    EXPECT_FALSE(Sees("The first look")) << "it can't be bought again";
}

TEST_F(OffersTest, WhoWantsNoMoreAdsIsLedToWhatSellsThatForLess) {
    PlayWith({"quiet_house"});
    Tap("No ads");
    RunSeconds(0.8);
    Keep("Offers quiet");
    // The title is taken from the offer itself, so the test holds when its wording changes. The
    // key must lead to the page of this offer, whereas the sponsor's key in the next test leads to
    // the store.
    EXPECT_TRUE(Sees(Find("quiet_house")->Title()));
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::OfferCarouselPopup));
}

TEST_F(OffersTest, TheSponsorLeadsToNoMoreAdsUntilTheyAreBoughtOff) {
    PlayWith({});
    Game::CurrentCenter->GetMechanic<PatronMechanicController>()->ForceSetAvailableState();
    Open(UiElementType::PatronScreen);
    Tap("No more ads");
    RunSeconds(0.7);
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::Store));
    EXPECT_TRUE(Sees("Rewards for ads come without the ad"));
    // The sponsor's screen is still open below the store and is looked at again.
    UiManager::Instance()->HideUiElement(UiElementType::Store);
    RunSeconds(0.5);
    // Bought while that screen is open: within two frames its key must change from the way to the
    // store to a plain claim.
    Game::AdsController->PurchaseNoAds();
    RunFrames(2);
    EXPECT_TRUE(Sees("Claim"));
    EXPECT_FALSE(Sees("No more ads"));
}

TEST_F(OffersTest, PassesByOnTheGameViewMinuteByMinute) {
    PlayWith({"seven_chests", "doctors_round", "gems_and_as_many"});
    Weak<OffersCarousel> key = FindFirst<OffersCarousel>();
    ASSERT_TRUE(key);
    // A whole division: a tile that fits only in part isn't counted.
    int tiles = int(std::lround(key->carousel->Size().x)) / key->offerWidth;
    ASSERT_GE(tiles, 3);
    // The strip begins at 0, jumps to the last tile after a minute and then moves back by one tile
    // a minute. With three tiles the places are 0, 2, 1.
    for (int place : {0, tiles - 1, tiles - 2}) {
        EXPECT_EQ(std::lround(key->carousel->position.x), place * key->offerWidth);
        RunSeconds(60, 0.5);
    }
}

TEST(OfferPurchaseButtonsTest, NoDiscountIsShownWhereThereIsNoneToSpeakOf) {
    struct Case {
        double original, price;
        int percents;
    };
    // From 9.99 to 4.99 is 50.05 percent off, shown as 50. Half a percent becomes 0, and so does
    // an original price of 0, which can't be divided by. A price above the original gives a
    // negative number: 4.99 to 9.99 is -100.
    for (const Case& one : {Case{9.99, 4.99, 50}, {10, 7.5, 25}, {10, 9.95, 0}, {0, 4.99, 0}, {4.99, 9.99, -100}})
        EXPECT_EQ(OfferPurchaseButtons::DiscountInPercents(one.original, one.price), one.percents) << one.original;
}
