#pragma once
#include <functional>

#include "world/camera_controller.h"

// A second camera below the main one. Rooms are seen through it, so that the main one keeps how much the player sees.
class UiActionViewCamera : public Behaviour {
public:
    FIELDS();

    void Activate(const CameraView& view);
    void Deactivate() { Owner().SetActive(false); }
    bool IsActive() const { return Owner().Active(); }

    void FocusOnWorldPointAnimated(const CameraView& view, float seconds, std::function<void()> callback);
    void Stop() { flight.reset(); }                 // where it is, without a callback
    std::optional<CameraView> Destination() const;  // while it is on its way

    void Lock() { isLocked = true; }  // while a room is open
    void Unlock() { isLocked = false; }
    bool IsLocked() const { return isLocked; }

private:
    void OnUpdate(float seconds) override;

    struct Flight {
        CameraView from, to;
        float seconds;
        std::function<void()> callback;
        float done = 0;  // 0..1
    };
    std::optional<Flight> flight;
    bool isLocked = false;
};
