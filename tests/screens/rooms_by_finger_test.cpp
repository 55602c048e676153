/*
 * Taps and drags in the hospital's view and compares the screen that opens with what lies under
 * the pixel. World points become pixels through the newest camera; a pixel belongs to the visible
 * sign whose box holds it, or else to the ground of the room. The checks set the view with LookAt
 * first, since the boxes of signs are only right for the view in which they were read. They tap,
 * ask Opened for the module on screen, and Close before the next check, which would otherwise find
 * the old screen. The tests run in one wide and two upright windows.
 */
#include "engine/canvas/canvas.h"
#include "engine/input/pointer_input.h"
#include "engine/world/box_area.h"
#include "engine/world/camera.h"
#include "modules/facilities_module.h"
#include "modules/inner_modules.h"
#include "modules/module_indicators.h"
#include "screens/hospital_test.h"
#include "screens/module_available.h"
#include "screens/module_built.h"
#include "screens/room_view.h"
#include "ui/click_triggers.h"
#include "ui/effects_manager.h"
#include "ui/input_controller.h"
#include "world/camera_controller.h"
#include "world/camera_movement.h"

namespace {

// A finger on everything there is to open, in windows of all shapes and from near to far.
struct RoomsByFingerTest : HospitalTest, testing::WithParamInterface<ivec2> {
    RoomsByFingerTest() : HospitalTest(GetParam()) {
        Loop::SetFocus(false);  // nobody looks, which is much faster
        for (const Weak<SceneObject>& column : Manager().GetActiveUiElement<GameViewScreen>()->sideKeys)
            column->SetActive(false);  // their keys lie over the rooms
    }

    // World bounds of the box that ClickedBox finds for the room's object. The tests choose their
    // tapping points from its centre and size, and check its corners for visibility.
    static Bounds GroundOf(const ModuleController& room) { return ClickedBox(*room.WorldObject())->WorldBounds(); }
    // The viewport runs from 0 to 1 across the window, so multiplying by the window size gives
    // pixels: (0.5, 0.25) in a window of 180 by 320 is pixel (90, 80). The result follows the
    // camera and has to be computed again after each LookAt.
    static vec2 PixelOf(vec3 point) { return vec2(Camera::Newest()->ToViewport(point)) * Canvas::WindowSize(); }
    // The border counts as outside, so a box without width or height contains nothing.
    static bool Contains(const Box& box, vec2 at) {
        return at.x > box.x && at.y > box.y && at.x < box.x + box.width && at.y < box.y + box.height;
    }
    // In the middle, and on the way to each corner.
    static std::array<vec2, 5> PlacesIn(const Box& box) {
        // The way is 0.42 of the full size, not of the half, so the outer places lie at 8% and 92%
        // of each side. A box from 0 to 100 is tapped at 8, 50 and 92, close to its edges but
        // still within them.
        vec2 middle(box.x + box.width / 2, box.y + box.height / 2), way = vec2(box.width, box.height) * 0.42f;
        return {middle, middle + way, middle - way, middle + way * vec2(1, -1), middle + way * vec2(-1, 1)};
    }
    // Collects the signs afresh at each call and leaves out hidden ones, which have no box to tap.
    // The pointers are plain ones, so ask again after running frames, in which a sign may go.
    static std::vector<WorldSpaceEffect*> Signs() {
        std::vector<WorldSpaceEffect*> signs;
        for (const Weak<WorldSpaceEffect>& sign : EffectsManager::Instance()->Owner().Below<WorldSpaceEffect>(false))
            if (sign->Form() != SignForm::Hidden) signs.push_back(sign.Get());
        return signs;
    }
    static Box BoxOf(const WorldSpaceEffect& sign) {
        // A sign shows one of two parts, and only the one in use has the right box. Any form but
        // Whole takes the brief part, so hidden signs must be sorted out before, as Signs does.
        return Rect::Of(sign.Form() == SignForm::Whole ? *sign.whole : *sign.brief)->World();
    }
    // What a player would say lies there.
    static Ref<ModuleController> RoomAt(vec2 pixel, const Ref<ModuleController>& ground) {
        // Signs are asked before the ground because they lie over it, and one may belong to
        // another room than the ground beneath. Where two overlap, the first in the list decides.
        for (WorldSpaceEffect* sign : Signs())
            if (Contains(BoxOf(*sign), pixel)) return ModuleAbove(*sign->Target().Object());
        return ground;
    }

    void LookAt(vec3 point, float size) {
        CameraController::FocusOn(point);
        Camera::Newest()->size = size;
        RunFrames(1, 0.25);  // the signs have found their places
    }
    // A room shows one screen while it can be built or is under construction and another once it
    // stands, so both are asked. Null means that neither is open, which ExpectOpens reports as
    // "nothing".
    Ref<ModuleController> Opened() {
        if (auto plot = Manager().GetActiveUiElement<ModuleAvailableScreen>()) return plot->Module();
        if (auto room = Manager().GetActiveUiElement<ModuleBuiltScreen>()) return room->Module();
        return nullptr;
    }
    // Hides both kinds without asking which one is open, then runs a frame so that the next tap
    // meets the bare view.
    void Close() {
        Manager().HideUiElement(UiElementType::ModuleAvailableOrUnderConstruction);
        Manager().HideUiElement(UiElementType::ModuleBuiltGeneric);
        RunFrames(1);
    }
    // The room must not be null, since a failed comparison prints its name. Nothing opened is a
    // failure like any other.
    void ExpectOpens(vec2 pixel, const Ref<ModuleController>& room) {
        Tap(pixel);
        RunFrames(1);
        Ref<ModuleController> opened = Opened();
        EXPECT_EQ(opened, room) << "at " << pixel.x << ", " << pixel.y << " opens "
                                << (opened ? opened->ModuleName() : "nothing") << " instead of " << room->ModuleName();
    }
    // In the view to which the camera is on its way.
    void ExpectIsSeenWhole(const ModuleController& room) {
        // The frame lets the opened screen give the camera its aim. The camera is then put there
        // directly, so the check need not wait for the movement and can't catch it halfway. A
        // room's screen must be open, because its sheet is read below.
        RunFrames(1);
        CameraView view = CameraMovementController::Instance()->Aim();
        CameraController::FocusOn(view.point);
        Camera::Newest()->size = view.size;
        Weak<UIElement> screen = Manager().GetActiveUiElement<ModuleAvailableScreen>();
        if (!screen) screen = Manager().GetActiveUiElement<ModuleBuiltScreen>();
        vec2 window = Canvas::WindowSize();
        Box sheet = screen->Owner().Get<RoomView>()->sheet->World();
        Bounds ground = GroundOf(room);
        // The three bits of the number choose the side on each axis. Corner 5 is binary 101 and
        // gives (0.5, -0.5, 0.5), so 0 to 7 covers all corners of the bounds.
        for (int corner = 0; corner < 8; corner++) {
            vec3 side((corner & 1) - 0.5f, (corner >> 1 & 1) - 0.5f, (corner >> 2) - 0.5f);
            vec2 at = PixelOf(ground.center + side * ground.size);
            // A corner under the sheet is as invisible as one outside the window, so both count as
            // failures.
            EXPECT_TRUE(Contains({0, 0, window.x, window.y}, at) && !Contains(sheet, at))
                << room.ModuleName() << ": " << at.x << ", " << at.y;
        }
    }
};

}  // namespace

TEST_P(RoomsByFingerTest, WhatOneTapsOpensAndIsSeenWhole) {
    for (float size : {24.f, 55.f, 104.f})
        for (const Ref<ModuleController>& room : center->InnerModules()) {
            if (room->ModuleType() == ModuleType::BuildersRoom) continue;  // leads to the staff
            if (As<IModuleContainer>(room)) continue;                      // one taps what it holds
            if (room->CurrentState() == ModuleState::NotAvailable) continue;
            if (room->ModuleType() == ModuleType::Cell && room->Number() % 100 > 1) continue;  // they are alike
            Bounds ground = GroundOf(*room);
            // Place 0 is the middle and the other four are the corners, by the lowest two bits: 1
            // is (0.4, -0.4), 2 is (-0.4, 0.4), 3 is (0.4, 0.4) and 4 is (-0.4, -0.4), in parts of
            // the ground's size. The view is set again in each turn, because the last tap may have
            // moved it.
            for (int place = 0; place < 5; place++) {
                LookAt(ground.center, size);
                vec3 side = place == 0 ? vec3(0) : vec3(place & 1 ? 0.4f : -0.4f, 0, place & 2 ? 0.4f : -0.4f);
                // Height 0 puts the point on the floor. The centre of the bounds may lie higher,
                // and would appear at another pixel when seen from a slant.
                vec2 pixel = PixelOf(vec3(ground.center.x, 0, ground.center.z) + side * ground.size);
                // From close by, the corners of a large room can lie outside the window, where
                // there is nothing to tap.
                if (!Contains({0, 0, Canvas::WindowSize().x, Canvas::WindowSize().y}, pixel)) continue;
                Ref<ModuleController> seen = RoomAt(pixel, room);
                ExpectOpens(pixel, seen);
                // Checks the room that opened, which is another than the one in the loop if a
                // foreign sign covers the middle.
                if (place == 0) ExpectIsSeenWhole(*seen);
                Close();
            }
        }
}

// Also when "Show me" led through three rooms.
TEST_P(RoomsByFingerTest, AfterTheLastRoomOneSeesItAndAsMuchAsBefore) {
    // Off the centre of the room and at size 61, so the end of the test can tell a kept view from
    // a changed one.
    LookAt(GroundOf(Room("Admissions")).center + vec3(5, 0, 3), 61);
    vec3 before = CameraController::PointInPlane();
    for (const char* room : {"Kitchen", "WaterPlant", "Maintenance"}) {
        Room(room).OpenModuleScreen();
        RunSeconds(0.6, 0.05);
        EXPECT_GT(glm::distance(CameraController::PointInPlane(), before), 5);
    }
    Keep("Third room");
    Tap("Close");
    RunSeconds(1, 0.05);
    // Closing leaves the camera at the last room instead of taking it back to the start. Only the
    // size returns to what it was before the first screen opened.
    EXPECT_TRUE(CameraController::PositionIsVisible(GroundOf(Room("Maintenance")).center));
    EXPECT_GT(glm::distance(CameraController::PointInPlane(), before), 5);
    EXPECT_NEAR(Camera::Newest()->size, 61, 0.01f);
}

TEST_P(RoomsByFingerTest, TapsInOnePlaceLeadThroughAllRooms) {
    Room("Admissions").OpenModuleScreen();
    RunSeconds(0.6, 0.05);
    // The box is read once, so the key has to stay at the same place on the screen of each room
    // for the taps to go on hitting it.
    Box key = Rect::Of(Manager().GetActiveUiElement<ModuleBuiltScreen>()->nextButton->Owner())->World();
    std::set<std::string> seen;
    // The insertion fails at the first name that comes up again, which ends the round. With A, B,
    // C and A again, three names are seen, the fewest that pass below.
    while (Opened() && seen.insert(Opened()->ModuleName()).second) {
        Tap(vec2(key.x + key.width / 2, key.y + key.height / 2));
        RunSeconds(0.6, 0.05);
    }
    // Tells the two ends of the loop apart: the round was completed, and no tap closed the screen.
    EXPECT_TRUE(Opened());
    EXPECT_GT(seen.size(), 2u);
}

TEST_P(RoomsByFingerTest, ABubbleIsOneTargetAllOfIt) {
    for (float size : {24.f, 55.f, 104.f}) {
        LookAt(GroundOf(Room("Kitchen")).center, size);
        EXPECT_FALSE(Signs().empty());
        // The signs are counted and fetched anew, since running frames can change them. The view
        // is reset before each tap too, so that the sign's box belongs to the view in which it is
        // tapped.
        for (size_t i = 0; i < Signs().size(); i++)
            for (int place = 0; place < 5; place++) {
                LookAt(GroundOf(Room("Kitchen")).center, size);
                std::vector<WorldSpaceEffect*> signs = Signs();
                if (i >= signs.size()) break;  // one has had its time
                WorldSpaceEffect& sign = *signs[i];
                ExpectOpens(PlacesIn(BoxOf(sign))[place], ModuleAbove(*sign.Target().Object()));
                Close();
            }
    }
}

TEST_P(RoomsByFingerTest, ADragThatBeginsOnABubbleMovesTheView) {
    LookAt(GroundOf(Room("Kitchen")).center, 55);
    vec3 before = CameraController::PointInPlane();
    Drag(PlacesIn(BoxOf(*Signs()[0]))[0], {40, 20});
    RunFrames(5);
    // The press began on the sign but became a drag, so the room must stay closed while the view
    // moves by more than 3 units.
    EXPECT_FALSE(Opened());
    EXPECT_GT(glm::distance(CameraController::PointInPlane(), before), 3);
}

// In a lesson, the bubble of the room to tap is as good as the room.
TEST_P(RoomsByFingerTest, WhileInputIsLockedABubbleAnswersForItsRoom) {
    LookAt(GroundOf(Room("Kitchen")).center, 55);
    WorldSpaceEffect& sign = *Signs()[0];
    Ref<ModuleController> room = ModuleAbove(*sign.Target().Object());
    InputController::Instance()->SwitchToRestricted();
    Tap(PlacesIn(BoxOf(sign))[0]);
    EXPECT_FALSE(Opened());
    // What is allowed is the room's object, not the sign. The same tap that just did nothing now
    // has to open the room through its sign.
    InputController::Instance()->AddAllowed(*room->WorldObject());
    ExpectOpens(PlacesIn(BoxOf(sign))[0], room);
    // The controller is a shared instance, so the restriction is lifted before the test ends.
    InputController::Instance()->SwitchToRegular();
}

INSTANTIATE_TEST_SUITE_P(, RoomsByFingerTest, testing::Values(ivec2(180, 320), ivec2(320, 200), ivec2(150, 250)));
