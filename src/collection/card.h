#pragma once
#include "collection/card_id.h"
#include "core/localization/localizable_text.h"
#include "core/serialization/binary_serializable.h"
#include "core/util/progress.h"
#include "engine/content/content.h"
#include "engine/draw/sprite.h"
#include "modules/stat.h"
#include "world/center_type.h"

class Card;

// How many shards of a card the player has found.
class CardData : public IBinarySerializable {
public:
    TYPE_ALIAS(CardData);
    SAVED(cardId, shards);
    FIELDS(cardId, shards);
    explicit CardData(CardId cardId = {}, int shards = 0) : cardId(cardId), shards(shards) {}
    CardId cardId;
    int32_t shards;
};

// What shards make of any card:
//   level     0  1  2   3   4   5    6    7  and so on
//   begins at 0  1  6  16  36  86  186  286  every further hundred
struct LevelData {
    int level = 0;
    int tier = 0, threshold = 1;  // shards found inside the level, of so many to the next
    static LevelData FromShards(int shards);
    static LevelData FromLevel(int level) { return {level, 0, NextThreshold(level)}; }
    static int NextThreshold(int level) { return ShardsToLevel(level + 1) - ShardsToLevel(level); }
    static int ShardsToLevel(int level);  // all of them, from none on
    float Progress() const { return float(tier) / float(threshold); }
    bool operator==(const LevelData&) const = default;
};

// What a designer decides about a card. The class decides what the card does.
class CardConfig : public Asset {
public:
    FIELDS(title, description, effect, picture, previewPicture, icon, rarity, restriction);
    LocalizableText title, description;
    LocalizableText effect;  // one sentence with the card's numbers: [amount], or [amount1], [amount2]...
    Address<Sprite> picture;
    Address<Sprite> previewPicture, icon;  // without its card; the same on small plates. None: `picture`
    ::Rarity rarity = Rarity::Common;
    CenterType restriction = CenterType::Center1;  // chests give the card once this center is open

    const Address<Sprite>& PreviewPicture() const { return previewPicture.name.empty() ? picture : previewPicture; }
    const Address<Sprite>& Icon() const { return icon.name.empty() ? picture : icon; }
    virtual ::CardId CardId() const = 0;
    virtual Ref<Card> CreateCard(Ref<CardData> data) const = 0;
};

// A collectible upgrade: its level, which comes from its shards, scales something in the game. What it scales asks the
// card whenever it counts, and again `OnChanged`.
class Card : public Object, public IProgress {
public:
    Card(const CardConfig& config, Ref<CardData> data);
    const CardConfig& Config() const { return *config; }
    ::CardId CardId() const { return config->CardId(); }
    ::Rarity Rarity() const { return config->rarity; }

    int Shards() const { return data->shards; }
    bool IsUnlocked() const { return Shards() > 0; }
    bool IsRestricted() const;  // its center is not open yet
    bool IsRestrictedAndNotUnlocked() const { return !IsUnlocked() && IsRestricted(); }
    const ::LevelData& LevelData() const { return levelData; }
    int Level() const { return levelData.level; }
    float Progress() const override { return levelData.Progress(); }  // to the next level
    Observable<>& OnChanged() { return onChanged; }                   // its shards, and with them perhaps its level

    // What it does, in the order of the tokens of `effect`. A card that is locked shows its first level.
    struct StatText {
        Stat stat;
        std::string text;
        bool operator==(const StatText&) const = default;
    };
    std::vector<StatText> StatsToDisplay() const { return StatsAt(std::max(Level(), 1)); }
    virtual std::vector<StatText> StatsAt(int level) const = 0;

    void AddShards(int shards);  // no more than that: rewards go through `ChestMechanicController`
    void Reset();

protected:
    virtual void OnUnlocked() {}
    virtual void OnShardsAmountChanged() {}  // any change but that one

private:
    Ref<const CardConfig> config;
    Ref<CardData> data;  // the record in the save itself
    ::LevelData levelData;
    Subject<> onChanged;
};

// On the game's broker, whatever brought the shards.
struct CardCollectMessage {
    int amount;
    CardId id;
    Rarity rarity;
};

// A card knows the class of its config, and a config makes cards of one class.
template <class Config_, class Base = Card>
class CardOf : public Base {
public:
    using Base::Base;
    const Config_& Config() const { return static_cast<const Config_&>(Base::Config()); }
};
template <class Card_, class Base = CardConfig>
class CardConfigOf : public Base {
public:
    Ref<Card> CreateCard(Ref<CardData> data) const override { return Make<Card_>(*this, std::move(data)); }
};
