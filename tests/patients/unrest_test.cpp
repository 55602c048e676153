/*
 * Plays through the unrest of patients: single meltdowns, outbreaks fought against orderlies, and
 * the punishment that follows. The fixture starts the centre's clock, settles patients with
 * running brains and creates the outbreak mechanic on first use; tests then speed up time and wait
 * for tasks, casualties or results. An outbreak has two ends: the fight is over first, and its
 * instance goes only when the player has closed the result. The two GameTest cases at the end
 * start the whole program, since they depend on the pause between outbreaks and on a restart.
 */
#include "agents/agent_indicators.h"
#include "agents/brain.h"
#include "agents/fighting.h"
#include "agents/orderlies.h"
#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "app/cycle/game_view_mode.h"
#include "app/game_test.h"
#include "app/time/time_scale.h"
#include "core/serialization/binary_serializer.h"
#include "engine/flow/task.h"
#include "engine/world/navigation.h"
#include "modules/cell.h"
#include "modules/intensive_therapy.h"
#include "modules/radiation_therapy.h"
#include "modules/sector.h"
#include "patients/discharge.h"
#include "patients/hysteria.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "progression/lead_to.h"
#include "progression/tutorial.h"
#include "screens/hospital_test.h"
#include "screens/outbreak_lesson.h"
#include "screens/outbreak_panels.h"
#include "ui/ui_manager.h"
#include "world/camera_controller.h"
#include "world/center_time.h"

namespace {

struct UnrestTest : HospitalTest {
    // Meltdowns are set for a time of day, so the centre's clock has to run before a test
    // schedules one.
    UnrestTest() : HospitalTest({540, 960}) {
        CenterTimeController& clock = *center->CenterTimeController();
        clock.Activate();
        clock.RunTime();
    }
    ~UnrestTest() override {
        if (outbreaks) outbreaks->Disable();
        // The time scale is shared by the whole process; left at 4 or 20, it would speed up the
        // tests that follow.
        TimeScale::SetTimeScale(1);
        center->CenterTimeController()->Deactivate();
    }
    SectorController& Sector() { return *center->Sectors().front(); }
    IntensiveTherapyController& Therapy() { return Sector().IntensiveTherapy(); }
    // The brain is started last, when he is initialized and settled, because it begins to choose
    // tasks from then on.
    PatientController& Settle(int cell) {
        CellController& home = *Sector().Blocks().front()->Cells()[cell];
        Ref<PatientController> patient = center->PatientsFellowship()->CreatePatient(home.Info());
        patient->SetInstantiationInfo({Pose{home.SpawnPoint()}});
        patient->Initialize().Forget();
        patient->Community().SettleDownPatientOnline(*patient);
        patient->Brain()->StartBrain();
        return *patient;
    }
    OrderliesGuild& Orderlies() { return *center->StaffController()->GetGuild<OrderliesGuild>(); }
    // Everybody who can breaks out.
    OutbreakInstance& BreakOut() {
        // The session has to be in the game, or the outbreak would not be let in.
        SequenceSSM::CreateAndRun({Make<SetSessionState>(SessionState::InGame)});
        // Created and initialized once; a test that has already done so keeps its own mechanic.
        if (!outbreaks) {
            outbreaks = center->GetMechanic<OutbreakController>();
            outbreaks->Initialize().Forget();
        }
        // The true forces the start. Without it the pause after the last outbreak and the sector's
        // odds have their say.
        EXPECT_TRUE(outbreaks->TryStartOutbreak(Sector(), true));
        return *outbreaks->OutbreakInstance();
    }
    FightingController& FighterOf(const IAgent& agent) { return *agent.Transform().Get<FightingController>(); }
    void LookAt(const IAgent& somebody) {
        CameraController::FocusOn(somebody.Transform().World().position);
        CameraController::SetZoomSpeedBased(30, 1000);
        Wait(0.3);
    }
    void LoseHisNerve(PatientController& patient) {
        // One minute ahead on the centre's clock, so it comes soon but not within this call.
        patient.ScheduleHysteria(center->CenterTimeController()->CenterTimeOfDay() + std::chrono::minutes(1),
                                 Sector().Entity().GetComponent<HysteriaSettingsComponent>());
    }
    Ref<OutbreakController> outbreaks;
};

}  // namespace

TEST_F(UnrestTest, AMeltdownSpoilsTheRoomUntilAnOrderlyTakesHimAway) {
    PatientController &patient = Settle(0), &neighbour = Settle(0);
    Wait(5);
    TimeScale::SetTimeScale(4);
    LoseHisNerve(patient);
    ASSERT_TRUE(RunUntil([&] { return bool(patient.Brain()->CurrentTask<HysteriaTask>()); }, 5));
    Wait(1);
    LookAt(patient);
    Keep("Meltdown");
    // One meltdown at a time: while he rages, he cannot be chosen again.
    EXPECT_FALSE(patient.IsCapableOfHysteria());

    // Puts both in the same room by hand, as the loss of joy is for those who share it.
    patient.currentModule = neighbour.currentModule = *Sector().Blocks().front()->Cells()[0];
    float joy = neighbour.Need(Stat::Joy).Current();
    EXPECT_TRUE(RunUntil([&] { return neighbour.Need(Stat::Joy).Current() < joy; }, 5));
    ASSERT_TRUE(RunUntil([&] { return bool(patient.Brain()->CurrentTask<EscortToIntensiveTherapyTask>()); }, 30));
    LookAt(patient);
    Keep("Calmed");
    // The punishment begins at the end of the escort, not when the orderly calms him.
    ASSERT_TRUE(RunUntil([&] { return patient.PatientStatus().isPunished; }, 30));
    Wait(1);
    LookAt(patient);
    Keep("IntensiveTherapy");
    EXPECT_EQ(Therapy().Remained().Value(), 1);

    // The clock rests while the hospital is replaced, and is started again for the new one.
    center->CenterTimeController()->Deactivate();
    Reload(BinarySerializerRuntime::GetBytes(*rooms));  // his time there goes on
    center->CenterTimeController()->Activate();
    EXPECT_EQ(Therapy().Remained().Value(), 1);
    auto patients = center->PatientsFellowship()->AllPatients();
    // The references from before the reload are of no use now, so he is found by the one thing
    // that sets him apart. Exactly one patient is being punished, so the search cannot come up
    // empty.
    Ref<PatientController> again =
        *std::ranges::find_if(patients, [](auto& one) { return one->PatientStatus().isPunished; });
    Wait(1);
    EXPECT_LT(glm::distance(again->Transform().World().position, Therapy().PatientPoint()), 4);
    // Moves the end of his punishment to now, which spares the test the wait.
    again->PatientStatus().redemptionTime = App::Time();
    ASSERT_TRUE(RunUntil([&] { return !again->PatientStatus().isPunished; }, 20));
    EXPECT_EQ(Therapy().Remained().Value(), 0);
    EXPECT_TRUE(RunUntil([&] { return again->Brain()->CurrentTaskPriority() < 500; }, 30));
}

TEST_F(UnrestTest, AMeltdownWaitsForWhoeverIsHired) {
    PatientController& patient = Settle(0);
    // Dismisses orderlies until none is left.
    while (Orderlies().Fire()) {
    }
    TimeScale::SetTimeScale(20);
    LoseHisNerve(patient);
    ASSERT_TRUE(RunUntil([&] { return bool(patient.Brain()->CurrentTask<HysteriaTask>()); }, 5));
    // Nobody can calm him, so he must still be at it after a time in which an orderly would long
    // have come.
    RunSeconds(20);
    EXPECT_TRUE(patient.Brain()->CurrentTask<HysteriaTask>());
    // Whoever is hired later has to take up a meltdown that began before he came.
    Orderlies().Hire(true).Forget();
    EXPECT_TRUE(RunUntil([&] { return patient.PatientStatus().isPunished; }, 30));
}

TEST_F(UnrestTest, OnlyAFixedShareOfTheUnhappyOnesRages) {
    HysteriaSettingsComponent& settings = *Sector().Entity().GetComponent<HysteriaSettingsComponent>();
    // Draws without putting back and fills up again when empty. Chance evens out over a full bag,
    // which is why 22 draws give exactly 2 and not roughly 2, in every round.
    ShuffleBag bag;
    for (int round = 0; round < 3; round++) {
        int raging = 0;
        for (int draw = 0; draw < 22; draw++) raging += bag.Draw(settings.notAHysteria, settings.hysteria);
        EXPECT_EQ(raging, 2);
    }
    // With nothing in the bag the answer is no, instead of an endless refill.
    EXPECT_FALSE(ShuffleBag().Draw(0, 0));

    PatientController& patient = Settle(0);
    auto rolls = [&] {  // of 22, how many made him rage at once
        int count = 0;
        for (int roll = 0; roll < 22; roll++) {
            Sector().HysteriaController()->Roll(patient, {}, {});
            // The bool adds 0 or 1. The sources are removed right after, or the next roll would
            // count the same one again.
            count += patient.Brain()->HasTaskSourceOfType<HysteriaTaskSource>();
            patient.Brain()->RemoveAllTaskSources();
        }
        return count;
    };
    EXPECT_EQ(rolls(), 0);  // he wants for nothing
    // Hunger makes him one of the unhappy, and now the fixed share applies: 2 of 22.
    patient.Need(Stat::Food).Apply(-70);
    EXPECT_EQ(rolls(), 2);
    // Still hungry, but who is already being punished does not roll.
    patient.PatientStatus().isPunished = true;
    EXPECT_EQ(rolls(), 0);
}

TEST_F(UnrestTest, OrderliesPutDownAnOutbreak) {
    // Two patients in each of two cells, so that the fighting has more than one place.
    std::vector<Weak<PatientController>> patients{Settle(0), Settle(0), Settle(1), Settle(1)};
    patients[0]->Need(Stat::Food).Apply(-60);
    Wait(5);
    OutbreakInstance& outbreak = BreakOut();
    // Settles the outcome beforehand: the patients lose, and both orderlies are there at the end
    // to be counted.
    for (const auto& orderly : Orderlies().Staff()) FighterOf(*orderly).IsInvincible = true;
    LookAt(*patients[0]);
    Wait(2);
    Keep("Outbreak");
    SceneObject& away = patients[3]->Transform();
    Pose there = away.World();
    // An average of the four positions would be drawn a quarter of the way, 22.5 units, towards
    // the one who is far off. The limit of 12 below tells such a point from a real centre of
    // fighting.
    away.SetWorld({there.position + vec3(90, 0, 0)});
    std::optional<vec3> place = outbreak.TryFindEpicenter();
    // Back before time runs on, so his absence touches nothing but the question in between.
    away.SetWorld(there);
    ASSERT_TRUE(place);
    EXPECT_LT(glm::distance(*place, patients[0]->Transform().World().position), 12) << "not between two fights";
    CameraController::FocusOn(*place);
    Wait(2);
    Keep("Fight");
    // A weapon in somebody's hand hangs below him in the scene. Dropped, it is a root of its own,
    // so the roots are what is counted.
    auto weaponsOnTheGround = [] {
        return std::ranges::count_if(SceneObject::Roots(),
                                     [](const auto& root) { return bool(root->template Get<Item>()); });
    };
    ASSERT_TRUE(RunUntil([&] { return weaponsOnTheGround() > 0; }, 60));
    ASSERT_TRUE(RunUntil([&] { return !outbreaks->IsOutbreakActive(); }, 60));
    // The end of the fight clears away what was dropped.
    EXPECT_EQ(weaponsOnTheGround(), 0);
    EXPECT_EQ(outbreak.State(), OutbreakState::OrderliesWon);
    EXPECT_EQ(outbreak.PatientsCasualties(), 4);
    EXPECT_EQ(Orderlies().CurrentTotal(), 2);
    // All four who were beaten are now being punished.
    EXPECT_EQ(Therapy().Remained().Value(), 4);
    Wait(1);
    Keep("OrderliesWon");
    EXPECT_FALSE(outbreaks->TryStartOutbreak(Sector(), true));  // its result comes first
    Tap("OK");
    Wait(1);
    // The instance outlives the fight until the result is closed, which is why its state and
    // casualties could be read above.
    EXPECT_FALSE(outbreaks->OutbreakInstance());
    for (const auto& orderly : Orderlies().Staff()) EXPECT_LT(orderly->Brain()->CurrentTaskPriority(), 1000);
    Keep("CalmAgain");
}

TEST_F(UnrestTest, NoOutbreakBeginsBehindAGiftOrTheStoreAndItsResultWaitsForWhoBuysThings) {
    Settle(0);
    Wait(5);
    // Does by hand what BreakOut would do, since the refusals have to be tried before there is an
    // outbreak. BreakOut finds the mechanic there later and does not initialize it twice.
    SequenceSSM::CreateAndRun({Make<SetSessionState>(SessionState::InGame)});
    outbreaks = center->GetMechanic<OutbreakController>();
    outbreaks->Initialize().Forget();
    for (UiElementType screen : {UiElementType::DailyRewards, UiElementType::Store}) {
        Manager().ShowUiElement(screen);
        Wait(0.5);
        EXPECT_FALSE(outbreaks->TryStartOutbreak(Sector(), true));
        Manager().HideUiElement(screen);
        Wait(0.5);
    }
    BreakOut();
    // Opened while they fight, so that the end of the outbreak falls behind another screen.
    Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, Ref<ModuleController>(&Therapy()));
    ASSERT_TRUE(RunUntil([&] { return !outbreaks->IsOutbreakActive(); }, 60));
    // Ample time for the result to appear if it did not wait.
    Wait(3);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::OutbreakResult));
    Manager().HideUiElement(UiElementType::ModuleBuiltGeneric);
    // Closing the screen is enough: the result comes by itself, without another event.
    Wait(2);
    EXPECT_TRUE(Manager().IsShowing(UiElementType::OutbreakResult));
}

TEST_F(UnrestTest, TheLessonLooksAtTheFightUntilThePlayerLooksIntoARoom) {
    for (int cell : {0, 0, 1}) Settle(cell);
    Wait(5);
    OutbreakInstance& outbreak = BreakOut();
    Ref<SequenceSSM> lesson = SequenceSSM::CreateAndRun({Make<FocusOnOutbreakStep>()});
    // Measures from the point that the camera looks at, not from the camera, which hangs at a
    // distance.
    auto isSeen = [](vec3 place) { return glm::distance(CameraController::PointInPlane(), place) < 20; };
    Wait(2);
    EXPECT_TRUE(isSeen(*outbreak.TryFindEpicenter()));
    ModuleController& room = *center->GetModule<OrderliesRoomController>();
    // Now two things want the camera, the lesson and the player's wish to see a room. The player
    // has to win, and keep it for the two seconds that follow.
    LeadTo(room);
    Wait(2);
    EXPECT_TRUE(isSeen(room.WorldObject()->World().position));
    // The lesson was still running and would go on steering the camera.
    lesson->Cancel();
}

TEST_F(UnrestTest, WhoWinsAgainstTheOrderliesRunsAwayUnlessHeIsWell) {
    PatientController& patient = Settle(0);
    Settle(0);
    PatientController &well = Settle(1), &soonWell = Settle(1);
    Wait(2);
    // Set before the outbreak, so he takes no part. The other one becomes well when he is already
    // fighting, and fights on.
    well.PatientStatus().isCured = true;
    OutbreakInstance& outbreak = BreakOut();
    Wait(0.5);
    EXPECT_FALSE(FighterOf(well).IsFighting());
    EXPECT_TRUE(FighterOf(soonWell).IsFighting());
    soonWell.PatientStatus().isCured = true;
    // Enough to fell an orderly at one blow, so the patients win without a fight whose length
    // could vary.
    for (const auto& orderly : Orderlies().Staff()) FighterOf(*orderly).ReceiveDamage(1000);
    ASSERT_TRUE(RunUntil([&] { return !outbreaks->IsOutbreakActive(); }, 10));
    EXPECT_EQ(outbreak.State(), OutbreakState::PatientsWon);
    EXPECT_EQ(outbreak.OrderliesCasualties(), 2);
    EXPECT_EQ(patient.Indicators().Value(), IndicatorMode::Off) << "nobody asks any more how he feels";
    Wait(1);
    Keep("PatientsWon");
    EXPECT_TRUE(Sees("They have gone"));
    EXPECT_EQ(Orderlies().CurrentTotal(), 0);
    Tap("OK");
    Wait(1);
    // The two from the first cell have run away. The two who are well stay, also the one who
    // fought.
    EXPECT_EQ(center->PatientsFellowship()->PatientsAmount().Value(), 2) << "their cures still count when they leave";
    EXPECT_EQ(center->PatientsFellowship()->AvailableCells().size(), 1u);
    EXPECT_EQ(center->Cured().Value(), 0);
    // The number above falls at once, but those who flee keep their entities until they are off
    // the premises.
    EXPECT_TRUE(RunUntil([&] { return rooms->GetEntitiesByType(PatientController::ClassAlias).size() == 2; }, 60));
}

TEST_F(UnrestTest, RadiationTherapyShortensAPunishment) {
    auto& radiation = *center->GetModule<RadiationTherapyController>();
    radiation.ForceBuild();
    // A built room is not enough; its equipment gets a level too, before anybody can be treated.
    for (const Weak<IFacility>& facility : radiation.Facilities()) facility->Upgrade(true).Forget();
    RunFrames(2);
    PatientController &treated = Settle(0), &cured = Settle(0);
    cured.PatientStatus().isCured = true;  // nobody treats him any more
    TimeScale::SetTimeScale(4);
    // Punishes both directly, so there is no need for a meltdown, an orderly or an escort.
    for (PatientController* one : {&treated, &cured}) Therapy().Punish(*one);
    EXPECT_EQ(Therapy().Remained().Value(), 2);
    ASSERT_TRUE(RunUntil([&] { return bool(treated.Brain()->CurrentTask<TakeRadiationTreatmentTask>()); }, 60));
    // The punishment is lifted as the treatment begins, and his place in therapy is free at that
    // moment, while the other one stays.
    EXPECT_FALSE(treated.PatientStatus().isPunished);
    EXPECT_TRUE(cured.PatientStatus().isPunished);
    EXPECT_EQ(Therapy().Remained().Value(), 1);
    EXPECT_TRUE(RunUntil([&] { return treated.Brain()->CurrentTaskPriority() < 500; }, 120));
}

TEST_F(UnrestTest, NoWallKeepsFightersFromEachOther) {
    PatientController& patient = Settle(0);
    // Dismisses before it compares: of two orderlies one goes, then the count is 1 and the loop
    // ends. One must remain to fight.
    while (Orderlies().Fire() && Orderlies().CurrentTotal() > 1) {
    }
    Wait(2);
    BreakOut();
    Wait(2);
    // Far from the orderly, so that they have to cross the hospital to meet.
    patient.MovementBehaviour().WarpTo(Therapy().PatientPoint());
    // The casts give both the common type that the list needs.
    for (IAgent* one : {static_cast<IAgent*>(&patient), static_cast<IAgent*>(Orderlies().Staff().front().Get())})
        for (float turn = 0; turn < 360; turn += 90) {
            Weak<SceneObject> wall = SceneObject::New("wall");
            quat side = Turn({0, turn, 0});
            wall->SetWorld({one->Transform().World().position + side * vec3(0, 0, 5), side});
            wall->Add<NavObstacle>()->size = {11, 4, 1};
        }
    // No way leads from one to the other, and yet the fight must come to an end.
    EXPECT_TRUE(RunUntil([&] { return !outbreaks->IsOutbreakActive(); }, 60));
}

// With what a hospital has after twenty minutes, when nobody has bought them anything yet.
TEST_F(UnrestTest, EnoughOrderliesHoldAHospitalWithoutAnyEquipment) {
    // Alternates between two cells, nine in each.
    for (int i = 0; i < 18; i++) Settle(i % 2);
    while (Orderlies().CurrentTotal() < 7) Orderlies().Hire(true).Forget(), RunFrames(1);
    Wait(5);
    OutbreakInstance& outbreak = BreakOut();
    ASSERT_TRUE(RunUntil([&] { return !outbreaks->IsOutbreakActive(); }, 60));
    EXPECT_EQ(outbreak.State(), OutbreakState::OrderliesWon);
    // Nobody has fled: all who were settled are still patients.
    EXPECT_EQ(center->PatientsFellowship()->PatientsAmount().Value(), 18);
}

// What the patients screen says of a danger, and what can happen, stand in two lists.
TEST_F(UnrestTest, ACalmSectorHasNoOutbreak) {
    // The highest value that the indicator still shows as its first, calmest step, so the edge of
    // that step is tested and not its middle.
    float calm = Content::Get<AggressionIndicatorConfig>("AggressionIndicatorConfig")->entries.front().maxAggression;
    for (const char* sector : {"Sector", "Event1Sector1", "Event2Sector1"}) {
        auto settings = CastTo<OutbreakSectorSettings>(
            Content::Get<EntityBuilder>(sector)->GetComponent(OutbreakSectorSettings::ClassAlias));
        // With a weight of 0 an outbreak cannot be drawn, whatever the other weight is.
        EXPECT_EQ(settings->entries[settings->IndexOf(calm)].outbreak, 0) << sector;
    }
}

// Three of them, and what costs less than a ward by then.
TEST_F(UnrestTest, EquipmentIsWorthMoreThanNumber) {
    // Fourteen against three, nearly five to each orderly, where the hospital without equipment
    // has eighteen against seven, fewer than three to each. What the pieces add has to make up for
    // that.
    for (int i = 0; i < 14; i++) Settle(i % 2);
    while (Orderlies().CurrentTotal() < 3) Orderlies().Hire(true).Forget(), RunFrames(1);
    auto& room = *center->GetModule<OrderliesRoomController>();
    for (const Weak<IFacility>& piece : room.Facilities())
        if (piece->NextTierCost() < CostInfo::Cash(1500)) piece->Upgrade(true).Forget();
    Wait(5);
    OutbreakInstance& outbreak = BreakOut();
    ASSERT_TRUE(RunUntil([&] { return !outbreaks->IsOutbreakActive(); }, 60));
    EXPECT_EQ(outbreak.State(), OutbreakState::OrderliesWon);
}

TEST_F(GameTest, ABreakLiesBetweenTwoOutbreaksAndNoneAfterTheReturn) {
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    // Without a settled patient there would be nobody to break out.
    Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->SpawnSettledDownPatient(false).Forget();
    RunSeconds(1);
    SectorController& sector = *Game::CurrentCenter->Sectors().front();
    auto& anger = sector.Entity().GetComponent<OutbreakSectorSettings>()->entries;
    // A single step with odds of 0 to 1, so that chance always says yes and a refusal below can
    // come from the pause alone.
    auto asAuthored = std::exchange(anger, {{.maxAggression = 1, .notAnOutbreak = 0, .outbreak = 1}});
    auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>();
    // A reference into the component, so that writing to it moves the time that the mechanic
    // itself reads.
    DateTime& last = outbreaks->Entity().GetComponent<OutbreakGlobalStatus>()->lastOutbreakAt;
    DateTime before = std::exchange(last, App::Time());
    EXPECT_FALSE(outbreaks->TryStartOutbreak(sector));
    last = before;
    // The time of the last outbreak is again what it was at the start, long enough ago for the
    // next one.
    EXPECT_TRUE(outbreaks->TryStartOutbreak(sector)) << "who plays five minutes at a time meets them, too";
    // The table was changed in place, through a reference, so the authored one has to be put back.
    anger = asAuthored;
}

// The whole program, which is closed in the middle of a fight.
TEST_F(GameTest, AFightHoldsThePlayerHereUntilTheProgramCloses) {
    Start();
    ASSERT_TRUE(EntersGame());
    // The second hospital must be open, or a refused move could be put down to the lock and not to
    // the outbreak.
    Game::GetCenter(CenterType::Center2)->TryUnlock();
    auto spawn = [] {
        Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->SpawnSettledDownPatient(false).Forget();
    };
    for (int i = 0; i < 4; i++) spawn();
    RunSeconds(1);
    SectorController& sector = *Game::CurrentCenter->Sectors().front();
    ASSERT_TRUE(Game::CurrentCenter->GetMechanic<OutbreakController>()->TryStartOutbreak(sector, true));
    UiManager::Instance()->ShowUiElement(UiElementType::GameView, GameViewMode::Default);  // is filled anew
    RunSeconds(3);
    // The view was filled a second time during the outbreak, and must still show one notification
    // and not two.
    EXPECT_EQ(UiManager::Instance()->Owner().Below<OutbreakNotificationElement>(false).size(), 1u);
    // Asks for the move directly, past the screens. The outbreak has to hold the player back.
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    UiManager::Instance()->ShowUiElement(UiElementType::Relocation);
    RunSeconds(1.5);
    Keep("Hospitals during an outbreak");
    Tap("Outbreak");
    RunSeconds(1);
    // Neither the request nor the screen of hospitals has led away: the fight is still where the
    // player is.
    ASSERT_TRUE(OutbreakController::IsOutbreakHere());
    // Saves in the middle of the fight. The 50 gems are a mark by which the next start shows that
    // it read this save.
    SaveWith(50);

    // Starts the program again, so sector and whatever else was fetched before must not be used
    // from here on.
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 50);
    EXPECT_EQ(Game::CurrentCenter->CenterType(), CenterType::Center1);
    // A fight is not carried over: the patients are back, but the outbreak is not.
    EXPECT_FALSE(OutbreakController::IsOutbreakHere());
    RunSeconds(2);
    auto patients = Game::CurrentCenter->PatientsFellowship()->AllPatients();
    EXPECT_EQ(patients.size(), 4u);
    // None of them may still hold a task from the fight, which would rank higher than this.
    for (const auto& patient : patients) EXPECT_LT(patient->Brain()->CurrentTaskPriority(), 501);
    // What was cut short must not stand in the way of the next one.
    EXPECT_TRUE(Game::CurrentCenter->GetMechanic<OutbreakController>()->TryStartOutbreak(
        *Game::CurrentCenter->Sectors().front(), true));
}
