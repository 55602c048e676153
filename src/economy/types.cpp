/*
 * Registers the classes of the economy, so that they can be found when content or a save names
 * them. One function goes through them by feature, from store products, money and managers to the
 * vault, reward items and chains of offers. Where a feature keeps state, its controller is listed
 * beside its settings or status, since it works on an entity that carries these.
 */
#include "economy/types.h"

#include "agents/hang_around.h"
#include "core/register_type.h"
#include "economy/ads_controller.h"
#include "economy/balancy.h"
#include "economy/balancy_controller.h"
#include "economy/cash_transport.h"
#include "economy/chain_of_offers.h"
#include "economy/daily_rewards.h"
#include "economy/ensure_player_has_cash.h"
#include "economy/in_apps.h"
#include "economy/income.h"
#include "economy/interstitial.h"
#include "economy/live_offers.h"
#include "economy/manager_activator.h"
#include "economy/managers.h"
#include "economy/managers_congratulations.h"
#include "economy/money.h"
#include "economy/offer_conditions.h"
#include "economy/offer_rewards.h"
#include "economy/patron.h"
#include "economy/patron_steps.h"
#include "economy/products.h"
#include "economy/reward_items.h"
#include "economy/time_skips.h"
#include "economy/vault.h"
#include "economy/vip_campaign.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "ui/interface_effects.h"
#include "ui/layout_elements.h"
#include "ui/progress_bars.h"
#include "ui/timer_text.h"

void RegisterEconomyTypes() {
    RegisterType<InAppsStatusComponent>();
    RegisterType<CommonOfferStatuses>();
    RegisterType<CommonOfferData>();
    Register<InAppsList>();
    Register<RestorePurchases>();
    // ManagerInApp and BaseTimeSkipConfig are abstract and so not listed, only the classes that
    // complete them. The combos appear as their four subclasses, not as the class they share.
    RegisterAll<BattlePassPurchaseConfig, GemsPurchaseConfig, ExtraordinaryChestInApp, IdleManagerInApp,
                FinancialManagerInApp, ComboPurchase1Config, ComboPurchase2Config, ComboPurchase3Config,
                ComboPurchase4Config, NoAdsPurchaseConfig, SkinInApp, CashTimeSkipConfig, CuredTimeSkipConfig>();
    RegisterType<BalancyOffersStatusComponent>();
    RegisterType<OfferData>();
    RegisterType<CarouselOffersSettings>();
    RegisterType<CarouselOffersController>();
    Register<OfferSkinConfig>();
    RegisterType<MoneyStatusComponent>();
    RegisterType<MoneyController>();
    RegisterType<GemsStatusComponent>();
    RegisterType<GemsController>();
    RegisterType<IncomeAndExpensesController>();
    RegisterType<CellsIncomeController>();

    RegisterType<FinancialManagersStatusComponent>();
    RegisterType<MasterOfCoins>();
    RegisterType<IdleManagersStatusComponent>();
    RegisterType<IdleManagersController>();
    // The status goes into the save with the guest's flag and timer. The controller adds a fresh
    // one to an entity that has none.
    RegisterType<VipCampaignStatusComponent>();
    RegisterType<VipCampaignController>();
    RegisterAll<GenericManagerActivator, ManagersCongratulations>();

    RegisterType<PatronMechanicSettings>();
    RegisterType<PatronMechanicBehaviour>();
    RegisterType<PatronMechanicController>();
    RegisterAll<PatronCallTrigger, EnsurePatronAvailable>();

    RegisterType<AdsStatusComponent>();
    RegisterType<SessionAdsStatusComponent>();
    RegisterType<AdsController>();
    // The controller throws for an entity without VaultSettings but adds a missing VaultComponent
    // itself, so only the settings must come from the blueprint.
    RegisterType<VaultSettings>();
    RegisterType<VaultComponent>();
    RegisterType<VaultController>();

    RegisterType<DailyRewardsSettings>();
    RegisterType<DailyRewardsStatusComponent>();
    RegisterType<DailyRewardsController>();
    Register<DailyRewardsConfig>();

    RegisterType<CashTransportationData>();
    RegisterType<CashTransportStatusComponent>();
    RegisterType<CashTransportSettings>();
    RegisterType<CashTransportMechanic>();
    RegisterType<HeadquartersController>();

    using Utilities::ClassID;
    // Item controllers are registered under an explicit ClassID, unlike the other classes here. A
    // new kind of item needs a line in this block and its settings in the list after it.
    RegisterType<CurrencyItemController>(ClassID::CurrencyItemController);
    RegisterType<CardItemController>(ClassID::CardItemController);
    RegisterType<ConcreteCardItemController>(ClassID::ConcreteCardItemController);
    RegisterType<SkinItemController>(ClassID::SkinItemController);
    RegisterType<TimeSkipItemController>(ClassID::TimeSkipItemController);
    RegisterType<BattlePassPointsItemController>(ClassID::BattlePassPointsItemController);
    RegisterType<SkinablePassPointsItemController>(ClassID::SkinablePassPointsItemController);
    RegisterType<ItemContainerController>(ClassID::ItemContainerController);
    // ItemController looks up its settings by type and throws if the blueprint lacks them.
    // SkinablePassPointsSettings adds no fields, yet needs its place for that reason.
    // ItemSettings, the shared base, is left out, as no controller here asks for it.
    RegisterAll<CurrencyItemSettings, CardItemSettings, ConcreteCardItemSettings, SkinItemSettings,
                TimeSkipItemSettings, BattlePassPointsSettings, SkinablePassPointsSettings, ItemContainerSettings,
                MorlowAnalyticsItemTracker>();

    // A family of rewards apart from the item controllers above: a kind added to one isn't thereby
    // in the other.
    RegisterAll<CashReward, GemsReward, CardReward, ChestReward, PatronPercentReward, TimeSkipReward, SkinReward,
                RandomSkinReward>();
    RegisterAll<GroupCondition, HasInterstitialUnit, LastShownInterstitialCondition, TargetCenterCondition,
                TutorialCompletedCondition, ChainOfOfferFinishedCondition, LastShownTimeCondition>();
    RegisterAll<InGameOfferTrigger, OnUiElementTrigger, RewardTakenTrigger, ScenarioCompleteTrigger>();
    RegisterType<ChainOfOffersSettings>();
    RegisterType<ChainOfOffersStatus>();
    RegisterType<ChainOfOffersController>();
    RegisterAll<ChainOfOffersConfigContainer, ChainOfOffersConfig, ChainOfOfferSkin, ChainOfOffersPurchaseConfig>();
    RegisterAll<FreePrice, AdPrice, CurrencyPrice, InAppPrice>();
    RegisterAll<HoursCompletion, DateCompletion, DayOfWeekCompletion, EventCompletion>();
    Register<EnsurePlayerHasCash>();

    Register<BalancySettings>();
    Register<LiveOffersContent>();
    // The namespace keeps these apart from the item classes above, which deal with similar things.
    RegisterAll<Balancy::GemsItem, Balancy::CardItem, Balancy::ChestItem, Balancy::FinancialManagerItem,
                Balancy::IdleManagerItem, Balancy::NonConsumableItem>();
    RegisterType<InterstitialSettings>();
    RegisterType<InterstitialStatus>();
    RegisterType<InterstitialController>();
}
