#include "agents/brain.h"
#include "app/game.h"
#include "core/serialization/binary_serializer.h"
#include "engine/flow/task.h"
#include "modules/sector.h"
#include "patients/discharge.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "screens/hospital_test.h"

namespace {

struct JourneyTest : HospitalTest {
    PatientsFellowship& Patients() { return *center->PatientsFellowship(); }
    int PatientsInTheSave() { return int(rooms->GetEntitiesByType(PatientController::ClassAlias).size()); }
    int Cash() { return center->MoneyController()->MoneyLeftInt(); }
    void BringTruck() {
        trucks = center->GetMechanic<PatientGeneratorController>();
        trucks->Initialize().Forget();
        trucks->TryStartArrive();
    }
    ~JourneyTest() override {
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
    EXPECT_GE(Cash(), cash + 4 * 50);

    Ref<PatientController> patient = Patients().AllPatients().front();
    PatientsCommunity& community = patient->Community();
    float reward = community.ReleaseReward(patient->IsRegular());
    cash = Cash();
    Weak<ICuredInteractionReactor> prompt;
    Subscription listening = Game::MessageBroker.Receive<PatientReadyForCureMessage>().Subscribe(
        [&](const PatientReadyForCureMessage& message) { prompt = message.task; });
    CuredTaskSource discharge;
    patient->PatientStatus().isCured = true;
    patient->Brain()->SetTask(discharge.GetNextTask(*patient, {}));
    ASSERT_TRUE(RunUntil([&] { return bool(prompt); }, 60));
    Wait(0.6);
    Keep("Cured");
    Tap("Ready to go home");
    prompt->OnCuredReaction();  // another tap
    EXPECT_EQ(center->Cured().Value(), 1);
    ASSERT_TRUE(RunUntil([&] { return patient->CellId() == CellId(); }, 90));
    EXPECT_EQ(Cash(), cash + ToInt(reward));
    EXPECT_EQ(center->Cured().Value(), 1);
}
