/*
 * Writes small lessons as content files, plays them in a running game and checks what they leave
 * behind. The constructor turns the table of steps into one file per lesson and points the content
 * at them; Begin then creates a lesson by its name and starts it, and Finishes runs the game until
 * it is over or the time is up. In between, the tests do what the player would do, such as
 * tapping, going back, hiring or claiming. A game must have been entered before Begin, since the
 * lesson is created in the current dimension.
 */
#include <algorithm>

#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "collection/card_collection.h"
#include "collection/free_card.h"
#include "core/ecs/dimension.h"
#include "economy/ads_controller.h"
#include "economy/money.h"
#include "engine/flow/task.h"
#include "engine/system/files.h"
#include "engine/world/camera.h"
#include "modules/module_controller.h"
#include "patients/patient.h"
#include "patients/patients_fellowship.h"
#include "progression/newcomer.h"
#include "progression/tutorial.h"
#include "progression/tutorial_objects.h"
#include "stage/test_content.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"
#include "world/camera_movement.h"
#include "world/center_controller.h"

// Steps in lessons as designers would write them, most of them such as no lesson of the game needs today.
class AuthoredStepsTest : public Newcomer {
protected:
    // The table has its value before this body runs, as members are initialized first. In the
    // format string doubled braces come out as single ones, and the last {} takes the steps.
    // Braces within the steps, as in {lessons.cured}, are not read as format, because they come in
    // as an argument. "AtOnce" becomes AtOnceLesson.json, the name Begin asks for.
    AuthoredStepsTest() {
        GameCycleController::BeginWithLessons = false;
        for (const auto& [name, steps] : lessons)
            WriteFile(folder / (name + "Lesson.json").c_str(), fmt::format(R"({{ "is": "EntityBuilder", "components": [
    {{ "is": "TypeComponent", "alias": "Scenario" }},
    {{ "is": "ScenarioStepsComponent", "info": {{ "type": "interstitial" }}, "triggers": [ {{ "is": "InstantTrigger" }} ],
      "steps": [ {} ] }} ] }})",
                                                                           steps));
        Content::SetFolders({TestsFolder().parent_path() / "content", folder.Path()});
    }
    // Runs before the members are destroyed, so the content no longer points to the temporary
    // folder when that goes.
    ~AuthoredStepsTest() override { Content::SetFolders({}); }

    void Begin(const std::string& lesson) {
        RunFrames(1);  // one that follows another at once would wait
        Ref<Entity> entity =
            Tutorial::Instance->CreateScenarioEntity(*Dimension::Current(), NameHash(lesson + "Lesson"));
        running = MainControllerOf<Scenario>(*entity);
        running->Initialize().Forget();
    }
    // Returns false if the lesson isn't Finished within the time. It moves the game on itself, so
    // no frames need to be run before it.
    bool Finishes(double seconds = 5) {
        return RunUntil([this] { return running->InStatus(ScenarioStatus::Finished); }, seconds);
    }
    static double Distance(const SceneObject& from) {
        return glm::distance(CameraMovementController::Instance()->Seen(), from.World().position);
    }

    // The lesson that Finishes waits for. Begin sets it; a test that starts the game anew has to
    // set it again.
    Ref<Scenario> running;

private:
    // From the name of a lesson to its steps, which are put as they stand into the "steps" array
    // of the file. They are played in this order.
    const std::map<std::string, std::string> lessons{
        {"AtOnce",
         R"({ "is": "EnsurePlayerHasCash", "cash": 9000 }, { "is": "ShowMoneyPanel" }, { "is": "ShowTimePanel" },
            { "is": "ShowSchedulePanel" }, { "is": "ShowСuredPanel" }, { "is": "DebugMessageStep", "message": "Here" }, { "is": "SendGenericTutorialEvent" },
            { "is": "AuxiliaryTutorialEvent" }, { "is": "CheckOnNoAdsStep" },
            { "is": "MuteSoundStep", "infos": [ { "soundType": "ButtonClick" } ] },
            { "is": "MuteSoundStep", "infos": [ { "soundType": "ButtonClick", "isMute": false } ] })"},
        {"Screens",
         R"({ "is": "ShowUiElementInfoStep", "uiElementInfo": { "elementType": "QuitGame", "source": "QuitGame" } },
            { "is": "WaitForFramesStep", "frames": 3 }, { "is": "HideUiStep", "uiElementType": "QuitGame" },
            { "is": "ShowStoreStep", "storeTab": "Gems" })"},
        {"Words",
         R"({ "is": "ShowMessage", "hideAfterClick": true, "info": { "localizableText": "{lessons.cured}" } })"},
        {"Card", R"({ "is": "GrantFreeCard", "cardId": "Quorrendel" },
            { "is": "AwaitForUiElementShowStep", "elementType": "ChestOpening" }, { "is": "WaitForFreeCardStuffFinished" },
            { "is": "FocusOnCard", "cardId": "Quorrendel" }, { "is": "WaitInRealTimeScenarioStep", "realSeconds": 2 },
            { "is": "StopFocusCamera" })"},
        {"Escort", R"({ "is": "StartTruckStep", "patientsAmount": 1 },
            { "is": "WaitForTruckArriving", "interceptionPointTag": "truck_in_sight", "truckTag": "truck" },
            { "is": "AssignOnboardingTask" }, { "is": "StartEscorting" }, { "is": "DisableTutorialMode" })"},
        {"Unsaved", R"({ "is": "ForbidSaveStep" }, { "is": "WaitInRealTimeScenarioStep", "realSeconds": 2 },
            { "is": "AllowSaveStep" }, { "is": "WaitInRealTimeScenarioStep", "realSeconds": 2 })"},
        {"Room",
         R"({ "is": "ClickOnModule", "moduleType": "Admissions", "usePointer": true, "pointerTemplate": "PointingHand" },
            { "is": "EnableInput" })"},
        {"Hiring",
         R"({ "is": "ShowUiStep", "uiElementType": "Staff" }, { "is": "WaitForStaffHired", "agentType": "Orderly" },
            { "is": "HideUiStep", "uiElementType": "Staff" })"},
        {"Ads", R"({ "is": "WaitForAdsWatchedStep" })"},
        {"Courier", R"({ "is": "GrantPlayerSpecialWorker", "cardId": "Pellavoy" }, { "is": "EnableInput" },
            { "is": "AwaitForUiElementShowStep", "elementType": "CashTransportationScreen" },
            { "is": "ClickOnSpecialWorker", "pointer": "PointingHand" }, { "is": "EnableInput" })"},
        {"Guest",
         R"({ "is": "ToggleFreeAdClaims", "grantClaim": true }, { "is": "ShowUiStep", "uiElementType": "VipCampaign" },
            { "is": "RefreshVipCampaignClaim" }, { "is": "ToggleFreeAdClaims" }, { "is": "HideUiStep", "uiElementType": "VipCampaign" })"}};
    TemporaryFolder folder;
};

TEST_F(AuthoredStepsTest, WorkInLessonsOfDesigners) {
    Start();
    ASSERT_TRUE(EntersGame());
    RunSeconds(1, 0.05);
    // No step here waits for the player, so the lesson has to end by itself, with the cash brought
    // to exactly 9000.
    Begin("AtOnce");
    EXPECT_TRUE(Finishes());
    EXPECT_EQ(Game::MoneyController->MoneyLeftInt(), 9000);

    Begin("Screens");
    EXPECT_TRUE(Finishes());
    EXPECT_FALSE(UiManager::Instance()->IsShowing(UiElementType::QuitGame));
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::Store));
    // Closes the store, which the lesson leaves open, before the next one begins.
    Back();
    RunSeconds(1, 0.05);

    Begin("Words");
    RunSeconds(1, 0.05);
    Back();
    EXPECT_TRUE(Finishes());
    RunSeconds(1, 0.05);
    EXPECT_FALSE(UiManager::Instance()->IsShowing(UiElementType::QuitGame)) << "the key has ended the message";

    Begin("Unsaved");
    // Removes the file first, so that its existence speaks for this attempt alone.
    auto saves = [] {
        std::filesystem::remove(SavePath());
        App::GameCycleController->GameSaver().TryCreateAutoSave(false);
        return exists(SavePath());
    };
    // The lesson forbids saving for 2 seconds and then waits 2 more. The first look comes after 1
    // second, the second after 3, when saving is allowed again but the lesson still goes on.
    RunSeconds(1, 0.05);
    EXPECT_FALSE(saves());
    RunSeconds(2, 0.05);
    EXPECT_TRUE(saves());
    EXPECT_TRUE(Finishes());

    Begin("Room");
    RunSeconds(1, 0.05);
    EXPECT_TRUE(InputController::Instance()->RestrictedMode());
    // Brings the room into view, since input is restricted to it and the tap must hit it.
    Game::CurrentCenter->GetModules(ModuleType::Admissions).front()->FocusOnModule();
    Tap("Admissions");
    EXPECT_TRUE(Finishes());
    EXPECT_FALSE(InputController::Instance()->RestrictedMode());
    Back();
    RunSeconds(1, 0.05);

    Begin("Hiring");
    RunSeconds(1, 0.05);
    Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>()->Hire(true).Forget();
    EXPECT_TRUE(Finishes());

    Begin("Guest");
    EXPECT_TRUE(Finishes());
    // The lesson grants the claim at first; the second ToggleFreeAdClaims, without grantClaim,
    // takes it back.
    EXPECT_FALSE(Game::AdsController->AllowClaim());

    Begin("Ads");
    RunSeconds(1, 0.05);
    EXPECT_TRUE(running->InStatus(ScenarioStatus::InProgress));
    // Nobody has watched an ad, yet the step ends: buying them off has to count as well, or such a
    // player would be stuck.
    Game::AdsController->PurchaseNoAds();
    EXPECT_TRUE(Finishes());
}

// Whoever leaves in the middle of a lesson finds no hand on the next screen.
TEST_F(AuthoredStepsTest, LeaveNothingLitToTheNextGame) {
    // Counts what hangs below the pointer of the last object named "contract". The object is
    // looked up at each call, because Start brings another game with objects of its own.
    auto hands = [] {
        auto key = dynamic_cast<PointerTutorialObject*>(TutorialManager::GetTutorialObjects("contract").back().Get());
        return key->pointerRoot->Children().size();
    };
    Start();
    ASSERT_TRUE(EntersGame());
    size_t before = hands();
    TutorialManager::Enable("contract", -1);
    EXPECT_GT(hands(), before);
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(hands(), before);
}

TEST_F(AuthoredStepsTest, LeadToTheWorkerOfAFreeCard) {
    Start();
    ASSERT_TRUE(EntersGame());
    RunSeconds(1, 0.05);
    Begin("Card");
    Game::FreeCardMechanic->ClaimCard();
    RunSeconds(1, 0.05);
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::ChestOpening));
    auto guild = Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>();
    bool wasShown = false;
    // Each pass takes 0.9 seconds, less than the 2 for which the lesson follows the worker, so he
    // can't be missed between two looks. After 20 passes the test gives up.
    for (int taps = 0; taps < 20 && !running->InStatus(ScenarioStatus::Finished); taps++) {
        Back();
        RunSeconds(0.9, 0.05);
        Weak<SceneObject> followed = CameraMovementController::Instance()->followed;
        if (!followed || followed.Get() != &guild->GetSpecialAgent(CardId::Quorrendel)->Transform()) continue;
        vec3 seen = Camera::Newest()->ToViewport(followed->World().position);  // at the rim he isn't in the middle
        // Clamping leaves a number unchanged only if it lies between 0 and 1: 0.7 stays, 1.2
        // becomes 1 and differs. One look with him in view is enough.
        wasShown |= std::clamp(seen.x, 0.f, 1.f) == seen.x && std::clamp(seen.y, 0.f, 1.f) == seen.y;
    }
    EXPECT_TRUE(Finishes());
    EXPECT_TRUE(wasShown);
    EXPECT_FALSE(CameraMovementController::Instance()->followed);
}

TEST_F(AuthoredStepsTest, FollowTheFirstPatientToHisBed) {
    Start();
    ASSERT_TRUE(EntersGame());
    Tutorial::TutorialMode = true;
    Begin("Escort");
    ASSERT_TRUE(Finishes(90));
    // The lesson is over here, but the camera still follows the patient. It has to let go of him
    // only once he has been taken in.
    Weak<SceneObject> patient = CameraMovementController::Instance()->followed;
    ASSERT_TRUE(patient);
    ASSERT_TRUE(RunUntil([] { return Game::CurrentCenter->PatientsFellowship()->PatientsAmount().Value() > 0; }, 120));
    EXPECT_TRUE(RunUntil([] { return !CameraMovementController::Instance()->followed; }, 30));
}

TEST_F(AuthoredStepsTest, LetThePlayerChooseACourier) {
    Start();
    ASSERT_TRUE(EntersGame());
    // After the restart below, whichever lesson is active is taken for the one under test, so no
    // other may begin.
    KnowAllLessons();
    Game::GetCenter(CenterType::Center2)->TryUnlock();
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center2; }));
    RunSeconds(2, 0.05);
    Game::CurrentCenter->GetModules(ModuleType::Headquarters).front()->ForceBuild();
    RunSeconds(2, 0.05);
    Begin("Courier");
    RunSeconds(0.5, 0.05);
    Start();  // cut off once he has come: the lesson begins anew, without another one
    ASSERT_TRUE(EntersGame());
    ASSERT_TRUE(RunUntil([] { return Tutorial::Instance->IsAnyScenarioActive(); }));
    // The lesson begun above belongs to the game that was cut off. The one running now is fetched
    // from the new game, and a single shard shows that the card wasn't granted twice.
    running = Ref(Tutorial::Instance->ActiveScenario().Get());
    EXPECT_EQ(Game::Cards->GetCard(CardId::Pellavoy)->Shards(), 1);
    Ref<ModuleController> headquarters = Game::CurrentCenter->GetModules(ModuleType::Headquarters).front();
    for (int taps = 0; taps < 8; taps++) {  // his card is shown
        RunSeconds(1, 0.05);
        // Back is pressed only while the card is on the screen, as it would otherwise act on
        // whatever else is there.
        if (UiManager::Instance()->IsShowing(UiElementType::ChestOpening)) Back();
    }
    headquarters->OpenModuleScreen();
    RunSeconds(1, 0.05);
    // Opens the screen the lesson waits for. From then on input is restricted until the worker is
    // tapped.
    Tap("Send");
    RunSeconds(1, 0.05);
    EXPECT_TRUE(InputController::Instance()->RestrictedMode());
    Tap("Pellavoy");
    EXPECT_TRUE(Finishes());
    EXPECT_FALSE(InputController::Instance()->RestrictedMode());
}
