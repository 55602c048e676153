#pragma once
#include "core/library/item_amounts.h"
#include "engine/flow/observable.h"
#include "services/item_tracker.h"

// A ladder of rewards. Points climb it, each reward is claimed once.
namespace Utilities {

struct BattlePassRewardSettings {
    int points = 0;  // from here on it can be claimed
    ItemData reward;
    FIELDS(points, reward);
};
class BattlePassSettings : public Component {
public:
    std::vector<BattlePassRewardSettings> progression;  // points ascend
    FIELDS(progression);
};

// How analytics hear of what the rewards held.
class ItemSourceSettings : public Component {
public:
    Ref<AnalyticsItemTracker> tracker;
    Ref<IAnalyticsItemSource> source;
    FIELDS(tracker, source);
};

class BattlePassStatus : public EntityComponent {
public:
    SAVED(points, claimedIndices);
    Reactive<int> points;
    std::vector<int32_t> claimedIndices;  // rows of the settings, in the order of the claims
};

struct BattlePassRewardEntry : public Object {
    int points = 0;
    ItemInstanceData reward;
    int index = 0;  // its row in the settings
};

class BattlePassController : public EntityController {
public:
    void OnCreate() override;

    const Reactive<int>& Points() const { return status->points; }
    const std::vector<Ref<BattlePassRewardEntry>>& Progression() const { return progression; }
    int GetCurrentRewardIndex() const;  // of the first out of reach, or the last; -1 without any
    int LastThreshold() const { return progression.empty() ? 0 : progression.back()->points; }

    bool IsClaimed(const BattlePassRewardEntry& entry) const;
    bool CanClaim(const BattlePassRewardEntry& entry) const;  // reached and not yet claimed
    void Claim(const BattlePassRewardEntry& entry);           // does nothing unless it can be
    int ClaimedAmount() const;
    int ReadyToClaim() const;
    Observable<int> ReadyToClaimAmount() const;  // the same now, and after each change of points and claims

    void AddPoints(int value) { status->points = status->points.Value() + value; }
    void Reset();

private:
    bool Has(const BattlePassRewardEntry& entry) const;
    Ref<BattlePassStatus> status;
    Ref<ItemSourceSettings> itemSourceSettings;
    std::vector<Ref<BattlePassRewardEntry>> progression;
    Subject<int> onClaimsChanged;
};

}  // namespace Utilities
