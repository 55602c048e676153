#pragma once
#include <map>
#include <set>

#include "collection/card.h"
#include "collection/chest_opening.h"
#include "collection/skin_models.h"
#include "collection/staff_skin.h"
#include "core/ecs/entity_controller.h"
#include "core/state_machines/states.h"

// ---- what designers decide

// What the workers of a room wear by default.
class GuildDefaultSkinComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(GuildDefaultSkinComponent);
    FIELDS(defaultSkin);
    StaffSkin defaultSkin{};
};

class SkinsCollectionSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(SkinsCollectionSettingsComponent);
    FIELDS(regular, progress, rare, epic, legendary);
    std::vector<Ref<StaffSkinConfig>> regular, progress, rare, epic, legendary;
};

// ---- what is saved

class ActiveSkinsStatusComponent : public Component {
public:
    TYPE_ALIAS(ActiveSkinsStatusComponent);
    SAVED(orderly, scientist, janitor, builder, cook, therapist, psych, mentor);
    int32_t orderly = 0, scientist = 0, janitor = 0, builder = 0, cook = 0, therapist = 0, psych = 0, mentor = 0;
    StaffSkin GetActiveSkin(AgentType type) const;
    void SetActiveSkin(AgentType type, StaffSkin skin);
};

class UnlockedSkinsComponent : public Component {
public:
    TYPE_ALIAS(UnlockedSkinsComponent);
    SAVED(unlockedSkins);
    std::vector<int32_t> unlockedSkins;  // as they came; also those that no longer exist
    void UnlockSkin(StaffSkin skin);
    bool IsUnlocked(StaffSkin skin) const;
};

// ---- the collection

ENUM(SkinUnlockContextId, Debug, Offer, Showcase, Chest, Restriction, EventReward, ChainOffer, BattlePass);
struct SkinUnlockContext {
    SkinUnlockContextId contextId{};
    int gemsCost = 0;
};

// On the game's broker.
struct SkinUnlockedMessage {
    StaffSkin skinId{};
    SkinUnlockContext context;
};
struct SkinDressedMessage {  // or taken off: `SkinsMechanicController::LookOf` says what they wear now
    AgentType agentType{};
};

// How many the player has collected.
struct UnlockedSkinsStatistics {
    int total = 0, rare = 0, epic = 0, legendary = 0;
    void ProceedSkin(StaffSkinRarity rarity);
};

// Won looks in the opening screen.
class SkinOpeningData : public IOpeningResult {
public:
    std::vector<Ref<StaffSkinInstance>> skins;
    OpeningRewardId RewardId() const override { return OpeningRewardId::Skin; }
};

// The looks of a game. What is put on is worn by all regular workers of that kind, in every center.
class SkinsMechanicController : public EntityController {
public:
    TYPE_ALIAS(SkinsMechanicController);
    void SetEntity(const Ref<::Entity>& to) override;
    Task<> Initialize() override;
    void Activate();  // once a game, when its lessons are known
    void Disable() override;

    Ref<StaffSkinInstance> GetSkin(StaffSkin skin) const;  // none for one that doesn't exist
    bool IsUnlocked(StaffSkin skin) const;
    const std::vector<Ref<StaffSkinInstance>>& GetStaffSkinGroup(StaffSkinRarity rarity) const;
    std::vector<StaffSkin> GetRestrictedSkinsBySpecificCenter(CenterType center) const;

    // Those that can still be won.
    const std::set<StaffSkin>& ObtainableSkins() const { return obtainable; }
    bool IsAnyObtainableSkinExists() const { return !obtainable.empty(); }
    // Of that rarity, or else of another; `except` only when there is no other.
    StaffSkin GetRandomObtainableSkin(Rarity preferredRarity, StaffSkin except) const;

    void Unlock(StaffSkin skin, SkinUnlockContext context);
    void UnlockSkins(const std::vector<StaffSkin>& skins, SkinUnlockContext context, bool showOpening);

    void DressSkin(StaffSkin skin);
    void UndressSkin(StaffSkin skin);
    // What a kind wears where `guildDefault` is usual: the look that was put on, else the usual one, else everyday
    // clothes. None only for who has no clothes to change.
    Ref<StaffSkinInstance> LookOf(AgentType type, StaffSkin guildDefault) const;

    const Ref<::SkinOfferModel>& SkinOfferModel() const { return offer; }
    const Ref<::SkinShowcaseModel>& SkinShowcaseModel() const { return showcase; }
    const Ref<::SkinChestModel>& SkinChestModel() const { return chest; }
    const ::UnlockedSkinsStatistics& UnlockedSkinsStatistics() const { return statistics; }

private:
    void UnlockByCenter(CenterType reached);
    void TellAmounts() const;

    Ref<SkinsMechanicSettingsComponent> settings;
    Ref<SkinsCollectionSettingsComponent> collection;
    Ref<ActiveSkinsStatusComponent> active;
    Ref<UnlockedSkinsComponent> unlocked;
    Ref<SkinsMechanicStatusComponent> status;
    std::map<StaffSkinRarity, std::vector<Ref<StaffSkinInstance>>> groups;
    std::map<StaffSkin, Ref<StaffSkinInstance>> skins;
    std::set<StaffSkin> obtainable;
    ::UnlockedSkinsStatistics statistics;
    Ref<::SkinOfferModel> offer;
    Ref<::SkinShowcaseModel> showcase;
    Ref<::SkinChestModel> chest;
    Subscription arrivals;
};

// Gives the looks of the center that the player has just reached, and shows them.
class GrantRestrictedSkins : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// ---- for analytics

ENUM(SkinSource, DailyOffer, StarterOffer, Showcase, Chest, ChainOffer, BattlePass);
namespace SkinEvents {
void Appeared(StaffSkin skin, SkinSource placement, int discount = 0);
void Purchased(StaffSkin skin, SkinSource placement, int discount = 0);
}  // namespace SkinEvents
