/*
 * Checks what the hospital tells the player about patients and money: signs over patients, news of
 * income, and the balance that their cells bring. Settle puts a finished patient straight into a
 * cell, without truck or admission, and the income tests compare the controller's sums before and
 * after such a step.
 */
#include "app/game.h"
#include "app/game_messages.h"
#include "economy/income.h"
#include "economy/vip_campaign.h"
#include "engine/flow/task.h"
#include "modules/sector.h"
#include "patients/patients_fellowship.h"
#include "screens/facility_panel.h"
#include "screens/hospital_test.h"
#include "world/camera_controller.h"

namespace {

struct SignsTest : HospitalTest {
    SignsTest() : HospitalTest({540, 960}) {}
    // The pose must be set before Initialize, and he must be initialized before the community can
    // settle him.
    PatientController& Settle(CellController& cell) {
        Ref<PatientController> patient = center->PatientsFellowship()->CreatePatient(cell.Info());
        patient->SetInstantiationInfo({Pose{cell.SpawnPoint()}});
        patient->Initialize().Forget();
        patient->Community().SettleDownPatientOnline(*patient);
        return *patient;
    }
    const std::vector<Ref<CellController>>& Cells() { return center->Sectors().front()->Blocks().front()->Cells(); }
};

}  // namespace

TEST_F(SignsTest, PatientsShowHowTheyFeel) {
    PatientController& patient = Settle(*Cells()[0]);
    Settle(*Cells()[1]).Need(Stat::Hygiene).Apply(-75);
    CameraController::FocusOn(Cells()[0]->SpawnPoint());
    CameraController::SetZoomSpeedBased(30, 1000);
    Wait(1);
    Keep("Patients");
    patient.SetIndicatorsMode(IndicatorMode::Off);
    Wait(12);
    Keep("Whining");
}

TEST_F(SignsTest, MoneyIsNewsForAMoment) {
    Game::MessageBroker.Publish(IncomeMessage{IncomeContext::Balance, -480});
    Game::MessageBroker.Publish(IncomeMessage{IncomeContext::NewPatient, 50});
    Wait(1);
    Keep("News");
    // The sign is the typographic minus, not a hyphen, so a search for "-480" would not find it.
    EXPECT_TRUE(Sees("−480"));
    EXPECT_TRUE(Sees("+50"));
    Game::MessageBroker.Publish(TruckMessage{std::chrono::hours(9)});
    Wait(5);
    EXPECT_FALSE(Sees("+50"));
    EXPECT_TRUE(Sees("Next truck in"));
}

TEST_F(SignsTest, WhoLivesInACellPaysForItsEquipment) {
    const IncomeAndExpensesController& income = *center->IncomeAndExpensesController();
    center->IncomeAndExpensesController()->Activate();
    float before = income.EffectiveBalance().Value();
    Settle(*Cells()[0]);
    EXPECT_FLOAT_EQ(income.CellsIncome(), Cells()[0]->BaseIncome());
    // The balance grows by exactly two things, what the cell earns and the subsidy for the
    // patient.
    EXPECT_FLOAT_EQ(income.EffectiveBalance().Value(), before + income.CellsIncome() + income.PatientsSubsidies());
    EXPECT_GT(income.PatientsSubsidies(), 0);
}

TEST_F(SignsTest, AWardEarnsWhatItsEquipmentPromises) {
    const IncomeAndExpensesController& income = *center->IncomeAndExpensesController();
    center->IncomeAndExpensesController()->Activate();
    Settle(*Cells()[0]), Settle(*Cells()[0]);
    IFacility& toilet = *Cells()[0]->Facilities()[1];
    // Taken before the upgrade, while NextTierInfo still describes the level about to be bought.
    float promised = income.CellsIncome() + IncomeOfWard(toilet.NextTierInfo().income);
    toilet.Upgrade(false).Forget();
    EXPECT_FLOAT_EQ(income.CellsIncome(), promised);

    float lasting = IncomeOfWard(100);
    center->VipCampaignController()->OnVideoWatched();
    // The guest raises what the cells earn at once, while IncomeOfWard leaves the passing bonus
    // out.
    EXPECT_GT(income.CellsIncome(), promised);
    EXPECT_FLOAT_EQ(IncomeOfWard(100), lasting) << "the guest of honour will have left";
}
