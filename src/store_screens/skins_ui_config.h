#pragma once
#include "collection/staff_skin.h"

struct SkinRarityInfo {
    Ref<Sprite> icon, cardBg;
    Color gradientColor = White;      // behind the person
    Color occupationBgColor = White;  // darker than the frame
    Color statusBgColor = White;      // behind lock and tick
    LocalizableText title;
    Color primaryTextColor = White;  // on the white field, and on white cards
    Color showcasePurchasedBgColor = White;
    FIELDS(icon, cardBg, gradientColor, occupationBgColor, statusBgColor, title, primaryTextColor,
           showcasePurchasedBgColor);
};

struct OccupationInfo {
    Ref<Sprite> icon;
    LocalizableText occupation, all;  // one of them, and all
    FIELDS(icon, occupation, all);
};

// How looks of the staff are shown: by rarity, and grey until they are found.
class SkinsUiConfig : public Asset {
public:
    SkinRarityInfo progress, rare, epic, legendary;
    Ref<Sprite> grayscaleBg;
    Color grayscaleColor = White, grayscaleOccupationBgColor = White, grayscaleStatusBg = White,
          grayscaleTextColor = White;
    OccupationInfo orderly, scientist, janitor, builder, cook, therapist, psycho, mentor;
    FIELDS(progress, rare, epic, legendary, grayscaleBg, grayscaleColor, grayscaleOccupationBgColor, grayscaleStatusBg,
           grayscaleTextColor, orderly, scientist, janitor, builder, cook, therapist, psycho, mentor);

    static const SkinRarityInfo& GetRarityInfo(StaffSkinRarity rarity);
    static const OccupationInfo& GetOccupationInfo(AgentType type);
    static SkinRarityInfo LookOf(const StaffSkinInstance& skin, bool isColored);
};
