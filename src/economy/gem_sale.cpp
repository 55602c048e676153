/*
 * Takes the gems first, then gives the goods, and logs the sale last.
 */
#include "economy/gem_sale.h"

#include "app/game.h"
#include "app/saves/game_saver.h"
#include "economy/money.h"

bool SellForGems(int gems, AnalyticsItem item, const std::function<void()>& give) {
    OneAct sale;
    // A price of 0 or less skips both payment and analytics, but the goods are still given. With
    // too few gems the act is dropped before give runs.
    if (gems > 0 && !Game::GemsController->TrySpendGems(gems)) return sale.Drop(), false;
    give();
    if (gems > 0) QelAnalytics::Log(CurrencySpentEvent(CostInfo::Gems(gems), std::move(item)));
    return true;
}
