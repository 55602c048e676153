#pragma once
#include "collection/chest_opening.h"
#include "core/ecs/entity_controller.h"
#include "ui/screen_request.h"

// Everything that gives cards goes through here: it adds the shards, saves, and shows what was won. Whatever is won
// while the opening screen shows something else waits in line there.
class ChestMechanicController : public EntityController {
public:
    TYPE_ALIAS(ChestMechanicController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;
    const ::ChestConfig& ChestConfig(ChestType type) const { return settings->GetChestConfig(type); }

    using CardShards = std::vector<std::pair<CardId, int>>;
    void OpenTheChest(ChestType type, bool isReward, bool showOpening = true);  // no reward: bought, and paid for
    void OpenTheChests(const std::vector<ChestType>& chests, bool showOpening = true) {
        AddShardsAndChests({}, chests, showOpening);
    }
    void AddShards(const CardShards& cards, bool showOpening = true) { AddShardsAndChests(cards, {}, showOpening); }
    void AddShardsAndChests(const CardShards& cards, const std::vector<ChestType>& chests, bool showOpening = true);
    void AddRandomCard(Rarity rarity, int shardsIfNew);  // else the whole way to its next level
    void Show(Ref<IOpeningResult> reward);               // with all that follows it, behind what is being shown
    bool IsOpening() const { return bool(lastReward); }  // it shows something, or will in a moment

private:
    Ref<ChestOpeningResult> Open(ChestType type);
    void ChooseCards(std::vector<ShardResult>& shards) const;
    ShardResult Give(CardId id, int shards) const;
    void Finish(const Ref<IOpeningResult>& rewards, bool showOpening);
    void UpdateCardsAnalytics() const;

    Ref<ChestsSettings> settings;
    Ref<RegularChestsStatusComponent> regularStatus;
    Ref<IOpeningResult> lastReward;  // the first of those that the screen shows, or will show
    ScreenRequest opening;
    Subscription untilHidden;
};

// On the game's broker: the player opened one chest.
struct ChestOpenedEvent {};
