/*
 * Follows patients from the truck through admission to a bed and out at the gate, and checks that
 * each stage pays and counts once. BringTruck sets off the arrival, and the tests then run
 * simulated time until a condition holds or a limit is reached. One test saves the rooms whenever
 * a patient's status changes and later reloads each of those saves to compare money, cures and
 * beds. The last one repeats the arrival in other hospitals.
 */
#include "agents/brain.h"
#include "app/game.h"
#include "app/saves/config_values.h"
#include "core/ecs/entity_bindings.h"
#include "core/serialization/binary_serializer.h"
#include "engine/base/number_text.h"
#include "engine/flow/task.h"
#include "modules/sector.h"
#include "patients/discharge.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "progression/scenario.h"
#include "screens/hospital_test.h"
#include "world/camera_controller.h"

namespace {

struct JourneyTest : HospitalTest {
    PatientsFellowship& Patients() { return *center->PatientsFellowship(); }
    // Counts everybody who has an entity, also those still on their way. PatientsAmount counts
    // those who have settled in a cell.
    int PatientsInTheSave() { return int(rooms->GetEntitiesByType(PatientController::ClassAlias).size()); }
    int Cured() { return center->Sectors().front()->PatientsCommunity()->CuredAmount(); }
    int Cash() { return center->MoneyController()->MoneyLeftInt(); }
    // The generator has to be initialized before it can be told to send a truck.
    void BringTruck() {
        trucks = center->GetMechanic<PatientGeneratorController>();
        trucks->Initialize().Forget();
        trucks->TryStartArrive();
    }
    ~JourneyTest() override {
        // Null if the test brought no truck, or has already disabled it and let go of it.
        if (trucks) trucks->Disable();
    }
    Ref<PatientGeneratorController> trucks;
};

}  // namespace

TEST_F(JourneyTest, PatientsComeByTruckAndGoHomeWell) {
    int cash = Cash();
    BringTruck();
    ASSERT_TRUE(RunUntil([&] { return PatientsInTheSave() == 4; }, 30));
    Keep("Arrival");
    RunSeconds(6, 0.1);
    Keep("Admissions");
    ASSERT_TRUE(RunUntil([&] { return Patients().PatientsAmount().Value() == 4; }, 200));
    Keep("Ward");
    EXPECT_EQ(trucks->State().Value(), GenerationState::Ready);
    // At least 50 for each of the four, so 200 or more; other income may come on top in the
    // meantime.
    EXPECT_GE(Cash(), cash + 4 * 50);

    Ref<PatientController> patient = Patients().AllPatients().front();
    PatientsCommunity& community = patient->Community();
    // Asked for while he still lives here, to be compared with the cash once he has gone.
    float reward = community.ReleaseReward(patient->IsRegular());
    cash = Cash();
    // Held weakly, because the ceremony may be gone after the first tap; the second tap below
    // therefore checks it.
    Weak<CureCeremony> prompt;
    Subscription listening = Game::MessageBroker.Receive<PatientReadyForCureMessage>().Subscribe(
        [&](const PatientReadyForCureMessage& message) { prompt = message.cure; });
    Game::MessageBroker.Publish(ScenarioCompletedMessage{ScenarioInfo::OneShot(AuxiliaryTutorialType::new_game_cured)});
    CuredTaskSource discharge;
    patient->PatientStatus().isCured = true;
    patient->Brain()->SetTask(discharge.GetNextTask(*patient, {}));
    ASSERT_TRUE(RunUntil([&] { return bool(prompt); }, 60));
    Wait(0.6);
    Keep("Cured");
    Tap("Ready to go home");
    if (prompt) prompt->OnCuredReaction();  // another tap
    // Two reactions, one cure: the second must not count again.
    EXPECT_EQ(center->Cured().Value(), 1);
    Wait(1.7);
    Keep("Goodbye");
    EXPECT_TRUE(Sees("/ " + Grouped(RemoteHelper::CuredTarget(center->CenterType()))));
    EXPECT_TRUE(CameraController::PositionIsVisible(patient->Transform().World().position));
    // An empty id means that he has given up his cell. The Ref keeps him readable until then.
    ASSERT_TRUE(RunUntil([&] { return patient->CellId() == CellId(); }, 90));
    Wait(0.4);
    Keep("At the gate");
    EXPECT_EQ(Cash(), cash + ToInt(reward));
    EXPECT_EQ(center->Cured().Value(), 1);
}

// Killed at any moment of the way, from the truck to the gate: what the save knows is there again, and no more.
TEST_F(JourneyTest, NobodyIsLostOrPaidForTwiceWheneverTheGameEnds) {
    // The bytes of one save, with what a reload of them has to lead to.
    struct Moment {
        std::string save, what;
        int cash = 0, cured = 0, home = 0;
        float owed = 0;
    };
    std::vector<Moment> moments;
    auto look = [&] {
        Moment now{.cash = Cash(), .cured = Cured()};
        for (const Ref<Entity>& entity : rooms->GetEntitiesByType(PatientController::ClassAlias)) {
            auto patient = MainControllerOf<PatientController>(*entity);
            const PatientStatusComponent& status = patient->PatientStatus();
            // Free with a cell id still set means discharged but not yet paid for. The id is
            // cleared with the payment, so Free without one is marked as paid.
            bool isFree = status.cellStatus == PatientCellStatus::Free;
            now.what += fmt::format("{}{} ", status.cellStatus, isFree && status.id == CellId() ? ", paid" : "");
            if (status.cellStatus == PatientCellStatus::SettledDown) now.home++;
            if (isFree && status.id != CellId()) now.owed += patient->Community().ReleaseReward(patient->IsRegular());
        }
        // Keeps a moment only when some status differs from the last one kept, or there would be a
        // save for each check.
        if (!moments.empty() && moments.back().what == now.what) return;
        now.save = BinarySerializerRuntime::GetBytes(*rooms);
        moments.push_back(now);
    };
    // The comma runs look before every check of the condition, so no step between two checks goes
    // unrecorded.
    auto runUntil = [&](auto isDone) { return RunUntil([&] { return look(), isDone(); }, 300); };
    BringTruck();
    ASSERT_TRUE(runUntil([&] { return Patients().PatientsAmount().Value() == 4; }));
    auto discharge = Make<CuredTaskSource>();
    for (int i = 0; i < 2; i++) {
        PatientController& patient = *Patients().AllPatients()[i];
        patient.PatientStatus().isCured = true;
        patient.Brain()->AddTaskSource(discharge);
    }
    ASSERT_TRUE(runUntil([&] { return PatientsInTheSave() == 2; }));
    // Leaves null in the fixture, so the destructor does not disable the truck again, and stops it
    // before the reloads.
    std::exchange(trucks, nullptr)->Disable();

    EXPECT_GE(moments.size(), 10u);
    for (const Moment& moment : moments) {
        SCOPED_TRACE(moment.what);
        // The balance is set back by hand: with 700 now and 500 then, it adds -200.
        center->MoneyController()->AddMoney(float(moment.cash - Cash()));
        Reload(moment.save);
        // Rewards still owed are paid on loading: 500 in cash and two rewards of 100 make 700.
        EXPECT_EQ(Cash(), moment.cash + ToInt(moment.owed));
        EXPECT_EQ(Cured(), moment.cured);
        EXPECT_EQ(Patients().PatientsAmount().Value(), moment.home);
        // Whoever had not settled down, or was already leaving, is not brought back.
        EXPECT_EQ(PatientsInTheSave(), moment.home);
        int free = 0;
        for (const CellInfo& cell : Patients().AvailableCells()) free += cell.freeSpace;
        // Beds kept for those who are gone must be free again: of 20 places with 3 at home, 17.
        EXPECT_EQ(free, Patients().PatientsCap() - moment.home);
    }
}

// The truck stops in each hospital, and whoever comes by it finds a bed there.
struct JourneyInEachHospitalTest : HospitalTest, testing::WithParamInterface<CenterType> {
    // The large picture is made only when pictures are wanted; otherwise a tiny one saves time.
    JourneyInEachHospitalTest() : HospitalTest(Picture::AreWanted() ? ivec2(800, 1200) : ivec2(90, 160), GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(, JourneyInEachHospitalTest, eachHospital, NameOfHospital);

TEST_P(JourneyInEachHospitalTest, PatientsGetFromTheTruckToTheirBeds) {
    auto trucks = center->GetMechanic<PatientGeneratorController>();
    trucks->Initialize().Forget();
    trucks->TryStartArrive();
    PatientsFellowship& patients = *center->PatientsFellowship();
    auto known = [&] { return int(rooms->GetEntitiesByType(PatientController::ClassAlias).size()); };
    EXPECT_TRUE(RunUntil([&] { return known() > 0; }, 30));
    // Once the truck is ready again nobody else gets off, so the number of patients is final for
    // the checks below.
    EXPECT_TRUE(RunUntil([&] { return trucks->State().Value() == GenerationState::Ready; }, 100));
    EXPECT_GE(known(), 4);
    EXPECT_TRUE(RunUntil([&] { return patients.PatientsAmount().Value() == known(); }, 600));
    Keep(std::string(NameOf(GetParam())));
    trucks->Disable();
}
