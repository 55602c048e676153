/*
 * Rolls the contents of a chest. Luck is decided first from the player's statistic, then one
 * content is picked by weight, its shard stacks are rolled, and luck improves the smallest common
 * ones. The statistic is changed in place, so each roll counts as an opening and feeds the streaks
 * that later rolls read.
 */
#include "collection/chest_opening.h"

#include "core/util/collections.h"
#include "events/event_controller.h"
#include "events/event_helper.h"

ChestStatistic& RegularChestsStatusComponent::GetStatistic(ChestType type) {
    switch (type) {
        case ChestType::Common: return common;
        case ChestType::Improved: return improved;
        case ChestType::Expert: return expert;
        case ChestType::Extraordinary:
        case ChestType::ExtraordinaryEvent2: return extraordinary;
        case ChestType::Event_1_Chest: return event_1;
        case ChestType::Event_2_Chest: return event_2;
    }
    throw Error("There is no chest of the type {}.", type);
}

namespace {

bool RollLuck(const LuckSettings& settings, bool everOpenedBefore, uint8_t& badLuckStreak) {
    // The roll is from 1 to 100, so a luck of 0 never wins and one of 100 always does.
    bool isLucky = settings.ActualLuck(everOpenedBefore, badLuckStreak) >= Chance().Int(1, 101);
    badLuckStreak = isLucky ? 0 : badLuckStreak + 1;
    return isLucky;
}

const ChestContentConfig& RollContent(const ChestConfig& chest, bool everOpenedBefore) {
    std::vector<const ChestContentInfo*> contents;
    for (const ChestContentInfo& content : chest.contents) contents.push_back(&content);
    const ChestContentInfo* chosen = RandomElementByWeight(contents, [&](const ChestContentInfo* content) {
        // Forbidden content weighs nothing in the first chest of a type. If nothing gets chosen,
        // the first entry is taken even so, hence `contents` must not be empty.
        return content->forbidFirstTime && !everOpenedBefore ? 0 : content->weight;
    });
    return (chosen ? chosen : contents.front())->contentConfig;
}

std::vector<ShardResult> RollShards(const ChestContentConfig& content) {
    std::vector<int> xs;
    // Each x is rolled once and shared by all stacks of the content.
    for (auto [from, to] : content.xArray) xs.push_back(Chance().Int(from, to + 1));
    std::vector<ShardResult> shards;
    for (const ShardsInfo& info : content.shards) shards.push_back({info.rarity, info.Shards(xs)});
    return shards;
}

// Luck makes the smallest common stack a better one.
void UpgradeSmallest(std::vector<ShardResult>& shards, Rarity to) {
    ShardResult* smallest = nullptr;
    // On a tie the earlier stack is taken; without a common stack nothing changes.
    for (ShardResult& stack : shards)
        if (stack.rarity == Rarity::Common && (!smallest || stack.shards < smallest->shards)) smallest = &stack;
    if (smallest) smallest->rarity = to;
}

}  // namespace

Ref<ChestOpeningResult> RollPreliminaryResult(const ChestConfig& chest, ChestStatistic& statistic) {
    using namespace ChestTypeExtensions;
    bool everOpenedBefore = statistic.chestsOpened++ > 0;
    auto result = Make<ChestOpeningResult>(Ref(chest));
    // In chests of an event that luck brings its wheel, once each time the event comes.
    Weak<BaseEventController> event = EventHelper::GetEventController(chest.chestType);
    // Where luck isn't rolled, its streak stays as it was.
    if (IsEventChest(chest.chestType) ? event && event->MayRollKey() : !IsExtraordinary(chest.chestType))
        result->rareLuck = RollLuck(chest.rareLuckSettings, everOpenedBefore, statistic.badRareLuckStreak);
    if (chest.chestType == ChestType::Improved || chest.chestType == ChestType::Expert)
        result->epicLuck = RollLuck(chest.epicLuckSettings, everOpenedBefore, statistic.badEpicLuckStreak);

    result->shards = RollShards(RollContent(chest, everOpenedBefore));
    // Epic goes first and takes the smallest common stack, Rare the next one: of 4, 7 and 9 common
    // shards, 4 become epic and 7 rare.
    if (result->epicLuck) UpgradeSmallest(result->shards, Rarity::Epic);
    result->weGotTheWheel = result->rareLuck && event;
    if (result->rareLuck && !event) UpgradeSmallest(result->shards, Rarity::Rare);
    // Must follow the upgrades, since they change rarities.
    std::ranges::stable_sort(result->shards, {}, &ShardResult::rarity);
    return result;
}
