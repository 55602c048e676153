#include "screens/contracts_widget.h"

#include <algorithm>

#include "app/game.h"
#include "engine/canvas/label.h"
#include "progression/tutorial_helper.h"
#include "world/center_controller.h"

using Quests::QuestState;

void ContractsWidget::OnShow(const UiContext&, TransitionMode) {
    Owner().SetActive(false);
    auto contracts = Game::CurrentCenter->GetMechanic<ContractsController>();
    if (!contracts) return;  // in events
    untilPurge += contracts->ActiveContract().Subscribe([this](const Ref<Contract>& next) { OnNextContract(next); });
    if (TutorialHelper::IsWelcomeTutorialFinished()) return ForceUnlock();
    untilPurge += TutorialHelper::OnWelcomeTutorialFinished().Subscribe([this] { ForceUnlock(); });
}

void ContractsWidget::OnHide(TransitionMode mode) {
    watching.Clear();
    for (const Weak<UIElement>& state : states) state->Hide(mode);
    contract = nullptr;
}

void ContractsWidget::OnNextContract(const Ref<Contract>& next) {
    watching.Clear();
    contract = next;
    if (!contract) return CheckContractsState();
    std::vector<Observable<QuestState>> changes = {contract->State()};
    for (const Ref<Quest>& quest : contract->ActiveQuests()) changes.push_back(quest->State());
    for (const Observable<QuestState>& one : changes)
        watching += one.Skip(1).Subscribe([this] { CheckContractsState(); });
    CheckContractsState();
}

void ContractsWidget::CheckContractsState() {
    if (!contract) return SetState(NoQuests);
    if (contract->State().Value() == QuestState::AwaitingForClaim) return SetState(ClaimContract, contract);
    auto isIn = [](QuestState state) {
        return [state](const Ref<Quest>& one) { return one->State().Value() == state; };
    };
    const std::vector<Ref<Quest>>& quests = contract->ActiveQuests();
    auto first = std::ranges::find_if(quests, [&](const Ref<Quest>& one) {
        return isIn(QuestState::AwaitingForClaim)(one) || isIn(QuestState::Active)(one);
    });
    if (first == quests.end()) return;
    bool isDone = isIn(QuestState::AwaitingForClaim)(*first);
    SetState(isDone ? ClaimQuest : ActiveQuest, *first);
    attention->SetActive(!isDone && std::ranges::any_of(quests, isIn(QuestState::AwaitingForClaim)));
}

void ContractsWidget::SetState(int shown, const UiContext& context) {
    attention->SetActive(false);
    for (int state = 0; state < int(states.size()); state++)
        if (state != shown) states[state]->Hide();
    states[shown]->Show(context);
}

// ---- its states

void ContractsWidgetActiveState::OnShow(const Ref<Quest>& quest) {
    Ref<Contract> contract = ContractsController::ActiveContractOf(*Game::CurrentCenter);
    numberText->text = number.Localize(
        {{"[amount]", std::to_string(quest->QuestNum())}, {"[limit]", std::to_string(contract->quests.size())}});
    questText->text = quest->Description();
    untilPurge += actionButton->OnClick().Subscribe([quest] { quest->FocusOnObjectives(); });
}

void ContractsWidgetClaimQuestState::OnShow(const Ref<Quest>& quest) {
    questText->text = quest->Description();
    reward->Show(*quest);
    untilPurge +=
        claim.button->OnClick().Subscribe([this, quest] { claim.Claim(*quest, EInterstitialSource::QuestOnGameView); });
}

void ContractWidgetClaimContractState::OnShow(const Ref<Contract>& contract) {
    contractText->text = contract->title.Localize();
}
