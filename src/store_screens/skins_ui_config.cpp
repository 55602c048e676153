/*
 * Picks icons, colours and names for looks from the one SkinsUiConfig held in the services
 * registry, which must be registered before the first call. Rarity and occupation are looked up by
 * reference into that asset, while LookOf() makes a copy to turn grey.
 */
#include "store_screens/skins_ui_config.h"

#include "core/library/services_registry.h"
#include "engine/base/error.h"

namespace {
const SkinsUiConfig& Config() { return *Utilities::ServicesRegistry::Get<SkinsUiConfig>(); }
}  // namespace

const SkinRarityInfo& SkinsUiConfig::GetRarityInfo(StaffSkinRarity rarity) {
    switch (rarity) {
        case StaffSkinRarity::Rare: return Config().rare;
        case StaffSkinRarity::Epic: return Config().epic;
        case StaffSkinRarity::Legendary: return Config().legendary;
        // Any rarity without a case of its own shares this entry.
        default: return Config().progress;
    }
}

const OccupationInfo& SkinsUiConfig::GetOccupationInfo(AgentType type) {
    switch (type) {
        case AgentType::Orderly: return Config().orderly;
        case AgentType::Scientist: return Config().scientist;
        case AgentType::Janitor: return Config().janitor;
        case AgentType::Builder: return Config().builder;
        case AgentType::Cook: return Config().cook;
        case AgentType::Therapist: return Config().therapist;
        case AgentType::Psych: return Config().psycho;
        case AgentType::Mentor: return Config().mentor;
        // A new occupation that wears looks needs a field in the config and a case here, or its
        // panels throw on show.
        default: throw Error("Nobody of the kind {} wears looks.", type);
    }
}

SkinRarityInfo SkinsUiConfig::LookOf(const StaffSkinInstance& skin, bool isColored) {
    // A copy, so that the grey values never reach the shared config. Icon, title and the purchased
    // background stay those of the rarity.
    SkinRarityInfo look = GetRarityInfo(skin.Rarity());
    if (isColored) return look;
    look.cardBg = Config().grayscaleBg;
    look.gradientColor = Config().grayscaleColor;
    look.occupationBgColor = Config().grayscaleOccupationBgColor;
    look.statusBgColor = Config().grayscaleStatusBg;
    look.primaryTextColor = Config().grayscaleTextColor;
    return look;
}
