#include "economy/daily_rewards.h"

#include "app/app.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/time/time_system.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "economy/money.h"
#include "engine/flow/task.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"

// The whole way to its next level; of a new card one shard.
static void GrantCard(Rarity rarity) {
    Ref<Card> card = Game::Cards->RandomCard(rarity);
    if (!card) return;
    const LevelData& level = card->LevelData();
    Game::Chests->AddShards({{card->CardId(), level.threshold - level.tier}});
}

void DailyRewardInfo::Grant() const {
    switch (rewardType) {
        case DailyRewardType::None: return;
        case DailyRewardType::GemsSmall:
        case DailyRewardType::GemsBig: return Game::GemsController->AddGems(amount, CurrencyAccrualType::Earned);
        case DailyRewardType::CommonCard: return GrantCard(Rarity::Common);
        case DailyRewardType::RareCard: return GrantCard(Rarity::Rare);
        case DailyRewardType::EpicCard: return GrantCard(Rarity::Epic);
    }
    throw Error("There is no daily reward {}.", rewardType);
}

const DailyRewardInfo& DailyRewardsConfig::GetInfo(DailyRewardType type) const {
    for (const DailyRewardInfo* info : {&gemsSmall, &gemsBig, &commonCard, &rareCard, &epicCard})
        if (info->rewardType == type) return *info;
    throw Error("{} has no reward {}.", Name(), type);
}

void DailyRewardsController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<DailyRewardsSettings>();
    if (!settings) throw Error("{} needs DailyRewardsSettings in its blueprint.", to->ToString());
    component = to->GetOrAddComponent<DailyRewardsStatusComponent>();
}

Task<> DailyRewardsController::Initialize() {
    Ref<SimpleTimer> timer = component->timer;
    if (!timer) SetCooldownState();
    else if (timer->IsExpired()) SetReadyForClaim();
    else timer->Restart([this](ITimer&) { SetReadyForClaim(); });
    co_return;
}

void DailyRewardsController::Disable() {
    showInTheFace.Cancel();
    if (component->timer && !component->timer->IsExpired()) component->timer->Cancel();
}

int DailyRewardsController::NextClaimIndex() const {
    int next = LastClaimedIndex() + 1;
    return next < int(settings->days.size()) ? next : 0;
}

void DailyRewardsController::Claim() {
    if (status != DailyRewardStatus::ReadyForClaim) return;
    OneAct claim;
    int index = NextClaimIndex();
    component->lastClaimedIndex = index;
    component->totalRewardsClaimed++;
    SetCooldownState();
    InfoOf(index).Grant();
    DevToDevManager::SetUserProperty("daily_rewards_taken_total", component->totalRewardsClaimed);
    QelAnalytics::Log(GameEvent("daily_reward_taken", {{"day", index + 1}}));
}

void DailyRewardsController::SetCooldownState() {
    status = DailyRewardStatus::Cooldown;
    component->timer = Game::TimeSystem->AddTimer(std::chrono::hours(settings->cooldownHours),
                                                  [this](ITimer&) { SetReadyForClaim(); });
}

void DailyRewardsController::SetReadyForClaim() {
    status = DailyRewardStatus::ReadyForClaim;
    showInTheFace.Ask([] {
        return UiCommand::FromType(UiElementType::DailyRewards)->PerformCondition([] {
            return GameStatusBuilder::Default().BuildAsResult();
        });
    });
}
