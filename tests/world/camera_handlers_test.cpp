/*
 * Checks that a hidden screen gives the camera back the size it had when the screen was shown.
 */
#include "world/camera_handlers.h"

#include "engine/world/camera.h"
#include "ui/ui_test.h"
#include "world/camera_controller.h"

TEST_F(UiTest, ClosedScreenGivesTheZoomBack) {
    Instantiate(Content::Get<Template>("WorldCamera")->Root());
    SceneObject& screen = *SceneObject::New("screen");
    Weak<UIElement> element = screen.Add<GenericElementsContainer>();
    screen.Add<RestoreZoomHideHandler>();
    element->Hide();  // a fresh one takes its hidden look
    float before = Camera::Newest()->size;
    element->Show();
    // At a speed of 100 the way of 10 takes about 0.1 seconds, so the new size is reached before
    // the screen is hidden.
    CameraController::SetZoomSpeedBased(before + 10, 100);
    RunSeconds(0.5);
    EXPECT_NEAR(Camera::Newest()->size, before + 10, 0.01);
    element->Hide();
    RunSeconds(0.5);
    EXPECT_NEAR(Camera::Newest()->size, before, 0.01);
}
