/*
 * Builds the states that start the outside services: one for consent and advertising, and a list
 * for the rest. Order matters in the list: the live offers start before the shop, which takes a
 * product source and a purchase handler from them, and the report of old purchases comes last
 * because it looks up the store and the shop in the services registry. What may take long without
 * being needed is forgotten, so that it runs on beside the sequence.
 */
#include "start/platform_steps.h"

#include "app/cycle/game_cycle.h"
#include "app/cycle/start_service.h"
#include "core/library/date_timer.h"
#include "core/library/services_registry.h"
#include "core/state_machines/waiting_states.h"
#include "economy/balancy_controller.h"
#include "economy/game_parameters.h"
#include "economy/payment_choice.h"
#include "engine/flow/task.h"
#include "engine/system/preferences.h"
#include "services/advertising.h"
#include "services/apps_flyer.h"
#include "services/cloud_saves.h"
#include "services/dev_to_dev.h"
#include "services/facebook.h"
#include "services/firebase.h"
#include "services/platform_requests.h"
#include "services/purchasing_implementation.h"
#include "services/store_stand_in.h"
#include "services/till_sheet.h"
#include "services/yandex_payment.h"

static constexpr const char* consentResolved = "consent_resolved";

// The preference is set only after the initialization has come back. If that throws, the next
// start waits for consent again.
static Task<> InitAppLovin() {
    co_await AppLovinManager::Initialize();
    SetPreference(consentResolved, 1);
}

static void InitBalancy() { Make<BalancyController>()->Initialize(); }

// Tells the live offers what was bought before they knew this install. Once.
static Task<> SendCompletedPurchasesToBalancy() {
    constexpr const char* isDone = "epstb";
    if (Preference<int>(isDone)) co_return;
    co_await Delay(20);
    const Ref<InAppStore>& store = Utilities::ServicesRegistry::Get<InAppStore>();
    const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>();
    // Leaves without setting the preference, so the next start tries again.
    if (!BalancyManager::IsReady() || !store || !shop) co_return;
    for (const Ref<InAppPurchaseConfig>& product : store->LocalInApps()->Products()) {
        ProductData data = shop->GetProductData(product->Name());
        // A product without valid data or without a receipt is passed over.
        if (data.isValid && !data.receipt.empty()) BalancyManager::SendPurchaseData(data);
    }
    // Set after the whole loop, even if nothing was there to send. If the program ends earlier,
    // the next start goes through all products again.
    SetPreference(isDone, 1);
}

// The toy till, until a platform brings its shop.
static void InitInApps() {
    Ref<InAppStore> game = Make<InAppStore>(Content::Get<InAppsList>("InApps"));
    Ref<StoreStandIn> till = Make<StoreStandIn>();
    // Captures a plain reference, because a Ref kept in the till's own member would hold the till
    // alive for good. The last argument tells whether the purse covers the price; an equal sum is
    // enough.
    till->present = [&till = *till](StoreProduct product) {
        return TillSheet::Present(product, till.Terms(product.price), product.price <= till.Purse());
    };
    till->seconds = StoreStandIn::AnswerSeconds;
    // The service is looked up at each call. App::Initialize registers it before these steps run.
    if (GameCycleController::BeginWithLessons)  // developers buy what they want to try
        till->clock = [] { return Utilities::ServicesRegistry::Get<Utilities::ITimeService>()->Now(); };
    auto shop = Make<PurchasingImplementation>(till, Make<YandexPaymentProcessor>(nullptr));
    // Sources, handlers, the payment processor and the registry entries are all in place before
    // Initialize is called at the end.
    shop->RegisterSource(game->LocalInApps());
    shop->RegisterSource(BalancyManager::InAppSource());
    shop->RegisterHandler(*game);
    shop->RegisterHandler(DevToDevManager::PurchasingEventsHandler());
    shop->RegisterHandler(BalancyManager::PurchasingEventsHandler());
    shop->SetPaymentProcessor(PaymentChoice::SelectedPaymentType());
    Utilities::ServicesRegistry::Register<InAppStore>(game);
    Utilities::ServicesRegistry::Register(till);
    Utilities::ServicesRegistry::Register<IPurchasing>(Ref<IPurchasing>(shop));
    shop->Initialize(game);
}

Ref<IStackState> PlatformSteps::UMPConsentAndInitAppLovin() {
    // The choice is made when the sequence gets here, not when the state is built. Without the
    // preference it returns a state that waits for the initialization; with it, the initialization
    // runs alongside and an empty state lets the sequence go on.
    return Make<FuncState>([]() -> Ref<IStackState> {
        AppLovinManager::RegisterHandler(DevToDevManager::AdvertisingEventsHandler());
        AppLovinManager::RegisterHandler(AppsFlyerManager::AdvertisingEventsHandler());
        AppLovinManager::RegisterHandler(FirebaseManager::AdvertisingEventsHandler());
        if (!Preference<int>(consentResolved)) return Make<StartService>("AppLovin", InitAppLovin, 10);
        InitAppLovin().Forget();
        return Make<EmptyState>();
    });
}

// The call only makes the states. Their work is done when the sequence reaches each of them.
SequenceSSM::States PlatformSteps::All() {
    return {
        Make<WaitForFramesState>(1),
        Make<StartService>("The update check", StartOf<UpdateManager::RequestUpdate>),
        Make<StartService>("Firebase", StartOf<FirebaseManager::Initialize>),
        Make<ActionState>([] { QelAnalytics::SetGlobalParameters(AppendGameParameters); }),
        Make<StartService>("Facebook", StartOf<FacebookManager::Initialize>),
        Make<ActionState>([] {
            AppsFlyerManager::Initialize();
            DevToDevManager::Initialize();
        }),
        Make<StartService>("The cloud saves", StartOf<CloudSavesManager::Initialize>),
        Make<WaitForFramesState>(1),
        Make<StartService>("The online services", StartOf<OnlineServicesManager::Initialize>),
        Make<ActionState>(InitBalancy),
        Make<ActionState>(InitInApps),
        Make<ActionState>([] { SendCompletedPurchasesToBalancy().Forget(); }),
    };
}
