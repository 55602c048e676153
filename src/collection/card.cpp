/*
 * Turns a card's shard count into a level and changes that count. The count lives in the shared
 * `CardData` record, while the level is a cached result of `LevelData::FromShards`. `AddShards`
 * and `Reset` must therefore renew both before anyone is told of the change.
 */
#include "collection/card.h"

#include <array>

#include "app/game.h"
#include "world/center_controller.h"

// A card in the middle of its group would give players others than they have.
static_assert(int(CardId::TemperedWorkers) == 8 && int(CardId::PersonalMedicinesSupply) == 13 &&
                  int(CardId::QuickResponse) == 24 && int(CardId::ScientificConferences) == 51 &&
                  int(CardId::Resocialization) == 77 && int(CardId::Strothwin) == 112 &&
                  int(CardId::Quorrendel) == 132 && int(CardId::Haldrune) == 151 && int(CardId::Snowman) == 188 &&
                  int(CardId::Xavier) == 205 && int(CardId::Willie) == 252 && int(CardId::Dunmerrow) == 304 &&
                  int(CardId::GaussMD) == 352 && int(CardId::DoctorLicktor) == 402,
              "Saves know cards by their numbers: a new one goes to the end of its group.");

namespace {
constexpr std::array caps = {0, 1, 6, 16, 36, 86, 186};  // where the first levels begin
constexpr int lastCap = int(caps.size()) - 1, overCap = 100;
}  // namespace

LevelData LevelData::FromShards(int shards) {
    // From 186 shards on, each hundred is a level: 300 shards are 114 over, so level 7, with 14 of
    // 100 towards level 8.
    int over = shards - caps[lastCap], level = lastCap + over / overCap;
    // Below that the table decides: for 20 shards the first larger entry is 36 at index 4, so the
    // level is 3, with 4 of 20. The `max` keeps a negative count at level 0.
    if (over < 0) level = std::max(int(std::ranges::upper_bound(caps, shards) - caps.begin()) - 1, 0);
    return {level, shards - ShardsToLevel(level), NextThreshold(level)};
}

int LevelData::ShardsToLevel(int level) {
    return level <= lastCap ? caps[level] : caps[lastCap] + (level - lastCap) * overCap;
}

Card::Card(const CardConfig& config, Ref<CardData> data)
    : config(config), data(std::move(data)), levelData(LevelData::FromShards(Shards())) {}

bool Card::IsRestricted() const {
    auto center = Game::GetCenter(config->restriction);
    // A center that cannot be found counts as not open.
    return !center || center->Status() < CenterStatus::Active;
}

void Card::AddShards(int shards) {
    // Must be read before the shards are added, since being unlocked just means having more than
    // none.
    bool wasUnlocked = IsUnlocked();
    data->shards += shards;
    levelData = LevelData::FromShards(Shards());
    if (!wasUnlocked && IsUnlocked()) OnUnlocked();
    else OnShardsAmountChanged();
    onChanged.Publish();
    Game::MessageBroker.Publish(CardCollectMessage{shards, CardId(), Rarity()});
}

void Card::Reset() {
    data->shards = 0;
    // The same as `FromShards(0)`: level 0, with 0 of 1.
    levelData = {};
    onChanged.Publish();
}
