#pragma once
#include <algorithm>

#include "app/time/timer.h"
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "engine/flow/observable.h"
#include "world/center_life.h"

class VipCampaignStatusComponent : public Component {
public:
    TYPE_ALIAS(VipCampaignStatusComponent);
    void SaveBinary(BinaryWriter& writer) const override { writer.Write(isActive.Value(), IfExists(campaignTimer)); }
    void LoadBinary(BinaryReader& reader) override;
    Reactive<bool> isActive;
    Ref<SimpleTimer> campaignTimer;  // once over, it says until when he counts for time that is still owed
};

// While a guest of honour is in the house, the center earns one factor more. Ads keep him here; who has engaged a
// financial manager doesn't need him.
class VipCampaignController : public EntityController, public ICenterLife {
public:
    TYPE_ALIAS(VipCampaignController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;

    void Activate() override;    // the guest left if his time has passed meanwhile
    void Deactivate() override;  // his time runs on
    void OnVideoWatched();

    const Reactive<float>& TotalCenterFactor() const { return totalCenterFactor; }  // of whatever the center earns
    const Reactive<bool>& IsAvailable() const { return isAvailable; }
    const Reactive<bool>& IsActive() const { return status->isActive; }
    TimeSpan CampaignCap() const { return campaignCap; }
    TimeSpan WatchDuration() const { return watchDuration; }                                       // of one ad,
    TimeSpan NextAdDuration() const { return std::min(watchDuration, campaignCap - TimeLeft()); }  // near the cap less
    TimeSpan TimeLeft() const;
    float Progress() const;  // of the longest stay

    // The factor for time away: the guest counts as long as he stayed.
    float EstimateOfflineTotalCenterFactor(DateTime offlineStart, DateTime offlineLimit) const;

private:
    void ForceStopCampaign();
    void Count();
    Ref<VipCampaignStatusComponent> status;
    TimeSpan campaignCap{}, watchDuration{};
    Reactive<float> totalCenterFactor{1};
    Reactive<bool> isAvailable;
    Subscription managers;
};
