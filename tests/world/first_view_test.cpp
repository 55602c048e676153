#include "app/game_test.h"
#include "modules/module_controller.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

// The running game under the player's hand, upright and wide.
struct FirstViewTest : GameTest, testing::WithParamInterface<ivec2> {
    FirstViewTest() : GameTest(GetParam()) {
        Start();
        EXPECT_TRUE(EntersGame());
        RunSeconds(1);
    }
};
INSTANTIATE_TEST_SUITE_P(, FirstViewTest, testing::Values(ivec2(360, 640), ivec2(960, 540)),
                         [](const auto& info) { return info.param.x > info.param.y ? "Wide" : "Upright"; });

TEST_P(FirstViewTest, DragsOpenNoRoomAndClicksMoveNothing) {
    vec2 middle = vec2(GetParam()) * 0.5f;
    vec3 kitchen = Game::CurrentCenter->GetModules(ModuleType::Kitchen)[0]->WorldObject()->World().position;
    Keep("Arrival");
    CameraController::FocusOn(kitchen);
    RunFrames(2);

    Drag(middle, {60, 40});
    RunSeconds(2, 0.05);
    EXPECT_FALSE(Sees("Build"));
    EXPECT_GT(glm::distance(CameraController::PointInPlane(), kitchen), 5);

    CameraController::FocusOn(kitchen);
    RunFrames(2);
    Tap(middle);
    RunSeconds(2, 0.05);
    EXPECT_TRUE(Sees("Build"));
    Keep("Kitchen");

    Drag(vec2(middle.x, 40), {0, 60});  // on its screen
    vec3 seen = CameraController::PointInPlane();
    RunSeconds(1, 0.05);
    EXPECT_LT(glm::distance(CameraController::PointInPlane(), seen), 0.1f);
}
