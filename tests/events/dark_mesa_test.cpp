/*
 * Plays the days of the second event's hospital, where samples become doses and doses become
 * cures, and checks that none of them is lost or counted twice. The first fixture starts right
 * inside that hospital, moves its clock by hand and fills wards and rooms on demand; its tests
 * then wait for stocks of samples, doses and cures to reach exact numbers, also after a reload or
 * time away. The second fixture starts the whole game, to follow the lessons of a first visit and
 * the calendar by which the two events alternate.
 */
#include <algorithm>

#include "agents/brain.h"
#include "agents/job_dispatcher.h"
#include "agents/scientists.h"
#include "app/game.h"
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "app/time/time_scale.h"
#include "core/ecs/entity_bindings.h"
#include "core/serialization/binary_serializer.h"
#include "engine/canvas/canvas.h"
#include "engine/flow/task.h"
#include "events/event_2.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "events/genetics_lessons.h"
#include "events/shuttle_stop.h"
#include "modules/queue.h"
#include "modules/sector.h"
#include "patients/hysteria.h"
#include "patients/patients_fellowship.h"
#include "progression/tutorial_helper.h"
#include "screens/hospital_test.h"
#include "world/center_time.h"

namespace {

struct DarkMesaTest : HospitalTest {
    // Without pictures a tiny window and a fivefold time scale make the waiting short. The scale
    // outlives the test, so the destructor sets it back to 1.
    DarkMesaTest() : HospitalTest(Picture::AreWanted() ? ivec2(1080, 1920) : ivec2(90, 160), CenterType::Event2) {
        if (!Picture::AreWanted()) TimeScale::SetTimeScale(5);
        center->MoneyController()->AddMoney(1e6f);
        center->CenterTimeController()->Activate();
        center->CenterTimeController()->RunTime();
        // Puts 0 into the sector's hysteria setting and keeps the old number in the field; the
        // same swap in the destructor puts it back. The base class still holds the center then, as
        // a derived destructor runs first.
        std::swap(Meltdowns(), meltdowns);
        GoTo(6);
    }
    ~DarkMesaTest() override {
        std::swap(Meltdowns(), meltdowns);
        TimeScale::SetTimeScale(1);
    }
    int& Meltdowns() { return center->Sectors().front()->Entity().GetComponent<HysteriaSettingsComponent>()->hysteria; }
    GeneticsLabModuleController& Lab() { return GeneticsLab(); }
    PatientsFellowship& Patients() { return *center->PatientsFellowship(); }
    int Cured() { return center->Sectors().front()->PatientsCommunity()->CuredAmount(); }
    int Cash() { return center->MoneyController()->MoneyLeftInt(); }

    // Sets the clock instead of waiting for it; the two frames let the game react to the new hour
    // before the test goes on.
    void GoTo(int hour, int minute = 0) {
        center->CenterTimeController()->SetTime(std::chrono::hours(hour) + std::chrono::minutes(minute));
        RunFrames(2);
    }
    // The number is a total, not an addition: Bring(5) after Bring(4) settles one more. Cells are
    // filled in order, and wards and cells are built as they are reached. If the wards run out of
    // space, fewer are here at the end.
    void Bring(int patients) {  // until so many are here
        for (const Ref<BlockController>& ward : center->Sectors().front()->Blocks()) {
            if (!ward->IsBuilt()) ward->ForceBuild();
            for (const Ref<CellController>& cell : ward->Cells()) {
                if (Patients().PatientsAmount().Value() == patients) return;
                if (!cell->IsBuilt()) cell->ForceBuild();
                while (cell->FreeSpace() && Patients().PatientsAmount().Value() < patients) Settle(*cell);
            }
        }
    }
    void Equip(FacilitiesModuleController& room, int tier = 1) {
        // Each pass lifts those facilities that are still at tier i or below. With tier = 3, one
        // that starts at 0 is upgraded in three passes, and one already at 2 just in the last. The
        // upgrades are not awaited, so frames have to run before the next pass reads the tiers.
        for (int i = 0; i < tier; i++) {
            for (const Weak<IFacility>& facility : room.Facilities())
                if (facility->CurrentTier() <= i) facility->Upgrade(true).Forget();
            RunFrames(2);
        }
    }
    static bool IsFree(const GeneticsRoomController& room) {
        return room.WorldObject()->Get<QueueController>()->Length() == 0 &&
               std::ranges::all_of(room.Beds(), [](const auto& bed) { return bed->IsFree(); });
    }
    // How many doses can still be promised.
    int DosesLeft() {
        // The bookings stay alive until the counting is over, so that none can lapse meanwhile and
        // let the same dose be promised again.
        std::vector<Ref<Booking>> promised;
        while (Lab().IsDoseAvailable()) promised.push_back(Lab().ReserveDose());
        return int(promised.size());
    }
    int meltdowns = 0;
};

}  // namespace

// Eight patients and three doses: three are cured, and the other five give 4 samples each, 20 in
// all. In the afternoon three doses use up 5 samples each, which leaves 20 - 15 = 5.
TEST_F(DarkMesaTest, WhoeverThereIsADoseForIsCuredAndTheOthersGiveSamples) {
    Bring(8);
    Lab().IncreaseDoses(3);
    GoTo(7);
    Wait(14);
    KeepSightOf(BiomaterialsRoom(), "Samples");
    KeepSightOf(InjectionRoom(), "Doses");
    ASSERT_TRUE(RunUntil([&] { return Lab().Biomaterials().Value() == 5 * 4; }, 120));
    ASSERT_TRUE(RunUntil([&] { return Cured() == 3; }, 120));
    KeepSightOf(InjectionRoom(), "Cured");
    EXPECT_EQ(Patients().PatientsAmount().Value(), 5);
    EXPECT_EQ(Lab().Doses().Value(), 0);

    // The lab's work is looked for from this hour on, when the samples of the morning are
    // complete.
    GoTo(14);
    ASSERT_TRUE(RunUntil([&] { return Lab().Doses().Value() == 2; }, 60));
    KeepSightOf(Lab(), "Lab");
    ASSERT_TRUE(RunUntil([&] { return Lab().Doses().Value() == 3; }, 60));
    EXPECT_EQ(Lab().Biomaterials().Value(), 5);
}

// Runs the same day five times with full equipment. A booking, bed or place in a queue that is not
// given back would show on the same day or pile up over the next ones.
TEST_F(DarkMesaTest, NothingStaysTakenForFiveFullDays) {
    for (FacilitiesModuleController* room :
         std::initializer_list<FacilitiesModuleController*>{&Lab(), &BiomaterialsRoom(), &InjectionRoom()})
        Equip(*room, 3);
    while (Lab().Guild().CurrentTotal() < 8) Lab().Guild().Hire(true).Forget();
    TimeScale::SetTimeScale(10);
    constexpr double hour = 3;  // seconds
    for (int day = 0; day < 5; day++) {
        SCOPED_TRACE(day);
        GoTo(6, 30);
        Bring(24);
        // Both are noted after the wards are full and before the first injection of the day, as
        // the checks below compare differences.
        int doses = Lab().Doses().Value(), cured = Cured();
        // From 6:30 this leads to 13:54. The doses have to be counted before the lab adds new ones
        // in the afternoon, or the difference would no longer be what was spent.
        RunSeconds(7.4 * hour, 0.05);
        int spent = doses - Lab().Doses().Value();
        RunSeconds(0.3 * hour, 0.05);  // the last one says goodbye
        EXPECT_EQ(spent, Cured() - cured);
        // Doses or patients, whichever run out first, set the limit: 30 doses cure 24, and a day
        // that starts with none cures nobody.
        EXPECT_EQ(Cured() - cured, std::min(doses, 24)) << "of " << doses;
        GoTo(15);
        RunSeconds(0.5, 0.05);
        EXPECT_TRUE(IsFree(BiomaterialsRoom()));
        EXPECT_TRUE(IsFree(InjectionRoom()));
        // As many doses can be promised as lie there, so no old promise still holds one back.
        EXPECT_EQ(DosesLeft(), Lab().Doses().Value());
        // Goes on from 15:00 to about half past midnight; what is ready by then is the stock of
        // the next morning.
        RunSeconds(9.5 * hour, 0.05);  // until the last dose of the day is ready
        EXPECT_GT(Lab().Doses().Value(), 0);
    }
}

// Killed at any moment between the couch and the gate: what the save knows is there again, and no more.
TEST_F(DarkMesaTest, EachCureCountsAndPaysOnceWheneverTheGameEnds) {
    // One save together with what must be true after loading it. Those not yet free count as home;
    // for those who are free but have not paid, the reward is added to owed.
    struct Moment {
        std::string save, what;
        int cash = 0, cured = 0, doses = 0, home = 0;
        float owed = 0;
    };
    std::vector<Moment> moments;
    // Called again and again while the cure goes on, but keeps a moment just when the line of
    // doses and statuses differs from the last one. So the world is serialized once per change and
    // not at each look.
    auto look = [&] {
        Moment now{.cash = Cash(), .cured = Cured(), .doses = Lab().Doses().Value()};
        now.what = fmt::format("{} doses: ", now.doses);
        for (const Ref<Entity>& entity : rooms->GetEntitiesByType(PatientController::ClassAlias)) {
            auto patient = MainControllerOf<PatientController>(*entity);
            const PatientStatusComponent& status = patient->PatientStatus();
            // An empty cell id on a free patient is read as the sign that his reward has been
            // paid.
            bool isFree = status.cellStatus == PatientCellStatus::Free, hasPaid = status.id == CellId();
            now.what +=
                fmt::format("{}{}{} ", status.cellStatus, status.isCured ? ", cured" : "", hasPaid ? ", paid" : "");
            if (!isFree) now.home++;
            if (isFree && !hasPaid) now.owed += patient->Community().ReleaseReward(patient->IsRegular());
        }
        if (!moments.empty() && moments.back().what == now.what) return;
        now.save = BinarySerializerRuntime::GetBytes(*rooms);
        moments.push_back(now);
    };
    Bring(2);
    Lab().IncreaseDoses(1);
    GoTo(7);
    // The comma makes look() run before each check of the condition, so the last state is recorded
    // too. The wait ends when one is cured and his entity is gone, with the other patient still
    // here.
    ASSERT_TRUE(RunUntil(
        [&] { return look(), Cured() == 1 && rooms->GetEntitiesByType(PatientController::ClassAlias).size() == 1; },
        200));

    // With fewer moments the loop below would pass without having tried the steps between couch
    // and gate.
    EXPECT_GE(moments.size(), 4u);
    for (const Moment& moment : moments) {
        SCOPED_TRACE(moment.what);
        // Brings the balance back to that of the moment before the save is loaded. With 500 then
        // and 530 now it adds -30, and whatever comes on top after the reload must be exactly the
        // reward still owed.
        center->MoneyController()->AddMoney(float(moment.cash - Cash()));
        Reload(moment.save);
        center->CenterTimeController()->Activate();
        EXPECT_EQ(Cash(), moment.cash + ToInt(moment.owed));
        EXPECT_EQ(Cured(), moment.cured);
        EXPECT_EQ(Lab().Doses().Value(), moment.doses);
        EXPECT_EQ(Patients().PatientsAmount().Value(), moment.home);
        // Whoever had his dose is brought home without another one.
        if (moment.doses == 0) EXPECT_TRUE(RunUntil([&] { return Cured() == 1; }, 200));
        Reload(moment.save, std::chrono::hours(1));  // others live here by then
        // The comparison gives 1 or 0: a dose already used has become one cure after the hour, and
        // an unused one has cured nobody.
        EXPECT_EQ(Cured(), moment.doses == 0);
    }
}

// A single bioengineer faces three patients waiting to give samples when a dose and a fifth
// patient arrive. He may finish the sample he has begun, but the injection has to come next.
TEST_F(DarkMesaTest, BioengineersTakeWhoeverCanBeCuredFirst) {
    while (Lab().Guild().CurrentTotal() > 1) Lab().Guild().Fire();
    Equip(BiomaterialsRoom());
    Bring(4);
    GoTo(8);
    auto inBed = [&](GeneticsRoomController& room) {
        return std::ranges::count_if(room.Beds(), [](const auto& bed) { return !bed->IsFree(); });
    };
    ASSERT_TRUE(RunUntil([&] { return inBed(BiomaterialsRoom()) == 3; }, 60));  // they wait for him
    Lab().IncreaseDoses(1);
    Bring(5);
    ASSERT_TRUE(RunUntil([&] { return inBed(InjectionRoom()) == 1; }, 60));
    int samples = Lab().Biomaterials().Value();
    ASSERT_TRUE(RunUntil([&] { return Lab().Doses().Value() == 0; }, 60));
    // One sample taking is worth 4, so a rise of 8 would mean that he served another patient
    // before the injection.
    EXPECT_LE(Lab().Biomaterials().Value(), samples + 4);  // the one that he had begun

    while (Lab().Guild().Fire()) continue;  // in the middle of it
    GoTo(9);
    Lab().Guild().Hire(true).Forget();
    // Four of the five are still uncured, and each gives 4 samples, also the one who lay there
    // when the staff was fired.
    EXPECT_TRUE(RunUntil([&] { return Lab().Biomaterials().Value() == 4 * 4; }, 120));
}

TEST_F(DarkMesaTest, SamplesArePromisedToOneDoseOnly) {
    Equip(Lab());
    // A dose takes 5 samples, so 9 are enough for one and leave 4. Were they not set aside at the
    // start, another facility could begin a second dose with the same samples.
    Lab().IncreaseBiomaterials(9);
    GoTo(14);
    ASSERT_TRUE(RunUntil([&] { return Lab().Doses().Value() == 1; }, 60));
    EXPECT_EQ(Lab().Biomaterials().Value(), 4);
    EXPECT_FALSE(Lab().HasMaterialsForDose());
    RunSeconds(10, 0.1);
    EXPECT_EQ(Lab().Doses().Value(), 1);
}

TEST_F(DarkMesaTest, ItsDayGoesOnWhileThePlayerIsAway) {
    auto day = [&](int bioengineers) {
        return GeneticsDay::Of(*rooms, Event_2OfflineSettings(), Patients().PatientsCap(), bioengineers);
    };
    Bring(8);
    EXPECT_FLOAT_EQ(day(3).biomaterials, 9);
    EXPECT_FLOAT_EQ(day(3).doses, 1.5);
    EXPECT_FLOAT_EQ(day(3).cured, 1.5);
    EXPECT_FLOAT_EQ(day(0).cured, 0);

    // Loads the world from its own bytes as if this much time had passed, then does the offline
    // work in the order that the checks need: first calculate, then update the values.
    auto comeBackAfter = [&](TimeSpan away) {
        Reload(BinarySerializerRuntime::GetBytes(*rooms), away);
        center->OfflineController()->CalculateOfflineProgress();
        center->OfflineController()->UpdateOfflineValues();
    };
    comeBackAfter(std::chrono::hours(1));
    EXPECT_GE(Lab().Doses().Value(), 1);
    EXPECT_EQ(center->OfflineController()->CuredTotalPoints(), 12);
    center->OfflineController()->AddIncomeAndCured();
    // The second call must change nothing: 12 are cured, not 24.
    center->OfflineController()->AddIncomeAndCured();
    EXPECT_EQ(Cured(), 12);
    EXPECT_EQ(center->GetModule<ShuttleStopController>()->Passengers(), 2);

    // With a large stock already there, an hour away must leave the number of doses as it was.
    Lab().IncreaseDoses(20);
    int doses = Lab().Doses().Value();
    comeBackAfter(std::chrono::hours(1));
    EXPECT_EQ(Lab().Doses().Value(), doses);
}

// ---- the first visit

struct DarkMesaLessonTest : GameTest {
    DarkMesaLessonTest() : GameTest({270, 480}) {
        webTime = Date(2024, 1, 8, 19);  // a Monday evening: the gates open
    }
    // Returns void because ASSERT_TRUE leaves a function with a plain return. It ends this helper
    // alone, not the test that called it.
    void Travel() {
        Start();
        ASSERT_TRUE(EntersGame());
        EventHelper::GetEventController(CenterType::Event2)->TravelToEventCenter(true);
        ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Event2; }));
    }
    // Waits for a text that begins with these words, keeps a picture and taps the middle of the
    // window to go on. The calls have to follow the order of the lesson, as the next words come
    // after that tap.
    void Hear(const std::string& words, const std::string& picture) {
        auto isSaid = [&] {
            return std::ranges::any_of(Texts(), [&](const std::string& text) { return text.starts_with(words); });
        };
        ASSERT_TRUE(RunUntil(isSaid, 30)) << words;
        RunSeconds(1.5, 0.05);
        Keep(picture);
        Tap(vec2(Canvas::WindowSize()) * 0.5f);
        RunSeconds(0.4, 0.05);
    }
};

TEST_F(DarkMesaLessonTest, TheWelcomeShowsSampleDoseAndCure) {
    Travel();
    Hear("Nobody gets well", "Welcome");
    Hear("First a sample", "Sample");
    Hear("Here samples become", "Dose");
    Hear("One dose, and he is", "Cure");
    ASSERT_TRUE(RunUntil([] { return Game::CurrentCenter->Cured().Value() == 1; }, 60));
    RunSeconds(1, 0.05);
    Keep("Cheers");
    RunSeconds(4, 0.1);
    Keep("On his way home");
    // When the cheering is over, no bioengineer may be left with the task that the lesson gave.
    for (const auto& bioengineer : GeneticsLab().Guild().Staff())
        EXPECT_FALSE(bioengineer->Brain()->CurrentTask<WarpAnwWaitTask>());
    Hear("Everybody cured here", "Road");  // his first event: nobody has explained its screen yet
    Hear("There is a wheel", "Wheel");
    Hear("The road is full", "Card");
    Hear("This is how long", "Timer");
    auto isOver = [] { return TutorialHelper::IsTutorialCompleted(AuxiliaryTutorialType::event_2_welcome); };
    EXPECT_TRUE(RunUntil(isOver, 5));
    Hear("The cured fly home", "Shuttle");
}

TEST_F(DarkMesaLessonTest, TheTwoEventsTakeTurns) {
    isSeen = false;
    Start();
    ASSERT_TRUE(EntersGame());
    auto first = EventHelper::GetEventController(CenterType::Event1);
    auto second = EventHelper::GetEventController(CenterType::Event2);
    constexpr int weeks = 10, hoursOpen = 3 * 24, step = 4;
    int open = 0, alsoOpen = 0;
    for (int hour = 0; hour < weeks * 7 * 24; hour += step) {
        // The shift is the wanted time minus the present one, so the time that the frames take
        // doesn't add up over the loop.
        App::ServerTimeController->AddCheatTimeShift(Date(2024, 1, 8, 20) + std::chrono::hours(hour) - App::Time());
        RunFrames(2);
        EXPECT_FALSE(first->IsActive() && second->IsActive()) << hour;
        open += first->IsActive();
        alsoOpen += second->IsActive();
    }
    // Looking every 4 hours finds 72 / 4 = 18 open moments in a week, 180 in ten weeks for each
    // event. That is 360 of the 420 looks; at the other 60 both are shut.
    EXPECT_EQ(open, weeks * hoursOpen / step);
    EXPECT_EQ(alsoOpen, weeks * hoursOpen / step);
}
