/*
 * Plays the whole game through the controls a player or the app would use and checks what becomes
 * of a center: its clock, income, rooms, patients and progress. A test starts the game and enters
 * it before it asks for the current center, then moves between centers or quits and starts again,
 * and compares what it noted before with what it finds after. The state lies in the static members
 * of Game and App, so a new Start replaces what they lead to. Waiting is done by running frames
 * until a condition holds or the time for it is up.
 */
#include <ranges>
#include <set>

#include "agents/outbreak.h"
#include "agents/schedule.h"
#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "app/saves/config_values.h"
#include "collection/card_collection.h"
#include "core/ecs/entity_bindings.h"
#include "economy/income.h"
#include "economy/money.h"
#include "engine/base/name_hash.h"
#include "engine/controls/slider.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "modules/sector.h"
#include "patients/patient_generator.h"
#include "patients/patient_phases.h"
#include "patients/patients_fellowship.h"
#include "services/cloud_saves.h"
#include "services/content_catalog.h"
#include "start/launch_preset.h"
#include "world/center_controller.h"
#include "world/center_time.h"
#include "world/center_time_steps.h"

using std::chrono::hours;
using std::chrono::minutes;

namespace {

// The helpers read the current center, so they may be called only once a game has been entered.
class CenterTest : public GameTest {
protected:
    // Looked up anew on each call, so after a move it means the center one has arrived in. A
    // reference kept from it goes on meaning the one that was left, which some tests make use of.
    static CenterController& Here() { return *Game::CurrentCenter; }
    // Follows the chain of Next from Center1 until it ends, so the answer stays right when
    // hospitals are added. Events are no part of that chain.
    static CenterType LastHospital() {
        Weak<CenterController> last = Game::GetCenter(CenterType::Center1);
        while (last->Next()) last = last->Next();
        return last->CenterType();
    }
    static TimeSpan Clock() { return Here().CenterTimeController()->CenterTimeOfDay(); }
    static int Cash() { return Game::MoneyController->MoneyLeftInt(); }
    // Cuts off the fraction, so a rise shows here only when it reaches the next whole number.
    static int Balance() { return int(Here().IncomeAndExpensesController()->EffectiveBalance().Value()); }
    // Counts the distinct colors, to tell a drawn scene from a nearly plain picture. A pixel takes
    // four bytes, of which the first three are packed into one key and the fourth is ignored: 1,
    // 2, 3 become 0x010203.
    static size_t ColorsOf(const Picture& picture) {
        std::set<uint32_t> colors;
        for (size_t i = 0; i < picture.pixels.size(); i += 4)
            colors.insert(picture.pixels[i] << 16 | picture.pixels[i + 1] << 8 | picture.pixels[i + 2]);
        return colors.size();
    }
    // Both conditions are needed: right after the request the game still runs in the old center,
    // and later the new one may be current before play begins. Gives false when the time runs out,
    // so callers wrap it in ASSERT_TRUE.
    bool GoTo(CenterType center) {
        App::GameCycleController->SwitchToCenter(center);
        return RunUntil([&] { return IsInGame() && Here().CenterType() == center; });
    }
};

TEST_F(CenterTest, TheHospitalIsThereAgainInTheMorning) {
    Start();
    ASSERT_TRUE(EntersGame());
    RunSeconds(1);
    Keep("First center");
    EXPECT_TRUE(Sees("Laboratory"));
    EXPECT_GT(ColorsOf(Look()), 500u);  // no loading screen, no empty land
    // An evening hour, so that a clock that merely went on from the save would fail the check for
    // a time before seven below.
    Here().CenterTimeController()->SetTime(hours(18) + minutes(10));
    RunSeconds(1);
    Quit();

    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Here().CenterType(), CenterType::Center1);
    EXPECT_GE(Clock(), hours(6) + minutes(10));  // it is light, and there will be a lunch today
    EXPECT_LT(Clock(), hours(7));
}

// Income is paid when a full hour is reached, so the test counts the hours crossed and not the
// time that went by.
TEST_F(CenterTest, MoneyComesByTheHour) {
    Start();
    ASSERT_TRUE(EntersGame());
    Here().GetMechanic<PatientGeneratorController>()->Deactivate();  // nobody comes and pays meanwhile
    // Dividing by an hour and cutting gives the hour on the clock: 7:50 becomes 7 and 11:00
    // becomes 11, which makes four payments. This holds only as long as the run doesn't cross
    // midnight.
    int cash = Cash(), hour = int(Clock() / hours(1));
    // The clock makes an hour in 30 seconds, so 95 seconds are 3 hours and 10 minutes: three full
    // hours for certain, and a fourth if it starts at ten to the hour or later.
    RunSeconds(95, 0.25);
    int passed = int(Clock() / hours(1)) - hour;
    EXPECT_GE(passed, 3);
    EXPECT_EQ(Cash(), cash + passed * Balance());
    EXPECT_LT(Balance(), Here().Settings().subsidy);  // a builder is paid
}

TEST_F(CenterTest, EnoughCuredPatientsOpenTheNextCenter) {
    Start();
    ASSERT_TRUE(EntersGame());
    // Declared before the subscription, whose lambda writes into it by reference, so that it is
    // destroyed after it.
    std::vector<CenterType> opened;
    Subscription hears = Game::MessageBroker.Receive<CenterUnlockedMessage>().Subscribe(
        [&](const CenterUnlockedMessage& message) { opened.push_back(message.center); });

    CenterController& first = Here();
    int target = RemoteHelper::CuredTarget(CenterType::Center1);
    PatientsCommunity& patients = *first.Sectors().front()->PatientsCommunity();
    // Stops one short of the target, where the progress must be just below 1 and nothing may open
    // yet. With a target of 10 it would be 9 / 10 = 0.9.
    patients.AddCured(target - 1);
    EXPECT_FLOAT_EQ(first.centerProgressRate.Value(), float(target - 1) / float(target));
    EXPECT_TRUE(opened.empty());
    // The first cure reaches the target and the second goes past it. Cures beyond the target must
    // not announce the center again.
    for (int i = 0; i < 2; i++) patients.AddCured(1);
    EXPECT_EQ(opened, std::vector{CenterType::Center2});  // announced once
    // Open but not entered yet. A center that hasn't been opened is Locked instead.
    EXPECT_EQ(first.Next()->Status(), CenterStatus::NotActive);

    EXPECT_TRUE(CenterExtensions::IsRegular(LastHospital()));  // it leads to none of the events
    EXPECT_FALSE(first.Previous());
}

// Builds a room, leaves for half a minute and comes back. The room must be there once, neither
// lost nor made a second time by loading the center again.
TEST_F(CenterTest, RoomsWaitWhileThePlayerIsElsewhere) {
    Start();
    ASSERT_TRUE(EntersGame());
    Ref<ModuleController> room = Here().GetAvailableModules().front();
    room->ForceBuild();
    ModuleType built = room->ModuleType();
    // Counts the entities that carry a room's state, in the dimension of Center1 by its name.
    // Leftovers that the controller doesn't list would show up here too. The word template is
    // needed because the type of one depends on the lambda's parameter.
    auto rooms = [] {
        return std::ranges::count_if(
            Game::GameState->Get(DimensionName::Center1)->GetAllEntities(),
            [](const auto& one) { return bool(one->template GetComponent<ModuleStateComponent>()); });
    };
    // Taken after the room was built, so the new room is part of the number to be found again.
    auto before = rooms();
    ASSERT_TRUE(GoTo(CenterType::Center2));
    EXPECT_EQ(Game::GetCenter(CenterType::Center1)->Status(), CenterStatus::NotActive);
    EXPECT_EQ(Game::GameInstanceController->MaxRegularCenterType(), CenterType::Center2);
    RunSeconds(30, 0.25);
    ASSERT_TRUE(GoTo(CenterType::Center1));
    EXPECT_EQ(Here().GetBuiltModules(built).size(), 1u);
    EXPECT_EQ(rooms(), before);
    // The highest hospital reached is remembered and doesn't fall when the player goes back to an
    // earlier one.
    EXPECT_EQ(Game::GameInstanceController->MaxRegularCenterType(), CenterType::Center2);
}

TEST_F(CenterTest, AHospitalThatOneHasLeftCountsNothingMore) {
    Start();
    ASSERT_TRUE(EntersGame());
    // Kept across the move on purpose: from here on it is the hospital that was left, while
    // Balance() speaks of the new one.
    CenterController& first = Here();
    ASSERT_TRUE(GoTo(CenterType::Center2));
    float balance = first.IncomeAndExpensesController()->EffectiveBalance().Value();
    int here = Balance();
    // Enough shards to lift the balance by a whole unit at least, since Balance() cuts off
    // fractions.
    Game::Cards->GetCard(CardId::GovernmentSupport)->AddShards(100);
    EXPECT_GT(Balance(), here);
    // Compared exactly, though these are floats: the hospital that was left must not react to the
    // card at all.
    EXPECT_EQ(first.IncomeAndExpensesController()->EffectiveBalance().Value(), balance);
}

// The checks follow the return directly, with no seconds run in between. Patients must therefore
// be back in their cells, and counted as income, by the time the game is entered.
TEST_F(CenterTest, WardsPayAsSoonAsThePlayerIsBack) {
    Start();
    ASSERT_TRUE(EntersGame());
    ASSERT_TRUE(RunUntil([] { return Here().PatientsFellowship()->PatientsAmount().Value() > 3; }, 600));
    ASSERT_TRUE(GoTo(CenterType::Center2));
    ASSERT_TRUE(GoTo(CenterType::Center1));
    EXPECT_GT(Here().PatientsFellowship()->PatientsAmount().Value(), 3);
    EXPECT_GT(Here().IncomeAndExpensesController()->CellsIncome(), 0);
}

TEST_F(CenterTest, BothHospitalsOfEventsAreLivedInLeftAndFoundAgain) {
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    ContentCatalog::Service().bytesPerFrame = 1000000;
    // Only the first pair spells out its type, and the second takes it over. Each round begins in
    // a regular center, which the end of the loop takes care of.
    for (auto [number, event] : {std::pair(11, CenterType::Event1), {12, CenterType::Event2}}) {
        LoadCenter journey;
        journey.number = number;
        journey.Apply();
        ASSERT_TRUE(RunUntil([&] { return IsInGame() && Here().CenterType() == event; }));
        // Events stand outside the chain of hospitals, in both directions.
        EXPECT_FALSE(Here().Next());
        EXPECT_FALSE(Here().Previous());
        // Money, a room, patients and cures make this center differ from a fresh one, so that a
        // reload which begins anew can't pass.
        Game::MoneyController->AddMoney(1e6f);
        Here().GetAvailableModules().front()->ForceBuild();
        ASSERT_TRUE(RunUntil([] { return Here().PatientsFellowship()->PatientsAmount().Value() > 3; }, 600));
        Here().Sectors().front()->PatientsCommunity()->AddCured(7);
        // Asks for the current center on each call, so the same lambda serves before the restart,
        // after it and after the return at the end.
        auto rooms = [] { return std::ranges::count_if(Here().InnerModules(), &ModuleController::IsBuilt); };
        auto built = rooms();
        int cured = Here().Cured().Value(), cash = Cash();
        Quit();

        Start();
        ASSERT_TRUE(EntersGame());
        EXPECT_EQ(Here().CenterType(), event);
        EXPECT_EQ(rooms(), built);
        EXPECT_EQ(Here().Cured().Value(), cured);
        // The sum needn't be exact, as life goes on between the note and the check: up to a
        // hundredth may be missing, so of 1,000,000 at least 990,000 must be left.
        EXPECT_GE(Cash(), cash * 0.99);
        EXPECT_GT(Here().PatientsFellowship()->PatientsAmount().Value(), 3);

        // The event is over: nothing keeps him there.
        auto outbreaks = Here().GetMechanic<OutbreakController>();
        // Tries to start an outbreak each time it is asked and tells whether it worked, so
        // RunUntil repeats it until the time of day allows one.
        auto begins = [&] { return outbreaks->TryStartOutbreak(*Here().Sectors().front(), true); };
        ASSERT_TRUE(RunUntil(begins, 300));  // not before lunch is over
        // While there is an outbreak, a plain request to move doesn't end it, and half a second
        // later it still goes on. The same request with true as its second argument does lead
        // away.
        App::GameCycleController->SwitchToCenter(CenterType::Center1);
        RunSeconds(0.5);
        EXPECT_TRUE(OutbreakController::IsOutbreakHere());
        App::GameCycleController->SwitchToCenter(CenterType::Center1, true);
        ASSERT_TRUE(RunUntil([] { return IsInGame() && Here().CenterType() == CenterType::Center1; }));
        EXPECT_FALSE(OutbreakController::IsOutbreakHere());
        ASSERT_TRUE(GoTo(event));
        EXPECT_EQ(rooms(), built);
        ASSERT_TRUE(GoTo(CenterType::Center1));
    }
    // Neither event opened a hospital on the way.
    EXPECT_EQ(Game::GetCenter(CenterType::Center2)->Status(), CenterStatus::Locked);
}

// The cast gives null for phases of another kind, and these count as no work. Of the containment
// phases only those that send people to the workshops count.
static bool WorkIsDone(const SchedulePhaseInfo& phase) {
    auto* atHome = dynamic_cast<const ContainmentPhaseCreator*>(phase.schedulePhaseCreator.Get());
    return atHome && atHome->directToWorkshops;
}

TEST_F(CenterTest, ThePlayerCanGoEverywhere) {
    Start();
    ASSERT_TRUE(EntersGame());
    for (CenterType event : {CenterType::Event1, CenterType::Event2}) {
        // Both events are set up before the tour, as their centers can't be reached through the
        // chain. The name of the blueprint is put together from that of the center, and the event
        // becomes active only after its center has been created.
        EventHelper::GetEventController(event)->BeginNow();
        Dimension& dimension = *Game::GameState->Get(DimensionName(event));
        Ref<Entity> center = dimension.CreateEntity(NameHash(fmt::format("{}Blueprint", event)));
        MainControllerOf(*center)->Initialize().Forget();
        EventHelper::GetEventController(event)->ApplyStatus(EventStatus::Active);
    }
    ContentCatalog::Service().bytesPerFrame = 1000000;
    // The order matters for the check of the highest hospital below. Going backwards, the events
    // come first, while Center1 is still the highest, then the last hospital, and after it the
    // earlier ones, which must not lower the mark again.
    for (const EnumMember& member : std::views::reverse(MembersOf(CenterType{}))) {
        CenterType center = CenterType(member.value);
        ASSERT_TRUE(GoTo(center)) << member.name;
        RunSeconds(0.5);
        Keep(std::string(member.name));
        // Every center has a laboratory except the second event, so the list must be empty there
        // and only there.
        EXPECT_EQ(Here().GetModules(ModuleType::Laboratory).empty(), CenterExtensions::IsEvent2(center));
        EXPECT_TRUE(std::ranges::any_of(Here().Sectors().front()->Entity().GetComponent<ScheduleSettings>()->phases,
                                        WorkIsDone))
            << "Nobody ever turns the drills of " << member.name;
        EXPECT_EQ(Game::GameInstanceController->MaxRegularCenterType(),
                  CenterExtensions::IsEvent(center) ? CenterType::Center1 : LastHospital());
        // For this one center the tour also quits and starts again, to see that the save leads
        // back into it. The tour then goes on in the reloaded game.
        if (center != CenterType::Event2) continue;
        Quit();
        Start();
        ASSERT_TRUE(EntersGame());
        EXPECT_EQ(Here().CenterType(), center);
    }
}

TEST_F(CenterTest, DesignersLetThingsHappenByTheClock) {
    Start();
    Weak<SceneObject> lamp = SceneObject::New("Lamp");
    Weak<TimeOfDayHandler> handler = SceneObject::New("Evening")->Add<TimeOfDayHandler>();
    // One hour, the chance that the entry does nothing, and a single call of SetActive on the
    // lamp, whose argument is given as text.
    auto entry = [&](int hour, const char* on, float failChance = 0) {
        return TimeOfDayEntry{{hour}, failChance, {{{lamp, "SetActive", on}}}};
    };
    // The entry at noon has a chance of 1 to fail, so it never lights the lamp. At 13:00 the lamp
    // still follows the entry of seven, and only the one at 19:00 turns it on.
    handler->entries = {entry(7, "false"), entry(12, "true", 1), entry(19, "true")};
    ASSERT_TRUE(EntersGame());
    RunSeconds(0.5);
    // Looks at the lamp right after the jump, with no frame between, so setting the time must
    // itself bring the handler up to date. The extra minute puts the clock clearly past the full
    // hour.
    auto at = [&](int hour) {
        Here().CenterTimeController()->SetTime(hours(hour) + minutes(1));
        return lamp->Active();
    };
    EXPECT_FALSE(lamp->Active());  // as the latest time before the game began asks
    EXPECT_FALSE(at(13));
    EXPECT_TRUE(at(20));
    EXPECT_FALSE(at(8));
    // At 21:00 the lamp would be on if the handler still listened. It stays off, as eight o'clock
    // left it.
    handler->SetEnabled(false);
    EXPECT_FALSE(at(21));

    auto step = Make<WaitIntradayTime>();
    step->time = {22, 30};
    auto set = Make<SetTimeStep>();
    set->time = {22, 31};
    // The first step stops the clock at once, so the wait for 22:30 can't end by itself, and a
    // second later the time is unchanged.
    Ref<SequenceSSM> lesson = SequenceSSM::CreateAndRun({Make<PauseTimeStep>(), step, Make<PauseTimeStep>()});
    TimeSpan stopped = Clock();
    RunSeconds(1);
    EXPECT_EQ(Clock(), stopped);
    // Jumps to 22:31 and lets the clock run. The lesson is done within a second, so a jump over
    // the awaited time counts as reaching it; otherwise 22:30 would be almost a whole day away.
    SequenceSSM::CreateAndRun({set, Make<RunTimeStep>()});
    RunSeconds(1);
    EXPECT_TRUE(lesson->IsCompleted());
    EXPECT_GT(Clock(), hours(22) + minutes(31));

    Instantiate(Content::Get<Template>("TimeScaler")->Root());
    Find<Slider>("Scale").Set(600);
    RunFrames(2);
    EXPECT_TRUE(Sees("Time scale: x600"));
    EXPECT_EQ(Here().CenterTimeController()->TotalTimeScale(), 600);
}

// Makes the settings of Center2 disagree with its scene, so that loading fails on the way. The
// player must end up where he came from, with one error reported and his gems kept.
TEST_F(CenterTest, AMoveThatFailsLeadsBack) {
    Start();
    ASSERT_TRUE(EntersGame());
    SaveWith(50);
    auto settings = Game::GetCenter(CenterType::Center2)->Entity().GetComponent<CenterModulesSettings>();
    ModuleInfo last = settings->modules.back();
    settings->modules.pop_back();  // its scene has one more
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    // Waits until the game has really been left. Otherwise the next line might be content with the
    // center from which the move began.
    ASSERT_TRUE(RunUntil([] { return !IsInGame(); }));
    ASSERT_TRUE(EntersGame());
    // Put back before the last move, which must succeed and shows that the failure left nothing
    // behind that blocks a second try.
    settings->modules.push_back(last);
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(Here().CenterType(), CenterType::Center1);
    EXPECT_EQ(Gems(), 50);
    EXPECT_TRUE(GoTo(CenterType::Center2));
}

// Otherwise the player would see the loading screen for ever, at every start.
TEST_F(CenterTest, ASaveWhoseCenterCannotBeLoadedMayGiveWayToTheBackup) {
    CloudSavesManager::Service().opening.works = false;
    Start();
    ASSERT_TRUE(EntersGame());
    // Two saves are made with a start between them: 50 gems in a center that loads, then 60 in one
    // that doesn't. The older copy is the first of them, hence the 50 at the end.
    SaveWith(50);
    Start();
    ASSERT_TRUE(EntersGame());
    Game::GameInstanceController->SetCurrentCenterType(CenterType(49));  // of a later release
    SaveWith(60);
    Start();
    // Trying again fails the same way and brings one more error. The second answer may already be
    // on the screen in the first round, so the second of running gives the new attempt time to
    // fail before its error is counted.
    for (const char* answer : {"Try again", "Older copy"}) {
        ASSERT_TRUE(RunUntil([&] { return Sees(answer); }));
        RunSeconds(1);
        EXPECT_EQ(TakeErrors().size(), 1u);
        Tap(answer);
    }
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 50);
    EXPECT_EQ(Here().CenterType(), CenterType::Center1);
}

}  // namespace
