#pragma once
#include "services/analytics.h"

class CenterController;

// What analytics hears of a player's way through the game.

// Sets out for another center.
struct RelocationEvent final : IAnalyticsEvent {
    const CenterController& center;
    explicit RelocationEvent(const CenterController& center) : center(center) {}
    std::string ID() const override { return "relocation"; }
    void FillParameters(IEventParameters& parameters) const override;
};

void TellCenterUnlocked(const CenterController& center);  // the player goes there for the first time
void SendTimePlayedEvent();                               // at each start: 20, 40 and 60 minutes of play are told once
