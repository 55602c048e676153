/*
 * Runs single quests and the lists that hold them. Each change of a quest goes through SetState,
 * which ends the old subscription, grants rewards, saves the state and lets the objective listen
 * again. A list draws its quests in Reset, starts them in Activate and stops them in Deactivate,
 * and tells of changes in between. Progress is in the saved status, so a stopped quest goes on
 * from where it was.
 */
#include "progression/quests.h"

#include "app/saves/game_saver.h"
#include "core/library/services_registry.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/random.h"

namespace Utilities {

Tokens IntObjective::DescriptionTokens(int difficulty) const {
    return {{"[amount]", Grouped(GetRequiredValue(difficulty))}};
}

// Without any conditions this is true.
bool ConditionConfig::IsMet() const { return std::ranges::all_of(activationConditions, &ICondition::IsMet); }

LocalizableText QuestDescriptionService::Get(const IntObjective& objective) const {
    // Compares exact types, so a subclass needs an entry of its own: that of OpenGameObjective
    // doesn't serve WeeklyOpenGameObjective. Without an entry the text is empty.
    for (const Entry& entry : entries)
        if (const IntObjective& one = *entry.objective; typeid(one) == typeid(objective)) return entry.description;
    return {};
}

// ---- one quest

void IntQuestController::OnCreate() {
    auto authored = Entity()->GetBlueprintComponent<IntQuestCommonSettings>();
    if (!authored) throw Error("The quest '{}' needs IntQuestCommonSettings.", Entity()->Blueprint().Config()->Name());
    Begin(authored, authored->objective, Entity()->GetOrAddComponent<IntQuestCommonStatus>());
}

void ListIntQuestController::OnCreate() {
    auto authored = Entity()->GetBlueprintComponent<ListIntQuestCommonSettings>();
    if (!authored || authored->objectives.empty())
        throw Error("The quest '{}' needs objectives.", Entity()->Blueprint().Config()->Name());
    auto saved = Entity()->GetOrAddComponent<ListIntQuestCommonStatus>();
    int count = int(authored->objectives.size());
    // Must come before the new draw, which overwrites the index that shows the old objective is
    // gone. With 3 objectives, a saved index of 3 clears the progress, while a negative one only
    // leads to a draw.
    if (saved->currentObjective >= count) saved->progress = 0;  // its objective is gone, and another begins
    if (saved->currentObjective < 0 || saved->currentObjective >= count)
        saved->currentObjective = Chance().Int(0, count);
    Begin(authored, authored->objectives[saved->currentObjective], saved);
}

void IntQuestController::Begin(Ref<QuestCommonSettings> from, Ref<IntObjective> asks, Ref<IntQuestCommonStatus> saved) {
    settings = from;
    objective = asks;
    status = saved;
    // Rewards and the required value are worked out from the settings at each creation, so changed
    // settings also reach quests that were saved before.
    for (const ItemData& reward : settings->rewards) rewards.emplace_back(reward.item, reward.amount);
    requiredValue = objective->GetRequiredValue(status->difficulty);
}

std::string IntQuestController::Description() const {
    return ServicesRegistry::Get<QuestDescriptionService>()
        ->Get(*objective)
        .Localize(objective->DescriptionTokens(status->difficulty));
}

std::string IntQuestController::LockedDescription() const {
    return settings->activationCondition ? settings->activationCondition->description.Localize() : Description();
}

Observable<float> IntQuestController::Progress() const {
    // At least 1, so that a required value of 0 doesn't divide by zero; 3 of 4 gives 0.75.
    return status->progress.Map(
        [required = float(std::max(requiredValue, 1))](int now) { return float(now) / required; });
}

std::string IntQuestController::ProgressString() const {
    return fmt::format("{}/{}", Grouped(status->progress.Value()), Grouped(requiredValue));
}

bool IntQuestController::CanActivate() const {
    return !settings->activationCondition || settings->activationCondition->IsMet();
}

void IntQuestController::SetState(QuestState to) {
    // Ends for every new state, so activating a quest twice doesn't count each message twice.
    activeSubs.End();
    // A full quest goes straight to its claim. That is how one that was stopped while it waited
    // for its claim gets back there; progress above the required value is cut to it.
    if (to == QuestState::Active && status->progress.Value() >= requiredValue) {
        status->progress = requiredValue;
        to = QuestState::AwaitingForClaim;
    }
    if (to == QuestState::RewardTaken)
        for (const ItemInstanceData& reward : rewards)
            Guard("a quest's reward", std::source_location::current(), [&] { reward.Grant(); });
    // Set before the objective subscribes, as one like OpenGameObjective reports progress right
    // away, and UpdateProgressByDelta ignores that unless the quest is active.
    status->state = to;
    if (to == QuestState::Active) activeSubs = objective->ActiveStateSubs(*this);
}

void IntQuestController::UpdateProgressByDelta(int delta) {
    if (State().Value() != QuestState::Active) return;
    // Added in 64 bits, as 2,000,000,000 + 500,000,000 doesn't fit an int. The cap makes the
    // comparison for equality below enough.
    status->progress = int(std::min<int64_t>(int64_t(status->progress.Value()) + delta, requiredValue));
    if (status->progress.Value() == requiredValue) SetState(QuestState::AwaitingForClaim);
}

// ---- a list of them

void QuestsController::OnCreate() {
    settings = Entity()->GetBlueprintComponent<QuestsSettings>();
    if (!settings) throw Error("The list '{}' needs QuestsSettings.", Entity()->Blueprint().Config()->Name());
    questSourceSettings = Entity()->GetBlueprintComponent<QuestSourceSettings>();
    status = Entity()->GetOrAddComponent<QuestsStatus>();
    std::erase(status->quests, nullptr);  // those that the game no longer has
}

int QuestsController::ClaimableAmount() const {
    return int(std::ranges::count_if(Quests(), &IntQuestController::IsClaimable));
}

int QuestsController::TakenAmount() const {
    auto isTaken = [](const auto& quest) { return quest->State().Value() == QuestState::RewardTaken; };
    return int(std::ranges::count_if(Quests(), isTaken));
}

void QuestsController::Reset() {
    status->quests.clear();
    for (const Blueprint& one : settings->quests)
        Guard("a new quest", std::source_location::current(), [&] {
            // A blueprint that gives no quest is left out, so the list never gets a null here.
            if (auto quest = one.Config()->Generate<IntQuestController>()) status->quests.push_back(quest);
        });
}

void QuestsController::Activate() {
    questsUpdatedSubs.Clear();
    // Goes through a copy, so the loop stays valid if something that hears of a change alters the
    // list.
    for (const Ref<IntQuestController>& quest : std::vector(Quests())) {
        if (quest->State().Value() == QuestState::RewardTaken) continue;
        // A quest whose condition isn't met keeps its state, and gets its next chance when
        // Activate is called again.
        if (quest->CanActivate()) quest->SetState(QuestState::Active);
        // Skips the present value, so only later changes are reported; the start of the whole list
        // is told once, below.
        questsUpdatedSubs += quest->State().Skip(1).Subscribe([this, &one = *quest] { OnStateUpdated(one); });
    }
    onQuestsUpdated.Publish();
}

void QuestsController::Deactivate() {
    // Cleared first, so that stopping the quests isn't reported as a change of each.
    questsUpdatedSubs.Clear();
    for (const Ref<IntQuestController>& quest : Quests())
        if (quest->State().Value() != QuestState::RewardTaken) quest->SetState(QuestState::None);
}

void QuestsController::Claim(IntQuestController& quest) {
    // Keeps a second claim from granting the rewards again.
    if (!quest.IsClaimable()) return;
    OneAct claim;
    quest.SetState(QuestState::RewardTaken);
}

void QuestsController::OnStateUpdated(const IntQuestController& quest) {
    if (questSourceSettings) questSourceSettings->handler->OnQuestStateUpdated(*this, quest);
    onQuestsUpdated.Publish();
}

}  // namespace Utilities
