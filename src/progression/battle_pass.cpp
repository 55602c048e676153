/*
 * Turns the rows of the ladder's blueprint into reward entries at creation, and from then on
 * answers from two saved things: the points and the indices of claimed rows. Whether an entry is
 * claimed or can be is worked out afresh when asked, so no flag on the entries has to be kept in
 * step. OnCreate has to run first, since the other methods need the status that it fetches.
 */
#include "progression/battle_pass.h"

#include "app/saves/game_saver.h"
#include "engine/base/log.h"

namespace Utilities {

void BattlePassController::OnCreate() {
    auto settings = Entity()->GetBlueprintComponent<BattlePassSettings>();
    if (!settings) throw Error("The ladder '{}' needs BattlePassSettings.", Entity()->Blueprint().Config()->Name());
    itemSourceSettings = Entity()->GetBlueprintComponent<ItemSourceSettings>();
    status = Entity()->GetOrAddComponent<BattlePassStatus>();
    for (const BattlePassRewardSettings& row : settings->progression)
        Guard("a reward of a ladder", std::source_location::current(), [&] {
            auto entry = Make<BattlePassRewardEntry>();
            entry->points = row.points;
            entry->reward = ItemInstanceData(row.reward.item, row.reward.amount);
            // Taken from the row's place in the settings and not from the size of progression,
            // since saved claims refer to it.
            entry->index = int(&row - settings->progression.data());
            progression.push_back(entry);
        });
}

int BattlePassController::GetCurrentRewardIndex() const {
    auto next = std::ranges::find_if(progression, [this](const auto& one) { return one->points > Points().Value(); });
    // With thresholds 10, 20, 30 and 20 points this is 2; at 30 points the search ends at 3 and
    // steps back to 2.
    return int(next - progression.begin()) - (next == progression.end());
}

bool BattlePassController::Has(const BattlePassRewardEntry& entry) const {
    // Compares addresses: a copy with equal values is no entry of this ladder.
    return std::ranges::any_of(progression, [&entry](const auto& one) { return one.Get() == &entry; });
}

bool BattlePassController::IsClaimed(const BattlePassRewardEntry& entry) const {
    return Has(entry) && std::ranges::count(status->claimedIndices, entry.index);
}

bool BattlePassController::CanClaim(const BattlePassRewardEntry& entry) const {
    return Has(entry) && !IsClaimed(entry) && entry.points <= Points().Value();
}

void BattlePassController::Claim(const BattlePassRewardEntry& entry) {
    if (!CanClaim(entry)) return;
    OneAct claim;
    Ref<AnalyticsItemTracker> scope;
    if (itemSourceSettings)
        scope = AnalyticsItemTracker::Open(*itemSourceSettings->tracker, itemSourceSettings->source);
    // Recorded before the grant, so a second claim set off by the grant finds it taken.
    status->claimedIndices.push_back(entry.index);
    onClaimsChanged.Publish(ReadyToClaim());
    Guard("a reward of a ladder", std::source_location::current(), [&] { entry.reward.Grant(); });
}

int BattlePassController::ClaimedAmount() const {
    return int(std::ranges::count_if(progression, [this](const auto& one) { return IsClaimed(*one); }));
}

int BattlePassController::ReadyToClaim() const {
    return int(std::ranges::count_if(progression, [this](const auto& one) { return CanClaim(*one); }));
}

Observable<int> BattlePassController::ReadyToClaimAmount() const {
    return Merge<int>({Points().Map([this](int) { return ReadyToClaim(); }), onClaimsChanged});
}

void BattlePassController::Reset() {
    // Claims go first, so whoever hears of the points falling to 0 counts with an empty list.
    status->claimedIndices.clear();
    status->points = 0;
    onClaimsChanged.Publish(ReadyToClaim());
}

}  // namespace Utilities
