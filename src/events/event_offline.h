#pragma once
#include "events/event_controller.h"
#include "world/center_offline.h"

// The hospital of any event while the player is away: little is paid at first, more with the wheel.
class EventOfflineController : public BaseOfflineController {
public:
    void SetEntity(const Ref<::Entity>& to) override;
    const Reactive<float>& TotalFactor() const override { return event->TotalIncomeFactor(); }
    float OfflineHoursLimit() const override;

protected:
    BaseEventController& Event() const { return *event; }

private:
    float OfflineFactor() const override { return TotalFactor().Value(); }
    Weak<BaseEventController> event;
};
