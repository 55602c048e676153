#include "agents/brain.h"
#include "engine/flow/task.h"
#include "modules/cell.h"
#include "patients/patients_fellowship.h"
#include "screens/hospital_test.h"
#include "screens/module_built.h"
#include "screens/special_patients.h"

// What one looks up about the hospital.
struct MenusTest : HospitalTest {
    MenusTest() : HospitalTest({540, 960}) { center->MoneyController()->AddMoney(50'000); }
    void Open(std::string_view key) {
        Tap(key);
        Wait(1);
    }
    PatientController& Settle(Ref<PatientController> patient) {
        patient->SetInstantiationInfo({Pose{patient->Cell().SpawnPoint()}});
        patient->Initialize().Forget();
        patient->Community().SettleDownPatientOnline(*patient);
        return *patient;
    }
    PatientsFellowship& Patients() { return *center->PatientsFellowship(); }
};

TEST_F(MenusTest, PatientsAreCountedWhileOneLooks) {
    Open("Patients");
    EXPECT_TRUE(Sees("0 of 4 beds taken"));
    EXPECT_TRUE(Sees("Nobody lives here yet"));
    PatientController& patient = Settle(Patients().CreateRandomPatient());
    Wait(0.2);
    EXPECT_TRUE(Sees("1 of 4 beds taken"));
    EXPECT_TRUE(Sees("1/4"));
    patient.Need(Stat::Joy).Apply(-1000);
    patient.Need(Stat::Food).Apply(1000);
    Wait(3);
    EXPECT_TRUE(Sees("100"));
    Keep("Patients 1 wards");
}

TEST_F(MenusTest, SpecialPatientsAreRemembered) {
    Open("Patients");
    Tap("Special");
    Wait(0.5);
    EXPECT_TRUE(Sees("No special patients yet"));
    PatientController& special = Settle(Patients().CreateSpecialPatientDebug(Patients().AvailableCells().front()));
    Wait(0.5);
    EXPECT_TRUE(Sees("1/15"));
    Keep("Patients 2 special");
    std::string name = special.SpecialPatientComponent()->title.Localize();
    Tap(std::string_view(name));
    Wait(0.5);
    EXPECT_TRUE(Sees(special.SpecialPatientComponent()->description.Localize()));
    Keep("Patients 3 one of them");
    Back();
    Back();
    Wait(1);
    EXPECT_FALSE(Sees(name));
}

TEST_F(MenusTest, RoomsMoveThroughTheirListAndLeadToThemselves) {
    ASSERT_TRUE(Room("Maintenance").StartConstruction());
    Open("Rooms");
    EXPECT_TRUE(Sees("Being built"));
    Keep("Rooms 1 list");
    Room("Maintenance").ForceBuild();
    Wait(0.5);
    EXPECT_FALSE(Sees("Being built"));
    Tap("Block 1");  // leads to its first cell
    Wait(1);
    ASSERT_TRUE(Manager().GetActiveUiElement<ModuleBuiltScreen>());
    EXPECT_EQ(Manager().GetActiveUiElement<ModuleBuiltScreen>()->Module()->ModuleType(), ModuleType::Cell);
}
