/*
 * Settles patients in the cells of a block, saves the rooms to bytes, loads them again, at times
 * with the clock moved, and checks what has become of cells, patients and times. The helpers of
 * the fixture look the world up again at each call, so they serve before and after a Reload.
 * References got from Settle belong to the world before it, hence what is compared later is copied
 * out first. A few tests leave saving aside and deal with punishment, needs and the hours of the
 * day.
 */
#include "agents/brain.h"
#include "app/app.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/time/time_system.h"
#include "core/serialization/binary_serializer.h"
#include "engine/flow/task.h"
#include "modules/intensive_therapy.h"
#include "modules/sector.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "screens/hospital_test.h"
#include "world/center_time.h"

using testing::Each;
using testing::ElementsAre;

namespace {

struct WardsTest : HospitalTest {
    BlockController& Block() { return *center->Sectors().front()->Blocks().front(); }
    PatientsFellowship& Patients() { return *center->PatientsFellowship(); }
    std::vector<ModuleState> States() {
        std::vector<ModuleState> states;
        for (const Ref<CellController>& cell : Block().Cells()) states.push_back(cell->CurrentState());
        return states;
    }
    std::string Save() { return BinarySerializerRuntime::GetBytes(*rooms); }
};

}  // namespace

TEST_F(WardsTest, CellsAreBuiltOneAfterTheOther) {
    using enum ModuleState;
    // Two cells stand at the start. For built = 2 the states are two Built, one Available and five
    // NotAvailable, with a cap of 4 patients; for built = 3 the third is Built too and the cap is
    // 6.
    for (int built = 2; built < 4; built++) {
        std::vector<ModuleState> wanted(8, NotAvailable);
        std::fill_n(wanted.begin(), built, Built);
        wanted[built] = Available;
        EXPECT_EQ(States(), wanted);
        EXPECT_EQ(Block().PatientsCap().Value(), 2 * built);
        Reload(Save());
        EXPECT_EQ(States(), wanted);
        EXPECT_EQ(Block().PatientsCap().Value(), 2 * built);
        Block().Cells()[built]->ForceBuild();
    }
    const CellController& third = *Block().Cells()[2];
    EXPECT_EQ(third.Number(), 103);
    EXPECT_EQ(third.ModuleInvariant(), "Cell103_s1");
    // Cells 0 to 3 stand by now, and the round closes over the built ones alone: after the last
    // comes the first.
    EXPECT_EQ(Block().NextBuilt(*Block().Cells()[3]), Block().Cells()[0]);
    EXPECT_EQ(Block().PreviousBuilt(*Block().Cells()[0]), Block().Cells()[3]);
}

TEST_F(WardsTest, ThoseWhoLiveInACellKeepTheirBedsAcrossASave) {
    CellController& cell = *Block().Cells()[0];
    PatientController &first = Settle(cell), &second = Settle(cell);
    EXPECT_EQ(first.Gender(), second.Gender());
    EXPECT_FALSE(first.PatientStatus().upperBed);
    EXPECT_TRUE(second.PatientStatus().upperBed);
    EXPECT_FLOAT_EQ(cell.EffectiveIncome(), 2 * cell.BaseIncome());
    first.Need(Stat::Joy).Apply(-30);
    // Copied before the reload, as first belongs to the world that is then replaced.
    Gender gender = first.Gender();

    // The second visit saves what the first has loaded, so a loss on the second writing shows too.
    // Joy must read 50 both times: five minutes away don't change it.
    for (int visit = 0; visit < 2; visit++) {
        Reload(Save(), std::chrono::minutes(5));
        ASSERT_EQ(Patients().AllPatients().size(), 2u);
        PatientController& again = *Patients().AllPatients()[0];
        EXPECT_FLOAT_EQ(again.Need(Stat::Joy).Current(), 50);
        EXPECT_EQ(Block().Cells()[0]->FreeSpace(), 0);
        EXPECT_EQ(Block().Cells()[0]->Gender(), gender);
        EXPECT_EQ(Patients().PatientsAmount().Value(), 2);
    }
    for (const Ref<PatientController>& patient : Patients().AllPatients())
        patient->Community().SetPatientFree(*patient);
    // The cell has its gender from those who live in it, so with both gone it is Unknown again.
    EXPECT_EQ(Block().Cells()[0]->Gender(), Gender::Unknown);
    EXPECT_EQ(Block().Cells()[0]->FreeSpace(), 2);
    EXPECT_EQ(center->Cured().Value(), 2);
}

TEST_F(WardsTest, NobodyStaysLongerForAClockTurnedBack) {
    PatientStatusComponent& status = Settle(*Block().Cells()[0]).PatientStatus();
    TimeSpan stay = status.cureTime - status.settleDownTime;
    // Were cureTime kept as saved, he would have his stay and 24 hours more before him. What is
    // left may not exceed the stay, nor fall short of it by five seconds.
    Reload(Save(), -std::chrono::hours(24));
    ASSERT_EQ(Patients().AllPatients().size(), 1u);
    TimeSpan left = Patients().AllPatients()[0]->PatientStatus().cureTime - Game::TimeSystem->DateTimeNow();
    EXPECT_LE(left, stay);
    EXPECT_GT(left, stay - Seconds(5));

    PatientController& punished = *Patients().AllPatients()[0];
    punished.Sector().IntensiveTherapy().Punish(punished);
    // Puts the end of the punishment a day further off than Punish did; after loading, at most 8
    // minutes of it may be left.
    punished.PatientStatus().redemptionTime += std::chrono::hours(24);
    Reload(Save());
    ASSERT_EQ(Patients().AllPatients().size(), 1u);
    EXPECT_LE(Patients().AllPatients()[0]->PatientStatus().redemptionTime - App::Time(), std::chrono::minutes(8));
}

TEST_F(WardsTest, APatientWhoseBlueprintIsGoneStays) {
    PatientController& patient = Settle(*Block().Cells()[0]);
    Settle(*Block().Cells()[0]);
    patient.Need(Stat::Joy).Apply(-30);
    // Only the first patient gets the other blueprint name. He must still come back with his
    // lowered joy, and his bed must stay taken.
    patient.Entity().SetBlueprint(NameHash("Recovered"));
    Reload(Save());
    ASSERT_EQ(Patients().AllPatients().size(), 2u);
    EXPECT_FLOAT_EQ(Patients().AllPatients()[0]->Need(Stat::Joy).Current(), 50);
    EXPECT_EQ(Block().Cells()[0]->FreeSpace(), 0);
}

TEST_F(WardsTest, AfterALongAbsenceOthersAreThere) {
    PatientController& old = Settle(*Block().Cells()[0]);
    old.Need(Stat::Food).Apply(-70);
    Reload(Save(), std::chrono::minutes(13));
    std::vector<Ref<PatientController>> patients = Patients().AllPatients();
    // The upper bound is two built cells with two beds each. The entities are counted as well, so
    // that nobody who has left remains in the dimension.
    EXPECT_GE(patients.size(), 2u);
    EXPECT_LE(patients.size(), 4u);
    EXPECT_EQ(rooms->GetEntitiesByType(PatientController::ClassAlias).size(), patients.size());
    for (const Ref<PatientController>& patient : patients) EXPECT_THAT(patient->Rates(), Each(0.8f));
}

TEST_F(WardsTest, TimeAwayCountsTowardsACure) {
    DateTime now = Game::TimeSystem->DateTimeNow();
    // One is due at once, the other in 20 minutes. Five minutes away cure the first, while the
    // cure time of the second stays the same point in time.
    for (int minutes : {0, 20})
        Settle(*Block().Cells()[0]).PatientStatus().cureTime = now + std::chrono::minutes(minutes);
    Reload(Save(), std::chrono::minutes(5));
    std::vector<Ref<PatientController>> patients = Patients().AllPatients();
    ASSERT_EQ(patients.size(), 2u);
    EXPECT_TRUE(patients[0]->PatientStatus().isCured);
    EXPECT_FALSE(patients[1]->PatientStatus().isCured);
    EXPECT_EQ(patients[1]->PatientStatus().cureTime, now + std::chrono::minutes(20));
}

TEST_F(WardsTest, WhoeverIsWellStaysUntilHisPunishmentEnds) {
    PatientController& patient = Settle(*Block().Cells()[0]);
    PatientStatusComponent& status = patient.PatientStatus();
    patient.Sector().IntensiveTherapy().Punish(patient);
    // He is due now, but his punishment still runs: he counts as cured, keeps his cell, and his
    // cure time moves on by two minutes.
    status.cureTime = Game::TimeSystem->DateTimeNow();
    patient.Community().ProceedInitializedPatient(patient);
    EXPECT_TRUE(status.isCured);
    EXPECT_EQ(status.cureTime,
              Game::TimeSystem->DateTimeNow() + std::chrono::minutes(2));  // then he is looked at again
    EXPECT_EQ(patient.PatientStatus().cellStatus, PatientCellStatus::SettledDown);
}

TEST_F(WardsTest, WhoeverWasOnHisWayHomeLeavesHisRewardOnce) {
    PatientController& patient = Settle(*Block().Cells()[0]);
    Ref<PatientController> coming = Patients().CreatePatient(Block().Cells()[1]->Info());
    PatientsCommunity& community = patient.Community();
    community.SetPatientFree(patient);
    patient.PatientStatus().id.cell = 99;  // as if designers had taken it away
    std::string saved = Save();
    float reward = community.ReleaseReward(patient.IsRegular());
    int cash = center->MoneyController()->MoneyLeftInt();
    // The first visit loads the save made before the cash was read, the second a save of the first
    // visit. A reward paid again would show there as cash plus twice the reward.
    for (int visit = 0; visit < 2; visit++) {
        Reload(visit ? Save() : saved);
        EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), cash + ToInt(reward));
        EXPECT_TRUE(rooms->GetEntitiesByType(PatientController::ClassAlias).empty());
        EXPECT_EQ(Patients().AvailableCells().size(), 2u);
    }
}

TEST_F(WardsTest, NeedsStayBetweenNothingAndEnough) {
    PatientController& patient = Settle(*Block().Cells()[0]);
    std::vector<int> heard;
    Subscription listening = Game::MessageBroker.Receive<NeedIncreaseMessage>().Subscribe(
        [&](const NeedIncreaseMessage& message) { heard.push_back(message.amount); });
    NeedController& food = patient.Need(Stat::Food);
    // Heard are the amounts asked for, in whole numbers, not what the need could take: -2.5 is
    // told as -3, and 500 as 500 though food stops at Max. What TickNeeds takes is not told.
    food.Apply(-2.5f);
    food.Apply(500);
    EXPECT_EQ(food.Current(), food.Max());
    food.Apply(-98);
    patient.TickNeeds(1);
    EXPECT_EQ(food.Current(), 0);
    EXPECT_THAT(heard, ElementsAre(-3, 500, -98));

    patient.IsBeingEscorted = true;
    float joy = patient.Need(Stat::Joy).Current();
    patient.TickNeeds(1);
    EXPECT_EQ(patient.Need(Stat::Joy).Current(), joy);
    EXPECT_THROW(patient.Need(Stat::Income), Error);
}

TEST_F(WardsTest, PatientsSleepAtNightAndUseTheirCellByDay) {
    CellController& cell = *Block().Cells()[0];
    for (const Weak<IFacility>& facility : cell.Facilities()) facility->Upgrade(true).Forget();
    PatientController& patient = Settle(cell);
    patient.SetCuredTimer(nullptr);  // he stays that long
    center->CenterTimeController()->Activate();
    center->CenterTimeController()->RunTime();
    // Sets the clock to a minute before the hour, 23:59 for at(24), and lets the world run for 25
    // seconds. The priority tells his sleep (100) from his day (20).
    auto at = [&](int hour) {
        center->CenterTimeController()->SetTime(std::chrono::hours(hour) - std::chrono::minutes(1));
        RunSeconds(25, 0.1);
        return patient.Brain()->CurrentTaskPriority();
    };
    EXPECT_EQ(at(18), 20);
    EXPECT_EQ(at(24), 100);
    EXPECT_EQ(patient.Indicators().Value(), IndicatorMode::Sleep);
    EXPECT_GT(patient.Transform().World().position.y, 0.1f);  // in bed
    int comfort = 0;
    // Adds 1 for each message of rising comfort. It listens only from here on, so nothing from
    // before the night is counted.
    Subscription listening = Game::MessageBroker.Receive<NeedIncreaseMessage>().Subscribe(
        [&](const NeedIncreaseMessage& message) { comfort += message.stat == Stat::Comfort && message.amount > 0; });
    EXPECT_EQ(at(5), 20);
    EXPECT_GT(comfort, 0);
    EXPECT_NE(patient.Indicators().Value(), IndicatorMode::Sleep);
}
