#pragma once
#include "core/library/item_amounts.h"
#include "core/localization/localizable_text.h"
#include "engine/flow/observable.h"
#include "progression/quest_state.h"

// Quests that count up to a number, in lists that are drawn, started and stopped together.
namespace Utilities {

using Quests::QuestState;
class IntQuestController;
class QuestsController;

// What a quest asks for. Designers write it; it is shared by all games, so what it counts belongs to the quest.
class IntObjective : public Object {
public:
    int baseValue = 0, deltaPerDifficulty = 0;
    std::string analyticsID;
    FIELDS(baseValue, deltaPerDifficulty, analyticsID);

    int GetRequiredValue(int difficulty) const { return baseValue + difficulty * deltaPerDifficulty; }
    virtual Tokens DescriptionTokens(int difficulty) const;
    // Leads the player to where it is done; none when there is no such place.
    virtual std::function<void()> HelperAction() const { return {}; }
    // Counts into the quest by `UpdateProgressByDelta`, as long as the subscription lives.
    virtual Subscription ActiveStateSubs(IntQuestController& quest) const = 0;
};

class ICondition : public Object {
public:
    virtual bool IsMet() const = 0;
};

// When a quest can be done at all.
class ConditionConfig : public Asset {
public:
    LocalizableText description;  // what a locked quest says instead of its own text
    std::vector<Ref<ICondition>> activationConditions;
    FIELDS(description, activationConditions);
    bool IsMet() const;
};

// The sentence of each kind of objective.
class QuestDescriptionService : public Asset {
public:
    struct Entry {
        Ref<IntObjective> objective;  // only its class counts
        LocalizableText description;
        FIELDS(objective, description);
    };
    std::vector<Entry> entries;
    FIELDS(entries);
    LocalizableText Get(const IntObjective& objective) const;  // empty when it has none
};

class QuestCommonSettings : public Component {
public:
    Ref<ConditionConfig> activationCondition;
    std::vector<ItemData> rewards;
    FIELDS(activationCondition, rewards);
};
class IntQuestCommonSettings : public QuestCommonSettings {
public:
    Ref<IntObjective> objective;
    MORE_FIELDS(QuestCommonSettings, objective);
};
class ListIntQuestCommonSettings : public QuestCommonSettings {
public:
    std::vector<Ref<IntObjective>> objectives;
    MORE_FIELDS(QuestCommonSettings, objectives);
};

class IntQuestCommonStatus : public EntityComponent {
public:
    SAVED(difficulty, state, progress);
    int32_t difficulty = 0;
    Reactive<QuestState> state;
    Reactive<int> progress;
};
class ListIntQuestCommonStatus : public IntQuestCommonStatus {
public:
    SAVED(difficulty, state, progress, currentObjective);
    int32_t currentObjective = -1;  // below 0 until it is drawn
};

// One quest:  None -> Active -> AwaitingForClaim -> RewardTaken
class IntQuestController : public EntityController {
public:
    void OnCreate() override;

    const Reactive<QuestState>& State() const { return status->state; }
    bool IsClaimable() const { return State().Value() == QuestState::AwaitingForClaim; }
    const IntObjective& Objective() const { return *objective; }
    std::string Description() const;
    std::string LockedDescription() const;  // what it waits for
    const Reactive<int>& CurrentValue() const { return status->progress; }
    Observable<float> Progress() const;  // 0 to 1
    std::string ProgressString() const;  // "3/10"
    const std::vector<ItemInstanceData>& Rewards() const { return rewards; }

    bool CanActivate() const;
    void SetState(QuestState to);           // `RewardTaken` gives the rewards
    void UpdateProgressByDelta(int delta);  // counts only while it is active

protected:
    void Begin(Ref<QuestCommonSettings> from, Ref<IntObjective> asks, Ref<IntQuestCommonStatus> saved);

private:
    Ref<QuestCommonSettings> settings;
    Ref<IntObjective> objective;
    Ref<IntQuestCommonStatus> status;
    std::vector<ItemInstanceData> rewards;
    int requiredValue = 0;
    Subscription activeSubs;
};

// Draws one of several objectives, and keeps it.
class ListIntQuestController : public IntQuestController {
public:
    void OnCreate() override;
};

// Hears what becomes of the quests of a list.
class IAnalyticsQuestHandler : public Object {
public:
    virtual void OnQuestStateUpdated(const QuestsController& list, const IntQuestController& quest) const = 0;
};

class QuestsSettings : public Component {
public:
    std::vector<Blueprint> quests;  // in the order in which they are shown
    FIELDS(quests);
};
class QuestSourceSettings : public Component {
public:
    Ref<IAnalyticsQuestHandler> handler;
    FIELDS(handler);
};
class QuestsStatus : public EntityComponent {
public:
    SAVED(quests);
    std::vector<Ref<IntQuestController>> quests;
};

// A list of quests.
class QuestsController : public EntityController {
public:
    void OnCreate() override;

    const std::vector<Ref<IntQuestController>>& Quests() const { return status->quests; }
    const Observable<>& OnQuestsUpdated() const { return onQuestsUpdated; }  // after each change of a state, too
    int ClaimableAmount() const;
    int TakenAmount() const;  // whose rewards were taken

    void Activate();  // all that can be done now; may be called again when more can
    void Deactivate();
    void Reset();                           // draws new ones, which do not run yet
    void Claim(IntQuestController& quest);  // does nothing before it is done, or twice

private:
    void OnStateUpdated(const IntQuestController& quest);
    Ref<QuestsSettings> settings;
    Ref<QuestSourceSettings> questSourceSettings;
    Ref<QuestsStatus> status;
    Subject<> onQuestsUpdated;
    Subscriptions questsUpdatedSubs;
};

}  // namespace Utilities
