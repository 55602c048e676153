/*
 * Follows the first event, and at the end the second, through their screens: the key in the game
 * view, the road of rewards, the lesson, the chest with the wheel, and the closing of the gates. A
 * test sets webTime if it needs another day, calls Play() to start a game without lessons, and
 * mostly Travel() to enter the event's hospital. From then on it moves the server's clock and adds
 * cured points instead of waiting, taps what a player would tap, and compares gems, status and the
 * visible texts.
 */
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_state.h"
#include "app/cycle/game_view_mode.h"
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "collection/chest_mechanic.h"
#include "collection/skins.h"
#include "core/library/services_registry.h"
#include "economy/interstitial_message.h"
#include "economy/money.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "events/event_helper.h"
#include "events/events_availability.h"
#include "events/garage.h"
#include "events/shuttle_stop.h"
#include "modules/facilities_module.h"
#include "modules/sector.h"
#include "patients/patient.h"
#include "patients/patient_generator.h"
#include "patients/patients_community.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "screens/event_previews.h"
#include "screens/event_road.h"
#include "screens/game_view.h"
#include "services/advertising.h"
#include "services/cloud_saves.h"
#include "start/autopilot.h"
#include "ui/magnet.h"
#include "ui/ui_manager.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

namespace {

class EventScreensTest : public GameTest {
protected:
    explicit EventScreensTest(ivec2 window = {540, 960}) : GameTest(window) { webTime = friday; }
    // Expects webTime to be set before. The event it leaves in the field is the first one; a test
    // about the second has to replace it afterwards.
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        KnowAllLessons();
        event = EventHelper::GetEventController(CenterType::Event1);
        ASSERT_TRUE(event);
    }
    // New players don't.
    static void KnowEvents() {
        // Sets the three checks directly, then shows the game view again so that it takes notice
        // of them.
        auto knows =
            ControllerOfGame<EventsAvailabilityController>()->Entity().GetComponent<EventsAvailabilityComponent>();
        knows->contractCheck = knows->playtimeCheck = knows->sessionsCheck = true;
        UiManager::Instance()->ShowUiElement(UiElementType::GameView, GameViewMode::Default);
    }
    // Into the event's hospital, by the way that the player takes.
    void Travel() {
        UiManager::Instance()->ShowUiElement(UiElementType::Event1, CenterType::Event1);
        RunSeconds(0.7);
        Tap("Travel");
        ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Event1; }));
        Tutorial::Instance->Reset();  // no lesson comes while hours pass
        RunSeconds(0.5);
    }
    // Moves the server's clock, so 0.2 hours are a jump of 720 seconds, then runs a moment for
    // screens and status to follow.
    void Pass(double hours) {
        App::ServerTimeController->AddCheatTimeShift(Seconds(hours * 3600));
        RunSeconds(1.5, 0.05);
    }
    void Cure(int points) { event->EventCenter()->AddCuredPoints(points); }
    // Null while the screen is not shown, which the tests use to see whether it has closed.
    static Weak<Event_1Screen> Screen() { return UiManager::Instance()->GetActiveUiElement<Event_1Screen>(); }

    static inline const DateTime friday = Date(2024, 1, 5, 12);  // the gates have been open for five hours
    Weak<BaseEventController> event;
};

TEST(EventRoadTest, EachStopIsAsFarFromTheNext) {
    // Three goals at 100, 300 and 600 lie at 0.2, 0.6 and 1 of the road: the stops are 0.4 apart,
    // and the first is half a step from the start.
    std::vector<EventGoal> goals(3);
    goals[0].cured = 100, goals[1].cured = 300, goals[2].cured = 600;
    struct Case {
        int cured;
        float progress;
    };
    // Between two stops the progress is linear: 450 is halfway from 300 to 600, so 0.6 + 0.5 * 0.4
    // = 0.8. Beyond the last goal it stays at 1.
    for (auto [cured, progress] : {Case{0, 0}, {50, 0.1f}, {100, 0.2f}, {300, 0.6f}, {450, 0.8f}, {600, 1}, {9000, 1}})
        EXPECT_FLOAT_EQ(Event_1Roadmap::Progress(goals, cured), progress) << cured;
    // A road without goals has no length to divide by, and must give 0.
    EXPECT_EQ(Event_1Roadmap::Progress({}, 5), 0);
}

TEST_F(EventScreensTest, TheScreenTurnsAtTheHourAndGoesWithTheEvent) {
    webTime = Date(2024, 1, 5, 5);  // two hours before
    Play();
    EXPECT_FALSE(Sees("Wastelands"));  // new players don't know events
    KnowEvents();
    RunSeconds(0.5);
    Keep("EventKeySoon");
    Tap("Wastelands");
    RunSeconds(0.5);
    Keep("EventCloud");
    Back();
    RunSeconds(0.5);
    ASSERT_TRUE(Screen());  // first one sees the card
    RunSeconds(2);
    Keep("EventSoon");
    EXPECT_FALSE(Sees("Travel"));
    // Reaches the opening hour with the screen left open: it has to change by itself, without
    // being shown again.
    Pass(2);
    EXPECT_TRUE(Sees("Travel"));
    Keep("EventOpen");
    // One hour more than the 72 that the gates are open. As nobody took part, the screen closes
    // and has nothing to settle.
    Pass(73);  // nobody went there
    EXPECT_FALSE(Screen());
}

struct WideEventScreensTest : EventScreensTest {
    WideEventScreensTest() : EventScreensTest({1280, 720}) {}
};

TEST_F(WideEventScreensTest, AKeyNamesItsEventForAWhile) {
    Play();
    KnowEvents();
    RunSeconds(1);
    Keep("EventKeyNamed");
    EXPECT_TRUE(Sees("Rusty Wastelands"));
    // The name is there after one second and must be folded away eleven seconds later, while the
    // key itself stays.
    RunSeconds(11);
    Keep("EventKeyFolded");
    EXPECT_FALSE(Sees("Rusty Wastelands"));
}

TEST_F(EventScreensTest, OneClaimTakesTheNextRewardOfTheRoad) {
    Play();
    // Unlocked before the screen is built, so that the tile of this look offers its replacement
    // from the start.
    ControllerOfGame<SkinsMechanicController>()->UnlockSkins({StaffSkin::Janitor_E1}, {}, false);
    Travel();
    UiManager::Instance()->ShowUiElement(UiElementType::Event1, CenterType::Event1);
    RunSeconds(0.7);
    EXPECT_FALSE(Sees("Travel"));
    // These tiles are kept to the end of the test: comparing the list again after the cure shows
    // that the same panels were updated.
    auto tiles = Screen()->Owner().Below<Event_1RewardPanel>(false);
    ASSERT_EQ(tiles.size(), event->Settings().goals.size());
    EXPECT_EQ(tiles[9]->rewardValueText->text, "40");  // gems, for whoever has that look already
    Tap("Claim");                                      // too early
    EXPECT_EQ(event->LastClaimedRewardIndex(), -1);
    const EventGoal& first = event->Settings().goals[0];
    Cure(first.cured);
    RunSeconds(0.1);
    EXPECT_EQ(Screen()->Owner().Below<Event_1RewardPanel>(false), tiles);  // changed, not made anew
    Keep("EventRoadReady");
    int gems = Gems();
    Tap("Claim");
    RunSeconds(0.2);
    Keep("EventRoadClaimed");
    // The first reward brings a message of its own, which has to be closed before the road can be
    // tapped again.
    ASSERT_TRUE(RunUntil([this] { return Sees("They go on without you"); }, 2));
    RunSeconds(0.5);
    Keep("EventFirstReward");
    Tap("OK");
    RunSeconds(0.5);
    // Just the first goal is reached, so this second tap must neither move the index past 0 nor
    // pay the gems again.
    Tap("Claim");
    EXPECT_EQ(event->LastClaimedRewardIndex(), 0);
    EXPECT_EQ(Gems(), gems + first.reward.gems);
    EXPECT_TRUE(tiles[0]->claimedState->Active());
    // Comes on top of the points from before, so the first seven goals are certainly reached. The
    // first is claimed already, which leaves six for the loop.
    Cure(event->Settings().goals[6].cured);
    for (int i = 1; i < 7; i++) event->ClaimNextReward(true);
    RunSeconds(0.5);
    Keep("EventRoadFurther");
}

// What the lesson speaks of lies above its words.
TEST_F(EventScreensTest, TheFirstVisitExplainsTheScreen) {
    Start();
    ASSERT_TRUE(EntersGame());
    // Marks this one lesson as known and not all of them, as Play() does, since the event's own
    // lesson is what the test wants to see.
    TutorialHelper::MarkOneShotTutorialAsCompleted(*Game::GameState->Get(DimensionName::General),
                                                   {AuxiliaryTutorialType::periodic_quests});
    event = EventHelper::GetEventController(CenterType::Event1);
    event->TravelToEventCenter();
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Event1; }));
    RunSeconds(3, 0.1);
    // The empty name stands for the opening words, which point at no panel; the other four come in
    // the order of the lesson.
    for (const char* panel : {"", "Road", "Wheel", "Card", "Timer"}) {
        RunSeconds(1, 0.1);
        Keep(fmt::format("EventLesson{}", panel));
        // While a panel is spoken of it must have a Canvas of its own.
        if (*panel) EXPECT_TRUE(Screen()->Owner().Find(fmt::format("/Column/Open/{}", panel))->Get<Canvas>()) << panel;
        Tap(vec2(270, 500));
    }
    RunSeconds(3, 0.1);
    EXPECT_FALSE(Screen());
    EXPECT_TRUE(TutorialHelper::IsTutorialCompleted(AuxiliaryTutorialType::event_1_welcome));
    Keep("EventLessonOver");  // from the garage back to where the first work is
    Ref<ModuleController> admissions = Game::CurrentCenter->GetBuiltModules(ModuleType::Admissions).front();
    EXPECT_TRUE(CameraController::PositionIsVisible(admissions->WorldObject()->World().position));
}

TEST_F(EventScreensTest, TheFirstChestOfAnEventBringsItsWheel) {
    Play();
    Travel();
    // Enough gems to pay for the chest, as the test buys it through the same buttons as a player.
    Game::GemsController->AddGems(1000, {});
    UiManager::Instance()->ShowUiElement(UiElementType::Event1, CenterType::Event1);
    RunSeconds(0.7);
    Tap("Look inside");
    RunSeconds(0.5);
    Keep("EventChest");
    Tap("Open");
    RunSeconds(0.5);
    Tap("Spend");
    auto seesWheel = [] { return bool(UiManager::Instance()->GetActiveUiElement<WheelUnlockPanel>()); };
    // Goes through what the chest held until the wheel appears. The limit of 40 makes a missing
    // wheel fail at the check below instead of looping forever.
    for (int i = 0; i < 40 && !seesWheel(); i++) {
        Back();
        RunSeconds(0.5, 0.1);
    }
    ASSERT_TRUE(seesWheel());
    RunSeconds(1);
    Keep("WheelWon");
    EXPECT_TRUE(event->HasWheel());
    Tap("Continue");
    RunSeconds(1);
    // The wheel's panel was the last thing to see, so the opening must be gone with it.
    EXPECT_FALSE(UiManager::Instance()->IsShowing(UiElementType::ChestOpening));
    Keep("EventChestAfterTheWheel");
    Back();
    RunSeconds(0.5);
    Keep("EventWithWheel");
    // Twenty more chests, opened without the screen, must not take the wheel away or disturb it.
    for (int i = 0; i < 20; i++) Game::Chests->OpenTheChest(ChestType::Event_1_Chest, true, false);
    EXPECT_TRUE(event->HasWheel());
}

TEST_F(EventScreensTest, WhatIsLeftIsClaimedWhenTheGatesShut) {
    Play();
    Travel();
    Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->SpawnSettledDownPatient(false).Forget();
    PatientsCommunity& patients = *Game::CurrentCenter->Sectors().front()->PatientsCommunity();
    // One point short of the second goal. If that were 300, this adds 299, and the cured patient
    // who has not left yet makes it 300 when the gates shut.
    Cure(event->Settings().goals[1].cured - 1);
    patients.Patients().front()->PatientStatus().isCured = true;  // he counts, too
    App::ServerTimeController->AddCheatTimeShift(std::chrono::hours(72));
    ASSERT_TRUE(RunUntil([this] { return Sees("The gates are shut"); }, 5));
    // Tapped as soon as the screen has come up, when the finger was still meant for something
    // else, so nothing may be claimed. A second later the same button counts.
    Tap("Claim");
    EXPECT_EQ(event->LastClaimedRewardIndex(), -1) << "he meant what lay there before";
    RunSeconds(1);
    Keep("EventOver");
    int cured = event->EventCenter()->Cured().Value();
    EXPECT_EQ(cured, event->Settings().goals[1].cured);
    // He was counted when the gates shut, so letting him go now must not add him again.
    patients.SetPatientFree(*patients.Patients().front());
    EXPECT_EQ(event->EventCenter()->Cured().Value(), cured) << "he looks at it for hours, and wins nothing more";
    Back();  // he is led home, and asked again there
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center1; }));
    ASSERT_TRUE(RunUntil([this] { return Sees("The gates are shut"); }, 10));
    // Also the gift of the day. The key of the game view leads back.
    for (RunSeconds(0.7); !UiManager::Instance()->IsNothingRead(); RunSeconds(0.7)) Back();
    // Closing the screen is not an answer: the event waits until its rewards are claimed and the
    // player continues.
    EXPECT_EQ(event->Status().Value(), EventStatus::WaitingForComplete);
    Keep("EventKeyOver");
    UiManager::Instance()->ShowUiElement(UiElementType::Relocation);  // and so does the list of hospitals
    RunSeconds(0.7);
    Tap("Claim");
    EXPECT_TRUE(RunUntil([this] { return Sees("The gates are shut"); }, 3));
    for (RunSeconds(0.7); !UiManager::Instance()->IsNothingRead(); RunSeconds(0.7)) Back();
    Tap("Wastelands");
    RunSeconds(0.7);
    int gems = Gems();
    // The first claim pays for goal 0, and the next one for goal 1, whose reward opens cards that
    // have to be closed before Continue can be reached.
    Tap("Claim");
    RunSeconds(0.5);
    EXPECT_EQ(Gems(), gems + event->Settings().goals[0].reward.gems);
    Tap("Claim");
    auto seesCard = [] { return UiManager::Instance()->IsShowing(UiElementType::ChestOpening); };
    for (RunSeconds(1, 0.1); seesCard(); RunSeconds(0.5, 0.1)) Back();
    Keep("EventOverClaimed");
    Tap("Continue");
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center1; }));
    // The event goes back to the calendar when the player has continued, and he is in his first
    // hospital again.
    EXPECT_EQ(event->Status().Value(), EventStatus::Scheduled);
    RunSeconds(1);
    Keep("AfterTheEvent");
}

TEST_F(EventScreensTest, WhoIsInAHurryGetsAllTheSame) {
    Play();
    Travel();
    Cure(event->Settings().goals[2].cured);
    int gems = Gems();
    Pass(72);
    auto isOver = [this] { return event->Status().Value() == EventStatus::Scheduled; };
    // Gives the standard answer to whatever comes up until the event is over, at most twenty
    // times, so that a screen that never closes fails the test.
    for (int i = 0; i < 20 && !isOver(); i++) {
        UiManager::Instance()->AnswerWhatCameByItself();
        RunSeconds(0.5, 0.1);
    }
    EXPECT_TRUE(isOver());
    // A lower bound: the gems of goals 0 and 2 must be there, and whatever else the road or the
    // chests pay may come on top.
    EXPECT_GE(Gems(), gems + event->Settings().goals[0].reward.gems + event->Settings().goals[2].reward.gems);
}

// Whether he stays there, or comes back when all is over; also when it was still on its way.
TEST_F(EventScreensTest, WhatACarBringsIsNotLostWithTheEvent) {
    CloudSavesManager::Service().signingIn.works = false;
    // The pairs say whether he stays in the event's hospital and whether the car leaves at the
    // last moment. In the late case it starts after 71.9 hours, and 0.2 more lead to 72.1, past
    // the end.
    for (auto [stays, isLate] : {std::pair(true, false), {false, false}, {true, true}}) {
        // Each case begins as a new game at the same hour, so neither saves nor clock of the one
        // before may remain.
        std::filesystem::remove_all(SavePath().parent_path());
        webTime = friday;
        Play();
        Travel();
        auto garage = As<GarageController>(Game::CurrentCenter->GetModules(ModuleType::Garage).front());
        garage->ForceRepair();
        if (isLate) Pass(71.9f);
        ASSERT_TRUE(garage->SendToTrip());
        // Noted while the garage still exists; the reference is dropped before the hospital is
        // left, so that the test doesn't keep the garage alive.
        int loot = garage->Reward();
        garage = nullptr;
        ASSERT_GT(loot, 0);
        if (!stays) {
            App::GameCycleController->SwitchToCenter(CenterType::Center1);
            ASSERT_TRUE(
                RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center1; }));
        }
        Pass(isLate ? 0.2f : 72);
        ASSERT_EQ(event->Status().Value(), EventStatus::WaitingForComplete);
        while (event->IsRewardAvailable()) event->ClaimNextReward(true);
        // Counted after the whole road has been claimed, so the difference below is the car's load
        // and nothing else.
        int gems = Gems();
        event->OnUserCompletedEvent();
        EXPECT_EQ(Gems(), gems + loot) << stays;
        ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center1; }));
    }
}

// Nobody takes them home any more.
TEST_F(EventScreensTest, WhoWaitsInAShuttlePaysWhenDarkMesaShuts) {
    webTime = Date(2024, 1, 8, 20);
    Play();
    // Play() has left the first event in the field.
    event = EventHelper::GetEventController(CenterType::Event2);
    event->TravelToEventCenter();
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Event2; }));
    Tutorial::Instance->Reset();
    auto stop = As<ShuttleStopController>(Game::CurrentCenter->GetModules(ModuleType::ShuttleStop).front());
    // Both calls must succeed, so two passengers wait, and the reward read below is for the two of
    // them.
    ASSERT_TRUE(stop->EnterShuttleOnline() && stop->EnterShuttleOnline());
    int loot = stop->Reward(), gems = Gems();
    ASSERT_GT(loot, 0);
    Pass(72);
    ASSERT_TRUE(RunUntil([this] { return Sees("Continue"); }, 5));
    // The gates are shut, so nobody may board and raise the sum that the screen names.
    EXPECT_FALSE(stop->EnterShuttleOnline()) << "too late";
    stop = nullptr;
    RunSeconds(0.7);
    Keep("MesaOver");
    EXPECT_TRUE(Sees(fmt::format("The last passengers pay you {} gems.", loot)));
    Tap("Continue");
    // Paid once, by the tap on Continue, and exactly what the screen promised.
    EXPECT_EQ(Gems(), gems + loot);
    EXPECT_EQ(UiManager::Instance()->expandedSafe->Below<MagnetCashEffect>(false).size(), 1) << "he is told";
    RunSeconds(0.7);
    Keep("ShuttlesPay");
}

// With ads, as they come to everybody.
TEST_F(EventScreensTest, TheAutopilotPlaysAnEventToItsLastScreen) {
    isSeen = false;
    Utilities::ServicesRegistry::Register<IStandInPlayer>(
        Make<MorlowAutopilot>(Content::Get<AutopilotConfig>("WastelandsHospital")));
    Play();
    event->TravelToEventCenter();
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Event1; }));
    RunSeconds(5, 0.05);
    // The message can only lead to an ad if one is ready, so the test waits for it before
    // publishing.
    ASSERT_TRUE(RunUntil([] { return AppLovinManager::Interstitial()->IsReady().Value(); }));
    Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::EventRewardClaimed, true});
    RunSeconds(5, 0.05);
    App::ServerTimeController->AddCheatTimeShift(std::chrono::hours(72));
    // The test itself taps nothing after the jump: claiming, closing and leaving are up to the
    // autopilot, and the status shows that it got through.
    EXPECT_TRUE(RunUntil([this] { return event->Status().Value() == EventStatus::Scheduled; }, 60));
}

}  // namespace
