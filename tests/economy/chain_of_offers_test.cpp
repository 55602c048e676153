/*
 * Tests a chain of boxes that must be opened in order, each free or paid for with an ad, gems,
 * cash or real money. Play brings the game to a running chain and OpenUpTo moves it to the box a
 * test is about; from there the tests buy, deliver, save and restart. They check that no box is
 * given unpaid, that a payment is honoured however late it comes, and that the chain begins and
 * ends on time. The rest covers the triggers, conditions and end dates that decide when an offer
 * runs, and the reading of old saves.
 */
#include "economy/chain_of_offers.h"

#include "app/cycle/controller_of_game.h"
#include "app/game_messages.h"
#include "app/game_test.h"
#include "app/saves/game_saver.h"
#include "app/time/server_time.h"
#include "collection/card_collection.h"
#include "collection/skins.h"
#include "core/library/services_registry.h"
#include "economy/ads_controller.h"
#include "economy/money.h"
#include "engine/base/name_hash.h"
#include "engine/canvas/label.h"
#include "modules/module_controller.h"
#include "progression/quest_objectives.h"
#include "progression/scenario.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

namespace {

// Boxes 0 to 8 of "Box after box": free*, ad, free*, ad*, free*, 40 gems, 5000 cash, money, free. Those with * have a
// star.
class ChainOfOffersTest : public GameTest {
protected:
    // Reduces the shared container to one chain, before any Start, so that no other chain can take
    // its turn.
    ChainOfOffersTest() : GameTest({480, 800}) { chains->configs = {Content::Get<ChainOfOffersConfig>("BoxAfterBox")}; }
    Ref<ChainOfOffersConfigContainer> chains =
        Content::Get<ChainOfOffersConfigContainer>("Chains");  // changed while held
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        KnowAllLessons();
        LookIntoRoom();
        ASSERT_TRUE(Running());
    }
    // Empty when no chain is active, so it doubles as the question whether one runs. Don't keep
    // the result across a Start: the tests ask again.
    static Ref<ChainOfferInstance> Running() {
        return ChainOfOffersController::Current()->MainOfferScope()->ActiveOffer().Value();
    }
    // Shifts the server time of the running game, while a change of webTime is followed here by a
    // new start.
    static void Pass(double hours) { App::ServerTimeController->AddCheatTimeShift(Seconds(hours * 3600)); }
    static void Deliver(int box) { Running()->Order(box).Deliver(); }
    static void OpenUpTo(int box) {
        Game::GemsController->AddGems(1000, {});
        Game::MoneyController->AddMoney(100'000);
        // Boxes for gems or cash are really bought with the riches given above. TryBuy refuses
        // those for an ad or money, and they are delivered directly instead. Gems and cash are
        // therefore unpredictable afterwards; tests that need an exact sum set it with SaveWith or
        // compare with an earlier reading.
        while (Running()->CurrentBlockIndex() < box)
            if (int next = Running()->CurrentBlockIndex(); !Running()->TryBuy(next)) Deliver(next);
    }
    static int Shards() {
        int shards = 0;
        for (const auto& [id, card] : Game::Cards->AllCards()) shards += card->Shards();
        return shards;
    }
    void CloseWhatWasWon() {
        // Rewards may open one after another, so it looks again every half second for ten seconds
        // rather than stopping at the first gap.
        for (int i = 0; i < 20; i++, RunSeconds(0.5))
            if (UiManager::Instance()->IsShowing(UiElementType::ChestOpening)) Back();
    }
};

}  // namespace

TEST_F(ChainOfOffersTest, OpensByItselfAndNeverGivesABoxThatWasNotPaidFor) {
    // The three shards make the later count exact: Shards() is 3 only if the first box was given
    // once.
    As<CardReward>(chains->configs.front()->rewards.front().rewardList.back())->amount = 3;  // of a new card
    offersOpen = true;
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    RunSeconds(3);
    EXPECT_FALSE(Running()) << "nobody is greeted by it";
    LookIntoRoom();
    ASSERT_TRUE(RunUntil([this] { return Sees("Box after box"); }, 5));
    RunSeconds(1);
    Keep("Chain");
    int gems = Gems();
    vec2 button(130, 480), lockedOne(350, 480);
    Tap(lockedOne);
    // The next box slides to the place of the one just opened, so hasty taps hit it too. Eighty
    // taps may open the free box 0 once, for 10 gems and 3 shards, and must not start the ad of
    // box 1.
    for (int i = 0; i < 80; i++) {  // some twenty a second
        Tap(button);
        RunSeconds(0.03);
    }
    EXPECT_FALSE(Sees("Wonderful"));  // the ad that the next box costs
    EXPECT_EQ(Running()->CurrentBlockIndex(), 1);
    EXPECT_EQ(Gems(), gems + 10);
    EXPECT_EQ(Shards(), 3);
    CloseWhatWasWon();
    ASSERT_TRUE(Sees("Box after box"));
    Keep("ChainMoved");

    Tap(button);
    RunSeconds(6);
    Tap("Wonderful");
    // The box counts as open only after the ad has been watched and closed, so the index is
    // awaited instead of read at once.
    ASSERT_TRUE(RunUntil([] { return Running()->CurrentBlockIndex() == 2; }, 5));
    CloseWhatWasWon();
    Back();
    RunSeconds(1);
    EXPECT_FALSE(Sees("Box after box"));

    Quit();  // seen once, it waits behind its key
    Play();
    RunSeconds(3);
    EXPECT_FALSE(Sees("Box after box"));
    EXPECT_EQ(Running()->CurrentBlockIndex(), 2);
    Tap("Boxes");
    RunSeconds(1);
    EXPECT_TRUE(Sees("Box after box"));
    Back();
    RunSeconds(1);
    Running()->TryShown();  // its designer wants it seen once more
    EXPECT_TRUE(RunUntil([this] { return Sees("Box after box"); }, 5));
    Back();

    Quit();  // as on the next day
    webTime += std::chrono::hours(21);
    Play();
    EXPECT_TRUE(RunUntil(
        [] {
            UiManager& screens = *UiManager::Instance();
            bool isOpen = screens.IsShowing(UiElementType::ChainOfOffersPopup);
            // Other screens may greet the player after a day away. Each round answers them until
            // the chain has its turn, so this predicate changes the game as well as asking.
            if (!isOpen) screens.AnswerWhatCameByItself();
            return isOpen;
        },
        10));
}

TEST_F(ChainOfOffersTest, EachBoxCostsWhatItSaysAndTheFourthStarBringsTheExtraReward) {
    Play();
    Ref<ChainOfferInstance> chain = Running();
    EXPECT_FALSE(chain->TryBuy(2));  // not its turn
    EXPECT_TRUE(chain->TryBuy(0));
    EXPECT_FALSE(chain->TryBuy(0));
    EXPECT_FALSE(chain->TryBuy(1));  // costs an ad
    // Boxes 0, 2 and 3 carry stars, which makes three; box 4 brings the fourth and with it the
    // look.
    OpenUpTo(4);
    EXPECT_EQ(chain->AdditionalRewardProgress(), 3);
    EXPECT_TRUE(chain->TryBuy(4));
    EXPECT_TRUE(ControllerOfGame<SkinsMechanicController>()->IsUnlocked(StaffSkin::Janitor_Tanos));
    // Since the look is now owned, the reward reports its replacement of 40 gems. The screen must
    // still name what was really won, which is checked below.
    EXPECT_EQ(chain->Config().additionalReward->Amount(), 40);  // whoever owns it gets gems
    CloseWhatWasWon();
    Tap("Boxes");
    RunSeconds(1);
    Keep("ChainExtraWon");
    EXPECT_TRUE(Sees("Yours already") && Sees("✓")) << "it was the look, not the gems";
    Back();
    RunSeconds(1);

    // The price is 40: with 39 the purchase fails and takes nothing, with 41 it leaves 1.
    SaveWith(39);
    EXPECT_FALSE(chain->TryBuy(5));
    EXPECT_EQ(Gems(), 39);
    SaveWith(41);
    EXPECT_TRUE(chain->TryBuy(5));
    EXPECT_EQ(Gems(), 1);
    OpenUpTo(8);
    EXPECT_TRUE(chain->TryBuy(8));
    // The last box ends the chain. The reference kept from the start still exists, but must not
    // sell that box again.
    EXPECT_FALSE(Running());
    EXPECT_FALSE(chain->TryBuy(8));
}

TEST_F(ChainOfOffersTest, PriceAndGoodsReachTheDiskTogether) {
    Play();
    OpenUpTo(5);
    SaveWith(100);
    int shards = Shards();
    SaveResult between{};
    // This runs inside TryBuy, at the moment the gems change. A save made then could hold the
    // price without the goods, so the attempt has to be refused with NotNow.
    Subscription halfway = App::MessageBroker.Receive<GemsBalanceMessage>().Subscribe(
        [&] { between = App::GameCycleController->GameSaver().TryCreateAutoSave(false); });
    EXPECT_TRUE(Running()->TryBuy(5));
    // Ended before the next start, which may publish balances of its own and would overwrite the
    // answer.
    halfway.End();
    EXPECT_EQ(between, SaveResult::NotNow);
    // No save is asked for here, so the purchase must have written itself: 100 - 40 leaves 60
    // gems, and box 5 stays open.
    Play();  // killed right after the tap
    EXPECT_EQ(Running()->CurrentBlockIndex(), 6);
    EXPECT_EQ(Gems(), 60);
    EXPECT_GT(Shards(), shards + 4);
}

TEST_F(ChainOfOffersTest, APaymentTwoWeeksLateBringsItsOwnBoxAndLeavesTheNewChainAlone) {
    Play();
    OpenUpTo(7);
    auto product = Content::Get<ChainOfOffersPurchaseConfig>("BoxForALittle");
    // Taken while the first run is active, because the purpose ties a payment to its run. The one
    // fetched later from the same product belongs to the new run.
    std::string purpose = product->Purpose();
    Pass(47);
    RunFrames(2);
    EXPECT_TRUE(Running());
    // 47 hours plus 1.1 makes 48.1, so the chain lives through the first shift and is over after
    // the second.
    Pass(1.1);
    RunFrames(2);
    EXPECT_FALSE(Running());

    SaveWith(0);
    webTime += std::chrono::hours(24 * 15);
    Play();  // begun anew
    OpenUpTo(7);
    int gems = Gems();
    // The late payment brings its 280 gems but leaves the new run at box 7. Only the payment made
    // for this run moves it to 8, and one without a purpose again brings goods alone: three times
    // 280 in all.
    EXPECT_TRUE(product->TryApplyPurchase(purpose));
    EXPECT_EQ(Gems(), gems + 280);
    EXPECT_EQ(Running()->CurrentBlockIndex(), 7);
    EXPECT_TRUE(product->TryApplyPurchase(product->Purpose()));
    EXPECT_EQ(Running()->CurrentBlockIndex(), 8);
    EXPECT_TRUE(product->TryApplyPurchase(""));  // what it was for is lost
    EXPECT_EQ(Gems(), gems + 3 * 280);
}

TEST_F(ChainOfOffersTest, APaidBoxMovesItsChainOnAlsoWhileThePlayerIsElsewhere) {
    Play();
    OpenUpTo(7);
    // The order is taken while the chain is loaded and must work without it: delivery after Unload
    // has to leave its progress where Load finds it.
    BoxOrder paid = Running()->Order(7);
    int gems = Gems();
    Ref<ChainOfOffersController> chains = ChainOfOffersController::Current();
    chains->Unload();
    paid.Deliver();
    EXPECT_EQ(Gems(), gems + 280);
    chains->Load();
    ASSERT_TRUE(Running());
    EXPECT_EQ(Running()->CurrentBlockIndex(), 8);
    paid.Deliver();  // another payment for it: its goods, and no other box
    EXPECT_EQ(Gems(), gems + 2 * 280);
    EXPECT_EQ(Running()->CurrentBlockIndex(), 8);
}

TEST_F(ChainOfOffersTest, ComesEverySecondWeekAndGoesOnInEveryHospital) {
    Play();
    OpenUpTo(2);
    KnowAllLessons();
    Game::GetCenter(CenterType::Center2)->TryUnlock();
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center2; }));
    ASSERT_TRUE(Running());
    EXPECT_EQ(Running()->CurrentBlockIndex(), 2);
    EXPECT_GT(PatronPercentReward().Amount(), 0);
    SaveWith(0);
    // The days add up: after 3 and 13 the chain rests, after 15 it runs again. Each round saves
    // before the clock moves on.
    for (auto [days, runs] : {std::pair(3, false), {10, false}, {2, true}}) {
        webTime += std::chrono::hours(24 * days);
        Start();
        ASSERT_TRUE(EntersGame());
        LookIntoRoom();
        EXPECT_EQ(bool(Running()), runs) << days;
        SaveWith(0);
    }
    // The new run starts from the first box, not from box 2 where the earlier one stopped.
    EXPECT_EQ(Running()->CurrentBlockIndex(), 0);
}

TEST_F(ChainOfOffersTest, EndsAtTheHourThatItNames) {
    webTime = Date(2024, 1, 1, 14, 25, 10);  // a Monday
    Start();
    ASSERT_TRUE(EntersGame());
    auto hoursOf = [](const OfferCompletion& completion) { return completion.GetDurationInSeconds() / 3600; };
    DayOfWeekCompletion monday, tuesday;
    monday.day = DayOfWeek::Monday;
    tuesday.day = DayOfWeek::Tuesday;
    // A weekday that is today means the one a week later. Only the hour is subtracted, not the 25
    // minutes, so 14:25 counts as 14: 168 - 14 = 154 hours, and 10 until Tuesday.
    EXPECT_EQ(hoursOf(monday), 7 * 24 - 14);
    EXPECT_EQ(hoursOf(tuesday), 24 - 14);
    DateCompletion newYear, tomorrow;
    tomorrow.day = 2;
    // Dates do count the minutes: 14:25 is 14.42 hours. The first of January has already begun, so
    // the next one is 366 days away in this leap year.
    EXPECT_NEAR(hoursOf(tomorrow), 24 - 14.42, 0.1);
    EXPECT_NEAR(hoursOf(newYear), 366 * 24 - 14.42, 0.1);
}

// Also what no chain of today asks for.
TEST_F(ChainOfOffersTest, BeginsWhenItsDesignerWants) {
    Play();
    auto screen = Make<OnUiElementTrigger>();
    screen->uiElementType = UiElementType::ModuleBuiltGeneric;
    auto reward = Make<RewardTakenTrigger>(), contract = Make<RewardTakenTrigger>();
    contract->isContract = true;
    contract->contractIndex = 1;
    auto lesson = Make<ScenarioCompleteTrigger>();
    lesson->scenario = AuxiliaryTutorialType::interstitial;
    std::string begun;
    Subscriptions triggers;
    for (auto& [letter, trigger] :
         std::vector<std::pair<char, Ref<OfferTrigger>>>{{'s', screen}, {'r', reward}, {'c', contract}, {'l', lesson}})
        triggers += trigger->Trigger().Subscribe([&begun, letter] { begun += letter; });
    for (int time = 0; time < 2; time++) LookIntoRoom();
    EXPECT_EQ(begun, "s");
    // Contract 0 satisfies only the general reward trigger, contract 1 also the one with that
    // index: "r", then "rc".
    for (int number : {0, 1}) App::MessageBroker.Publish(RewardTakenMessage::Contract(CenterType::Center1, number));
    EXPECT_EQ(begun, "srrc");
    // The first scenario is not the one asked for and must add nothing; the second adds the "l".
    for (auto type : {AuxiliaryTutorialType::new_game_final, AuxiliaryTutorialType::interstitial})
        Game::MessageBroker.Publish(ScenarioCompletedMessage{ScenarioInfo::OneShot(type)});
    EXPECT_EQ(begun, "srrcl");

    TargetCenterCondition first, second;
    second.centerNumber = 2;
    EXPECT_TRUE(first.IsTrue() && !second.IsTrue());
    EXPECT_TRUE(CenterCondition().IsMet());  // quests ask in the same way
    LastShownTimeCondition anHourAgo;
    anHourAgo.config.name = "BoxAfterBox";
    anHourAgo.timeInMinutes = 60;
    Running()->OnShownFirstTime();
    EXPECT_FALSE(anHourAgo.IsTrue());
    // 1.1 hours are 66 minutes, just past the 60 that the condition demands since the offer was
    // shown.
    Pass(1.1);
    RunFrames(1);
    EXPECT_TRUE(anHourAgo.IsTrue());
}

TEST_F(ChainOfOffersTest, GivesLooksUntilAllAreOwned) {
    Play();
    Ref<SkinsMechanicController> skins = ControllerOfGame<SkinsMechanicController>();
    RandomSkinReward look;
    auto gems = Make<GemsReward>();
    gems->amount = 40;
    look.alternativeReward = gems;
    int before = Gems();
    // Every grant must take exactly one look off the list, so none is given twice. As long as some
    // are left, no gems are paid; the grant after the loop falls back to the 40.
    for (size_t left = skins->ObtainableSkins().size(); left > 0; left--) {
        ASSERT_EQ(skins->ObtainableSkins().size(), left);
        look.Grant();
    }
    EXPECT_EQ(Gems(), before);
    look.Grant();
    EXPECT_EQ(Gems(), before + 40);
}

TEST(ChainOfOffersStatusTest, KeepsWhatSavesKnow) {
    // Fixed on purpose: a changed hash would no longer match the names that were stored with the
    // old one.
    EXPECT_EQ(NameHash("abc"), 1099313834);
    EXPECT_EQ(NameHash(""), 371857150);
    for (bool isOver : {false, true}) {  // the only chain that older games knew
        BinaryWriter old({.version = 21300});
        // Fields follow each other without names, so their order and widths must stay as the old
        // version wrote them. The 3 comes back as currentBlockIndex.
        old.Write(int32_t(7), int32_t(3), int32_t(2), false, int32_t(2));
        // The last flag decides the state: a chain that was over is read as purchased and no
        // longer started.
        old.Write(int32_t(5), DateTime(), true, int32_t(7), DateTime(), isOver);
        BinaryReader reader(old.bytes, old.context);
        ChainOfOffersStatus status;
        status.LoadBinary(reader);
        ASSERT_EQ(status.offers.size(), 1);
        const ChainOfferStatus& chain = *status.offers.at(7);
        EXPECT_EQ(chain.currentBlockIndex, 3);
        EXPECT_EQ(chain.started, !isOver);
        EXPECT_EQ(chain.purchased, isOver);
    }
}

TEST(ComplexTriggerTest, AsksForOneOfItsConditionsAtTheMomentOfTheSignal) {
    // A condition that the test switches by hand, read anew whenever it is asked.
    struct When : OfferTriggerCondition {
        bool is = false;
        bool IsTrue() const override { return is; }
    };
    struct Signal : OfferTrigger {
        Subject<> signal;
        Observable<> TriggerImplementation() const override { return signal; }
    };
    auto signal = Make<Signal>(), other = Make<Signal>();
    auto first = Make<When>(), second = Make<When>();
    // A trigger inside a ComplexTrigger is heard without regard to its own conditions, so this
    // signal counts although first is false.
    other->conditions = {first};  // not used
    auto both = Make<GroupCondition>();
    both->conditions = {first, second};
    int heard = 0;
    // The steps of 1, 10 and 100 keep the three listeners apart in one number. Conditions in the
    // list are alternatives, while a GroupCondition needs all of its members.
    Subscription any = ComplexTrigger{{signal, other}, {}}.Trigger().Subscribe([&] { heard++; });
    Subscription either = ComplexTrigger{{signal}, {first, second}}.Trigger().Subscribe([&] { heard += 10; });
    Subscription all = ComplexTrigger{{signal}, {both}}.Trigger().Subscribe([&] { heard += 100; });
    signal->signal.Publish();
    other->signal.Publish();
    EXPECT_EQ(heard, 2);
    second->is = true;
    signal->signal.Publish();
    // Now second is true: the first listener adds 1 and the alternative adds 10 to the earlier 2,
    // but the group still waits for first.
    EXPECT_EQ(heard, 13);
    first->is = true;
    signal->signal.Publish();
    // With both true all three hear the signal: 13 + 1 + 10 + 100 = 124.
    EXPECT_EQ(heard, 124);
}

// It slides to where "Free" was a moment ago.
TEST_F(ChainOfOffersTest, ABoxForGemsAsksFirst) {
    Play();
    OpenUpTo(5);
    // Writes the progress with the gems unchanged, so that the following start continues at box 5
    // with an empty screen.
    SaveWith(Gems());
    Play();  // nothing that was won is shown any more
    RunSeconds(1);
    int gems = Gems();
    Tap("Boxes");
    RunSeconds(1);
    EXPECT_EQ(Find<Label>("280").color, Running()->Config().skin->blockTitle->Color);
    // Quick taps may only bring up the question. The box opens and the 40 gems go after the answer
    // "Spend".
    for (int i = 0; i < 3; i++) Tap(vec2(130, 480));
    RunSeconds(1);
    Keep("ChainAsks");
    EXPECT_EQ(Running()->CurrentBlockIndex(), 5);
    EXPECT_EQ(Gems(), gems);
    Tap("Spend");
    RunSeconds(1);
    EXPECT_EQ(Running()->CurrentBlockIndex(), 6);
    EXPECT_EQ(Gems(), gems - 40);
}
