#include "agents/brain.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/game.h"
#include "core/serialization/binary_serializer.h"
#include "engine/flow/task.h"
#include "modules/cell.h"
#include "modules/intensive_therapy.h"
#include "modules/sector.h"
#include "patients/hysteria.h"
#include "patients/patients_fellowship.h"
#include "progression/time_scale.h"
#include "screens/hospital_test.h"
#include "world/camera_controller.h"
#include "world/center_time.h"

namespace {

struct UnrestTest : HospitalTest {
    UnrestTest() : HospitalTest({540, 960}) {
        CenterTimeController& clock = *center->CenterTimeController();
        clock.Activate();
        clock.RunTime();
    }
    ~UnrestTest() override {
        TimeScale::SetTimeScale(1);
        center->CenterTimeController()->Deactivate();
    }
    SectorController& Sector() { return *center->Sectors().front(); }
    IntensiveTherapyController& Therapy() { return Sector().IntensiveTherapy(); }
    PatientController& Settle(int cell) {
        CellController& home = *Sector().Blocks().front()->Cells()[cell];
        Ref<PatientController> patient = center->PatientsFellowship()->CreatePatient(home.Info());
        patient->SetInstantiationInfo({Pose{home.SpawnPoint()}});
        patient->Initialize().Forget();
        patient->Community().SettleDownPatientOnline(*patient);
        patient->Brain()->StartBrain();
        return *patient;
    }
    void LookAt(const IAgent& somebody) {
        CameraController::FocusOn(somebody.Transform().World().position);
        CameraController::SetZoomSpeedBased(30, 1000);
        Wait(0.3);
    }
    void LoseHisNerve(PatientController& patient) {
        patient.ScheduleHysteria(center->CenterTimeController()->CenterTimeOfDay() + std::chrono::minutes(1),
                                 Sector().Entity().GetComponent<HysteriaSettingsComponent>());
    }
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
    EXPECT_FALSE(patient.IsCapableOfHysteria());

    patient.currentModule = neighbour.currentModule = *Sector().Blocks().front()->Cells()[0];
    float joy = neighbour.Need(Stat::Joy).Current();
    EXPECT_TRUE(RunUntil([&] { return neighbour.Need(Stat::Joy).Current() < joy; }, 5));
    ASSERT_TRUE(RunUntil([&] { return bool(patient.Brain()->CurrentTask<EscortToIntensiveTherapyTask>()); }, 30));
    LookAt(patient);
    Keep("Calmed");
    ASSERT_TRUE(RunUntil([&] { return patient.PatientStatus().isPunished; }, 30));
    Wait(1);
    LookAt(patient);
    Keep("IntensiveTherapy");
    EXPECT_EQ(Therapy().Remained().Value(), 1);

    Reload(BinarySerializerRuntime::GetBytes(*rooms));  // his time there goes on
    EXPECT_EQ(Therapy().Remained().Value(), 1);
    auto patients = center->PatientsFellowship()->AllPatients();
    Ref<PatientController> again = *std::ranges::find_if(patients, [](auto& one) { return one->PatientStatus().isPunished; });
    Wait(1);
    EXPECT_LT(glm::distance(again->Transform().World().position, Therapy().PatientPoint()), 4);
    again->PatientStatus().redemptionTime = App::Time();
    ASSERT_TRUE(RunUntil([&] { return !again->PatientStatus().isPunished; }, 20));
    EXPECT_EQ(Therapy().Remained().Value(), 0);
    EXPECT_TRUE(RunUntil([&] { return again->Brain()->CurrentTaskPriority() < 500; }, 30));
}

TEST_F(UnrestTest, OnlyAFixedShareOfTheUnhappyOnesRages) {
    HysteriaSettingsComponent& settings = *Sector().Entity().GetComponent<HysteriaSettingsComponent>();
    ShuffleBag bag;
    for (int round = 0; round < 3; round++) {
        int raging = 0;
        for (int draw = 0; draw < 22; draw++) raging += bag.Draw(settings.notAHysteria, settings.hysteria);
        EXPECT_EQ(raging, 2);
    }
    EXPECT_FALSE(ShuffleBag().Draw(0, 0));

    PatientController& patient = Settle(0);
    auto rolls = [&] {  // of 22, how many made him rage at once
        int count = 0;
        for (int roll = 0; roll < 22; roll++) {
            Sector().HysteriaController()->Roll(patient, {}, {});
            count += patient.Brain()->HasTaskSourceOfType<HysteriaTaskSource>();
            patient.Brain()->RemoveAllTaskSources();
        }
        return count;
    };
    EXPECT_EQ(rolls(), 0);  // he wants for nothing
    patient.Need(Stat::Food).Apply(-70);
    EXPECT_EQ(rolls(), 2);
    patient.PatientStatus().isPunished = true;
    EXPECT_EQ(rolls(), 0);
}
