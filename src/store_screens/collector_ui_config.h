#pragma once
#include <map>

#include "collection/card.h"
#include "collection/chest_config.h"

// How the cards of a rarity look.
struct RarityInfo {
    Ref<Sprite> cardBg;           // their frame
    Color gradientColor = White;  // its colour: of bars, tags and rays
    Color levelBgColor = White;   // darker
    LocalizableText title;
    FIELDS(cardBg, gradientColor, levelBgColor, title);
};

class CollectorUiConfig : public Asset {
public:
    std::map<Rarity, RarityInfo> rarities;  // `None`: of cards that are not found yet
    std::map<ChestType, Color> chests;
    FIELDS(rarities, chests);

    static const RarityInfo& GetRarityInfo(Rarity rarity);
    static const RarityInfo& LookOf(const Card& card, bool forceColoredMode = false);  // grey while it is locked
    static Color ColorOf(ChestType type);
};
