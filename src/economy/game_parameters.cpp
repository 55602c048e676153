/*
 * Adds the current center, the player's balances and the center's resources to an event's
 * parameters.
 */
#include "economy/game_parameters.h"

#include <cmath>

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "economy/money.h"
#include "modules/resource_modules.h"
#include "services/analytics.h"
#include "world/center_controller.h"

void AppendGameParameters(IEventParameters& parameters) {
    // Before the first parameter is added, so an event gets the whole set or none of it; the reads
    // below rely on both being there.
    if (!Game::CurrentCenter || !Game::GameInstanceController) return;
    const CenterController& center = *Game::CurrentCenter;
    parameters.Add("center_current", CenterExtensions::OrdinalNumber(center.CenterType()));
    parameters.Add("center_max", CenterExtensions::OrdinalNumber(Game::GameInstanceController->MaxRegularCenterType()));
    parameters.Add("hard_balance", Game::GemsController->GemsLeft());
    parameters.Add("soft_balance_current", Game::MoneyController->MoneyLeftInt());
    parameters.Add("water_balance_current", center.Water()->ResourceLeft());
    parameters.Add("water_balance_sum", center.Water()->Cap().Value());
    parameters.Add("energy_balance_current", center.Energy()->ResourceLeft());
    parameters.Add("energy_balance_sum", center.Energy()->Cap().Value());
    // What is missing from full progress, in percent: a rate of 0.25 gives 75. Rounding comes
    // before the conversion, since float arithmetic may land just beside a whole number.
    parameters.Add("infected_rate", ToInt(std::nearbyint(100 * (1 - center.centerProgressRate.Value()))));
}
