#pragma once
#include "engine/base/enum.h"

ENUM(EInterstitialSource, Debug, Onboarding, QuestOnGameView, QuestInContractScreen, CashNotEnoughOnFacility,
     CashNotEnoughOnModule, CashTransportationClaimed, EventRewardClaimed, EventModuleGemClaimed);

// On the game's broker: a good moment for an ad between two things.
struct InterstitialTriggeredMessage {
    EInterstitialSource source;
    bool force = false;
};
