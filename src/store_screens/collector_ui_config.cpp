/*
 * Looks up the colours and frames of rarities and chests in the registered config asset; a missing
 * entry makes `at` throw.
 */
#include "store_screens/collector_ui_config.h"

#include "core/library/services_registry.h"

namespace {
const CollectorUiConfig& Config() { return *Utilities::ServicesRegistry::Get<CollectorUiConfig>(); }
}  // namespace

const RarityInfo& CollectorUiConfig::GetRarityInfo(Rarity rarity) { return Config().rarities.at(rarity); }

Color CollectorUiConfig::ColorOf(ChestType type) { return Config().chests.at(type); }

const RarityInfo& CollectorUiConfig::LookOf(const Card& card, bool forceColoredMode) {
    // A locked card gets the look of `None` unless colour is forced.
    return GetRarityInfo(card.IsUnlocked() || forceColoredMode ? card.Rarity() : Rarity::None);
}
