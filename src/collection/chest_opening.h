#pragma once
#include "app/saves/versions.h"
#include "collection/card.h"
#include "collection/chest_config.h"

// One stack of shards that was won, and what it made of its card.
struct ShardResult {
    ::Rarity rarity{};
    int shards = 0;
    ::CardId cardId{};
    LevelData previous, current;
};

ENUM(OpeningRewardId, Chest, CardsWithoutChest, Skin);

// One thing that the chest opening screen shows. The screen asks for the next one when it is done with this, so that
// more can join meanwhile.
class IOpeningResult : public Object {
public:
    virtual OpeningRewardId RewardId() const = 0;
    Ref<IOpeningResult> next;
};

class ChestOpeningResult : public IOpeningResult {
public:
    explicit ChestOpeningResult(Ref<const ::ChestConfig> chestConfig = nullptr) : chestConfig(std::move(chestConfig)) {}
    bool IsItReallyChest() const { return bool(chestConfig); }
    OpeningRewardId RewardId() const override {
        return IsItReallyChest() ? OpeningRewardId::Chest : OpeningRewardId::CardsWithoutChest;
    }

    Ref<const ::ChestConfig> chestConfig;  // none for shards that came without a chest
    std::vector<ShardResult> shards;       // from a chest: by rarity, common ones first
    bool rareLuck = false, epicLuck = false;
    bool weGotTheWheel = false;  // of the event whose chest it is
};

// How lucky the player was with one type of chest.
struct ChestStatistic {
    int32_t chestsOpened = 0;
    uint8_t badRareLuckStreak = 0, badEpicLuckStreak = 0, badLegendaryLuckStreak = 0;  // since the last lucky one
};
template <>
struct Encoding<ChestStatistic> {
    static void Write(BinaryWriter& to, const ChestStatistic& statistic) {
        to.Write(statistic.chestsOpened, statistic.badRareLuckStreak, statistic.badEpicLuckStreak,
                 statistic.badLegendaryLuckStreak);
    }
    static void Read(BinaryReader& from, ChestStatistic& statistic) {
        from.Read(statistic.chestsOpened, statistic.badRareLuckStreak, statistic.badEpicLuckStreak,
                  statistic.badLegendaryLuckStreak);
    }
};

class RegularChestsStatusComponent : public Component {
public:
    TYPE_ALIAS(RegularChestsStatusComponent);
    SAVED(common, improved, expert, Since(ProjectVersion::Event, extraordinary, event_1),
          Since(ProjectVersion::Event2, event_2));
    ChestStatistic& GetStatistic(ChestType type);  // both extraordinary types share one

private:
    ChestStatistic common, improved, expert, extraordinary, event_1, event_2;
};

// Draws what is in one chest: stacks that have a rarity, but no card yet.
Ref<ChestOpeningResult> RollPreliminaryResult(const ChestConfig& chest, ChestStatistic& statistic);
