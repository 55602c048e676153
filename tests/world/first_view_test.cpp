/*
 * Drags and taps in the running game, in an upright and a wide window, and watches where the
 * camera goes. Entering the game is done once in the fixture's constructor, so each test begins in
 * the first center. Positions in the window are worked out from its size, so that the same
 * gestures fit both shapes.
 */
#include <algorithm>

#include "app/game_test.h"
#include "engine/world/camera.h"
#include "modules/module_controller.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

// The running game under the player's hand, upright and wide.
struct FirstViewTest : GameTest, testing::WithParamInterface<ivec2> {
    // Uses EXPECT because the fatal checks of the test library return from the function, which a
    // constructor doesn't allow.
    FirstViewTest() : GameTest(GetParam()) {
        Start();
        EXPECT_TRUE(EntersGame());
        RunSeconds(1);
    }
};
INSTANTIATE_TEST_SUITE_P(, FirstViewTest, testing::Values(ivec2(360, 640), ivec2(960, 540)),
                         [](const auto& info) { return info.param.x > info.param.y ? "Wide" : "Upright"; });

TEST_P(FirstViewTest, HoweverOneDragsTheHospitalStaysInSight) {
    std::vector<Ref<ModuleController>> rooms = Game::CurrentCenter->InnerModules();
    vec2 window(GetParam());
    Loop::SetFocus(false);  // nobody looks, which is faster
    for (float size : {45.f, 104.f})
        for (vec2 way : {vec2(1, 0), vec2(-1, 0), vec2(0, 1), vec2(0, -1)}) {
            Camera::Newest()->size = size;
            // Five drags of 0.4 of the window add up to twice its size: in a width of 360 that is
            // 5 * 144 = 720. The camera isn't put back between directions, so each begins where
            // the last one ended.
            for (int i = 0; i < 5; i++) Drag(window * 0.5f, way * window * 0.4f);
            RunSeconds(1, 0.1);
            auto isSeen = [](const Ref<ModuleController>& room) {
                return CameraController::PositionIsVisible(room->WorldObject()->World().position);
            };
            // One visible room is enough, whichever it is.
            EXPECT_TRUE(std::ranges::any_of(rooms, isSeen)) << size << ": " << way.x << ", " << way.y;
        }
}

TEST_P(FirstViewTest, DragsOpenNoRoomAndClicksMoveNothing) {
    vec2 middle = vec2(GetParam()) * 0.5f;
    vec3 kitchen = Game::CurrentCenter->GetModules(ModuleType::Kitchen)[0]->WorldObject()->World().position;
    Keep("Arrival");
    CameraController::FocusOn(kitchen);
    RunFrames(2);

    // A drag that begins on the kitchen must move the camera and not count as a click on the room.
    Drag(middle, {60, 40});
    RunSeconds(2, 0.05);
    EXPECT_FALSE(Sees("Build"));
    EXPECT_GT(glm::distance(CameraController::PointInPlane(), kitchen), 5);

    // Brings the kitchen back under the middle of the window, where the tap goes.
    CameraController::FocusOn(kitchen);
    RunFrames(2);
    Tap(middle);
    RunSeconds(2, 0.05);
    EXPECT_TRUE(Sees("Build"));
    Keep("Kitchen");

    Drag(vec2(middle.x, 40), {0, 60});  // on its screen
    // Noted after the drag, so what is compared is how far the camera still travels in the second
    // that follows.
    vec3 seen = CameraController::PointInPlane();
    RunSeconds(1, 0.05);
    EXPECT_LT(glm::distance(CameraController::PointInPlane(), seen), 0.1f);
}
