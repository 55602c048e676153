#pragma once
#include <array>

#include "collection/card_id.h"
#include "core/ecs/component.h"
#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/draw/sprite.h"

ENUM(ChestType, Common, Improved, Expert, Extraordinary, ExtraordinaryEvent2, Event_1_Chest = 20, Event_2_Chest);

namespace ChestTypeExtensions {
constexpr bool IsExtraordinary(ChestType type) {
    return type == ChestType::Extraordinary || type == ChestType::ExtraordinaryEvent2;
}
constexpr bool IsEventChest(ChestType type) { return type >= ChestType::Event_1_Chest; }
constexpr bool ForGems(ChestType type) { return !IsExtraordinary(type); }
std::string_view ToAnalytics(ChestType type);
}  // namespace ChestTypeExtensions

// Bad luck is made good: the chance rises with each chest, until one is certain.
struct LuckSettings {
    int startLuck = 100;                 // per cent, for the first chest of the type
    int stepsToDefinitelyGetLucky = 10;  // 0: never after the first
    FIELDS(startLuck, stepsToDefinitelyGetLucky);
    int ActualLuck(bool everOpenedBefore, int badLuckStreak) const;  // per cent; may exceed a hundred
};

namespace ChestContent {
ENUM(AmountMode, Constant, X, ConstantMinusX);
ENUM(X, x1, x2, x3, x4, x5, x6, x7, x8);
}  // namespace ChestContent

// One stack of shards: `constant`, a number drawn for the chest, or what is missing from that to `constant`.
struct ShardsInfo {
    ::Rarity rarity = Rarity::Common;
    ChestContent::AmountMode mode{};
    int constant = 0;
    ChestContent::X x{};
    FIELDS(rarity, mode, constant, x);
    int Shards(const std::vector<int>& xs) const;
};

// The stacks of one opening. Two with the same x, one `X` and one `ConstantMinusX`, share a fixed number by chance.
struct ChestContentConfig {
    std::vector<std::pair<int, int>> xArray;  // from and to, both included
    std::vector<ShardsInfo> shards;
    FIELDS(xArray, shards);

    // What a buyer can count on: all shards, then those of each rarity. -1: it varies.
    using Amounts = std::array<int, 5>;
    Amounts CardsAmount() const;

private:
    bool CheckX(ChestContent::X x) const;
};

struct ChestContentInfo {
    int weight = 1;
    bool forbidFirstTime = false;  // not in the first chest of the type
    ChestContentConfig contentConfig;
    FIELDS(weight, forbidFirstTime, contentConfig);
};

// What a designer decides about a kind of chest. One of its contents is chosen by weight.
class ChestConfig : public Asset {
public:
    ::ChestType chestType{};
    LocalizableText title;
    Address<Sprite> closed;
    int gemsCost = 0;
    LuckSettings rareLuckSettings, epicLuckSettings;
    std::vector<ChestContentInfo> contents;
    FIELDS(chestType, title, closed, gemsCost, rareLuckSettings, epicLuckSettings, contents);
    void OnLoaded() override;

    // Shards in every such chest, of any rarity for `None`; -1 when it varies.
    int Amount(Rarity rarity) const { return amounts[size_t(rarity)]; }

private:
    ChestContentConfig::Amounts amounts{};
};

class ChestsSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ChestsSettings);
    FIELDS(common, improved, expert, extraordinary, extraordinaryEvent2, event_1, event_2);
    Ref<ChestConfig> common, improved, expert, extraordinary, extraordinaryEvent2, event_1, event_2;
    const ChestConfig& GetChestConfig(ChestType type) const;
};
