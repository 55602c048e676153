#pragma once
#include "progression/skinable_battle_pass.h"
#include "ui/screen_request.h"

// The pass of this game: gems that are spent are points, and premium is sold in the store.
class MorlowSkinableBattlePassController : public Utilities::SkinableBattlePassController {
public:
    static constexpr const char* PremiumProduct = "PassPremium";  // its id in the store
    void Deactivate() override;

private:
    void ShowOffer() override;
    ScreenRequest offer;
};

// A point for every few gems. Each time they are spent counts by itself, and is rounded up.
class MorlowBattlePassPointIncreaseTracker : public Utilities::BattlePassPointIncreaseTracker {
public:
    int GemsForPoint = 4;
    FIELDS(GemsForPoint);
    void OnRead() const;
    void Setup(Utilities::SkinableBattlePassController& pass) override;

private:
    int lastGems = 0;
};
