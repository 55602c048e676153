/*
 * Rolls chests, gives their shards to cards and queues the results for the opening screen. A chest
 * passes through `Open`, which rolls the stacks, chooses a card for each and adds the shards.
 * Results of one batch are linked through `next` and go to `Finish` once, which saves, reports and
 * shows them. The shards are thus already the player's when the screen appears, and it only
 * displays what happened. `lastReward` is the head of that chain and also marks the screen as
 * busy.
 */
#include "collection/chest_mechanic.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "core/util/collections.h"
#include "core/util/texts.h"
#include "economy/delivery.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "services/dev_to_dev.h"

void ChestMechanicController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<ChestsSettings>();
    if (!settings) throw Error("{} needs ChestsSettings in its blueprint.", to->ToString());
    regularStatus = to->GetOrAddComponent<RegularChestsStatusComponent>();
}

void ChestMechanicController::Disable() {
    // Withdraws the screen request and ends the subscription, whose callback uses `this`.
    opening.Cancel();
    untilHidden.End();
}

// ---- what is won

void ChestMechanicController::OpenTheChest(ChestType type, bool isReward, bool showOpening) {
    const ::ChestConfig& chest = ChestConfig(type);
    // The gems have been paid by the caller, so this only reports the purchase.
    if (!isReward && ChestTypeExtensions::ForGems(type)) {
        DevToDevManager::VirtualCurrencyPayment(chest.Name(), "Chests", 1, chest.gemsCost, "Gems");
        if (ChestTypeExtensions::IsEventChest(type))
            DevToDevManager::IncrementUserProperty(
                fmt::format("event_{}_wheel_chests_acquired", type == ChestType::Event_1_Chest ? 1 : 2), 1);
    }
    // Only this method announces a chest; those opened through `AddShardsAndChests` are not
    // announced.
    Game::MessageBroker.Publish(ChestOpenedEvent{});
    Ref<ChestOpeningResult> result;
    Delivery::Part([&] { result = Open(type); });
    // The result is set inside the part, so it is still null if that did not get as far as the
    // assignment. Then there is nothing to save or show.
    if (result) Finish(result, showOpening);
}

void ChestMechanicController::AddShardsAndChests(const CardShards& cards, const std::vector<ChestType>& chests,
                                                 bool showOpening) {
    std::vector<Ref<ChestOpeningResult>> results;
    auto stacks = Make<ChestOpeningResult>();
    // All loose cards share one result, while each chest gets its own. Two cards and two chests
    // make three results, the cards first.
    for (auto [id, amount] : cards) Delivery::Part([&] { stacks->shards.push_back(Give(id, amount)); });
    if (!stacks->shards.empty()) results.push_back(stacks);
    for (ChestType type : chests) Delivery::Part([&] { results.push_back(Open(type)); });
    if (results.empty()) return;
    for (size_t i = 1; i < results.size(); i++) results[i - 1]->next = results[i];
    Finish(results.front(), showOpening);
}

void ChestMechanicController::AddRandomCard(Rarity rarity, int shardsIfNew) {
    Ref<Card> card = Game::Cards->RandomCard(rarity);
    if (!card) return;
    const LevelData& level = card->LevelData();
    // A card with 20 shards is at level 3 with 4 of 20, so it gets 16 and reaches 36, where level
    // 4 begins.
    AddShards({{card->CardId(), card->IsUnlocked() ? level.threshold - level.tier : shardsIfNew}});
}

Ref<ChestOpeningResult> ChestMechanicController::Open(ChestType type) {
    ChestStatistic& statistic = regularStatus->GetStatistic(type);
    // Copied before the roll, which gets the statistic by reference and may change the streak. The
    // count reported to the event includes this chest.
    int chestsBefore = statistic.badRareLuckStreak;
    Ref<ChestOpeningResult> result = RollPreliminaryResult(ChestConfig(type), statistic);
    // All cards are chosen before any shards are given, because the choice depends on which cards
    // are still locked. `Give` then replaces each stack with one that carries the card's real
    // rarity and its levels.
    ChooseCards(result->shards);
    for (ShardResult& stack : result->shards) stack = Give(stack.cardId, stack.shards);
    if (result->weGotTheWheel) EventHelper::GetEventController(type)->WeGotTheWheel(chestsBefore + 1);
    return result;
}

ShardResult ChestMechanicController::Give(CardId id, int shards) const {
    Ref<Card> card = Game::Cards->GetCard(id);
    // The level is recorded before the shards are added and again after, so the screen can show
    // the progress. If one card comes twice, the second stack starts where the first ended.
    ShardResult result{card->Rarity(), shards, card->CardId(), card->LevelData()};
    card->AddShards(shards);
    result.current = card->LevelData();
    return result;
}

// The smallest stack is a card that the player does not have yet, one common stack a card that he has, the others are
// whatever comes. No card comes twice while there are enough.
void ChestMechanicController::ChooseCards(std::vector<ShardResult>& shards) const {
    // The pool for this chest: every open card of the four rarities. `choose` removes what it
    // takes, and leaves the stack without a card when nothing fits.
    std::vector<Ref<Card>> left;
    for (Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary})
        for (const Ref<Card>& card : Game::Cards->GetRarityGroup(rarity))
            if (!card->IsRestricted()) left.push_back(card);
    auto choose = [&](ShardResult& stack, auto fits) {
        std::vector<Ref<Card>> fitting;
        std::ranges::copy_if(left, std::back_inserter(fitting),
                             [&](const Ref<Card>& card) { return card->Rarity() == stack.rarity && fits(*card); });
        if (fitting.empty()) return;
        Ref<Card> card = RandomElement(fitting);
        stack.cardId = card->CardId();
        std::erase(left, card);
    };

    // Needs at least one stack, which `ChestConfig::OnLoaded` ensures by refusing contents without
    // shards. Of equally small stacks the first is taken. If no locked card of its rarity is left,
    // the passes below fill it.
    choose(*std::ranges::min_element(shards, {}, &ShardResult::shards), [](Card& card) { return !card.IsUnlocked(); });
    std::vector<ShardResult*> common;
    for (ShardResult& stack : shards)
        if (stack.rarity == Rarity::Common && stack.cardId == CardId::None) common.push_back(&stack);
    // Null when no common stack is still without a card.
    if (ShardResult* stack = RandomElement(common)) choose(*stack, [](Card& card) { return card.IsUnlocked(); });
    // The fallback draws from whole groups instead of the pool, which is why repeats are possible
    // here. For an epic stack it tries epic, rare and common in turn. The stack keeps its old
    // rarity until `Give` corrects it.
    for (ShardResult& stack : shards) {
        if (stack.cardId == CardId::None) choose(stack, [](Card&) { return true; });
        // Too few of the rarity: one comes again, or one of the next lower rarity.
        for (int rarity = int(stack.rarity); stack.cardId == CardId::None && rarity > 0; rarity--)
            if (Ref<Card> card = Game::Cards->RandomCard(Rarity(rarity))) stack.cardId = card->CardId();
    }
}

// Expects the shards to be added already, since both the save and the analytics read the cards as
// they are now. It saves even when nothing is to be shown.
void ChestMechanicController::Finish(const Ref<IOpeningResult>& rewards, bool showOpening) {
    // First, so that what is seen is kept.
    if (App::GameCycleController) App::GameCycleController->GameSaver().TryCreateAutoSave(true);
    UpdateCardsAnalytics();
    if (showOpening) Show(rewards);
}

void ChestMechanicController::UpdateCardsAnalytics() const {
    for (Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary})
        DevToDevManager::SetUserProperty("cards_" + LowerCase(NameOf(rarity)), Game::Cards->CardsOpened(rarity));
    DevToDevManager::SetUserProperty("cards_sum_level", Game::Cards->TotalCardsLevel());
}

// ---- showing it

void ChestMechanicController::Show(Ref<IOpeningResult> reward) {
    // While the screen is busy, the reward goes to the end of the chain, and no second screen is
    // requested. Its own followers come along, as they hang on its `next`.
    if (lastReward) {
        IOpeningResult* last = lastReward.Get();
        while (last->next) last = last->next.Get();
        last->next = std::move(reward);
        return;
    }
    lastReward = std::move(reward);
    auto isOpening = [](const Ref<UIElement>& element) {
        return element->UiElementType() == UiElementType::ChestOpening;
    };
    // Subscribed before the screen is asked for, so that its hiding cannot be missed. One hiding
    // ends the whole chain, and the next reward starts a new one.
    untilHidden =
        UiManager::Instance()->OnAfterHide().Filter(isOpening).Take(1).Subscribe([this] { lastReward = nullptr; });
    opening.Ask(
        [this] { return UiCommand::FromType(UiElementType::ChestOpening, lastReward)->Force()->IgnorePreparing(); });
}
