/*
 * Hands over a game event's parameters, each with the type its variant holds.
 */
#include "services/game_event.h"

void GameEvent::FillParameters(IEventParameters& to) const {
    if (!isBare) QelAnalytics::AppendGlobalParameters(to);
    for (const auto& [name, value] : parameters) std::visit([&](const auto& one) { to.Add(name, one); }, value);
}
