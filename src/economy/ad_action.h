#pragma once
#include "services/advertising.h"

ENUM(AdSource, None = 0, Debug = 1, Patron = 100, VipCampaign = 200, IncreaseOfflineIncome = 300, FreeCard = 400,
     MiniInventory = 450, Interstitial = 500);

// What a rewarded ad is watched for.
struct IAdAction {
    virtual ::AdSource AdSource() const = 0;  // for analytics
    virtual void OnFinish() = 0;              // watched to its end: give the reward
    virtual void OnFail() {}
};

// Analytics of an ad, also of one that was only offered. Nothing for players who are free of ads.
void SendAdEvent(AdEventContext context, AdSource source, bool sendDefaultEvent = true);

// Follows one ad for its action.
class AdUnitEventsHandler : public Object, public IAdUnitEventsHandler {
public:
    explicit AdUnitEventsHandler(Ref<IAdAction> action, bool sendDefaultEvent = true)
        : action(std::move(action)), sendDefaultEvent(sendDefaultEvent) {}
    void OnAdEvent(AdEventContext context) override;

private:
    Ref<IAdAction> action;
    bool sendDefaultEvent;
};
