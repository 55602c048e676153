/*
 * Turns tutorial, currency, ad and purchase happenings into calls written through ServiceLog under
 * the name DevToDev. There are two ways in: the functions of DevToDevManager write their call
 * directly, while purchase and ad callbacks make an event, give it to QelAnalytics and get it back
 * in HandleEvent, chosen by the event mask. Initialize registers the one handler object for that
 * second way, so it belongs before the first purchase or ad.
 */
#include "services/dev_to_dev.h"

#include "core/library/services_registry.h"
#include "services/stand_in.h"

namespace {

// An event for this service alone.
struct DevToDevEvent : IAnalyticsEvent {
    ::AnalyticsMask AnalyticsMask() const override { return ::AnalyticsMask::DevToDev; }
};

// Unlike the purchase events it leaves out the global parameters and carries the revenue alone,
// without a currency.
struct AdRevenueEvent final : DevToDevEvent {
    float revenue;
    // Narrowed to float and widened again in FillParameters, so 0.1 is reported as about
    // 0.1000000015.
    explicit AdRevenueEvent(double revenue) : revenue(float(revenue)) {}
    std::string ID() const override { return "ad_revenue"; }
    void FillParameters(IEventParameters& parameters) const override { parameters.Add("revenue", double(revenue)); }
};

struct InAppPurchaseEvent final : DevToDevEvent {
    std::string context, productID, additionalContext, message;
    InAppPurchaseEvent(std::string_view context, std::string_view productID, std::string_view additionalContext = {},
                       std::string_view message = {})
        : context(context), productID(productID), additionalContext(additionalContext), message(message) {}
    std::string ID() const override { return "in_app_purchase"; }
    void FillParameters(IEventParameters& parameters) const override {
        // The global parameters go in first, then its own. The last two are added even when empty,
        // as they are for everything but a failed purchase.
        QelAnalytics::AppendGlobalParameters(parameters);
        parameters.Add("context", context);
        parameters.Add("product_id", productID);
        parameters.Add("additional_context", additionalContext);
        parameters.Add("message", message);
    }
};

struct InAppStoreInitializationFailedEvent final : DevToDevEvent {
    std::string error, message;
    InAppStoreInitializationFailedEvent(std::string_view error, std::string_view message)
        : error(error), message(message) {}
    std::string ID() const override { return "in_app_store"; }
    void FillParameters(IEventParameters& parameters) const override {
        QelAnalytics::AppendGlobalParameters(parameters);
        // Shares its parameter names with the purchase event, except that there is no product_id;
        // the error takes the place of additional_context.
        parameters.Add("context", "initialization_failed");
        parameters.Add("additional_context", error);
        parameters.Add("message", message);
    }
};

ServiceLog Call(std::string_view what) { return ServiceLog("DevToDev", what); }

struct DevToDev final : IAnalyticsEventHandler, IPurchasingEventsHandler, IAdvertisingEventsHandler {
    AnalyticsMask EventMask() const override { return AnalyticsMask::DevToDev; }
    void HandleEvent(const IAnalyticsEvent& event) override {
        // The log entry is itself the collector of parameters: the event's ID names the call, and
        // FillParameters writes straight into it.
        ServiceLog call = Call(event.ID());
        event.FillParameters(call);
    }

    void Log(std::string_view context, std::string_view productId) {
        QelAnalytics::Log(InAppPurchaseEvent(context, productId));
    }
    void OnInitializeFailed(std::string_view error, std::string_view message) override {
        QelAnalytics::Log(InAppStoreInitializationFailedEvent(error, message));
    }
    void OnPurchaseInitiated(std::string_view id) override { Log("initiated", id); }
    void OnProductNotAvailable(std::string_view id) override { Log("not_available", id); }
    void OnPurchaseNotAvailable(std::string_view id) override { Log("no_in_app_found", id); }
    void OnReceiptNotAvailable(std::string_view id) override { Log("no_receipt", id); }
    void OnTransactionAlreadyCompleted(std::string_view id) override { Log("transaction_already_completed", id); }
    void OnPurchaseRestored(std::string_view id) override { Log("restored", id); }
    void OnPurchaseFailed(std::string_view id, PurchaseFailureReason reason, std::string_view message) override {
        QelAnalytics::Log(InAppPurchaseEvent("failed", id, fmt::format("{}", reason), message));
    }
    void OnPurchaseCompleted(std::string_view transactionId, std::string_view id, const ProductData& product) override {
        {
            // A completed purchase is told twice: once as a payment with price and currency, then
            // as an event like the other outcomes. The block ends the payment's entry before Log
            // begins the next.
            ServiceLog call = Call("real_currency_payment");
            call.Add("order", transactionId);
            call.Add("price", product.price);
            call.Add("product", product.id);
            call.Add("currency", product.currency);
        }
        Log("completed", id);
    }
    void OnAdRevenuePaid(const AdRevenueData& data) override { QelAnalytics::Log(AdRevenueEvent(data.revenue)); }
};
// One object for the whole run: the registration and both handler getters refer to it, so it must
// outlive their users.
DevToDev devToDev;

}  // namespace

void DevToDevManager::Initialize() {
    auto settings = Utilities::ServicesRegistry::Get<DevToDevSettings>();
    // Yes needs both settings in the registry and an app id that isn't empty; the null check has
    // to come first. The handler is registered either way.
    Call("initialize").Add("configured", settings && !settings->androidAppId.empty() ? "yes" : "no");
    QelAnalytics::Register(devToDev);
}

void DevToDevManager::TutorialStep(int step) { Call("tutorial_step").Add("step", step); }
// Start and finish share the step call under -1 and -2, so ordinary steps must keep clear of these
// two numbers.
void DevToDevManager::TutorialStarted() { TutorialStep(-1); }
void DevToDevManager::TutorialFinished() { TutorialStep(-2); }

void DevToDevManager::CurrencyAccrual(std::string_view currency, int amount, std::string_view source,
                                      CurrencyAccrualType type) {
    ServiceLog call = Call("currency_accrual");
    call.Add("currency", currency);
    call.Add("amount", amount);
    call.Add("source", source);
    call.Add("type", NameOf(type));
}

void DevToDevManager::VirtualCurrencyPayment(std::string_view purchaseId, std::string_view purchaseType, int amount,
                                             int price, std::string_view currency) {
    ServiceLog call = Call("virtual_currency_payment");
    call.Add("purchase", purchaseId);
    call.Add("type", purchaseType);
    call.Add("amount", amount);
    call.Add("price", price);
    call.Add("currency", currency);
}

void DevToDevManager::LevelUp(int level, const std::map<std::string, int64_t>& balances) {
    ServiceLog call = Call("level_up");
    call.Add("level", level);
    // Each balance becomes its own parameter: a currency named gold with 50 gives balance_gold =
    // 50. The map yields them sorted by name.
    for (const auto& [currency, balance] : balances) call.Add("balance_" + currency, balance);
}

void DevToDevManager::SetUserProperty(std::string_view key, int64_t value) {
    Call("set_user_property").Add(key, value);
}

// Passes on the difference alone; no running value is kept here, so a call made twice is told
// twice.
void DevToDevManager::IncrementUserProperty(std::string_view key, int64_t value) {
    Call("increment_user_property").Add(key, value);
}

void DevToDevManager::ResetUserProperties() {
    // Zeroed by name, one call for each. A property missing from this list is not reset, so
    // whoever adds one that belongs to a single game must add it here too.
    for (const char* key : {"ads_watched",
                            "no_ads_status",
                            "idle_manager_1_status",
                            "idle_manager_2_status",
                            "idle_manager_3_status",
                            "idle_manager_4_status",
                            "financial_manager_1_status",
                            "financial_manager_2_status",
                            "cards_common",
                            "cards_rare",
                            "cards_epic",
                            "cards_legendary",
                            "cards_sum_level",
                            "event_1_wheels_acquired",
                            "event_1_wheel_chests_acquired",
                            "event_2_wheels_acquired",
                            "event_2_wheel_chests_acquired",
                            "daily_rewards_taken_total",
                            "skins_total",
                            "skins_rare",
                            "skins_epic",
                            "skins_legendary"})
        SetUserProperty(key, 0);
}

IPurchasingEventsHandler& DevToDevManager::PurchasingEventsHandler() { return devToDev; }
IAdvertisingEventsHandler& DevToDevManager::AdvertisingEventsHandler() { return devToDev; }
