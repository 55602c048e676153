/*
 * Plays the first session of a new player in the running game and checks its lessons: when they
 * start, which taps they let through, what ends their words and what is left of them after a
 * restart. Some tests play up to a lesson with ComesTo or PlaysUntil; others set BeginWithLessons
 * to false before Start and leave one lesson open with KnowsAllBut. From there they tap by visible
 * text, let some seconds of the game run and read the outcome from the game's own controllers.
 */
#include "progression/newcomer.h"

#include <algorithm>

#include "app/game_messages.h"
#include "engine/flow/task.h"
#include "modules/module_controller.h"
#include "patients/patient.h"
#include "patients/patient_generator.h"
#include "patients/patients_community.h"
#include "patients/patients_fellowship.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "screens/facility_panel.h"
#include "screens/module_built.h"
#include "screens/room_shortages.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"
#include "world/camera_movement.h"
#include "world/center_controller.h"

using enum AuxiliaryTutorialType;

namespace {

struct FirstSessionTest : Newcomer {
    // Takes the words as a case-sensitive part of any text, so a short piece of a longer speech is
    // enough. Gives false if the limit of 30 passes first.
    bool Hears(const std::string& words) {
        auto says = [&](const std::string& text) { return text.find(words) != text.npos; };
        return RunUntil([&] { return std::ranges::any_of(Texts(), says); }, 30);
    }
};

TEST_F(FirstSessionTest, ThePlayerSignsAndLearnsByDoing) {
    Start();
    ASSERT_TRUE(EntersGame());
    RunSeconds(4, 0.05);
    Tap(vec2(270, 600));  // a room
    RunSeconds(1, 0.05);
    EXPECT_FALSE(UiManager::Instance()->IsInRoom()) << "he watches the truck";
    ASSERT_TRUE(RunUntil([this] { return Sees("Sign here"); }, 10));
    Weak<SceneObject> patient = CameraMovementController::Instance()->followed;
    EXPECT_TRUE(patient);
    RunSeconds(1, 0.05);
    Press("Glass");
    RunSeconds(1, 0.05);
    // The first hold lasts one second, and the second is one second old at the next check, so even
    // 1 + 1 must not sign. Two more seconds make the second hold three seconds long, and that
    // does.
    Release();  // too early
    Press("Glass");
    RunSeconds(1, 0.05);
    EXPECT_TRUE(Sees("Sign here"));
    RunSeconds(2, 0.05);
    Release();  // late: it doesn't end what is being said by now
    RunSeconds(1, 0.05);
    ASSERT_TRUE(Hears("all yours"));
    Act();
    ASSERT_TRUE(Hears("contract"));
    Act();
    EXPECT_TRUE(Knows(new_game_welcome));
    EXPECT_EQ(CameraMovementController::Instance()->followed, patient);
    ASSERT_TRUE(RunUntil([] { return Game::CurrentCenter->PatientsFellowship()->PatientsAmount().Value() > 0; }, 30));
    EXPECT_TRUE(RunUntil([] { return !CameraMovementController::Instance()->followed; }, 5)) << "he is in his bed";

    Tap("Ward 103");
    ASSERT_TRUE(Hears("earns money"));
    RunSeconds(1, 0.05);
    Tap("Build");  // what is lit does its work, and ends the message
    RunSeconds(1, 0.05);
    EXPECT_TRUE(Knows(new_game_construction));
    EXPECT_FALSE(InputController::Instance()->RestrictedMode());
}

// Whether the truck is on its way, a patient at the gate, or the signature asked for.
TEST_F(FirstSessionTest, WhoLeavesDuringTheWelcomeIsWelcomedAgain) {
    for (double seconds : {1, 6, 10, 14}) {
        // Drops the save of the round before, or Start would go on from there instead of from a
        // new game.
        std::filesystem::remove_all(SavePath().parent_path());
        Start();
        ASSERT_TRUE(EntersGame());
        RunSeconds(seconds, 0.05);
        SaveWith(50);
        Start();
        ASSERT_TRUE(EntersGame());
        // Three frames only: the key has to be absent from the first moment, before the welcome
        // has had time to hide it.
        RunFrames(3);
        EXPECT_FALSE(Sees("Vault")) << "no key that the welcome takes away again";
        ASSERT_TRUE(RunUntil([this] { return Sees("Sign here"); }, 20)) << seconds;
        EXPECT_TRUE(PlaysUntil([] { return Knows(new_game_welcome); }, 1)) << seconds;
        EXPECT_FALSE(InputController::Instance()->RestrictedMode());
    }
}

TEST_F(FirstSessionTest, WhoeverLeavesMeetsTheSameSpecialPatientAgain) {
    ASSERT_TRUE(ComesTo(new_game_special_patients));
    ASSERT_TRUE(Hears("Rosa Thorn"));
    SaveWith(50);
    Start();
    ASSERT_TRUE(EntersGame());
    RunSeconds(80, 0.1);
    Game::CurrentCenter->GetModules(ModuleType::Cell).front()->OpenModuleScreen();
    RunSeconds(1, 0.1);
    Back();
    ASSERT_TRUE(Hears("Rosa Thorn"));
    auto patients = Game::CurrentCenter->PatientsFellowship()->AllPatients();
    // Exactly one: the patient from the save is neither lost nor joined by a second one when the
    // lesson repeats.
    EXPECT_EQ(std::ranges::count_if(patients, [](const auto& one) { return one->IsSpecial(); }), 1);
}

// A bed that is free for a moment only, while he looks into a room, is none.
TEST_F(FirstSessionTest, TheSpecialPatientIsSpokenOfOnceThereIsABedForHer) {
    GameCycleController::BeginWithLessons = false;
    Start();
    ASSERT_TRUE(EntersGame());
    PatientsFellowship& patients = *Game::CurrentCenter->PatientsFellowship();
    for (const Ref<ModuleController>& cell : Game::CurrentCenter->GetModules(ModuleType::Cell))
        if (cell->CurrentState() == ModuleState::Available) cell->ForceBuild();
    auto fills = [&] {
        // No frame runs inside this loop, so it ends only because a spawned patient takes up his
        // cell before the call returns. What is left of the forgotten task may finish later.
        while (!patients.AvailableCells().empty())
            Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->SpawnSettledDownPatient(false).Forget();
    };
    // Frees everyone who shares the cell of the first patient, as one who stayed behind would keep
    // it occupied. At least one patient must be there, or front() has nothing to give.
    auto emptiesACell = [&] {
        auto cell = patients.AllPatients().front()->CellId();
        for (const Ref<PatientController>& one : patients.AllPatients())
            if (one->CellId() == cell) one->Community().SetPatientFree(*one, false);
    };
    fills();
    KnowsAllBut(new_game_special_patients, CenterType::Center1);
    RunSeconds(80, 0.1);
    // In round 0 the cells stay full throughout. In round 1 a cell is freed while the room is open
    // and filled again before Back, so the bed is gone by the time he is out. In neither round may
    // a lesson be active ten seconds later.
    for (int time = 0; time < 2; time++) {
        Game::CurrentCenter->GetModules(ModuleType::Cell).front()->OpenModuleScreen();
        RunSeconds(1, 0.1);
        if (time > 0) emptiesACell();
        RunSeconds(2, 0.1);
        fills();
        Back();
        RunSeconds(10, 0.1);
        EXPECT_FALSE(Tutorial::Instance->IsAnyScenarioActive()) << time;
    }
    // Now the cell stays empty, and the lesson has to come without another visit to a room.
    emptiesACell();
    ASSERT_TRUE(Hears("Rosa Thorn"));
    EXPECT_TRUE(std::ranges::any_of(patients.AllPatients(), [](const auto& one) { return one->IsSpecial(); }));
}

TEST_F(FirstSessionTest, NobodyClosesTheRoomOneIsFurnishing) {
    GameCycleController::BeginWithLessons = false;
    Start();
    ASSERT_TRUE(EntersGame());
    KnowsAllBut(new_game_resources, CenterType::Center1);
    Ref<ModuleController> kitchen = Game::CurrentCenter->GetModules(ModuleType::Kitchen).front();
    kitchen->ForceBuild();
    RunSeconds(1, 0.05);
    kitchen->OpenModuleScreen();
    RunSeconds(1, 0.05);
    Weak<FacilityPanel> equipment = UiManager::Instance()->GetActiveUiElement<ModuleBuiltScreen>()->facilityPanel;
    equipment->notEnoughGroup->Show(Stat::WaterConsumption, 5);
    auto isOpen = [] { return UiManager::Instance()->IsShowing(UiElementType::ModuleBuiltGeneric); };
    ASSERT_TRUE(RunUntil([] { return Tutorial::Instance->IsAnyScenarioActive(); }, 10));
    RunSeconds(5, 0.05);
    EXPECT_TRUE(isOpen());
    EXPECT_FALSE(TutorialHelper::IsLessonSeen()) << "the store is open to him, too";
    Tap("Show me");  // there, but by the lesson
    EXPECT_TRUE(Hears("keeps them"));
    EXPECT_TRUE(TutorialHelper::IsLessonSeen());
    EXPECT_FALSE(isOpen());
    RunSeconds(1, 0.05);
    Tap("Water");  // where the hand points
    RunSeconds(1, 0.05);
    ASSERT_TRUE(isOpen());
    // Kitchen and water room share one screen type, so isOpen() alone would pass for the kitchen,
    // too. The module tells them apart.
    EXPECT_EQ(UiManager::Instance()->GetActiveUiElement<ModuleBuiltScreen>()->Module()->ModuleType(),
              ModuleType::Water);
}

TEST_F(FirstSessionTest, WordsAboutAPlaceWaitUntilItIsSeen) {
    ASSERT_TRUE(ComesTo(relocation_center_3));
    // Has to be read before any more time runs, while the camera still stands where the lesson
    // found it. Both distances below are measured from here: more than 20 while the words are
    // heard, less than 5 once the lesson is over.
    vec3 home = CameraMovementController::Instance()->Seen();
    RunSeconds(0.1, 0.05);
    EXPECT_TRUE(InputController::Instance()->RestrictedMode()) << "no tap takes the view elsewhere on its way";
    UiManager::Instance()->ShowUiElement(UiElementType::QuitGame);  // what opens by itself
    RunSeconds(5, 0.05);
    EXPECT_FALSE(UiManager::Instance()->IsShowing(UiElementType::Tutorial));
    Back();
    ASSERT_TRUE(Hears("kitchen"));
    auto away = [&] { return glm::distance(CameraMovementController::Instance()->Seen(), home); };
    EXPECT_GT(away(), 20);
    Act();
    EXPECT_TRUE(RunUntil([] { return Knows(relocation_center_3); }, 10));
    EXPECT_LT(away(), 5);
}

// The touch goes to the key while the words are still on. It must open the screen and end the
// message in one go, not be spent on the message alone.
TEST_F(FirstSessionTest, AKeyThatIsLitOpensItsScreenAndEndsTheWords) {
    ASSERT_TRUE(ComesTo(new_game_store_collection));
    ASSERT_TRUE(Hears("cards"));
    RunSeconds(0.1, 0.05);  // he is quick
    Press("Cards");
    RunSeconds(0.1);
    Release();
    RunSeconds(1, 0.05);
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::Collector));
    EXPECT_FALSE(UiManager::Instance()->IsShowing(UiElementType::Tutorial));
}

// From the signature to the second hospital, as somebody plays who follows the contract.
TEST_F(FirstSessionTest, EachLessonComesInItsTimeAndIsShort) {
    isTellingAll = true;
    Start();
    ASSERT_TRUE(EntersGame());
    // Waits for one lesson after the other and leaves the test at the first that doesn't come,
    // with its name and the diary of the play so far.
    for (AuxiliaryTutorialType lesson :
         {new_game_welcome, new_game_information, new_game_patron, new_game_construction, new_game_resources,
          new_game_special_patients, new_game_outbreak, new_game_cured, new_game_final, new_game_store_collection})
        ASSERT_TRUE(PlaysUntil([=] { return Knows(lesson); }, 20)) << NameOf(lesson) << "\n" << Diary();

    Game::GetCenter(CenterType::Center2)->TryUnlock();
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    ASSERT_TRUE(Hears("earns without you"));
    Act();
    EXPECT_TRUE(PlaysUntil([] { return Knows(relocation_center_2); }, 1));
    for (const auto& [lesson, seconds] : took) EXPECT_LT(seconds, 65) << NameOf(lesson);
    if (isSeen) fmt::print("{}", Diary());
}

}  // namespace
