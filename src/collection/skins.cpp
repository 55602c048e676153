/*
 * Keeps the player's collection of looks for the staff: which are won, which are worn and which
 * can still be won. The saved components hold plain numbers; `Initialize` builds the instances,
 * the obtainable set and the counts from them and from the authored lists. `SetEntity` has to come
 * first, then `Initialize`, then `Activate`, which catches up with centers already reached and
 * starts the offer, showcase and chest models. Winning goes through `Unlock`, wearing through
 * `DressSkin` and `UndressSkin`; they change the saved data together with the statuses and then
 * publish a message, while the analytics at the end read the results.
 */
#include "collection/skins.h"

#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "collection/chest_mechanic.h"
#include "core/util/collections.h"
#include "core/util/texts.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"
#include "ui/input_states.h"
#include "ui/ui_states.h"
#include "world/center_controller.h"

// ---- what is saved

static auto FieldOf(auto& status, AgentType type) -> decltype(&status.orderly) {
    // `status` may be const or not, and the returned pointer follows it, so the getter and the
    // setter share this one mapping.
    switch (type) {
        case AgentType::Orderly: return &status.orderly;
        case AgentType::Scientist: return &status.scientist;
        case AgentType::Janitor: return &status.janitor;
        case AgentType::Builder: return &status.builder;
        case AgentType::Cook: return &status.cook;
        case AgentType::Therapist: return &status.therapist;
        case AgentType::Psych: return &status.psych;
        // A kind without a field has no look to save: reading it gives `Default`, and writing to
        // it does nothing.
        case AgentType::Mentor: return &status.mentor;
        default: return nullptr;
    }
}

StaffSkin ActiveSkinsStatusComponent::GetActiveSkin(AgentType type) const {
    const int32_t* field = FieldOf(*this, type);
    return field ? StaffSkin(*field) : StaffSkin::Default;
}

void ActiveSkinsStatusComponent::SetActiveSkin(AgentType type, StaffSkin skin) {
    if (int32_t* field = FieldOf(*this, type)) *field = int32_t(skin);
}

void UnlockedSkinsComponent::UnlockSkin(StaffSkin skin) {
    // The check keeps the saved list free of duplicates, which would be counted twice in the
    // statistics after the next load.
    if (!IsUnlocked(skin)) unlockedSkins.push_back(int32_t(skin));
}

bool UnlockedSkinsComponent::IsUnlocked(StaffSkin skin) const {
    return std::ranges::count(unlockedSkins, int32_t(skin)) > 0;
}

void UnlockedSkinsStatistics::ProceedSkin(StaffSkinRarity rarity) {
    // `Regular` and `Progress` are left out even of the total, so `total` stays the sum of the
    // other three counts.
    if (!StaffSkinExtensions::IsObtainable(rarity)) return;
    total++;
    (rarity == StaffSkinRarity::Rare ? rare : rarity == StaffSkinRarity::Epic ? epic : legendary)++;
}

// ---- the collection

void SkinsMechanicController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<SkinsMechanicSettingsComponent>();
    collection = to->GetComponent<SkinsCollectionSettingsComponent>();
    // The settings are authored and have to be there, while the saved components below are created
    // when the entity has none yet, as in a new game.
    if (!settings || !collection) throw Error("{} has no settings for the looks of the staff.", to->ToString());
    active = to->GetOrAddComponent<ActiveSkinsStatusComponent>();
    unlocked = to->GetOrAddComponent<UnlockedSkinsComponent>();
    status = to->GetOrAddComponent<SkinsMechanicStatusComponent>();
}

Task<> SkinsMechanicController::Initialize() {
    using enum StaffSkinRarity;
    // The pairs hold references to the authored lists, so nothing is copied. The list decides the
    // group of a look and whether it is obtainable, but the statistics read the rarity in its
    // config, so the two have to agree.
    const std::pair<StaffSkinRarity, const std::vector<Ref<StaffSkinConfig>>&> authored[] = {
        {Regular, collection->regular},
        {Progress, collection->progress},
        {Rare, collection->rare},
        {Epic, collection->epic},
        {Legendary, collection->legendary}};
    for (const auto& [rarity, configs] : authored)
        for (const Ref<StaffSkinConfig>& config : configs) {
            // Everyday clothes are owned from the start and need no entry in the saved list.
            bool isOwned = rarity == Regular;
            auto skin = Make<StaffSkinInstance>(config, isOwned ? StaffSkinStatus::Unlocked : StaffSkinStatus::Locked);
            groups[rarity].push_back(skin);
            skins[skin->SkinId()] = skin;
            if (StaffSkinExtensions::IsObtainable(rarity)) obtainable.insert(skin->SkinId());
        }
    // Obtainable looks begin as a full set, and the saved ones are taken out here. The counts
    // aren't saved but rebuilt in the same pass.
    for (int32_t id : unlocked->unlockedSkins) {
        Ref<StaffSkinInstance> skin = GetSkin(StaffSkin(id));
        // A saved number without a config is skipped but stays in the saved list, so the look is
        // owned again if its config returns.
        if (!skin) continue;
        obtainable.erase(skin->SkinId());
        skin->status = StaffSkinStatus::Unlocked;
        statistics.ProceedSkin(skin->Rarity());
    }
    // This has to follow the unlocking above: a look that is saved as active but still locked must
    // not become `Dressed`. Where the saved value is `Default`, no look of that kind is marked,
    // and its everyday clothes stay `Unlocked`.
    for (const auto& [id, skin] : skins)
        if (!skin->IsLocked() && active->GetActiveSkin(skin->Config().AgentType()) == id)
            skin->status = StaffSkinStatus::Dressed;

    offer = Make<::SkinOfferModel>(*this, settings, status);
    showcase = Make<::SkinShowcaseModel>(*this, settings, status);
    chest = Make<::SkinChestModel>(*this, settings, status);
    // The handler captures `this`, so the subscription is kept in `arrivals` for `Disable` to end.
    arrivals = Game::MessageBroker.Receive<RelocationMessage>().Subscribe(
        [this](const RelocationMessage& message) { UnlockByCenter(message.centerType); });
    co_return;
}

void SkinsMechanicController::Activate() {
    // Brings in the looks of centers reached before this session, for instance when a look was
    // added to a center later. Those already owned are passed over by `Unlock`.
    UnlockByCenter(Game::GameInstanceController->MaxRegularCenterType());
    offer->Initialize();
    showcase->Initialize();
    chest->Initialize();
}

void SkinsMechanicController::Disable() {
    // Arrivals end first, so no further look is won through them while the models are being
    // disabled. The models exist only after `Initialize`.
    arrivals.End();
    offer->Disable();
    showcase->Disable();
    chest->Disable();
}

Ref<StaffSkinInstance> SkinsMechanicController::GetSkin(StaffSkin skin) const {
    auto found = skins.find(skin);
    return found == skins.end() ? nullptr : found->second;
}

bool SkinsMechanicController::IsUnlocked(StaffSkin skin) const {
    Ref<StaffSkinInstance> instance = GetSkin(skin);
    // Goes by the status and not by the saved list, so everyday clothes and a look being worn
    // count as unlocked too.
    return instance && !instance->IsLocked();
}

const std::vector<Ref<StaffSkinInstance>>& SkinsMechanicController::GetStaffSkinGroup(StaffSkinRarity rarity) const {
    // The result is a reference, so the empty answer needs an object that outlives the call.
    static const std::vector<Ref<StaffSkinInstance>> none;
    auto group = groups.find(rarity);
    return group == groups.end() ? none : group->second;
}

std::vector<StaffSkin> SkinsMechanicController::GetRestrictedSkinsBySpecificCenter(CenterType center) const {
    std::vector<StaffSkin> found;
    if (!CenterExtensions::IsRegular(center)) return found;
    // Takes the looks of exactly this center, unlike `UnlockByCenter`, which includes earlier
    // ones. Looks already owned are in the result as well.
    for (const Ref<StaffSkinInstance>& skin : GetStaffSkinGroup(StaffSkinRarity::Progress))
        if (skin->Config().restriction == center) found.push_back(skin->SkinId());
    return found;
}

StaffSkin SkinsMechanicController::GetRandomObtainableSkin(Rarity preferredRarity, StaffSkin except) const {
    using enum StaffSkinRarity;
    // The order in which rarities are tried; it stays as it is for any preference but `Epic` and
    // `Legendary`. With `Legendary` preferred and no legendary look left to win, the epic ones are
    // tried next and then the rare ones.
    std::array<StaffSkinRarity, 3> order{Rare, Epic, Legendary};
    if (preferredRarity == ::Rarity::Epic) order = {Epic, Legendary, Rare};
    if (preferredRarity == ::Rarity::Legendary) order = {Legendary, Epic, Rare};
    for (StaffSkinRarity rarity : order) {
        std::vector<StaffSkin> fitting;
        for (const Ref<StaffSkinInstance>& skin : GetStaffSkinGroup(rarity))
            if (skin->SkinId() != except && obtainable.contains(skin->SkinId())) fitting.push_back(skin->SkinId());
        if (!fitting.empty()) return RandomElement(fitting);
    }
    // Also reached when nothing at all is left to win, so the result may be a look that is already
    // owned. `IsAnyObtainableSkinExists` tells the cases apart.
    return except;
}

// ---- winning

void SkinsMechanicController::UnlockByCenter(CenterType reached) {
    if (!CenterExtensions::IsRegular(reached)) return;
    for (const Ref<StaffSkinInstance>& skin : GetStaffSkinGroup(StaffSkinRarity::Progress))
        if (CenterExtensions::IsRegular(skin->Config().restriction) && skin->Config().restriction <= reached)
            Unlock(skin->SkinId(), {SkinUnlockContextId::Restriction});
}

void SkinsMechanicController::Unlock(StaffSkin id, SkinUnlockContext context) {
    Ref<StaffSkinInstance> skin = GetSkin(id);
    // Makes repeated calls harmless: an unknown or already owned look changes no count and sends
    // no message.
    if (!skin || !skin->IsLocked()) return;
    unlocked->UnlockSkin(id);
    obtainable.erase(id);
    statistics.ProceedSkin(skin->Rarity());
    // The saved list, the obtainable set and the counts are updated before the status and the
    // message, so whoever reacts to either finds them in agreement.
    skin->status = StaffSkinStatus::Unlocked;
    TellAmounts();
    Game::MessageBroker.Publish(SkinUnlockedMessage{id, context});
}

void SkinsMechanicController::UnlockSkins(const std::vector<StaffSkin>& ids, SkinUnlockContext context,
                                          bool showOpening) {
    OneAct win;
    for (StaffSkin id : ids) Unlock(id, context);
    if (!showOpening) return;
    auto shown = Make<SkinOpeningData>();
    // Shows the looks that were asked for, not just the newly won ones. One that `UnlockByCenter`
    // has already unlocked on arrival therefore still appears in the opening screen; numbers
    // without a config are dropped.
    for (StaffSkin id : ids)
        if (Ref<StaffSkinInstance> skin = GetSkin(id)) shown->skins.push_back(skin);
    if (!shown->skins.empty()) Game::Chests->Show(shown);
}

void SkinsMechanicController::TellAmounts() const {
    const std::pair<const char*, int> amounts[] = {{"skins_total", statistics.total},
                                                   {"skins_rare", statistics.rare},
                                                   {"skins_epic", statistics.epic},
                                                   {"skins_legendary", statistics.legendary}};
    // Sends full amounts and not increases, so sending them again without a change does no harm.
    for (const auto& [key, amount] : amounts) DevToDevManager::SetUserProperty(key, amount);
}

// ---- wearing

void SkinsMechanicController::DressSkin(StaffSkin id) {
    Ref<StaffSkinInstance> skin = GetSkin(id);
    // A locked look can't be put on, and for one already worn there is nothing to do.
    if (!skin || skin->Status() != StaffSkinStatus::Unlocked) return;
    AgentType type = skin->Config().AgentType();
    // Has to be read before the next line overwrites it. With 110 worn and 112 put on, the orderly
    // field goes from 110 to 112, look 110 returns to `Unlocked` and 112 becomes `Dressed`. It is
    // null when the kind wore `Default`.
    Ref<StaffSkinInstance> before = GetSkin(active->GetActiveSkin(type));
    active->SetActiveSkin(type, id);
    if (before && before->IsDressed()) before->status = StaffSkinStatus::Unlocked;
    skin->status = StaffSkinStatus::Dressed;
    Game::MessageBroker.Publish(SkinDressedMessage{type});
}

void SkinsMechanicController::UndressSkin(StaffSkin id) {
    Ref<StaffSkinInstance> skin = GetSkin(id);
    if (!skin || !skin->IsDressed()) return;
    AgentType type = skin->Config().AgentType();
    // `Default` has no instance, which makes `LookOf` fall through to the usual look of the room
    // or to everyday clothes.
    active->SetActiveSkin(type, StaffSkin::Default);
    skin->status = StaffSkinStatus::Unlocked;
    Game::MessageBroker.Publish(SkinDressedMessage{type});
}

Ref<StaffSkinInstance> SkinsMechanicController::LookOf(AgentType type, StaffSkin guildDefault) const {
    // `Default` finds no instance, so an unset choice passes on to the next candidate. Neither
    // candidate is checked for being unlocked: a room's usual look is worn even if the player
    // doesn't own it.
    for (StaffSkin id : {active->GetActiveSkin(type), guildDefault})
        if (Ref<StaffSkinInstance> skin = GetSkin(id)) return skin;
    for (const Ref<StaffSkinInstance>& skin : GetStaffSkinGroup(StaffSkinRarity::Regular))
        if (skin->Config().AgentType() == type) return skin;
    return nullptr;
}

// ---- in lessons

void GrantRestrictedSkins::Enter(SequenceSSM& machine) {
    Ref<SkinsMechanicController> collection = ControllerOfGame<SkinsMechanicController>();
    std::vector<StaffSkin> won = collection->GetRestrictedSkinsBySpecificCenter(Game::CurrentCenter->CenterType());
    // A center without looks of its own must not hold up the sequence, so the state completes at
    // once.
    if (won.empty()) return machine.StateCompleted(*this);
    collection->UnlockSkins(won, {SkinUnlockContextId::Restriction}, true);
    // The screen was opened just before, so the sequence goes on to wait until it is hidden.
    machine.ReplaceState({Make<EnableInputState>(), Make<AwaitForUiElementHide>(UiElementType::ChestOpening)});
}

// ---- for analytics

static std::vector<GameEvent::Parameter> Describe(StaffSkin skin, SkinSource placement, int discount) {
    // Indexed by the value of `SkinSource`, so the order has to match that enum: `Chest` is the
    // fourth there and gives "skin_chest".
    static constexpr const char* placements[] = {"daily_offer", "starter_offer", "showcase",
                                                 "skin_chest",  "chain_offer",   "BattlePass"};
    // The look has to be in the collection, because its rarity is read from the instance without a
    // check.
    return {{"skin_name", LowerCase(NameOf(skin))},
            {"rarity", LowerCase(NameOf(ControllerOfGame<SkinsMechanicController>()->GetSkin(skin)->Rarity()))},
            {"placement", placements[int(placement)]},
            {"discount", discount}};
}

void SkinEvents::Appeared(StaffSkin skin, SkinSource placement, int discount) {
    QelAnalytics::Log(GameEvent::Bare("skin_appeared", Describe(skin, placement, discount)));
}

void SkinEvents::Purchased(StaffSkin skin, SkinSource placement, int discount) {
    std::vector<GameEvent::Parameter> parameters = Describe(skin, placement, discount);
    // These are the counts at the moment of the call, so they include the purchased look only if
    // it was unlocked before.
    const UnlockedSkinsStatistics& won = ControllerOfGame<SkinsMechanicController>()->UnlockedSkinsStatistics();
    parameters.insert(parameters.end(), {{"skins_total", won.total},
                                         {"skins_rare", won.rare},
                                         {"skins_epic", won.epic},
                                         {"skins_legendary", won.legendary}});
    QelAnalytics::Log(GameEvent::Bare("skin_purchased", std::move(parameters)));
}
