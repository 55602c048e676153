/*
 * Hands rewards over to whatever keeps them: the money and gems controllers, the chests, the skins
 * or a pass. The amount and the blueprint's settings decide what is given. A container instead
 * grants the rewards it built when it was created, and a tracker reports containers to analytics.
 */
#include "economy/reward_items.h"

#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/skins.h"
#include "economy/money.h"
#include "progression/periodic_quests.h"
#include "progression/skinable_battle_pass.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"

void CurrencyItemController::Grant(int amount) {
    if (Settings().currency == Currency::Gems) Game::GemsController->AddGems(amount, CurrencyAccrualType::Earned);
    else Game::MoneyController->AddMoney(float(amount));
}

void CardItemController::Grant(int amount) {
    // The card is drawn once and gets the whole amount, so 10 shards go to one card; if none is
    // drawn, nothing is given.
    if (Ref<Card> card = Game::Cards->RandomCard(Rarity())) Game::Chests->AddShards({{card->CardId(), amount}});
}

Rarity ConcreteCardItemController::Rarity() const { return Game::Cards->GetCard(Settings().card)->Rarity(); }

void ConcreteCardItemController::Grant(int amount) { Game::Chests->AddShards({{Settings().card, amount}}); }

void TimeSkipItemController::Grant(int) { Settings().config->TryGrant(); }

void SkinItemController::Grant(int) {
    Ref<SkinsMechanicController> skins = ControllerOfGame<SkinsMechanicController>();
    // Who has the look already gets the alternative, and the return keeps the unlock and its event
    // from following.
    if (skins->IsUnlocked(Settings().staffSkin)) {
        Utilities::AmountData amount{.value = Settings().alternativeRewardAmount};
        return Utilities::ItemInstanceData(Settings().alternativeReward, amount).Grant();
    }
    skins->UnlockSkins({Settings().staffSkin}, {SkinUnlockContextId::BattlePass}, true);
    SkinEvents::Purchased(Settings().staffSkin, SkinSource::BattlePass);
}

void BattlePassPointsItemController::Grant(int amount) {
    const GameInstanceController& game = *Game::GameInstanceController;
    (Settings().id == BattlePassID::Daily ? game.DailyQuests() : game.WeeklyQuests())->BattlePass().AddPoints(amount);
}

void SkinablePassPointsItemController::Grant(int amount) {
    const auto& pass = Game::GameInstanceController->BattlePass();
    if (pass->IsActive()) pass->AddPoints(amount);
}

void ItemContainerController::OnCreate() {
    // The base comes first because it fetches the settings that the loop reads.
    ItemController::OnCreate();
    for (const Utilities::ItemData& reward : Settings().rewards) rewards.emplace_back(reward.item, reward.amount);
}

void ItemContainerController::Grant(int amount) {
    // An amount of 2 grants the whole list twice; zero or less grants nothing.
    for (int time = 0; time < amount; time++)
        for (const Utilities::ItemInstanceData& reward : rewards) reward.Grant();
}

void MorlowAnalyticsItemTracker::SendMessage(const IAnalyticsItemSource& source, const Utilities::IAnalyticsItem& item,
                                             int) {
    if (!dynamic_cast<const ItemContainerController*>(&item)) return;
    // The source's first number is reported, or 0 if it has none.
    std::vector<int> numbers = source.IntParams();
    QelAnalytics::Log(GameEvent(source.ID(), {{"item", item.ID()}, {"count", numbers.empty() ? 0 : numbers.front()}}));
}
