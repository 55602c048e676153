/*
 * Buys managers while the store lies open over another window and checks when
 * ManagersCongratulationsMessage arrives. A counter subscribed to that message is compared with
 * the windows still open, the effects shown and the point the camera looks at. Closing the windows
 * one at a time shows which step lets the welcome through.
 */
#include "app/game_messages.h"
#include "app/game_test.h"
#include "economy/managers.h"
#include "modules/module_controller.h"
#include "ui/effects_manager.h"
#include "ui/ui_manager.h"
#include "ui/world_effects.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

// Two engaged in the store are welcomed together, once it is closed; a third one later by himself.
TEST_F(GameTest, NewManagersAreWelcomedWhenThePlayerCanSeeIt) {
    Start();
    ASSERT_TRUE(EntersGame());
    auto desks = [] {
        auto all = CameraController::GetCameraTarget("managers")->Find("Desks")->Children();
        return std::ranges::count_if(all, [](const Ref<SceneObject>& desk) { return desk->Active(); });
    };
    EXPECT_EQ(desks(), 0);
    int welcomes = 0;
    Subscription hears = Game::MessageBroker.Receive<ManagersCongratulationsMessage>().Subscribe([&] { welcomes++; });
    Ref<ModuleController> gate = Game::CurrentCenter->GetModules(ModuleType::Admissions).front();
    UiManager::Instance()->ShowUiElement(UiElementType::ModuleBuiltGeneric, gate);
    RunSeconds(1);
    UiManager::Instance()->ShowUiElement(UiElementType::Store);
    RunSeconds(1);
    Game::IdleManagersController->PurchaseIdleManager(IdleManagerType::Leader);
    Game::MasterOfCoins->PurchaseFinancialManager(FinancialManagerType::CFO);
    RunSeconds(5, 0.1);
    // Taken before the first window is closed; the later checks measure the camera's movement from
    // here.
    vec3 before = CameraController::PointInPlane();
    Back();
    RunSeconds(5, 0.1);
    EXPECT_EQ(welcomes, 0);
    EXPECT_LT(glm::distance(CameraController::PointInPlane(), before), 1) << "he looks at a room";

    Back();
    int cheered = 0;
    EXPECT_TRUE(RunUntil([&] {
        // Effects may be gone again when the message comes, so the highest number seen is kept,
        // not the last one.
        cheered = std::max(cheered, int(EffectsManager::Instance()->Owner().Below<WorldVisualEffect>(false).size()));
        return welcomes == 1;
    }));
    Keep("Managers welcomed");
    EXPECT_GE(cheered, 2);
    vec3 place = CameraController::GetCameraTarget("managers")->World().position;
    // Without this the next check would prove little, since the camera might have stood near the
    // place all along.
    EXPECT_GT(glm::distance(before, place), 5);
    EXPECT_LT(glm::distance(CameraController::PointInPlane(), place), 1);

    Game::IdleManagersController->PurchaseIdleManager(IdleManagerType::CEO);
    EXPECT_TRUE(RunUntil([&] { return welcomes == 2; }));
    // Two bought in the store and one now, so each has a desk.
    EXPECT_EQ(desks(), 3);
}
