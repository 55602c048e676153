/*
 * Lives through the hours of a hospital's day and checks that rooms, staff and patients do their
 * part in it: meals, medicine, radiation, talks and cleaning. A test equips rooms, hires staff,
 * sets the patients' needs and jumps with GoTo to the hour at which something begins. Then it runs
 * the hospital until a condition holds or the time allowed for it is over. Soup and medicine go
 * the same way: made in one room, carried to another, and handed out there at a later hour. The
 * clock's speed is shared by everything, so the fixture puts it back at the end.
 */
#include <algorithm>

#include "agents/brain.h"
#include "agents/cooks.h"
#include "agents/janitors.h"
#include "agents/scientists.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/time/time_scale.h"
#include "core/serialization/binary_serializer.h"
#include "core/util/world_object_extensions.h"
#include "engine/flow/task.h"
#include "modules/dining_hall.h"
#include "modules/medical_office.h"
#include "modules/psychotherapy.h"
#include "modules/radiation_therapy.h"
#include "modules/sector.h"
#include "patients/hysteria.h"
#include "patients/patients_fellowship.h"
#include "screens/hospital_test.h"
#include "world/center_time.h"
#include "world/movement.h"

using testing::Each;
using testing::ElementsAre;

namespace {

// A day of a hospital, with rooms that stand and six patients.
struct RoomsAtWorkTest : HospitalTest {
    // Starts the clock, gives money enough for any room, and settles the patients two by two: i /
    // 2 gives cells 0, 0, 1, 1, 2, 2, which is why cell 2 has to be built first.
    explicit RoomsAtWorkTest(CenterType type = CenterType::Center1)
        : HospitalTest(Picture::AreWanted() ? ivec2(1080, 1920) : ivec2(90, 160), type) {
        if (!Picture::AreWanted()) TimeScale::SetTimeScale(5);
        center->MoneyController()->AddMoney(1e6f);
        center->CenterTimeController()->Activate();
        center->CenterTimeController()->RunTime();
        Block().Cells()[2]->ForceBuild();
        for (int i = 0; i < 6; i++) patients.emplace_back(Settle(*Block().Cells()[i / 2]));
        // Sets the number to 0 for the test and keeps the old one, which the destructor swaps
        // back.
        std::swap(Meltdowns(), meltdowns);
    }
    ~RoomsAtWorkTest() override {
        std::swap(Meltdowns(), meltdowns);
        // Tests change the speed on their way, and the next one has to begin at 1.
        TimeScale::SetTimeScale(1);
    }
    int& Meltdowns() { return center->Sectors().front()->Entity().GetComponent<HysteriaSettingsComponent>()->hysteria; }
    BlockController& Block() { return *center->Sectors().front()->Blocks().front(); }

    // Builds the room and upgrades each of its facilities once. A room of another type than T ends
    // the test with an exception from the cast. The frames at the end let the upgrades take effect
    // before anybody uses them.
    template <class T>
    T& Equipped(const std::string& blueprint) {
        auto& room = dynamic_cast<T&>(Room(blueprint));
        room.ForceBuild();
        for (const Weak<IFacility>& facility : room.Facilities()) facility->Upgrade(true).Forget();
        RunFrames(2);
        return room;
    }
    // The total is what the room shall have in the end and not how many to add: with 1 of 2 there,
    // one more is hired, and with 2 there, nobody.
    template <class Guild>
    Guild& Hire(FacilitiesModuleController& room, int total) {
        Guild& guild = *GetOrCreateController<Guild>(room.Entity());
        while (guild.CurrentTotal() < total) guild.Hire(true).Forget();
        return guild;
    }
    // A jump: the hours in between are not lived through, so nothing is cooked or carried in them.
    // The two frames let everybody notice the new hour.
    void GoTo(int hour, int minute = 0) {
        center->CenterTimeController()->SetTime(std::chrono::hours(hour) + std::chrono::minutes(minute));
        RunFrames(2);
    }
    // Takes a lambda or a pointer to a patient's method, as all_of can call either. It is true
    // when there are no patients.
    template <class Check>
    bool All(Check check) {
        return std::ranges::all_of(patients, check);
    }
    // Only facilities with places to interact at can be occupied, so the others count as free.
    static bool IsFree(const FacilitiesModuleController& room) {
        return std::ranges::all_of(room.Facilities(), [](const Weak<IFacility>& facility) {
            auto* used = dynamic_cast<InteractionFacilityBehaviour*>(facility.Get());
            return !used ||
                   std::ranges::none_of(used->interactionInfos, [](const auto& spot) { return spot->IsOccupied(); });
        });
    }
    std::vector<Ref<PatientController>> patients;
    int meltdowns = 0;  // whoever has one misses lunch
};

// From the third hospital on there is psychotherapy.
struct ThirdHospitalTest : RoomsAtWorkTest {
    ThirdHospitalTest() : RoomsAtWorkTest(CenterType::Center3) {}
    // One flag for each patient, in the order in which they were settled. A task of priority 500
    // is what these tests take for being away.
    std::vector<bool> IsAway() {
        std::vector<bool> away;
        for (const auto& patient : patients) away.push_back(patient->Brain()->CurrentTaskPriority() == 500);
        return away;
    }
};

}  // namespace

// Follows the soup through the day: cooked from 3, carried over from 9:30, eaten from 11, and by
// 15:30 everybody has left the hall.
TEST_F(RoomsAtWorkTest, PatientsEatWhatCooksHaveMade) {
    auto& kitchen = Equipped<KitchenController>("Kitchen");
    auto& hall = Equipped<DiningHallController>("DiningHall");
    CooksGuild& cooks = Hire<CooksGuild>(kitchen, 2);
    for (const auto& patient : patients) patient->Need(Stat::Food).Apply(-70);

    GoTo(3);
    Wait(8);
    KeepSightOf(kitchen, "Kitchen");
    ASSERT_TRUE(RunUntil([&] { return kitchen.EnoughCrafted(); }, 100));
    // Once there is enough, cooking adds nothing more.
    EXPECT_EQ(kitchen.Craft(), 0);
    // The menu shows only while there is soup in the hall: not before the cooks bring it, and not
    // after the last plate.
    SceneObject& menu = *WorldObjectExtensions::FindGrandChild(*hall.WorldObject(), "Today");
    EXPECT_FALSE(menu.Active());
    GoTo(9, 30);
    Wait(4);
    KeepSightOf(kitchen, "Trolley");
    ASSERT_TRUE(RunUntil([&] { return hall.Remained().Value() == 6; }, 60));
    EXPECT_TRUE(menu.Active());
    ASSERT_TRUE(
        RunUntil([&] { return std::ranges::all_of(cooks.Workers(), &CookController::ArrivedAtDiningHall); }, 30));

    GoTo(11);
    ASSERT_TRUE(RunUntil([&] { return hall.Remained().Value() < 4; }, 60));
    KeepSightOf(hall, "Lunch");
    ASSERT_TRUE(RunUntil([&] { return All(&PatientController::HadDinner); }, 90));
    EXPECT_EQ(hall.Remained().Value(), 0);
    EXPECT_FALSE(menu.Active());
    for (const auto& patient : patients)
        EXPECT_GT(patient->Need(Stat::Food).Current(), 10 + kitchen.CraftedEffect().food / 2);
    GoTo(15, 30);
    RunSeconds(6, 0.1);
    EXPECT_TRUE(IsFree(hall));
    // A cook who still held on to the hall would not be free for the next day.
    for (const CookController& cook : cooks.Workers()) EXPECT_FALSE(cook.DiningHall());
}

TEST_F(RoomsAtWorkTest, SoupIsNotLostWithTheCookWhoCarriesIt) {
    auto& kitchen = Equipped<KitchenController>("Kitchen");
    auto& hall = Equipped<DiningHallController>("DiningHall");
    CooksGuild& cooks = Hire<CooksGuild>(kitchen, 1);
    GoTo(3);
    ASSERT_TRUE(RunUntil([&] { return kitchen.EnoughCrafted(); }, 100));
    GoTo(9, 30);
    // The only cook now carries all 6 portions, so the kitchen has none.
    ASSERT_TRUE(RunUntil([&] { return kitchen.Remained().Value() == 0; }, 60));
    cooks.Fire();
    // They are back at once, without a frame in between, and the next cook finds them there.
    EXPECT_EQ(kitchen.Remained().Value(), 6);
    Hire<CooksGuild>(kitchen, 1);
    EXPECT_TRUE(RunUntil([&] { return hall.Remained().Value() == 6; }, 60));
}

TEST_F(RoomsAtWorkTest, ThereIsSoupInTheHallForWhoeverComesLater) {
    auto& kitchen = Equipped<KitchenController>("Kitchen");
    auto& hall = Equipped<DiningHallController>("DiningHall");
    Hire<CooksGuild>(kitchen, 1);
    // Puts soup into the kitchen without any cooking. All 8 have to reach the hall, and not just
    // one for each patient.
    kitchen.PutBack(8);  // two more than there are patients
    GoTo(9, 30);
    EXPECT_TRUE(RunUntil([&] { return hall.Remained().Value() == 8; }, 60));
}

TEST_F(RoomsAtWorkTest, AnOfficeWaitsForNoScientistFiredInTheMinuteBeforeItOpens) {
    auto& office = Equipped<MedicalOfficeController>("MedicalOffice");
    auto& scientists = Hire<ScientistsGuild>(Equipped<LaboratoryController>("Laboratory"), 2);
    GoTo(13);
    float both = office.ScientistPatientRatio();
    GoTo(14, 59);
    ASSERT_TRUE(scientists.Fire());
    // Of two scientists one is left, so half the ratio is. No frame runs after the firing, so the
    // office cannot go by a number it took earlier.
    EXPECT_FLOAT_EQ(office.ScientistPatientRatio(), both / 2);
}

TEST_F(RoomsAtWorkTest, ThereIsADoseForEverybodyAndEverybodyGetsIt) {
    auto& laboratory = Equipped<LaboratoryController>("Laboratory");
    auto& office = Equipped<MedicalOfficeController>("MedicalOffice");
    Hire<ScientistsGuild>(laboratory, 2);
    for (const auto& patient : patients) patient->Need(Stat::Health).Apply(-50);
    float health = patients[0]->Need(Stat::Health).Current();

    // The second day shows that yesterday's dose no longer counts: at 15 not everybody has taken
    // his, though all had the day before.
    for (int day = 0; day < 2; day++) {
        GoTo(5);
        ASSERT_TRUE(RunUntil([&] { return laboratory.EnoughCrafted(); }, 100));
        KeepSightOf(laboratory, "Laboratory");
        GoTo(13);
        // The doses are carried over before the office opens, one for each of the six.
        ASSERT_TRUE(RunUntil([&] { return office.Remained().Value() == 6; }, 60));
        GoTo(15);
        EXPECT_FALSE(All(&PatientController::TookMeds));
        Wait(8);
        KeepSightOf(office, "Office");
        ASSERT_TRUE(RunUntil([&] { return All(&PatientController::TookMeds); }, 100)) << "day " << day;
        EXPECT_EQ(office.Remained().Value(), 0);
    }
    EXPECT_GT(patients[0]->Need(Stat::Health).Current(), health);
    GoTo(18);
    RunSeconds(5, 0.1);
    EXPECT_TRUE(IsFree(office));
}

TEST_F(RoomsAtWorkTest, WhoIsVeryIllIsTreatedAndBroughtHome) {
    auto& therapy = Equipped<RadiationTherapyController>("Infirmary");
    Hire<TherapistsGuild>(therapy, 2);
    GoTo(17);
    // The first three become ill enough for treatment, and the other three are made so well that
    // they stay away.
    for (int i = 0; i < 6; i++) patients[i]->Need(Stat::Health).Apply(i < 3 ? -20 : 100);
    // Declared before the subscription whose handler counts in it, so it outlives that.
    int treated = 0;
    Subscription listening =
        Game::MessageBroker.Receive<RadiationTreatmentMessage>().Subscribe([&](const auto&) { treated++; });
    GoTo(18);
    // Each message comes while the patient still has his booking, so after two of them three are
    // still booked.
    ASSERT_TRUE(RunUntil([&] { return treated == 2; }, 90));
    EXPECT_EQ(therapy.PatientsBooked(), 3);  // two beds, and one in the line
    Wait(3);
    KeepSightOf(therapy, "Radiation");
    // The third can lie down only when a bed is free again, so this has to last for two
    // treatments, one after the other.
    ASSERT_TRUE(RunUntil([&] { return therapy.PatientsBooked() == 0; }, 240));
    EXPECT_EQ(treated, 3);
    EXPECT_TRUE(IsFree(therapy));
    for (const auto& patient : patients) EXPECT_GT(patient->Need(Stat::Health).Rate(), 0.7f);
    ASSERT_TRUE(
        RunUntil([&] { return All([](const auto& one) { return one->Brain()->CurrentTaskPriority() == 20; }); }));
}

TEST_F(RoomsAtWorkTest, RadiationTherapyTakesNobodyWhomItCannotTreat) {
    auto& therapy = dynamic_cast<RadiationTherapyController&>(Room("Infirmary"));
    EXPECT_FALSE(therapy.HasPlaceForPunished());
    therapy.ForceBuild();
    RunFrames(2);
    EXPECT_FALSE(therapy.HasPlaceForPunished());  // without a bed
    therapy.Facilities()[0]->Upgrade(true).Forget();
    std::vector<Ref<Booking>> booked;
    // Books until there is no place left. The limit of 10 ends the test if the room should never
    // be full.
    for (; therapy.HasPlaceForPunished(); booked.push_back(therapy.Book())) ASSERT_LT(booked.size(), 10u);
    EXPECT_EQ(booked.size(), 4u);
    // Dropping the last reference gives the place back.
    booked.pop_back();
    EXPECT_TRUE(therapy.HasPlaceForPunished());
    booked.push_back(therapy.Book());  // whoever is very ill comes all the same

    GoTo(17);
    // Only the first patient is ill enough to come; the others are well.
    for (int i = 0; i < 6; i++) patients[i]->Need(Stat::Health).Apply(i ? 100 : -60);
    GoTo(18);
    auto isWaiting = [&] { return bool(patients[0]->Brain()->CurrentTask<TakeRadiationTreatmentTask>()); };
    ASSERT_TRUE(RunUntil(isWaiting, 90));
    EXPECT_FALSE(therapy.HasPlaceForPunished());
    GetOrCreateController<TherapistsGuild>(therapy.Entity())->Fire();
    ASSERT_TRUE(RunUntil([&] { return patients[0]->Brain()->CurrentTaskPriority() == 20; }, 90));
    // He has gone home and left no booking behind: these are the four made above.
    EXPECT_EQ(therapy.PatientsBooked(), 4);
    EXPECT_FALSE(therapy.HasPlaceForPunished());
}

TEST_F(ThirdHospitalTest, TheSaddestPatientsHaveSomebodyToTalkTo) {
    GoTo(2);
    auto& therapy = Equipped<PsychotherapyController>("Psychotherapy");
    PsychsGuild& psychologists = Hire<PsychsGuild>(therapy, 2);
    // A new vector of six flags is all false, so this means that nobody is away.
    auto isBack = [&] { return IsAway() == std::vector<bool>(6); };
    // There are talks at two hours of the day. Each round starts half an hour earlier with needs
    // reset, so that the first round's talk cannot help in the second.
    for (int hour : {3, 18}) {
        GoTo(hour - 1, 30);
        for (const auto& patient : patients) patient->ResetStats();
        for (int sad : {1, 4}) patients[sad]->Need(Stat::Joy).Apply(-60);
        GoTo(hour);
        ASSERT_TRUE(RunUntil([&] { return !isBack(); })) << hour;
        Wait(5);
        // Exactly the two sad ones have gone, by their places in the list, and nobody else was
        // called along.
        EXPECT_THAT(IsAway(), ElementsAre(false, true, false, false, true, false));
        Wait(Picture::AreWanted() ? 25 : 0);
        KeepSightOf(therapy, "Talk");
        ASSERT_TRUE(RunUntil(isBack, 120));
        for (int sad : {1, 4}) EXPECT_GT(patients[sad]->Need(Stat::Joy).Rate(), 0.4f);
        EXPECT_TRUE(IsFree(therapy));
    }

    patients[3]->Need(Stat::Joy).Apply(-100);
    GoTo(5);
    // He has to be on his way before the psychologists are fired, or there would be nothing to
    // break off.
    ASSERT_TRUE(RunUntil([&] { return !isBack(); }));
    while (psychologists.Fire()) continue;
    EXPECT_TRUE(RunUntil(isBack, 120));
    // He came back without the talk, so his joy is still low.
    EXPECT_LT(patients[3]->Need(Stat::Joy).Rate(), 0.3f);
    EXPECT_TRUE(IsFree(therapy));
}

TEST_F(RoomsAtWorkTest, WithAllStaffNobodyInAFullHospitalGoesWithout) {
    auto& kitchen = Equipped<KitchenController>("Kitchen");
    auto& hall = Equipped<DiningHallController>("DiningHall");
    auto& laboratory = Equipped<LaboratoryController>("Laboratory");
    // The cap is asked of the same guild that Hire then fills, as both find it by the room's
    // entity.
    Hire<CooksGuild>(kitchen, GetOrCreateController<CooksGuild>(kitchen.Entity())->Cap());
    Hire<ScientistsGuild>(laboratory, GetOrCreateController<ScientistsGuild>(laboratory.Entity())->Cap());
    // Each ward has its own office, so all of them are equipped; the hall, the kitchen and the
    // laboratory serve the whole hospital.
    for (const Ref<BlockController>& ward : center->Sectors().front()->Blocks()) {
        ward->ForceBuild();
        auto& office = dynamic_cast<MedicalOfficeController&>(*ward->MedicalOffice());
        office.ForceBuild();
        for (const Weak<IFacility>& facility : office.Facilities()) facility->Upgrade(true).Forget();
        for (const Ref<CellController>& cell : ward->Cells()) {
            cell->ForceBuild();
            while (cell->FreeSpace()) patients.emplace_back(Settle(*cell));
        }
    }
    EXPECT_EQ(patients.size(), 48u);
    TimeScale::SetTimeScale(10);
    GoTo(3);
    constexpr double hour = 3;  // seconds
    // From here on the clock runs without jumps, so the staff has only the real hours of the day.
    // From 3:00, 11.9 hours last until 14:54, just before the offices open; 3 more end at 17:54.
    RunSeconds(11.9 * hour, 0.05);
    EXPECT_TRUE(All(&PatientController::HadDinner));
    EXPECT_EQ(hall.Remained().Value(), 0);
    RunSeconds(3 * hour, 0.05);
    EXPECT_TRUE(All(&PatientController::TookMeds));
}

TEST_F(RoomsAtWorkTest, WhoHasNothingToDoStandsInNobodysWay) {
    ScientistsGuild& scientists = Hire<ScientistsGuild>(Equipped<LaboratoryController>("Laboratory"), 6);
    GoTo(19);
    Wait(10);
    KeepSightOf(Room("Laboratory"), "Evening");
    std::vector<vec3> places;
    // Whoever is just walking may pass close to another, so only those who stand are compared.
    for (const auto& scientist : scientists.Staff())
        if (!scientist->MovementBehaviour().PerformingMovement())
            places.push_back(scientist->Transform().World().position);
    EXPECT_GE(places.size(), 3u);
    for (size_t i = 0; i < places.size(); i++)
        for (size_t k = 0; k < i; k++) EXPECT_GT(glm::distance(places[i], places[k]), 1);

    vec3 before = patients[0]->Transform().World().position;  // in a cell with a bed and nothing else
    EXPECT_TRUE(RunUntil([&] { return glm::distance(before, patients[0]->Transform().World().position) > 1; }, 30));
}

TEST_F(RoomsAtWorkTest, ADayGoesOnWhateverIsMissing) {
    // A patient whose task has priority 20 has nothing to attend and counts as being at home.
    auto isAtHome = [&] { return All([](const auto& one) { return one->Brain()->CurrentTaskPriority() == 20; }); };
    GoTo(11);
    EXPECT_TRUE(RunUntil(isAtHome, 10));  // no hall
    auto& hall = dynamic_cast<DiningHallController&>(Room("DiningHall"));
    hall.ForceBuild();
    // Tables alone: the patients can sit down, but no soup will come.
    for (const Weak<IFacility>& facility : hall.Facilities())
        if (facility->FacilityType() == FacilityType::Dining_Table) facility->Upgrade(true).Forget();
    RunSeconds(20, 0.1);  // nobody and nothing serves them there
    EXPECT_FALSE(isAtHome());
    GoTo(15);
    // The end of lunch has to send them home even though nobody has eaten.
    EXPECT_TRUE(RunUntil(isAtHome, 10));

    dynamic_cast<MedicalOfficeController&>(Room("MedicalOffice")).ForceBuild();
    auto& laboratory = Equipped<LaboratoryController>("Laboratory");
    Hire<ScientistsGuild>(laboratory, 1);  // he comes to an office without a bed
    GoTo(18);
    EXPECT_TRUE(RunUntil(isAtHome, 10));
}

// At each of these hours something else is under way. The game is saved in the middle of it and
// loaded again, and no patient may be lost.
TEST_F(RoomsAtWorkTest, OneCanLeaveInTheMiddleOfAnything) {
    auto& kitchen = Equipped<KitchenController>("Kitchen");
    Equipped<DiningHallController>("DiningHall");
    auto& laboratory = Equipped<LaboratoryController>("Laboratory");
    Equipped<MedicalOfficeController>("MedicalOffice");
    Equipped<RadiationTherapyController>("Infirmary");
    Equipped<MaintenanceController>("Maintenance");
    Hire<CooksGuild>(kitchen, 2);
    Hire<ScientistsGuild>(laboratory, 2);
    for (const auto& patient : patients) patient->Need(Stat::Health).Apply(-60);
    // Reload makes new patients, so the old ones are let go first. The rooms named above belong to
    // the old hospital too, and nothing below uses them.
    patients.clear();
    for (int hour : {6, 9, 11, 13, 15, 18}) {
        GoTo(hour, 30);
        RunSeconds(3, 0.1);
        Reload(BinarySerializerRuntime::GetBytes(*rooms));
        // The loaded hospital's clock has to be started again, as the fixture did with the first.
        center->CenterTimeController()->Activate();
        RunSeconds(1, 0.1);
        EXPECT_EQ(center->PatientsFellowship()->AllPatients().size(), 6u);
    }
}

TEST_F(RoomsAtWorkTest, JanitorsCleanAwayWhatLiesAbout) {
    Equipped<MaintenanceController>("Maintenance");
    int cleaned = 0;
    Subscription listening =
        Game::MessageBroker.Receive<JunkCleanedMessage>().Subscribe([&](const auto&) { cleaned++; });
    // Dirt appears so rarely that the clock runs faster until some lies there; after that the
    // speed goes back, so that the cleaning is done at the usual pace.
    TimeScale::SetTimeScale(100);  // for when it appears
    auto spots = Equipped<KitchenController>("Kitchen").WorldObject()->Below<JunkBehavior>(true);
    EXPECT_TRUE(RunUntil([&] { return std::ranges::any_of(spots, [](const auto& one) { return one->IsOpen(); }); }));
    TimeScale::SetTimeScale(Picture::AreWanted() ? 1 : 5);
    if (Picture::AreWanted()) {
        Wait(12);
        KeepSightOf(Room("Kitchen"), "Cleaning");
        KeepSightOf(Room("Maintenance"), "Maintenance");
    }
    EXPECT_TRUE(RunUntil([&] { return cleaned > 0; }));
}

TEST(SharingOutTest, EachRoomGetsAFirstShareAndThenWhatIsLeft) {
    // Half of 10 and of 6 is 5 and 3, which leaves 6 of the 14: 3 of them fill the second room,
    // and the other 3 bring the first to 8.
    EXPECT_THAT(ShareOut(12 + 2, {10, 6}, 0.5f), ElementsAre(8, 6));
    // Of 12, the second room gets its full 4 and the first the other 8. A room that needs nothing
    // gets nothing, but keeps its entry.
    EXPECT_THAT(ShareOut(10 + 2, {10, 4, 0}, 0.3f), ElementsAre(8, 4, 0));
    // Too little even for the first shares: the second room's would be 3, so it takes both and the
    // first gets none.
    EXPECT_THAT(ShareOut(2, {10, 6}, 0.5f), ElementsAre(0, 2));
    // Without rooms the list is empty, and the 5 go to nobody.
    EXPECT_THAT(ShareOut(5, {}, 0.5f), ElementsAre());
}
