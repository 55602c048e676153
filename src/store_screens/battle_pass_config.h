#pragma once
#include "progression/skinable_battle_pass.h"
#include "screens/item_panels.h"

ENUM(BattlePassComponentType, Track, Offer, Info);

// The headers of the pass screens, for each kind of pass.
class BattlePassUIConfig : public Asset {
public:
    struct BattlePassSkin {
        SkinableBattlePassType Type{};
        Address<Template> BattlePassTrackHeader, BattlePassOfferHeader, BattlePassInfoHeader;
        FIELDS(Type, BattlePassTrackHeader, BattlePassOfferHeader, BattlePassInfoHeader);
    };
    std::vector<BattlePassSkin> skins;
    FIELDS(skins);
    Address<Template> GetHeader(BattlePassComponentType of, SkinableBattlePassType type) const;  // empty: none
};

// The place of such a header on a screen, among its `uiElements`.
class BattlePassComponentLoader : public VisualItemPanel {
public:
    Ref<BattlePassUIConfig> battlePassUIConfig;
    BattlePassComponentType type{};
    MORE_FIELDS(VisualItemPanel, battlePassUIConfig, type);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
