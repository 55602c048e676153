/*
 * Runs a weekend event through its life in the running game: planned, open, entered, over, paid
 * and planned again. The fixture starts the game at a chosen time, moves the server clock and
 * brings the player to the event and home, while the tests compare status, gems, claimed rewards
 * and the entities in the event's own dimension. Time reaches the event either by a restart
 * through Play or by a shift through TurnTo. Gems still due must be counted before completion,
 * which resets the claimed index and empties the dimension.
 */
#include "agents/outbreak.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_state.h"
#include "app/game_messages.h"
#include "app/game_test.h"
#include "app/saves/save_files.h"
#include "app/time/server_time.h"
#include "collection/card_collection.h"
#include "collection/skins.h"
#include "collection/value_cards.h"
#include "core/ecs/entity_bindings.h"
#include "economy/chain_of_offers.h"
#include "economy/income.h"
#include "economy/money.h"
#include "economy/offer_carousel.h"
#include "economy/products.h"
#include "economy/store_show_context.h"
#include "events/event_1.h"
#include "events/event_helper.h"
#include "events/events_availability.h"
#include "modules/cell.h"
#include "modules/labor_tool.h"
#include "modules/module_components.h"
#include "modules/resource_modules.h"
#include "modules/sector.h"
#include "patients/patient.h"
#include "patients/patient_generator.h"
#include "patients/patients_community.h"
#include "progression/tutorial_helper.h"
#include "services/cloud_saves.h"
#include "services/content_catalog.h"
#include "store_screens/purchase_panels.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

using enum EventStatus;
using std::chrono::days;
using std::chrono::hours;
using std::chrono::minutes;

namespace {

const DateTime friday = Date(2024, 1, 5, 7), monday = Date(2024, 1, 8, 7);  // it opens, and closes

class EventsTest : public GameTest {
protected:
    EventsTest() : GameTest({480, 800}) { isSeen = false; }

    // webTime is set before Start, so the game wakes at that moment. A second Play in a test
    // stands for a restart, which goes on from the save put in place before it.
    bool Play(DateTime at) {
        webTime = at;
        Start();
        ContentCatalog::Service().bytesPerFrame = 1000000;
        return EntersGame();
    }
    static BaseEventController& Event() { return *EventHelper::GetEventController(CenterType::Event1); }
    static EventStatus Status() { return Event().Status().Value(); }
    // On the road, reached and not yet taken.
    static int GemsWaiting() {
        int gems = 0;
        const std::vector<EventGoal>& goals = Event().Settings().goals;
        // The index is -1 while nothing is taken, so the walk starts at goal 0; after one claim it
        // starts at goal 1. Reaching a goal's number exactly is enough. The event's center must
        // exist here, so call this after entering and before completion.
        for (size_t i = size_t(Event().LastClaimedRewardIndex() + 1); i < goals.size(); i++)
            if (goals[i].cured <= Event().EventCenter()->Cured().Value()) gems += goals[i].reward.gems;
        return gems;
    }
    static Dimension& Place() { return *Game::GameState->Get(DimensionName::Event1); }
    static bool IsAt(CenterType center) { return IsInGame() && Game::CurrentCenter->CenterType() == center; }
    void TurnTo(DateTime to) {
        // The shift adds to earlier ones, so the difference from now is passed; a target in the
        // past turns the clock back. Two frames let the event notice before its status is read.
        App::ServerTimeController->AddCheatTimeShift(to - App::Time());
        RunFrames(2);
    }
    bool Travel() {
        Event().TravelToEventCenter();
        return RunUntil([] { return IsAt(CenterType::Event1); });
    }
    bool GoHome() {
        App::GameCycleController->SwitchToCenter(CenterType::Center1, true);
        return RunUntil([] { return IsAt(CenterType::Center1); });
    }
};

}  // namespace

TEST_F(EventsTest, ComesEveryWeekFromFridayToMonday) {
    ASSERT_TRUE(Play(Date(2024, 1, 1, 12)));
    auto plan = [](DateTime now) {
        App::ServerTimeController->AddCheatTimeShift(now - App::Time());
        Event().ApplyStatus(Finished);
    };
    DateTime first = Date(2021, 10, 25, 7);  // the end of the very first
    plan(first);
    // The closing moment belongs to the next week: on Monday 25 October at 07:00 instance 1 is
    // planned for Friday the 29th. One second earlier instance 0 is still open.
    EXPECT_EQ(Status(), Scheduled);
    EXPECT_EQ(Event().InstanceStatus()->startTime, Date(2021, 10, 29, 7));
    EXPECT_EQ(Event().InstanceStatus()->finishTime, Date(2021, 11, 1, 7));
    EXPECT_EQ(Event().Statistics().eventAbsoluteIndex, 1);
    plan(first - std::chrono::seconds(1));
    EXPECT_EQ(Status(), ReadyToStart);
    EXPECT_EQ(Event().Statistics().eventAbsoluteIndex, 0);

    plan(friday + hours(1));
    EXPECT_EQ(Status(), ReadyToStart);
    // Friday 08:00 becomes Wednesday 08:00. An event that was ready but not yet entered has to
    // return to Scheduled, with 1 day and 23 hours to go.
    App::ServerTimeController->AddCheatTimeShift(-days(2));  // the clock was ahead
    EventHelper::ResolveEventStatus();
    EventHelper::ApplyEventState();
    EXPECT_EQ(Status(), Scheduled);
    EXPECT_LE(Event().TimeLeft(), days(2));

    const Event_1SettingsComponent& settings = Event().Settings();
    // Winter lasts from 19 December through 7 January, both included, so the choice has to work
    // across the new year. The index stays 7; the date alone moves it from cards[2] to
    // christmasCards[1].
    for (auto [day, isWinter] : {std::pair(Date(2023, 12, 18), false),
                                 {Date(2023, 12, 19), true},
                                 {Date(2024, 1, 7), true},
                                 {Date(2024, 1, 8), false}})
        EXPECT_EQ(settings.GetRewardCard(day, 7), isWinter ? settings.christmasCards[1] : settings.cards[2]);
}

// Announced, open, travelled to, left, over, paid, and so on for ten weeks.
TEST_F(EventsTest, LeavesNothingBehind) {
    ASSERT_TRUE(Play(friday - days(1)));
    KnowAllLessons();
    // It asks whichever center is current, so the values compare only at home: once before the
    // rounds, then after each return.
    auto income = [] {  // rewards bring any card, also the one that raises it
        return Game::CurrentCenter->IncomeAndExpensesController()->CenterSubsidy() /
               Game::Cards->GetCard<ValueCard>(CardId::GovernmentSupport)->Factor();
    };
    const float before = income();
    for (int week = 0; week < 10; week++) {
        EXPECT_EQ(Status(), Scheduled);
        EXPECT_FALSE(Event().IsActive());
        TurnTo(friday + days(7 * week) + hours(1));
        EXPECT_EQ(Status(), ReadyToStart);
        EXPECT_TRUE(EventHelper::IsAnyEventActive());
        ASSERT_TRUE(Travel());
        EXPECT_EQ(Status(), Active);
        EXPECT_EQ(ChainOfOffersController::Current(), Event().ChainOfOffersController());
        EXPECT_TRUE(ChainOfOffersController::Current()->MainOfferScope()->ActiveOffer().Value()) << week;
        Game::CurrentCenter->Sectors().front()->PatientsCommunity()->AddCured(40 + week);
        Event().ClaimNextReward(true);
        // In odd weeks he is still inside when the event ends, and completion has to bring him
        // home.
        bool staysThere = week % 2;
        if (!staysThere) ASSERT_TRUE(GoHome());

        TurnTo(monday + days(7 * week) + hours(1));
        EXPECT_EQ(Status(), WaitingForComplete);
        int gems = Gems() + GemsWaiting();
        Event().OnUserCompletedEvent();
        EXPECT_EQ(Gems(), gems) << "what was taken before is not given again";
        ASSERT_TRUE(RunUntil([] { return IsAt(CenterType::Center1); }));
        EXPECT_EQ(ChainOfOffersController::Current(), ControllerOfGame<ChainOfOffersController>());
        EXPECT_EQ(Event().Statistics().eventsCompleted, week + 1);
        EXPECT_GE(Event().Statistics().lastCured, 40 + week);
        EXPECT_EQ(Event().LastClaimedRewardIndex(), -1);
        EXPECT_TRUE(Place().GetAllEntities().empty());
        EXPECT_TRUE(Place().Bindings()->presenters.empty());
        EXPECT_FLOAT_EQ(income(), before);
    }
}

TEST_F(EventsTest, GoesOnFromEverySaveAtAnyTime) {
    constexpr auto overwrite = std::filesystem::copy_options::overwrite_existing;
    CloudSavesManager::Service().opening.works = false;
    ASSERT_TRUE(Play(friday + hours(1)));
    KnowAllLessons();
    ASSERT_TRUE(Travel());
    Game::CurrentCenter->Sectors().front()->PatientsCommunity()->AddCured(20);
    Event().ClaimNextReward(true);
    ASSERT_EQ(Event().LastClaimedRewardIndex(), 0);
    SaveWith(Gems());
    // The copy named inside holds the event entered, 20 cured and reward 0 taken; it leads each
    // round back to that point. The copy named kept has one status written into it and is put back
    // before each start, so no run sees what the one before it wrote.
    std::filesystem::copy_file(SavePath(), SavePath("inside"), overwrite);
    for (EventStatus status : {None, Scheduled, ReadyToStart, Active, WaitingForComplete, Finished}) {
        SCOPED_TRACE(NameOf(status));
        // This leans on the order of the enum: before Active there is no event to go on with, so
        // it is cleared first. Finished is instead written over a live event, whose entities and
        // claim the loading has to clear.
        if (status < Active) {
            ASSERT_TRUE(GoHome());
            Event().ApplyStatus(Finished);
        }
        Event().InstanceStatus()->eventStatus = status;
        SaveWith(Gems());
        std::filesystem::copy_file(SavePath(), SavePath("kept"), overwrite);
        // From Friday 08:00 these lead to an hour later, still open; to Monday 08:00, closed for
        // an hour; to a Friday five weeks on, when another instance is open; and back to 26
        // December. An event in play goes on in the last case too, as -10 days is less than 2.
        for (TimeSpan later : std::initializer_list<TimeSpan>{hours(1), days(3), days(35), days(-10)}) {
            SCOPED_TRACE(TotalSeconds(later) / 3600);
            std::filesystem::copy_file(SavePath("kept"), SavePath(), overwrite);
            ASSERT_TRUE(Play(friday + hours(1) + later));
            bool isOpen = status == Active && later < days(2);
            EXPECT_EQ(IsAt(CenterType::Event1), isOpen);
            EXPECT_EQ(Status() == Active, isOpen);
            // Monday 07:00 to Friday 07:00 is four days, the longest wait. After the jump back the
            // old closing time is 12 days and 23 hours away, so the dates can't be kept as they
            // were.
            EXPECT_LE(Event().TimeLeft(), days(4));
            bool isKept = status == Active || status == WaitingForComplete;  // what was claimed stays claimed
            EXPECT_EQ(Event().LastClaimedRewardIndex(), isKept ? 0 : -1);
            EXPECT_EQ(Place().GetAllEntities().empty(), !isKept);
        }
        std::filesystem::copy_file(SavePath("inside"), SavePath(), overwrite);
        ASSERT_TRUE(Play(friday + hours(1)));
    }
}

// Four cells, calm patients; 36 hours of the hospital are 18 minutes of ours. One was well already when he left.
TEST_F(EventsTest, CountsWhoIsCuredBetweenTheLastVisitAndTheEnd) {
    ASSERT_TRUE(Play(friday + hours(1)));
    KnowAllLessons();
    ASSERT_TRUE(Travel());
    Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->SpawnSettledDownPatient(false).Forget();
    RunFrames(2);
    Game::CurrentCenter->Sectors().front()->PatientsCommunity()->Patients().at(0)->PatientStatus().isCured = true;
    ASSERT_TRUE(GoHome());
    int cells = 4;
    for (const Ref<Entity>& cell : Place().GetEntitiesByType(CellController::ClassAlias))
        cell->GetComponent<ModuleStateComponent>()->moduleState =
            cells-- > 0 ? ModuleState::Built : ModuleState::Available;
    if (auto temper = Place().GetEntitiesByType(SectorController::ClassAlias)[0]->GetComponent<OutbreakSectorStatus>())
        temper->aggression = 0;

    EventInstanceComponent& instance = *Event().InstanceStatus();
    // Stages one absence: the center's clock is put to the last visit and the flag that marks the
    // counting as done is cleared. Cured grows from call to call, so the difference is returned.
    auto curedWhenGone = [&](TimeSpan beforeTheEnd) {
        CenterController& hospital = *Event().EventCenter();
        hospital.Entity().GetComponent<DateTimeComponent>()->dateTime = instance.finishTime - beforeTheEnd;
        hospital.Entity().GetComponent<TimeSpanComponent>()->timeSpan = {};
        instance.lastCuredSimulated = false;
        int before = hospital.Cured().Value();
        Event().ApplyStatus(WaitingForComplete);
        Event().ApplyStatus(WaitingForComplete);  // another load adds nothing
        return hospital.Cured().Value() - before;
    };
    // One was well already and half an hour brings 10 more. Five hours bring 1 + 20, the work of a
    // single hour. With the wheel it is 1 + 3 * 20 = 61, doubled to 122.
    EXPECT_EQ(curedWhenGone(minutes(30)), 11);
    EXPECT_EQ(curedWhenGone(hours(5)), 21);  // an hour is paid
    // The last visit lies after the end, so there is nothing to simulate and even the one already
    // well isn't added.
    EXPECT_EQ(curedWhenGone(-hours(1)), 0);  // he saw the end
    Event().WeGotTheWheel(1);
    EXPECT_EQ(curedWhenGone(hours(5)), 122);  // three hours, and each counts for two
}

TEST_F(EventsTest, TheWheelMakesEverythingMore) {
    ASSERT_TRUE(Play(friday + hours(1)));
    KnowAllLessons();
    ASSERT_TRUE(Travel());
    PatientsCommunity& patients = *Game::CurrentCenter->Sectors().front()->PatientsCommunity();
    auto shardsFor = [](int shards) {
        int before = Game::Cards->GetCard(Event().RewardCard())->Shards();
        EventReward{.rewardType = EventRewardType::Shards, .shards = shards}.Claim(Event(), true);
        return Game::Cards->GetCard(Event().RewardCard())->Shards() - before;
    };
    float income = Game::CurrentCenter->IncomeAndExpensesController()->CenterSubsidy();
    patients.AddCured(3);
    EXPECT_EQ(Game::CurrentCenter->Cured().Value(), 3);
    EXPECT_EQ(shardsFor(10), 10);
    EXPECT_EQ(Game::CurrentCenter->OfflineController()->OfflineHoursLimit(), 1);

    // From here 3 cured count as 6, which makes 3 + 6 = 9. Ten shards become 11, a tenth more, but
    // 5 stay 5, which fits 5.5 being cut down.
    Event().WeGotTheWheel(1);
    patients.AddCured(3);
    EXPECT_EQ(Game::CurrentCenter->Cured().Value(), 9);  // the first ones stay worth one
    EXPECT_EQ(shardsFor(10), 11);
    EXPECT_EQ(shardsFor(5), 5);
    EXPECT_EQ(Game::CurrentCenter->IncomeAndExpensesController()->CenterSubsidy(), income * 1.5f);
    EXPECT_EQ(Game::CurrentCenter->OfflineController()->OfflineHoursLimit(), 3);

    // A look comes once; who has it gets its gems.
    EventReward look{.rewardType = EventRewardType::Skin, .gems = 40, .skinId = StaffSkin::Janitor_E1};
    int gems = Gems();
    look.Claim(Event(), true);
    EXPECT_EQ(Gems(), gems);
    EXPECT_TRUE(Event().IsSkinUnlockedInCurrentInstance(StaffSkin::Janitor_E1));
    look.Claim(Event(), true);
    EXPECT_EQ(Gems(), gems + 40);
}

TEST_F(EventsTest, BringsItsBoxesEachTimeAndSellsItsChestWhileItIsOpen) {
    ASSERT_TRUE(Play(friday));
    KnowAllLessons();
    // -1 means that the store isn't shown. The 0 expected after closing time therefore says that
    // the store is still there and only the chest has left it.
    auto chests = [] {
        Weak<UIElement> store = UiManager::Instance()->GetActiveUiElement(UiElementType::Store);
        return store ? int(store->Owner().Below<Event_1ChestPurchasePanel>(false).size()) : -1;
    };
    for (int week = 0; week < 2; week++) {
        SCOPED_TRACE(week);
        TurnTo(friday + days(7 * week) + hours(1));
        ASSERT_TRUE(Travel());
        Ref<ChainOfOffersScope> boxes = ChainOfOffersController::Current()->MainOfferScope();
        EXPECT_TRUE(boxes->ActiveOffer().Value());
        UiManager::Instance()->ShowUiElement(UiElementType::Store, StoreShowContext::Tab(StoreTab::Chests));
        RunSeconds(0.5);
        EXPECT_EQ(chests(), 1);
        Tap("Skips");  // locked here
        EXPECT_FALSE(Sees("Night hours, at once"));
        TurnTo(monday + days(7 * week) + hours(1));
        EXPECT_EQ(chests(), 0);
        EXPECT_FALSE(boxes->ActiveOffer().Value());
        Event().OnUserCompletedEvent();
        ASSERT_TRUE(RunUntil([] { return IsAt(CenterType::Center1); }));
    }
}

// He hasn't answered the last screen of the first when the second opens.
TEST_F(EventsTest, OneMayWaitWhileThePlayerIsInTheOther) {
    ASSERT_TRUE(Play(friday));
    KnowAllLessons();
    TurnTo(friday + hours(1));
    ASSERT_TRUE(Travel());
    Event().EventCenter()->AddCuredPoints(40);
    ASSERT_TRUE(GoHome());
    TurnTo(monday + hours(13));
    EXPECT_EQ(Status(), WaitingForComplete);
    BaseEventController& other = *EventHelper::GetEventController(CenterType::Event2);
    other.TravelToEventCenter();
    ASSERT_TRUE(RunUntil([] { return IsAt(CenterType::Event2); }));
    RunSeconds(1);
    int gems = Gems() + GemsWaiting();
    // Completion pays and clears the first event but must leave him where he is, since he stands
    // in another one. The save and restart below have to find him there too.
    Event().OnUserCompletedEvent();
    RunSeconds(1);
    EXPECT_EQ(Gems(), gems);
    EXPECT_EQ(Status(), Scheduled);
    EXPECT_TRUE(IsAt(CenterType::Event2));
    EXPECT_TRUE(Place().GetAllEntities().empty());
    EXPECT_EQ(other.Status().Value(), Active);
    SaveWith(Gems());
    ASSERT_TRUE(Play(monday + hours(14)));
    EXPECT_TRUE(IsAt(CenterType::Event2));
}

TEST_F(EventsTest, StandsAmongTheHospitals) {
    isSeen = true;
    // Thirty hours are 1d 06h, but open() lets 1.5 seconds pass before anyone looks. What is left
    // is just under that, and the minutes are dropped: 1d 05h.
    ASSERT_TRUE(Play(friday - hours(30)));
    KnowAllLessons();
    auto open = [this](std::string_view picture) {
        UiManager::Instance()->ShowUiElement(UiElementType::Relocation);
        RunSeconds(1.5);
        Keep(std::string(picture));
    };
    open("Event planned");
    EXPECT_TRUE(Sees("Rusty Wastelands") && Sees("Dark Mesa"));
    EXPECT_TRUE(Sees("Opens in"));
    EXPECT_TRUE(Sees("1d 05h"));
    TurnTo(friday + hours(1));  // while he looks
    RunSeconds(1);
    Keep("Event open");
    EXPECT_TRUE(Sees("Closes in"));
    // A point in the 480 by 800 window, where the way into the open event has to lie. It must move
    // with the layout; the wait that follows tells whether it was hit.
    Tap(vec2(393, 615));
    ASSERT_TRUE(RunUntil([] { return IsAt(CenterType::Event1); }));
    RunSeconds(1);
    open("Event from inside");
    EXPECT_TRUE(Sees("You are here"));
    Back();
    ASSERT_TRUE(GoHome());
    RunSeconds(1);
    open("Event from outside");
    EXPECT_TRUE(Sees("Travel"));
}

// For an hour, and a thirtieth of what they do by day.
TEST_F(EventsTest, WhoeverFetchesWaterGoesOnWhileThePlayerIsAway) {
    ASSERT_TRUE(Play(friday + hours(1)));
    KnowAllLessons();
    ASSERT_TRUE(Travel());
    Game::MoneyController->AddMoney(1e6f);
    auto water = [] { return Game::CurrentCenter->Water(); };
    for (const Weak<IFacility>& facility : water()->Facilities())
        if (auto* tool = dynamic_cast<LaborToolFacility*>(facility.Get()); tool && !tool->IsBuilt()) {
            tool->Upgrade(true).Forget();
            RunFrames(2);
        }
    float anHour = water()->Productivity();
    // Above 30 an hour the gain is at least 1. With 29 it would be cut to 0, and the last check
    // would hold without any work done.
    ASSERT_GT(anHour, 30);
    int before = water()->Cap().Value();
    SaveWith(Gems());
    // Eight hours pass and one is counted: 120 an hour would give 120 / 30 = 4, not 32.
    ASSERT_TRUE(Play(friday + hours(9)));
    EXPECT_EQ(water()->Cap().Value(), before + int(anHour / 30));
}

// The program is killed so many frames after a tap.
TEST_F(EventsTest, AKillOnTheWayThereOrAtTheEndCostsNothing) {
    CloudSavesManager::Service().opening.works = false;
    for (int frames : {0, 1, 3, 8, 20, 60}) {
        SCOPED_TRACE(frames);
        ASSERT_TRUE(Play(friday + hours(1)));
        // Each round needs its own game, or eventsCompleted would reach 2 in the second. Leaving
        // the old game is awaited first, so that EntersGame can't take it for the new one.
        App::GameCycleController->NewGame(false);
        ASSERT_TRUE(RunUntil([] { return !IsInGame(); }));
        ASSERT_TRUE(EntersGame());
        KnowAllLessons();
        Event().TravelToEventCenter();
        RunFrames(frames, 0.05);

        ASSERT_TRUE(Play(friday + hours(2)));
        if (!IsAt(CenterType::Event1)) ASSERT_TRUE(Travel());
        Game::CurrentCenter->Sectors().front()->PatientsCommunity()->AddCured(20);
        TurnTo(monday + hours(1));
        int gems = Gems() + GemsWaiting();
        Event().OnUserCompletedEvent();
        RunFrames(frames, 0.05);

        // Nobody answers the last screen after this start, so the completion itself must have
        // outlived the kill, at 0 frames too, and be paid and counted once.
        ASSERT_TRUE(Play(monday + hours(2)));
        EXPECT_TRUE(IsAt(CenterType::Center1));
        EXPECT_EQ(Gems(), gems);
        EXPECT_EQ(Event().Statistics().eventsCompleted, 1);
        EXPECT_EQ(Status(), Scheduled);
        EXPECT_TRUE(Place().GetAllEntities().empty());
    }
}

TEST_F(EventsTest, AJourneyThatIsRefusedBeginsNothing) {
    ASSERT_TRUE(Play(friday + hours(1)));
    KnowAllLessons();
    auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>();
    RunUntil([] { return Game::CurrentCenter->Sectors().front()->PatientsCommunity()->Patients().size() > 2; }, 600);
    ASSERT_TRUE(outbreaks->TryStartOutbreak(*Game::CurrentCenter->Sectors().front(), true));
    // A refusal during an outbreak must come before anything is made: the event has no center yet
    // and can still be started later.
    Event().TravelToEventCenter();
    RunSeconds(1);
    EXPECT_EQ(Status(), ReadyToStart);
    EXPECT_FALSE(Event().EventCenter());
    EXPECT_FALSE(Event().Statistics().everLoaded);

    ASSERT_TRUE(RunUntil([] { return !OutbreakController::IsOutbreakHere(); }, 120));
    Event().TravelToEventCenter();
    Event().TravelToEventCenter();  // a second tap
    ASSERT_TRUE(RunUntil([] { return IsAt(CenterType::Event1); }));
    EXPECT_FALSE(Event().AvailableForTravel());
    EXPECT_EQ(Place().GetEntitiesByType(CenterController::ClassAlias).size(), 1);
}

TEST_F(EventsTest, WhoSeesThemSeesTheirOffers) {
    ASSERT_TRUE(Play(friday + hours(1)));
    KnowAllLessons();
    RunSeconds(1);
    auto sold = [] {
        CarouselOffersController::Offers all =
            ControllerOfGame<CarouselOffersController>()->GetOffersForPlacement(EPlacement{});
        return std::ranges::count_if(all, [](const auto& offer) { return bool(As<ExtraordinaryChestInApp>(offer)); });
    };
    auto known = ControllerOfGame<EventsAvailabilityController>()->Entity().GetComponent<EventsAvailabilityComponent>();
    // Two of the three checks are set by hand, so the contract is the last one missing, and the
    // chest has to appear without a restart once its reward is taken.
    known->playtimeCheck = known->sessionsCheck = true;
    EXPECT_EQ(sold(), 0);
    App::MessageBroker.Publish(RewardTakenMessage::Contract(CenterType::Center2, 1));
    EXPECT_EQ(sold(), 1);
}

TEST_F(EventsTest, NewcomersSeeThemLater) {
    webTime = friday;
    ASSERT_TRUE(Play(friday));
    auto& events = *ControllerOfGame<EventsAvailabilityController>();
    int told = 0;
    Subscription untilKnown = TutorialHelper::OnEventsStuffUnlocked().Subscribe([&] { told++; });
    // Of the three rewards tried below, the contract of the second center counts; a contract of
    // the first and a quest of the second don't.
    auto claim = [&](RewardTakenMessage reward) {
        App::MessageBroker.Publish(reward);
        return events.Entity().GetComponent<EventsAvailabilityComponent>()->contractCheck;
    };
    EXPECT_FALSE(claim(RewardTakenMessage::Contract(CenterType::Center1, 5)));
    EXPECT_FALSE(claim(RewardTakenMessage::Quest(CenterType::Center2, 1, 3, 3)));
    EXPECT_TRUE(claim(RewardTakenMessage::Contract(CenterType::Center2, 1)));
    EXPECT_FALSE(TutorialHelper::IsEventsStuffUnlocked());  // he has only just begun
    // Thirteen hours on it is still the first session, so contract and time don't suffice.
    TurnTo(friday + hours(13));
    events.EvaluateEventsAvailability();
    EXPECT_FALSE(TutorialHelper::IsEventsStuffUnlocked());
    SaveWith(Gems());
    // The look at the top of each turn comes before the start, so it finds events locked after one
    // and after two sessions; the third opens them.
    for (int session : {2, 3}) {
        EXPECT_FALSE(TutorialHelper::IsEventsStuffUnlocked()) << session;
        ASSERT_TRUE(Play(friday + hours(13 + session)));
        SaveWith(Gems());
    }
    EXPECT_TRUE(TutorialHelper::IsEventsStuffUnlocked());
    untilKnown = TutorialHelper::OnEventsStuffUnlocked().Subscribe([&] { told++; });
    EXPECT_EQ(told, 1);
}
