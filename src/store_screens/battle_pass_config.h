#pragma once
#include "progression/skinable_battle_pass.h"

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
};
