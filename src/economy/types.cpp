#include "economy/types.h"

#include "core/register_type.h"
#include "economy/ads_controller.h"
#include "economy/daily_rewards_screen.h"
#include "economy/ensure_player_has_cash.h"
#include "economy/income.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/reward_items.h"
#include "economy/vault.h"
#include "economy/vip_campaign.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "ui/interface_effects.h"
#include "ui/layout_elements.h"

void RegisterEconomyTypes() {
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
    RegisterType<VipCampaignStatusComponent>();
    RegisterType<VipCampaignController>();

    RegisterType<AdsStatusComponent>();
    RegisterType<SessionAdsStatusComponent>();
    RegisterType<AdsController>();
    RegisterType<VaultSettings>();
    RegisterType<VaultComponent>();
    RegisterType<VaultController>();

    RegisterType<DailyRewardsSettings>();
    RegisterType<DailyRewardsStatusComponent>();
    RegisterType<DailyRewardsController>();
    RegisterAll<DailyRewardsConfig, RewardsViewData, DailyRewardPanel, DailyRewardsScreen>();

    using Utilities::ClassID;
    RegisterType<CurrencyItemController>(ClassID::CurrencyItemController);
    RegisterType<CardItemController>(ClassID::CardItemController);
    RegisterType<ConcreteCardItemController>(ClassID::ConcreteCardItemController);
    RegisterType<ItemContainerController>(ClassID::ItemContainerController);
    RegisterAll<CurrencyItemSettings, CardItemSettings, ConcreteCardItemSettings, ItemContainerSettings,
                MorlowAnalyticsItemTracker>();

    Register<EnsurePlayerHasCash>();
}
