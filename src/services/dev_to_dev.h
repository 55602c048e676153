#pragma once
#include <map>
#include <string>

#include "engine/content/content.h"
#include "services/advertising.h"
#include "services/purchasing_events.h"

class DevToDevSettings : public Asset {
public:
    std::string androidAppId;  // the key of our application there
    FIELDS(androidAppId);
};

ENUM(CurrencyAccrualType, Earned, Bought);

// Product analytics: what players do, earn and spend.
namespace DevToDevManager {
void Initialize();
void TutorialStep(int step);
void TutorialStarted();
void TutorialFinished();
void CurrencyAccrual(std::string_view currency, int amount, std::string_view source, CurrencyAccrualType type);
void VirtualCurrencyPayment(std::string_view purchaseId, std::string_view purchaseType, int amount, int price,
                            std::string_view currency);
void LevelUp(int level, const std::map<std::string, int64_t>& balances);
void SetUserProperty(std::string_view key, int64_t value);
void IncrementUserProperty(std::string_view key, int64_t value);
void ResetUserProperties();  // a new game begins without what the last one had
IPurchasingEventsHandler& PurchasingEventsHandler();
IAdvertisingEventsHandler& AdvertisingEventsHandler();
}  // namespace DevToDevManager
