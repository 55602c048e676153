/*
 * Follows personal offers from their beginning through the purchase to their end, and checks
 * prices, rewards, timers and the segmentation that decides how ads behave. The fixture changes
 * the shared offers before a game starts, so that three begin by themselves and the others wait
 * for Begin. Time moves by Pass inside a running game or by the web time between two starts, and
 * some frames or seconds must run before the list of active offers follows. Gems are spent with
 * TryBuy, while a payment in money arrives through TryApplyPurchase with the purpose of its
 * product. The last test works on plain profile and offer objects without a game.
 */
#include <set>

#include "app/cycle/controller_of_game.h"
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "collection/card_collection.h"
#include "collection/skins.h"
#include "core/library/services_registry.h"
#include "economy/ads_controller.h"
#include "economy/balancy_controller.h"
#include "economy/interstitial.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/player_profile.h"
#include "economy/products.h"
#include "progression/tutorial.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

namespace {

class LiveOffersTest : public GameTest {
protected:
    // Those of the first hospitals begin by themselves, all others when a test says so.
    LiveOffersTest() : GameTest({480, 800}) {
        BalancyManager::Service() = {};
        for (Balancy::Offer& offer : content->offers) {
            // Without this condition a new game can get the offers without having claimed a
            // contract first.
            std::erase_if(offer.Schedule.Conditions,
                          [](const auto& one) { return one.property == "Center01.LastClaimedContract"; });
            // The conditions are replaced by one that asks for a highest center of 0 at most. A
            // player who has reached center 1 doesn't meet it, so these offers stay away until
            // they are begun by name.
            if (!std::set<std::string>{"welcome_parcel", "first_night", "second_hospital"}.contains(offer.unnyId))
                offer.Schedule.Conditions = {{.property = "Info.MaxCenter", .atMost = 0}};
        }
    }
    Ref<LiveOffersContent> content = Content::Get<LiveOffersContent>("LiveOffers");  // changed as long as it is held
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        RunSeconds(0.5);
    }
    // Looks only among the active offers. Null is an ordinary answer and means that the offer has
    // not begun, is over or was taken; many tests check just that.
    static Ref<OfferInstance> Find(std::string_view id) {
        for (const Ref<OfferInstance>& offer : BalancyController::Current()->ActiveOffers())
            if (offer->Offer().unnyId == id) return offer;
        return nullptr;
    }
    // The order goes to the service, and three frames later the game is asked for the offer. The
    // result is null if it could not begin, so callers have to check it.
    Ref<OfferInstance> Begin(std::string_view id) {
        BalancyManager::Begin(id);
        RunFrames(3);
        return Find(id);
    }
    // Moves the server time of the running game without letting frames pass: 48.1 hours become
    // 173160 seconds. Callers run some seconds afterwards, so that the game can take notice.
    static void Pass(double hours) { App::ServerTimeController->AddCheatTimeShift(Seconds(hours * 3600)); }
    // Adds up the shards of all cards, so a check doesn't depend on which card a chest has filled.
    static int Shards() {
        int shards = 0;
        for (const auto& [id, card] : Game::Cards->AllCards()) shards += card->Shards();
        return shards;
    }
};

}  // namespace

TEST_F(LiveOffersTest, TheWelcomeParcelIsThereOnceAndFree) {
    Play();
    Ref<OfferInstance> parcel = Find("welcome_parcel");
    ASSERT_TRUE(parcel);
    EXPECT_EQ(parcel->Title(), "A welcome parcel");
    EXPECT_EQ(BalancyController::Current()->ActiveOffers().Count().Value(), 1);  // the next one rests
    EXPECT_EQ(ControllerOfGame<CarouselOffersController>()->GetOffersForPlacement(EPlacement::Carousel3).size(), 1u);
    int gems = Gems(), shards = Shards(), ended = 0;
    Subscription heard = App::MessageBroker.Receive<OfferEndedMessage>().Subscribe([&] { ended++; });
    EXPECT_TRUE(parcel->TryBuy());
    // No frame has run since the first purchase. The refusal must therefore come from the offer
    // itself and not from its removal from the list.
    EXPECT_FALSE(parcel->TryBuy());
    EXPECT_EQ(Gems(), gems + 30);
    EXPECT_GE(Game::Cards->GetCard(CardId::Tips)->Shards(), 5);
    // The card of tips gets at least five, and the sum must grow by more than that, so the parcel
    // has to hold further shards.
    EXPECT_GT(Shards(), shards + 5);
    RunFrames(3);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(parcel->IsActive());
    EXPECT_TRUE(ControllerOfGame<CarouselOffersController>()->GetOffersForPlacement(EPlacement::Carousel3).empty());

    Play();  // killed right after the tap
    EXPECT_EQ(Gems(), gems + 30);
    // The shifts add up, so the parcel is looked for 0, 1 and 31 days after the restart. Each time
    // a little over a minute runs, in which it could begin again.
    for (int days : {0, 1, 30}) {
        Pass(days * 24);
        RunSeconds(61, 1);
        EXPECT_FALSE(Find("welcome_parcel")) << days;
    }
}

TEST_F(LiveOffersTest, OpensByItselfOnceAtEachStartUntilItIsTaken) {
    auto isOpen = [] { return UiManager::Instance()->IsShowing(UiElementType::GenericOfferPopup); };
    // Back closes the popup without buying, so it must return at the next start. Within the same
    // start it stays closed, as the check after five seconds shows.
    for (int start = 1; start <= 3; start++) {
        Play();
        ASSERT_TRUE(RunUntil(isOpen, 10)) << start;
        RunSeconds(1);
        Keep("Parcel");
        Back();
        RunSeconds(5);
        EXPECT_TRUE(Sees("No ads")) << "the key that buys off ads";
        Keep("Keys");
        EXPECT_FALSE(isOpen());
        SaveWith(0);
    }
    // Once the parcel is taken, the following start must bring no popup, though the three before
    // it did.
    EXPECT_TRUE(Find("welcome_parcel")->TryBuy());
    Play();
    RunSeconds(5);
    EXPECT_FALSE(isOpen());
}

TEST_F(LiveOffersTest, EndsWhenItsHoursAreOverWhateverTheClockDoes) {
    Play();
    // A parcel that is gone counts as 0 hours, so the comparisons fail plainly instead of reading
    // a null offer.
    auto hoursLeft = [] {
        Ref<OfferInstance> parcel = Find("welcome_parcel");
        return parcel ? TotalSeconds(parcel->Timer()->TimeLeft()) / 3600 : 0;
    };
    EXPECT_NEAR(hoursLeft(), 72, 0.1);
    SaveWith(0);
    webTime += std::chrono::hours(19);
    Play();
    EXPECT_NEAR(hoursLeft(), 53, 0.1);
    SaveWith(0);
    // The clock now stands 24 hours before the first start, as 19 - 43 = -24. The 53 hours left
    // must neither grow nor shrink.
    webTime -= std::chrono::hours(43);
    Play();
    EXPECT_NEAR(hoursLeft(), 53, 0.1);  // nobody wins days by turning it
    SaveWith(0);
    // Seen from the first start this is only hour 49 of 72, as -24 + 73 = 49. Counted from the
    // turned clock, 73 hours have passed and just 53 were left, so the parcel is over and the next
    // offer has its place.
    webTime += std::chrono::hours(73);
    Play();
    EXPECT_FALSE(Find("welcome_parcel"));
    EXPECT_TRUE(Find("first_night"));
    Pass(48.1);
    RunSeconds(2);
    EXPECT_FALSE(Find("first_night"));
    EXPECT_FALSE(Find("welcome_parcel"));
}

// What each line of an offer says, and what its button does.
TEST_F(LiveOffersTest, EachGivesWhatItSaysForWhatItCosts) {
    Play();
    int bought = 0;
    for (const Balancy::Offer& one : content->offers) {
        const std::string& name = one.unnyId;
        Ref<OfferInstance> offer = Begin(name);
        if (!offer) continue;  // he has all of it by now
        bought++;
        int shards = Shards(), chests = 0, cards = 0, gems = 0;
        // Adds up what the reward promises. Gems are compared exactly later on, while chests and
        // cards only give a lower bound for the shards.
        for (const Balancy::ItemWithAmount& one : offer->Reward().Items) {
            if (As<Balancy::GemsItem>(one.Item)) gems += one.Count;
            if (As<Balancy::ChestItem>(one.Item)) chests += one.Count;
            if (As<Balancy::CardItem>(one.Item)) cards += one.Count;
        }
        // One gem less than the price must be refused, then the exact price must do. At a price of
        // 100 that means 99 and then 100. The purchase uses up all of it, so afterwards the player
        // holds just the gems of the reward.
        SaveWith(offer->GemsPrice() ? offer->GemsPrice() - 1 : 0);
        if (offer->GemsPrice()) {
            EXPECT_FALSE(offer->TryBuy()) << name;
            SaveWith(offer->GemsPrice());
        }
        if (const Ref<IInAppPurchase>& product = offer->InApp()) {
            // What is sold for money can't be had through TryBuy. It arrives by applying the
            // product's purchase with its own purpose.
            EXPECT_FALSE(offer->TryBuy()) << name;
            EXPECT_TRUE(product->IsForSale());
            EXPECT_TRUE(product->TryApplyPurchase(product->Purpose()));
        } else {
            EXPECT_TRUE(offer->TryBuy()) << name;
        }
        EXPECT_EQ(Gems(), gems) << name;
        // Each card or chest must bring at least one shard. The next check adds the other side:
        // without either of them the sum must not move.
        EXPECT_GE(Shards(), shards + cards + chests) << name;
        EXPECT_EQ(Shards() > shards, cards + chests > 0) << name;
        for (const Balancy::ItemWithAmount& one : offer->Reward().Items)
            if (one.Item->IsRestorable()) EXPECT_TRUE(one.Item->IsAlreadyPurchased()) << name;
        RunFrames(3);
        EXPECT_FALSE(Find(name)) << name;
    }
    // Offers that don't begin are skipped above, so without this bound the test would pass even if
    // none had begun.
    EXPECT_GT(bought, 8);
}

TEST_F(LiveOffersTest, WhatWasPaidForArrivesAlsoWhenTheOfferIsOver) {
    Play();
    Ref<OfferInstance> offer = Begin("gems_and_as_many");
    ASSERT_TRUE(offer);
    Ref<IInAppPurchase> product = offer->InApp();
    std::string purpose = product->Purpose();
    // The purpose holds the name of the offer and a number for its run. The second run below gets
    // 2, so a late payment can be told from one for the newer run.
    EXPECT_EQ(purpose, "gems_and_as_many_1");
    Pass(49);
    RunSeconds(2);
    EXPECT_FALSE(Find("gems_and_as_many"));
    EXPECT_FALSE(product->IsForSale());
    // The product is no longer for sale, and an order placed now must end in the message that it
    // is gone.
    Utilities::ServicesRegistry::Get<IPurchasing>()->InitiatePurchase(product->ProductID());
    EXPECT_TRUE(RunUntil([this] { return Sees("Somebody has bought the last one."); }, 3));
    int gems = Gems();
    SaveWith(gems);
    Play();
    // After the restart only the purpose ties the payment to the offer that is over. The product
    // is looked up anew by its name, and the 920 gems must still come.
    EXPECT_TRUE(BalancyManager::InAppSource()->GetInAppPurchase("OfferGemsAndAsMany")->TryApplyPurchase(purpose));
    EXPECT_EQ(Gems(), gems + 920);
    ASSERT_TRUE(Begin("gems_and_as_many"));
    EXPECT_EQ(Find("gems_and_as_many")->InApp()->Purpose(), "gems_and_as_many_2");

    // Another game lacks it, and gets it back once.
    App::GameCycleController->NewGame();
    RunSeconds(2);
    ASSERT_TRUE(EntersGame());
    gems = Gems();
    int restored = 0;
    // Restores twice on purpose. The callback counts the products given back, and one count with
    // 920 gems shows that the second call adds nothing.
    for (int i = 0; i < 2; i++)
        BalancyManager::InAppSource()->RestorePurchases([&](const std::string&) { restored++; });
    EXPECT_EQ(restored, 1);
    EXPECT_EQ(Gems(), gems + 920);
}

TEST_F(LiveOffersTest, OneThatBreaksHalfwayComesWithItsPaymentAndIsNotRestoredBesideIt) {
    Play();
    Ref<IInAppSource> source = BalancyManager::InAppSource();
    auto deliver = [&] {
        return GrantOnce("payment", [&] { return source->GetInAppPurchase("OfferQuietHouse")->TryApplyPurchase(""); });
    };
    auto offer = std::ranges::find(content->offers, "quiet_house", &Balancy::Offer::unnyId);
    // Relies on the manager being the second item of this reward; with another order the cast
    // would no longer reach him.
    auto manager = As<Balancy::IdleManagerItem>(offer->StoreItem.Reward.Items.at(1).Item);
    // With this id the delivery throws. The right one is kept in hired and put back before the
    // second attempt.
    IdleManagerType hired = std::exchange(manager->IdleManagerId, IdleManagerType(99));
    // Read before the first attempt, so gems paid by both deliveries would show in the last check,
    // which allows 500 and no more.
    int gems = Gems();
    EXPECT_THROW(deliver(), Error);
    EXPECT_FALSE(TakeErrors().empty());
    manager->IdleManagerId = hired;
    // The payment is still on its way and will bring the goods itself. Restoring here must
    // therefore name no product, and each one it names is a failure.
    source->RestorePurchases([](const std::string& product) { ADD_FAILURE() << product; });
    EXPECT_NE(deliver(), GrantResult::Refused);
    EXPECT_TRUE(Game::IdleManagersController->HasManager(hired));
    EXPECT_EQ(Gems(), gems + 500);
}

TEST_F(LiveOffersTest, WhatCostsMoneyIsNeverFreeAndIsSoldOnce) {
    Play();
    Ref<OfferInstance> offer = Begin("gems_and_as_many");
    ASSERT_TRUE(offer);
    Ref<IInAppPurchase> product = offer->InApp();
    EXPECT_TRUE(product->TryApplyPurchase(product->Purpose()));
    EXPECT_FALSE(product->IsForSale());  // in the same frame

    for (Balancy::Offer& one : content->offers) {
        if (one.unnyId != "quiet_house") continue;
        // The offer now points to a product that nobody knows. It must not begin, and exactly one
        // error must be reported; afterwards the shared content gets its old id back.
        std::string known = std::exchange(one.StoreItem.Price.Product->ProductId, "Forgotten");
        EXPECT_FALSE(Begin("quiet_house"));
        EXPECT_EQ(TakeErrors().size(), 1u);
        one.StoreItem.Price.Product->ProductId = known;
    }
}

TEST_F(LiveOffersTest, OneThatNobodyCouldSeeTakesNoPlace) {
    auto skins = Utilities::ServicesRegistry::Get<OfferSkinConfig>();
    auto all = skins->offerPopupSkins;
    // Takes away the look that the parcel's popup needs. The parcel then must not begin, and the
    // next offer comes at once instead of resting behind it.
    std::erase_if(skins->offerPopupSkins,
                  [](const OfferPopupSkin& one) { return one.Key == EOfferPopupSkin::Default; });
    Play();
    EXPECT_FALSE(Find("welcome_parcel"));
    EXPECT_TRUE(Find("first_night"));
    // The registry hands out a shared config, so the full list goes back for whoever uses it next.
    skins->offerPopupSkins = all;
}

TEST_F(LiveOffersTest, AnOfferHidesWhatItSellsForLess) {
    Play();
    auto combo = Content::Get<ManagersComboPurchaseConfig>("Combo4");
    EXPECT_TRUE(combo->IsActive());
    ASSERT_TRUE(Begin("whole_team_week"));
    // Only the bundle that the offer names is hidden. Combo1 stays for sale, and the hidden one
    // keeps its eight items, so its reward can still be read.
    EXPECT_FALSE(combo->IsActive());
    EXPECT_TRUE(Content::Get<ManagersComboPurchaseConfig>("Combo1")->IsActive());
    EXPECT_EQ(combo->Reward().Items.size(), 8u);
    EXPECT_EQ(combo->Reward().Items[0].Count, 2000);
    Game::IdleManagersController->PurchaseIdleManager(IdleManagerType::CEO);
    RunFrames(3);
    EXPECT_TRUE(Find("whole_team_week"));  // he lacks the others
}

TEST_F(LiveOffersTest, TheServiceKnowsThePlayerAndForgetsWithHisGame) {
    Play();
    EXPECT_EQ(BalancyManager::OnSegmentationChanged().Value(), "Interstitial/Soft");
    // The service speaks in text and the controller in modes: "Interstitial/Soft" has to arrive
    // there as Soft.
    EXPECT_EQ(ControllerOfGame<InterstitialController>()->CurrentMode(), EInterstitialMode::Soft);
    KnowAllLessons();
    Game::GetCenter(CenterType::Center2)->TryUnlock();
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center2; }));
    RunFrames(3);
    EXPECT_TRUE(Find("welcome_parcel"));  // over the journey
    Pass(20.1);
    RunSeconds(61, 1);
    EXPECT_TRUE(Find("second_hospital"));
    BalancyManager::Begin("quiet_evening");  // sells peace from what comes with it
    // Six more minutes. The mode, which was Soft at the start, must be Hard after them.
    Pass(0.1);
    RunSeconds(61, 1);
    EXPECT_EQ(ControllerOfGame<InterstitialController>()->CurrentMode(), EInterstitialMode::Hard);
    Game::AdsController->PurchaseNoAds();
    // Buying off the ads also completes the lesson about them, since there is nothing left to
    // explain.
    EXPECT_TRUE(Tutorial::Instance->IsCompleted(AuxiliaryTutorialType::interstitial));
    RunFrames(3);
    EXPECT_EQ(BalancyManager::OnSegmentationChanged().Value(), "Interstitial/None");

    // A new game must bring the parcel back, drop the offer of the second hospital and return to
    // Soft, although the process and its service go on.
    App::GameCycleController->NewGame();
    RunSeconds(2);
    ASSERT_TRUE(EntersGame());
    RunSeconds(0.5);
    EXPECT_TRUE(Find("welcome_parcel"));
    EXPECT_FALSE(Find("second_hospital"));
    EXPECT_EQ(BalancyManager::OnSegmentationChanged().Value(), "Interstitial/Soft");
}

// Its pictures come when there is no game any more.
TEST_F(LiveOffersTest, OneMayBeginWhileTheGameCloses) {
    isSeen = false;
    Play();
    Loop::RequestClose();
    int closing = 0;
    // Counts the frames from the request to close until the game instance is gone. The rounds
    // below use this number to hit the last frames.
    for (; Game::GameInstanceController; closing++) RunFrames(1);
    for (int framesLeft : {1, 2, 3}) {
        Play();
        Loop::RequestClose();
        // If closing took 10 frames, the offer begins after 9, 8 and 7 of them, so each of the
        // last steps of the closing game meets a new offer once.
        RunFrames(closing - framesLeft);
        BalancyManager::Begin("first_night");
        EXPECT_TRUE(RunUntil(Loop::Quitting, 5));
    }
}

TEST_F(LiveOffersTest, NoneOpensInAGameThatClosesRightAfterItsStart) {
    isSeen = false;
    // Asks to close 0, 1, 2 and 3 frames after the game is entered, so that the request falls into
    // different moments of the start.
    for (int frames = 0; frames < 4; frames++) {
        Start();
        ASSERT_TRUE(EntersGame());
        RunFrames(frames);
        Loop::RequestClose();
        EXPECT_TRUE(RunUntil(Loop::Quitting, 5));
    }
}

TEST_F(LiveOffersTest, ABrokenServiceCostsTheOffersOnly) {
    // Switched off before the start, so the game meets the broken service while loading. Play
    // itself checks that the game can be entered all the same.
    BalancyManager::Service().works = false;
    Play();
    EXPECT_FALSE(BalancyManager::IsReady());
    EXPECT_EQ(BalancyController::Current()->ActiveOffers().Count().Value(), 0);
}

TEST_F(LiveOffersTest, WhoPaysForALookGetsThatOneOrAsMuch) {
    Play();
    Ref<SkinsMechanicController> looks = ControllerOfGame<SkinsMechanicController>();
    auto product = Content::Get<SkinInApp>("StarterLook");
    ASSERT_EQ(looks->SkinOfferModel()->Mode(), SkinOfferMode::Starter);
    EXPECT_TRUE(product->IsActive());
    // Kept while the look is on offer. After 49 hours the offer is over, and this text alone says
    // which look was paid for.
    std::string purpose = product->Purpose();
    Pass(49);
    RunSeconds(2);
    EXPECT_FALSE(product->IsActive());
    EXPECT_TRUE(product->TryApplyPurchase(purpose));
    EXPECT_TRUE(looks->IsUnlocked(StaffSkin::Orderly_BritishGuardian));
    size_t left = looks->ObtainableSkins().size();
    // The same purpose once more, though the look is owned by now. Another one must come in its
    // place, so the number of those still to be had falls by one.
    EXPECT_TRUE(product->TryApplyPurchase(purpose));
    EXPECT_EQ(looks->ObtainableSkins().size(), left - 1);
    // With all rare looks unlocked there is no other one of that kind to give. The next payment
    // then brings 300 gems instead.
    for (const Ref<StaffSkinInstance>& look : looks->GetStaffSkinGroup(StaffSkinRarity::Rare))
        looks->Unlock(look->SkinId(), {});
    int gems = Gems();
    EXPECT_TRUE(product->TryApplyPurchase(purpose));
    EXPECT_EQ(Gems(), gems + 300);
}

TEST(BalancyProfileTest, ConditionsAskForItsNumbersByName) {
    Balancy::DefaultProfile profile;
    profile.Info.MaxCenter = 3;
    profile.Managers.HasIdleCEO = true;
    EXPECT_EQ(profile.Value("Info.MaxCenter"), 3);
    // A yes or no is read as a number too, so conditions can compare it like any other value: true
    // becomes 1.
    EXPECT_EQ(profile.Value("Managers.HasIdleCEO"), 1);
    // A group without a field, a shortened name and one with a letter too many must all throw.
    // Answering 0 instead would let a misspelt condition pass for a real value.
    for (const char* wrong : {"Info", "Info.Max", "Info.MaxCenters", "Attribution.Campaign", ""})
        EXPECT_ANY_THROW(profile.Value(wrong)) << wrong;
    Balancy::Offer offer;
    // The list is split at commas and its names are compared whole: the blank before NoAds does no
    // harm, and Combo4 is not found in Combo41.
    offer.HideProducts = "Combo41, NoAds";
    EXPECT_TRUE(offer.Hides("NoAds"));
    EXPECT_FALSE(offer.Hides("Combo4"));
    EXPECT_FALSE(offer.Hides(""));
}
