#pragma once
#include <map>

#include "core/ecs/main_controller.h"
#include "core/library/object_database_reference.h"
#include "engine/draw/sprite.h"
#include "progression/contract_quests.h"
#include "world/center_life.h"

class CenterController;
class ValueCard;

// Some quests of one center, with a reward for all of them together. The controller works on a copy of what stands in
// content.
class Contract : public Asset, public IProgress {
public:
    Address<Sprite> picture;
    LocalizableText title, description;
    std::vector<Ref<Quest>> quests;  // saves know each by its place: a new one goes to the end
    int cashOneTime = 0, cashPerHour = 0, gemsOneTime = 0, cured = 0;  // before cards; an hour is one of the center
    FIELDS(picture, title, description, quests, cashOneTime, cashPerHour, gemsOneTime, cured);

    void Activate(ContractsController& in, int index);  // of its chain
    void Purge();
    bool Claim();  // false: some quest is still open, or it was claimed before
    void ForceCompleteQuests();

    const Reactive<Quests::QuestState>& State() const { return state; }
    const std::vector<Ref<Quest>>& ActiveQuests() const { return activeQuests; }  // whose rewards are still to take
    int QuestsCompleted() const { return int(quests.size() - activeQuests.size()); }
    float Progress() const override { return quests.empty() ? 1 : float(QuestsCompleted()) / float(quests.size()); }
    int ContractNum() const { return index + 1; }

    int EffectiveCashOneTime() const;
    int EffectiveCashPerHour() const;
    int EffectiveGemsOneTime() const;

private:
    void OnQuestRewardTaken(Quest& quest);
    int index = 0;
    std::vector<Ref<Quest>> activeQuests;
    Reactive<Quests::QuestState> state;
    Subscriptions taking;
};

class ContractsSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ContractsSettingsComponent);
    FIELDS(contracts);
    std::vector<Utilities::ObjectDatabaseReference<Contract>> contracts;  // one after the other
};

class ContractsStatusComponent : public Component {
public:
    TYPE_ALIAS(ContractsStatusComponent);
    SAVED(activeContractIndex, claimedIndices, rewards, IfExists(data));
    int32_t activeContractIndex = 0;      // as many have been claimed
    std::vector<int32_t> claimedIndices;  // quests of the active contract whose rewards were taken
    int32_t rewards = 0;                  // cash an hour for all contracts so far, before cards
    std::map<int32_t, int32_t> data;      // progress of quests that count, by their ids

    int GetValue(int id) const;
    void SaveData(int id, int value) { data[id] = value; }
    void AddClaimIndex(int index) { claimedIndices.push_back(index); }
    void ClearActiveContractData();
};

// What the town wants of a center, one contract after the other.
class ContractsController : public MainController, public ICenterLife {
public:
    TYPE_ALIAS(ContractsController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Activate() override;
    void Deactivate() override;

    const Reactive<Ref<Contract>>& ActiveContract() const { return activeContract; }  // none after the last
    static Ref<Contract> ActiveContractOf(const CenterController& center);            // nor in events
    const Reactive<float>& BaseIncome() const { return baseIncome; }  // an hour, for good; before the center's factor
    ContractsStatusComponent& Status() const { return *status; }
    static Ref<ValueCard> CashCard();
    static Ref<ValueCard> GemsCard();

private:
    void DisableSendMessages() override;
    void ActivateNextContract();
    void OnContractRewardTaken();
    void CountIncome();

    Ref<ContractsSettingsComponent> settings;
    Ref<ContractsStatusComponent> status;
    Reactive<Ref<Contract>> activeContract;
    Reactive<float> baseIncome;
    Subscription claiming, cardChanging;
};
