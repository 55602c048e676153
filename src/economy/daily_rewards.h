#pragma once
#include "app/time/timer.h"
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "engine/content/content.h"
#include "ui/screen_request.h"

ENUM(DailyRewardType, None, GemsSmall, GemsBig, CommonCard, RareCard, EpicCard);

struct DailyRewardInfo {
    DailyRewardType rewardType{};
    int amount = 1;  // of gems
    FIELDS(rewardType, amount);
    bool IsGems() const { return rewardType == DailyRewardType::GemsSmall || rewardType == DailyRewardType::GemsBig; }
    void Grant() const;
};

class DailyRewardsConfig : public Asset {
public:
    DailyRewardInfo gemsSmall, gemsBig, commonCard, rareCard, epicCard;
    FIELDS(gemsSmall, gemsBig, commonCard, rareCard, epicCard);
    const DailyRewardInfo& GetInfo(DailyRewardType type) const;
};

class DailyRewardsSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(DailyRewardsSettings);
    FIELDS(config, days, cooldownHours);
    Ref<DailyRewardsConfig> config;
    std::vector<DailyRewardType> days;  // one after the other, and from the beginning again
    int cooldownHours = 16;
};

class DailyRewardsStatusComponent : public Component {
public:
    TYPE_ALIAS(DailyRewardsStatusComponent);
    SAVED(lastClaimedIndex, totalRewardsClaimed, IfExists(timer));
    int32_t lastClaimedIndex = -1;  // in the days; below 0 before the first
    int32_t totalRewardsClaimed = 0;
    Ref<SimpleTimer> timer;  // until the next one can be claimed
};

ENUM(DailyRewardStatus, Cooldown, ReadyForClaim);

// A gift that comes by itself when the game begins, some hours after the last one was taken.
class DailyRewardsController : public EntityController {
public:
    TYPE_ALIAS(DailyRewardsController);
    void SetEntity(const Ref<::Entity>& to) override;
    Task<> Initialize() override;
    void Disable() override { showInTheFace.Cancel(); }

    DailyRewardStatus Status() const { return status; }
    const DailyRewardsSettings& Settings() const { return *settings; }
    const Ref<SimpleTimer>& Timer() const { return component->timer; }
    int LastClaimedIndex() const { return component->lastClaimedIndex; }
    int NextClaimIndex() const;
    const DailyRewardInfo& InfoOf(int index) const { return settings->config->GetInfo(settings->days[index]); }
    const DailyRewardInfo& NextRewardInfo() const { return InfoOf(NextClaimIndex()); }
    void Claim();  // unless it is too early

private:
    void SetCooldownState();
    void SetReadyForClaim();

    Ref<DailyRewardsSettings> settings;
    Ref<DailyRewardsStatusComponent> component;
    DailyRewardStatus status{};
    ScreenRequest showInTheFace;
};
