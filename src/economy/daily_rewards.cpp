/*
 * Hands out a repeating series of gifts, one per cooldown. SetEntity binds the settings and the
 * saved progress, Initialize then works out the status from the saved timer, and Claim gives the
 * next reward and starts a new wait. The status itself is not saved. Only Initialize makes a gift
 * claimable, so a timer that runs out during play does not change the status by itself.
 */
#include "economy/daily_rewards.h"

#include "app/app.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/time/time_system.h"
#include "collection/chest_mechanic.h"
#include "economy/money.h"
#include "engine/flow/task.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"

void DailyRewardInfo::Grant() const {
    switch (rewardType) {
        case DailyRewardType::None: return;
        case DailyRewardType::GemsSmall:
        // Only gems use the amount; a card reward is one card, whatever the amount says.
        case DailyRewardType::GemsBig: return Game::GemsController->AddGems(amount, CurrencyAccrualType::Earned);
        case DailyRewardType::CommonCard: return Game::Chests->AddRandomCard(Rarity::Common, 1);
        case DailyRewardType::RareCard: return Game::Chests->AddRandomCard(Rarity::Rare, 1);
        case DailyRewardType::EpicCard: return Game::Chests->AddRandomCard(Rarity::Epic, 1);
    }
    throw Error("There is no daily reward {}.", rewardType);
}

const DailyRewardInfo& DailyRewardsConfig::GetInfo(DailyRewardType type) const {
    // The match is on the rewardType set inside each entry, not on the name of the field that
    // holds it.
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
    // Without a saved timer the wait starts now, so the very first gift takes a full cooldown too.
    if (!component->timer) SetCooldownState();
    else component->timer->Restart({});
    if (component->timer->IsExpired()) SetReadyForClaim();
    co_return;
}

int DailyRewardsController::NextClaimIndex() const {
    int next = LastClaimedIndex() + 1;
    // With 7 days, a last index of 6 gives 7 and wraps to 0; the initial -1 gives 0 as well.
    return next < int(settings->days.size()) ? next : 0;
}

void DailyRewardsController::Claim() {
    if (status != DailyRewardStatus::ReadyForClaim) return;
    // Progress, new timer and gift belong to one act, so that no save holds one without the
    // others.
    OneAct claim;
    int index = NextClaimIndex();
    component->lastClaimedIndex = index;
    component->totalRewardsClaimed++;
    // The status leaves ReadyForClaim before the gift is given, so a repeated call returns at the
    // check above.
    SetCooldownState();
    InfoOf(index).Grant();
    DevToDevManager::SetUserProperty("daily_rewards_taken_total", component->totalRewardsClaimed);
    // The index counts from 0, the reported day from 1.
    QelAnalytics::Log(GameEvent("daily_reward_taken", {{"day", index + 1}}));
}

void DailyRewardsController::SetCooldownState() {
    status = DailyRewardStatus::Cooldown;
    component->timer = Game::TimeSystem->AddTimer(std::chrono::hours(settings->cooldownHours));
}

void DailyRewardsController::SetReadyForClaim() {
    status = DailyRewardStatus::ReadyForClaim;
    showInTheFace.Ask([] {
        return UiCommand::FromType(UiElementType::DailyRewards)->PerformCondition([] {
            return GameStatusBuilder::Default().BuildAsResult();
        });
    });
}
