/*
 * Places the second camera at once or flies it to a view. A flight is only recorded when asked
 * for; OnUpdate then moves size and point each frame and calls back on arrival. A new flight
 * replaces a running one, whose callback is then dropped.
 */
#include "world/action_view_camera.h"

#include "engine/world/camera.h"

constexpr float longestStep = 0.05f;  // seconds: a frame that took longer, because a screen opened, makes no jump

void UiActionViewCamera::Activate(const CameraView& view) {
    Camera& camera = *Owner().Get<Camera>();
    camera.size = view.size;
    camera.LookAt(view.point);
    Owner().SetActive(true);
}

void UiActionViewCamera::FocusOnWorldPointAnimated(const CameraView& view, float seconds,
                                                   std::function<void()> callback) {
    const Camera& camera = *Owner().Get<Camera>();
    // Starts from what the camera shows now, so a flight begun halfway through another does not
    // jump.
    flight = {{camera.Seen(), camera.size}, view, seconds, std::move(callback)};
}

std::optional<CameraView> UiActionViewCamera::Destination() const {
    return flight ? std::optional(flight->to) : std::nullopt;
}

// Place and size change together, so that the land grows around one point.
void UiActionViewCamera::OnUpdate(float seconds) {
    if (!flight) return;
    flight->done = std::min(flight->done + std::min(seconds, longestStep) / flight->seconds, 1.f);
    const auto& [from, to, duration, callback, done] = *flight;
    float part = Eased(Ease::InOutSine, done), change = to.size - from.size;
    // Grows by ratio: from 10 to 40, half way is 20, not 25.
    float size = from.size * std::pow(to.size / from.size, part);
    // The point follows the size, here (20 - 10) / 30, a third of the way. For small changes the
    // division would be unsteady, so the eased share stays.
    if (std::abs(change) > 1) part = (size - from.size) / change;
    Camera& camera = *Owner().Get<Camera>();
    camera.size = size;
    camera.LookAt(glm::mix(from.point, to.point, part));
    if (done < 1) return;
    std::function<void()> arrived = std::move(flight->callback);
    // Cleared before the call, so that the callback can start the next flight without losing it.
    flight.reset();
    arrived();
}
