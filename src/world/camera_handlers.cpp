/*
 * Ties the showing and hiding of screens to the view of the world.
 */
#include "world/camera_handlers.h"

#include "engine/world/camera.h"
#include "world/camera_controller.h"

void CameraToggleShowHideHandler::OnShow(UIElement&, TransitionMode) {
    turnOff = After(turnOffDelay, CameraController::TurnOff);
}
void CameraToggleShowHideHandler::OnHide(UIElement&, TransitionMode) {
    // A screen that hides before the delay is over must not turn the view off afterwards.
    turnOff.End();
    CameraController::TurnOn();
}

void RestoreZoomHideHandler::OnShow(UIElement&, TransitionMode) {
    if (Camera* camera = Camera::Newest()) targetZoom = camera->size;
}
void RestoreZoomHideHandler::OnHide(UIElement&, TransitionMode) {
    if (targetZoom > 0) CameraController::SetZoomSpeedBased(targetZoom, zoomSpeed);
}
