/*
 * Starts the game many times under a clock that jumps, and checks that timers, offers, events and
 * passes neither grow longer nor get lost. The first test moves the web time at random; the other
 * two empty it and turn the machine's clock instead. What one start leaves to the next goes
 * through SaveWith, so each round saves before the clock moves again. The second test also wipes
 * the save folder before each case, so that its cases don't touch each other.
 */
#include <set>

#include "app/cycle/controller_of_game.h"
#include "app/game_test.h"
#include "collection/free_card.h"
#include "collection/skins.h"
#include "economy/balancy_controller.h"
#include "economy/chain_of_offers.h"
#include "economy/daily_rewards.h"
#include "engine/base/random.h"
#include "engine/system/desktop.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "progression/periodic_quests.h"
#include "progression/skinable_battle_pass.h"
#include "services/cloud_saves.h"
#include "world/center_controller.h"

// A clock may be months ahead or behind at each start. Nobody waits longer for his goods than they say.
TEST_F(GameTest, HoweverTheClockJumpsNobodyWaitsLongerThanItSays) {
    isSeen = false;
    BalancyManager::Service() = {};
    const DateTime today = webTime;
    // The fixed seed repeats the same jumps in each run, so a failure at a given start can be
    // looked at again.
    Random clock(3);
    for (int start = 0; start < 16; start++) {
        Start();
        ASSERT_TRUE(EntersGame());
        if (start == 0) KnowAllLessons();
        RunSeconds(3, 0.5);
        auto expect = [&](const char* what, const Utilities::ITimer* timer, double mostHours) {
            // No timer means that there is nothing to wait for, so it passes. The tolerance below
            // is 0.01 hours, or 36 seconds: a gift with a limit of 16 hours may show up to 57636
            // seconds.
            if (!timer) return;
            double hours = TotalSeconds(timer->TimeLeft()) / 3600;
            EXPECT_LE(hours, mostHours + 0.01) << what << " at start " << start;
        };
        const GameInstanceController& game = *Game::GameInstanceController;
        auto gift = ControllerOfGame<DailyRewardsController>();
        expect("the gift of the day", gift->Timer().Get(), 16);
        expect("the free card", Game::FreeCardMechanic->CooldownTimer().Get(), 4);
        expect("the quests of the day", game.DailyQuests()->Timer().Get(), 24);
        expect("the quests of the week", game.WeeklyQuests()->Timer().Get(), 7 * 24);
        // An inactive pass is left out. The limit is 31 days, or 744 hours, as long as the longest
        // month.
        if (game.BattlePass()->IsActive()) expect("the pass", game.BattlePass()->Timer().Get(), 31 * 24);
        if (auto boxes = ChainOfOffersController::Current()->MainOfferScope()->ActiveOffer().Value())
            expect("the boxes", boxes->Timer().Get(), 48);
        auto looks = ControllerOfGame<SkinsMechanicController>();
        expect("the look on offer", looks->SkinOfferModel()->Timer().Get(), 72);
        expect("the looks in the window", looks->SkinShowcaseModel()->RerollTimer().Get(), 7 * 24);
        for (const Ref<OfferInstance>& offer : BalancyController::Current()->ActiveOffers())
            expect("a live offer", offer->Timer().Get(), 72);
        for (const Weak<BaseEventController>& event : EventHelper::Events())
            expect("an event", event->Timer().Get(), 7 * 24);
        int claims = gift->LastClaimedIndex();
        // Two claims in a row may move the index by one at most. It may also stay where it is, as
        // the gift need not be ready after a jump back.
        gift->Claim();
        gift->Claim();
        EXPECT_LE(gift->LastClaimedIndex(), claims + 1);
        Game::FreeCardMechanic->ClaimCard();
        SaveWith(Gems());
        // Each jump is measured from the first day and not from the last jump, so the clock stays
        // within about 60 days of it. Two neighbouring starts can still lie nearly 120 days apart.
        webTime = today + std::chrono::hours(clock.Int(-60 * 24, 60 * 24));
    }
}

// Only the machine tells the time, and for one start it is wrong.
TEST_F(GameTest, AClockThatIsWrongForOneStartTakesNothing) {
    using std::chrono::days, std::chrono::hours;
    isSeen = false;
    timeSettings->sources = {TimeSyncSource::HTTP, TimeSyncSource::Local};
    const DateTime friday = Date(2024, 1, 5, 8), winter = Date(2027, 12, 3, 8);  // the event has just begun
    CloudSavesManager::Service().signingIn.works = false;
    webTime = {};
    // All turns of the clock are offsets from this one reading, so it must be taken before the
    // first turn.
    const DateTime now = MachineTime();
    auto event = [] { return EventHelper::GetEventController(CenterType::Event1); };
    auto startAt = [&](DateTime time) {
        TurnMachineClock(time - now);
        Start();
        ASSERT_TRUE(EntersGame());
    };
    // The errors are chosen against the lengths of things: four days outlast the event, which has
    // less than three left, and 32 days outlast a monthly pass. From 5 January 2024 they lead to 9
    // January and 6 February.
    for (auto [webDay, wrong] : {std::pair(friday, days(365)),
                                 {friday, days(32)},
                                 {friday, days(4)},
                                 {friday, -days(32)},
                                 {friday, -days(365)},
                                 {winter, days(365)}}) {
        SCOPED_TRACE(wrong / days(1));
        std::filesystem::remove_all(SavePath().parent_path());
        // The last start of the case before had a network, so its time must be taken away again.
        webTime = {};
        startAt(webDay);
        KnowAllLessons();
        RunSeconds(1, 0.1);
        auto pass = [] { return Game::GameInstanceController->BattlePass(); };
        pass()->UnlockPremium();
        // Measured before the clock goes wrong. It is the upper bound for all later starts, since
        // a pass may lose time but not win any.
        const TimeSpan passLeft = pass()->Timer()->TimeLeft();
        event()->TravelToEventCenter();
        ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Event1; }));
        RunSeconds(1, 0.1);
        auto chain = [&] { return event()->ChainOfOffersController()->MainOfferScope()->ActiveOffer().Value(); };
        // Taking block 0 moves the chain on to block 1. Each later start looks for that 1, to see
        // that neither the progress nor the chain was lost.
        ASSERT_TRUE(chain() && chain()->TryBuy(0));
        ControllerOfGame<DailyRewardsController>()->Claim();
        // Counted after the first claim. The four starts below each claim again, yet may add only
        // one gift together, as just two hours really pass.
        const int gifts = ControllerOfGame<DailyRewardsController>()->LastClaimedIndex();
        SaveWith(50);

        int start = 0;
        // With an error of 365 days on 5 January 2024, the four starts see 4 January 2025 at 8, 5
        // January 2024 at 9, 4 January 2025 at 9 and 5 January 2024 at 10. Only the last has the
        // network's time.
        for (auto [time, hasNetwork] : {std::pair(webDay + wrong, false),
                                        {webDay + hours(1), false},
                                        {webDay + wrong + hours(1), false},
                                        {webDay + hours(2), true}}) {
            SCOPED_TRACE(start++);
            webTime = hasNetwork ? time : DateTime{};
            // A fatal assertion inside the lambda leaves only the lambda. This one carries the
            // failure on and ends the test.
            ASSERT_NO_FATAL_FAILURE(startAt(time));
            RunSeconds(2, 0.5);
            EXPECT_TRUE(pass()->IsActive() && pass()->HasPremium().Value());
            EXPECT_GT(pass()->Timer()->TimeLeft(), days(1));
            EXPECT_LE(pass()->Timer()->TimeLeft(), passLeft);
            EXPECT_EQ(event()->Status().Value(), EventStatus::Active);
            // Between 48 and 71 hours must be left at each start, also at those with the wrong
            // time: such a clock may neither end the event nor give time back.
            EXPECT_GT(event()->TimeLeft(), days(2));
            EXPECT_LE(event()->TimeLeft(), days(3) - hours(1)) << "an hour of it was over";
            ASSERT_TRUE(chain());
            EXPECT_EQ(chain()->CurrentBlockIndex(), 1);
            ControllerOfGame<DailyRewardsController>()->Claim();
            SaveWith(50);
        }
        EXPECT_LE(ControllerOfGame<DailyRewardsController>()->LastClaimedIndex(), gifts + 1) << "forth, back and forth";
    }
}

// Ten minutes a day without any: the clock is right each time, and all that has its time comes and goes.
TEST_F(GameTest, WhoNeverHasANetworkSeesAllEventsPassesAndBoxes) {
    using std::chrono::days;
    isSeen = false;
    timeSettings->sources = {TimeSyncSource::HTTP, TimeSyncSource::Local};
    CloudSavesManager::Service().signingIn.works = false;
    webTime = {};
    const DateTime now = MachineTime();
    // Sets keep equal times once, so a pass or a box seen on many days counts as one.
    std::set<DateTime> passes, boxes;
    for (int day = 0; day < 60; day++) {
        // The 60 days run from 20 December 2023 to 17 February 2024. They touch three months,
        // which agrees with the three passes expected below, and hold eight full weeks, the least
        // number of completions asked of each event.
        TurnMachineClock(Date(2023, 12, 20, 8) + days(day) - now);
        Start();
        ASSERT_TRUE(EntersGame());
        if (day == 0) KnowAllLessons();
        RunSeconds(1, 0.5);
        for (const Weak<BaseEventController>& event : EventHelper::Events()) {
            event->OnUserCompletedEvent();
            // Nobody presses the start button here, so an event that is ready is set to Active by
            // hand and can be completed on a later day.
            if (event->Status().Value() == EventStatus::ReadyToStart) event->ApplyStatus(EventStatus::Active);
        }
        LookIntoRoom();
        passes.insert(Game::GameInstanceController->BattlePass()->Begun());
        if (auto chain = ChainOfOffersController::Current()->MainOfferScope()->ActiveOffer().Value())
            boxes.insert(chain->FinishTime());  // of the last one
        SaveWith(50);
    }
    for (const Weak<BaseEventController>& event : EventHelper::Events())
        EXPECT_GE(event->Statistics().eventsCompleted, 8);
    EXPECT_EQ(passes.size(), 3u);
    EXPECT_EQ(boxes.size(), 5u) << "one in two weeks";
}
