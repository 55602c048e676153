/*
 * Runs a hospital with patients who go to work in the evening, and checks what their labor brings:
 * higher caps for energy and water, and things that sell. A test equips a room with tools, moves
 * the clock from 17 to 18 so that work begins, and waits until enough patients are busy there.
 * Setting the clock to 22 sends them away again. Other tests cover how many workers are wanted,
 * how mentors are shared out, what survives a reload, and the screens that steer all this.
 */
#include "agents/labor.h"

#include <algorithm>

#include "agents/brain.h"
#include "agents/mentors.h"
#include "app/app.h"
#include "app/game.h"
#include "app/time/time_scale.h"
#include "core/serialization/binary_serializer.h"
#include "engine/canvas/label.h"
#include "engine/flow/task.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/rails.h"
#include "modules/sector.h"
#include "modules/workshop.h"
#include "screens/hospital_test.h"
#include "screens/labor_lesson.h"
#include "screens/labor_screen.h"
#include "stage/picture.h"
#include "world/camera_controller.h"
#include "world/center_offline.h"
#include "world/center_time.h"

using testing::ElementsAre;

namespace {

// A hospital in the afternoon, with eight patients and money for every tool.
struct LaborTest : HospitalTest {
    // The large screen is needed only when pictures are kept. Otherwise a tiny one will do and
    // time runs five times as fast.
    explicit LaborTest(CenterType type = CenterType::Center1)
        : HospitalTest(Picture::AreWanted() ? ivec2(1080, 1920) : ivec2(90, 160), type) {
        if (!Picture::AreWanted()) TimeScale::SetTimeScale(5);
        center->MoneyController()->AddMoney(1e8f);
        center->CenterTimeController()->Activate();
        center->CenterTimeController()->RunTime();
        // One hour before work begins, so that a test can equip its rooms first and then start the
        // work with GoTo(18).
        GoTo(17);
        BlockController& ward = *center->Sectors().front()->Blocks().front();
        // Four cells with two beds each give the eight patients. The tests pick some of them by
        // index.
        for (int i = 0; i < 4; i++) {
            ward.Cells()[i]->ForceBuild();
            for (int bed = 0; bed < 2; bed++) {
                patients.emplace_back(Settle(*ward.Cells()[i]));
                patients.back()->SetCuredTimer(nullptr);  // he stays that long
            }
        }
    }
    // The time scale is static and would otherwise carry over into the tests that follow.
    ~LaborTest() override { TimeScale::SetTimeScale(1); }

    // Raises the tool one tier at a time until it has the wanted one, with two frames after each
    // upgrade. It can't lower a tier: a tool that is already there or beyond comes back unchanged,
    // so a second call with the default tier simply looks it up. A wrong room or index of another
    // kind ends in a failed cast.
    FacilityBehaviour& Equipment(const std::string& room, int index, int tier = 1) {
        auto& facility = dynamic_cast<FacilityBehaviour&>(
            *dynamic_cast<FacilitiesModuleController&>(Room(room)).Facilities()[index]);
        while (facility.CurrentTier() < tier) {
            facility.Upgrade(true).Forget();
            RunFrames(2);
        }
        return facility;
    }
    void GoTo(int hour) {
        center->CenterTimeController()->SetTime(std::chrono::hours(hour));
        RunFrames(2);
    }
    // Patients who use something in this room.
    int Workers(const std::string& room) {
        // Being in the room is not enough; the current task must also have priority 500, which the
        // tests here take as the mark of working.
        return int(std::ranges::count_if(patients, [&](const Ref<PatientController>& one) {
            return one->currentModule.Get() == &Room(room) && one->Brain()->CurrentTaskPriority() == 500;
        }));
    }
    // Does nothing unless pictures are wanted, so no test may depend on the second that passes in
    // here.
    void Look(const std::string& room, const std::string& name) {
        if (!Picture::AreWanted()) return;
        CameraController::FocusOn(Room(room).WorldObject()->World().position);
        CameraController::SetZoomSpeedBased(16, 1000);
        Wait(1);
        Keep(name);
    }
    std::vector<Ref<PatientController>> patients;
};

struct WorkshopsTest : LaborTest {
    WorkshopsTest() : LaborTest(CenterType::Center4) {}
    WorkshopController& Workshop(const std::string& name) {
        auto& workshop = dynamic_cast<WorkshopController&>(Room(name));
        if (!workshop.IsBuilt()) workshop.ForceBuild();
        RunFrames(2);
        return workshop;
    }
    MentorsGuild& Mentors() { return *center->GetMechanic<WorkshopsMechanicController>()->MentorsGuild(); }
};

struct RocketsTest : LaborTest {
    RocketsTest() : LaborTest(CenterType::Event1) {}
};

struct BigDrillTest : LaborTest {
    BigDrillTest() : LaborTest(CenterType::Center5) {}
};

}  // namespace

TEST_F(LaborTest, PatientsFetchEnergyAndWaterForGood) {
    Equipment("EnergyPlant", 3);
    Equipment("WaterPlant", 2);
    // Read after the tools are in place, so that only the patients' work can account for a higher
    // cap later.
    int energy = center->Energy()->Cap().Value(), water = center->Water()->Cap().Value();
    std::vector<int> fetched;
    Subscription listening = Game::MessageBroker.Receive<ResourceProductionMessage>().Subscribe(
        [&](const auto& message) { fetched.push_back(message.amount); });

    GoTo(18);
    ASSERT_TRUE(RunUntil([&] { return Workers("EnergyPlant") == 1 && Workers("WaterPlant") == 1; }, 60));
    Wait(2);
    Look("EnergyPlant", "OilDrill");
    Look("WaterPlant", "WaterDrill");
    ASSERT_TRUE(RunUntil([&] { return fetched.size() >= 2; }, 60));
    // Each message reports a single unit, whichever of the two rooms it came from.
    EXPECT_THAT(fetched, testing::Each(1));
    EXPECT_GT(center->Energy()->Cap().Value(), energy);
    EXPECT_GT(center->Water()->Cap().Value(), water);

    center->CenterTimeController()->SetTime(std::chrono::hours(22));
    // Everybody must have left before the cap is read again, or a late unit could change it
    // between here and the save.
    ASSERT_TRUE(RunUntil([&] { return Workers("EnergyPlant") + Workers("WaterPlant") == 0; }, 60));
    energy = center->Energy()->Cap().Value();
    // These references belong to the hospital as it was before the reload, so they are let go
    // first.
    patients.clear();
    Reload(BinarySerializerRuntime::GetBytes(*rooms));
    EXPECT_EQ(center->Energy()->Cap().Value(), energy);
}

TEST_F(LaborTest, WhoIsMissedMostIsSentFirstAndOnlyAsManyAsAreWanted) {
    Equipment("EnergyPlant", 3);
    Equipment("WaterPlant", 2);
    center->Energy()->SetWorkplacesDesired(0);
    // All get 50 more food, then patient 5 loses 60, which leaves him 60 behind where he would be
    // and makes him the one who lacks most.
    for (const auto& patient : patients) patient->Need(Stat::Food).Apply(50);
    patients[5]->Need(Stat::Food).Apply(-60);  // not so much that he rages
    GoTo(18);
    auto works = [&](int who) { return patients[who]->Brain()->CurrentTaskPriority() == 500; };
    ASSERT_TRUE(RunUntil([&] { return works(5); }, 60));
    EXPECT_TRUE(RunUntil([&] { return Workers("WaterPlant") == 1; }, 60));
    // More time passes so that a second worker would show up if more were sent than the one
    // wanted.
    Wait(5);
    EXPECT_EQ(Workers("WaterPlant"), 1);
    EXPECT_EQ(Workers("EnergyPlant"), 0);

    // Whoever is called away gives his place back, and nobody stays for ever.
    patients[5]->Brain()->CurrentTask()->Cancel();
    Wait(1);
    // The default tier is already reached, so this only fetches the tool. Its place must be free
    // again after the cancelled task.
    EXPECT_TRUE(dynamic_cast<LaborToolFacility&>(Equipment("WaterPlant", 2)).IsInteractionAvailable());
    center->CenterTimeController()->SetTime(std::chrono::hours(22));
    EXPECT_TRUE(RunUntil([&] { return !works(5); }, 20));
}

TEST_F(LaborTest, TheWishForWorkersOutlivesAReloadAndGrowsWithEachTool) {
    auto& water = *center->Water();
    // Without tools there are no workplaces.
    EXPECT_EQ(water.WorkplacesCap(), 0);
    Equipment("WaterPlant", 2);
    EXPECT_EQ(water.WorkplacesDesired(), 1);
    water.SetWorkplacesDesired(0);
    // A negative wish must count as none, which the value read after the reload confirms.
    water.SetWorkplacesDesired(-3);
    patients.clear();
    Reload(BinarySerializerRuntime::GetBytes(*rooms));
    EXPECT_EQ(center->Water()->WorkplacesDesired(), 0);
    center->Water()->SetWorkplacesDesired(99);
    // One tool gives one workplace, so a wish for 99 is cut down to 1.
    EXPECT_EQ(center->Water()->WorkplacesDesired(), 1);
    // Set before the room has a tool. The new tool then adds one to the wish: 0 becomes 1.
    center->Energy()->SetWorkplacesDesired(0);
    Equipment("EnergyPlant", 3);
    EXPECT_EQ(center->Energy()->WorkplacesDesired(), 1);
}

TEST_F(BigDrillTest, TurnsFasterTheMorePushAndLetsEverybodyGo) {
    auto& drill = dynamic_cast<BigWaterDrillFacility&>(Equipment("Center5WaterPlant", 3));
    auto turn = [&] { return drill.rotationRoot->Rotation(); };
    // The rotation is compared exactly: with nobody pushing it must not change at all within a
    // second.
    quat before = turn();
    Wait(1);
    EXPECT_EQ(turn(), before);
    int cap = center->Water()->Cap().Value();
    GoTo(18);
    // Six of the eight patients find a place at this drill.
    ASSERT_TRUE(RunUntil([&] { return Workers("Center5WaterPlant") == 6; }, 90));
    Wait(1);
    EXPECT_NE(turn(), before);
    Look("Center5WaterPlant", "BigDrill");
    Wait(Picture::AreWanted() ? 3 : 0);
    Look("Center5WaterPlant", "BigDrillLater");
    // One worker dropping out must not keep the others from raising the cap.
    patients.front()->Brain()->CurrentTask()->Cancel();  // wherever he was
    EXPECT_TRUE(RunUntil([&] { return center->Water()->Cap().Value() > cap; }, 60));
    center->CenterTimeController()->SetTime(std::chrono::hours(22));
    ASSERT_TRUE(RunUntil([&] { return Workers("Center5WaterPlant") == 0; }, 60));
    before = turn();
    Wait(1);
    EXPECT_EQ(turn(), before);
    // Whoever is still attached below the drill would go on turning with it after his work.
    for (const auto& patient : patients) EXPECT_FALSE(patient->Transform().Above<BigWaterDrillFacility>());
}

TEST_F(WorkshopsTest, PatientsMakeThingsThatSellWhileSomebodyTeachesThem) {
    WorkshopController& studio = Workshop("Studio");
    for (int tool = 0; tool < 4; tool++) Equipment("Studio", tool);
    // The first mentor comes with the workshop; none has been hired here.
    ASSERT_EQ(studio.MentorsAmount(), 1);
    std::vector<int> sold;
    Subscription listening = Game::MessageBroker.Receive<ToolFacilityIncomeMessage>().Subscribe(
        [&](const auto& message) { sold.push_back(message.cashAmount); });
    float money = center->MoneyController()->MoneyLeft();
    GoTo(18);
    // One worker for each of the four tools.
    ASSERT_TRUE(RunUntil([&] { return Workers("Studio") == 4; }, 90));
    Wait(3);
    Look("Studio", "Studio");
    ASSERT_TRUE(RunUntil([&] { return !sold.empty(); }, 60));
    // At least the first sale must have arrived. More may have been sold by now, hence no exact
    // sum.
    EXPECT_GE(center->MoneyController()->MoneyLeft(), money + float(sold.front()));
    EXPECT_GT(center->GetMechanic<WorkshopsMechanicController>()->OfflineProduction(), 0);

    while (Mentors().Fire()) continue;
    EXPECT_EQ(studio.MentorsAmount(), 0);
    center->CenterTimeController()->SetTime(std::chrono::hours(22));
    ASSERT_TRUE(RunUntil([&] { return Workers("Studio") == 0; }, 60));
    // The clock goes back to 17 so that the working hours begin anew at 18. The tools are still
    // there, but without a mentor nobody may start, even after ten seconds.
    GoTo(17);
    GoTo(18);
    Wait(10);
    EXPECT_EQ(Workers("Studio"), 0);
}

TEST_F(RocketsTest, AreBuiltInTheWastelandsAlsoWhileThePlayerIsAwayByWhoIsWantedThere) {
    Room("Event1Workshop").ForceBuild();
    for (int tool = 0; tool < 4; tool++) Equipment("Event1Workshop", tool);
    int sold = 0;
    Subscription listening = Game::MessageBroker.Receive<ToolFacilityIncomeMessage>().Subscribe(
        [&](const auto& message) { sold = message.cashAmount; });
    // Plays one hour of absence with the given number of workers and returns what the last income
    // message said. The last visit has to be set before the interval is calculated, and the
    // interval before the progress. The exchange resets the amount, so a run that sells nothing
    // returns 0 and not the result of the run before.
    auto madeInAnHour = [&](int workers) {
        center->GetMechanic<WorkshopsMechanicController>()->SetWorkplacesDesired(workers);
        center->OfflineController()->SetLastSeen(App::Time() - std::chrono::hours(1));
        center->OfflineController()->CalculateAwayInterval();
        center->OfflineController()->CalculateOfflineProgress();
        return std::exchange(sold, 0);
    };
    int everybody = madeInAnHour(4);
    EXPECT_GT(everybody, 0);
    // A quarter of the workers makes about a quarter of the income. The division drops the
    // remainder, hence the tolerance: if four made 10, then 10 / 4 gives 2, and 1 to 3 would pass.
    EXPECT_NEAR(madeInAnHour(1), everybody / 4, 1);
    EXPECT_EQ(madeInAnHour(0), 0);
}

TEST_F(WorkshopsTest, ARailThatNamesWorkshopsLocksTheFirst) {
    auto& rails = center->Entity().GetComponent<RailsSettingsComponent>()->rails;
    // The rail names only a type, and Center4 has several workshops. Just one of them, the troll
    // factory, must be locked until psychotherapy is built.
    rails.push_back({{ModuleType::Workshop}, {ModuleType::Psychotherapy}});
    SequenceSSM::CreateAndRun({Make<ActivateRailsState>()});
    rails.pop_back();  // all tests share it
    EXPECT_TRUE(Room("TrollFactory").IsBlocked().Value());
    EXPECT_FALSE(Room("Studio").IsBlocked().Value());
    center->GetModule({ModuleType::Psychotherapy})->ForceBuild();
    EXPECT_FALSE(Room("TrollFactory").IsBlocked().Value());
}

TEST_F(WorkshopsTest, MentorsAreSharedOutEvenly) {
    EXPECT_FALSE(Mentors().IsActive());
    WorkshopController& trolls = Workshop("TrollFactory");
    auto hire = [&](int amount) {
        for (int i = 0; i < amount; i++) Mentors().Hire(true).Forget();
        RunFrames(2);
    };
    // The guild was inactive before the first workshop stood. That workshop brings one mentor and
    // two are hired, so all three are in the only room there is.
    hire(2);
    EXPECT_EQ(trolls.MentorsAmount(), 3);
    WorkshopController &studio = Workshop("Studio"), &factory = Workshop("AmmunitionFactory");
    auto amounts = [&] { return std::vector{trolls.MentorsAmount(), studio.MentorsAmount(), factory.MentorsAmount()}; };
    // Two more rooms without any hiring: the same three mentors are spread anew, one for each.
    EXPECT_THAT(amounts(), ElementsAre(1, 1, 1));
    hire(1);
    // The fourth mentor can't be split evenly and goes to the first workshop.
    EXPECT_THAT(amounts(), ElementsAre(2, 1, 1));
    // The factor falls as mentors are added, so the room with two has the smaller one.
    EXPECT_LT(trolls.MentorsFactor(), studio.MentorsFactor());
    Mentors().Fire();
    EXPECT_THAT(amounts(), ElementsAre(1, 1, 1));
    patients.clear();
    Reload(BinarySerializerRuntime::GetBytes(*rooms));
    EXPECT_EQ(dynamic_cast<WorkshopController&>(Room("Studio")).MentorsAmount(), 1);
}

// The step counts from 1 to 5 within a model and starts again with the next: tier 5 is step 5 of
// the old computer, tier 6 is step 1 of the new one. The threshold is a tier counted from 1, so 6
// is found at index 5 of the list. At the end there is no further model, and 15 stays the
// threshold even for tier 15. The cases must rise in tier, because the same tool is upgraded from
// one to the next.
TEST_F(WorkshopsTest, AToolLooksNewEveryFiveLevels) {
    Workshop("TrollFactory");
    struct {
        int tier, step, threshold;
        const char* model;
    } steps[] = {{1, 1, 6, "OldComputer"}, {5, 5, 6, "OldComputer"}, {6, 1, 11, "Computer3"},
                 {10, 5, 11, "Computer3"}, {11, 1, 15, "Computer4"}, {15, 5, 15, "Computer4"}};
    for (auto [tier, step, threshold, model] : steps) {
        auto& tool = dynamic_cast<ToolFacility&>(Equipment("TrollFactory", 0, tier));
        EXPECT_EQ(tool.Step(), step) << tier;
        EXPECT_EQ(tool.NextThresholdTier(), tool.FacilityInfo().tiers[threshold - 1]) << tier;
        EXPECT_TRUE(tool.Owner().Find(model)) << tier;
    }
}

TEST_F(WorkshopsTest, TheLaborScreenSharesOutWorkersAndLeadsToTheirRooms) {
    Workshop("Studio");
    for (int tool = 0; tool < 4; tool++) Equipment("Studio", tool);
    Manager().ShowUiElement(UiElementType::LaborScreen);
    Wait(1);
    Keep("Labour");
    auto screen = Manager().GetActiveUiElement<LaborScreen>();
    ASSERT_TRUE(screen);
    screen->Show();  // as a lesson does
    // The panels are taken by position: workshops, garages, water.
    LaborSourcePanel &workshops = *screen->panels[0], &garages = *screen->panels[1], &water = *screen->panels[2];
    EXPECT_FALSE(garages.IsShowing());
    EXPECT_TRUE(workshops.Owner().Active());
    // There is no tool in the water room, so no worker can be added.
    EXPECT_FALSE(water.plusButton->Interactable());
    EXPECT_EQ(workshops.workersText->text, "4");
    // All four workplaces are wanted already. Only after one is taken away can the plus button be
    // used again.
    EXPECT_FALSE(workshops.plusButton->Interactable());
    // This button reacts when the finger goes down, so the event is sent straight to its trigger.
    workshops.minusButton->Owner().Get<ObservableStickClickTrigger>()->OnPointerDown({});
    EXPECT_EQ(workshops.workersText->text, "3");
    EXPECT_EQ(center->GetMechanic<WorkshopsMechanicController>()->WorkplacesDesired(), 3);
    EXPECT_TRUE(workshops.plusButton->Interactable());
    Tap("Show me");
    Wait(1);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::LaborScreen));
    EXPECT_TRUE(Manager().IsShowing(UiElementType::ModuleBuiltGeneric));

    Workshop("AmmunitionFactory");
    // With two workshops, two visits must lead to two different rooms. A set doesn't care which
    // comes first, but would hold just one entry if the same room were shown twice.
    std::set<ModuleController*> seen;
    for (int time = 0; time < 2; time++) {
        Manager().ShowUiElement(UiElementType::LaborScreen);
        Wait(1);
        Button& showMe = *Manager().GetActiveUiElement<LaborScreen>()->panels[0]->showSourceButton;
        showMe.OnPointerDown({});
        showMe.OnPointerClick({});
        Wait(5);  // however long he looks around there
        seen.insert(center->GetMechanic<WorkshopsMechanicController>()->lastSeenRoom.Get());
    }
    EXPECT_THAT(seen, testing::UnorderedElementsAre(&Room("Studio"), &Room("AmmunitionFactory")));
}

TEST_F(LaborTest, ATapOnTheWaterRoomBeginsTheLessonInsteadOfOpeningIt) {
    auto trigger = Make<LaborTutorialTrigger>();
    int fired = 0;
    Subscription listening = trigger->OnTrigger().Subscribe([&] { fired++; });
    trigger->Enable(center->Entity());
    RunFrames(2);
    // The first tap goes to the trigger and must not open the room as well. The second finds the
    // trigger used up and opens the room as usual.
    Open("WaterPlant");
    EXPECT_EQ(fired, 1);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::ModuleBuiltGeneric));
    Open("WaterPlant");
    EXPECT_TRUE(Manager().IsShowing(UiElementType::ModuleBuiltGeneric));
}
