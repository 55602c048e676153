#pragma once
#include "services/advertising.h"

class AppsFlyerSettings : public Asset {
public:
    std::string devKey;
    int64_t appStoreId = 111;
    FIELDS(devKey, appStoreId);
};

// Where an install came from. Empty texts where the service does not know.
struct AttributionData {
    std::string status, mediaSource, campaign, channel;
    bool operator==(const AttributionData&) const = default;
};

struct AppsFlyerAdInteractionEvent final : IAnalyticsEvent {
    AdEventContext context;
    std::string placement;
    AppsFlyerAdInteractionEvent(AdEventContext context, std::string placement)
        : context(context), placement(std::move(placement)) {}
    ::AnalyticsMask AnalyticsMask() const override { return ::AnalyticsMask::AppsFlyer; }
    std::string ID() const override;
    void FillParameters(IEventParameters& parameters) const override;
};

// Attribution: which campaign brought the player. Starts once the ads know the player's consent.
namespace AppsFlyerManager {
void Start();  // a new process, as it were
void Initialize();
const Reactive<std::optional<::AttributionData>>& AttributionData();  // none until the service tells
IAdvertisingEventsHandler& AdvertisingEventsHandler();
void ReceiveConversionData(std::string_view json);  // the service's side
}  // namespace AppsFlyerManager
