/*
 * Keeps a line of the game view on the next thing to do, by switching between four state panels. A
 * new active contract renews the subscriptions to its own state and to those of its quests, and
 * any change among them runs CheckContractsState, which picks the panel and its context. SetState
 * is the one place where panels are exchanged. The state panels then follow their quest or the
 * number of cured by themselves.
 */
#include "screens/contracts_widget.h"

#include <algorithm>

#include "app/game.h"
#include "app/saves/config_values.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "progression/tutorial_helper.h"
#include "ui/tap_guard.h"
#include "world/center_controller.h"

using Quests::QuestState;

void ContractsWidget::OnShow(const UiContext&, TransitionMode) {
    // Hidden until ForceUnlock; without a contracts controller it stays that way. The states are
    // already kept up to date meanwhile.
    Owner().SetActive(false);
    auto contracts = Game::CurrentCenter->GetMechanic<ContractsController>();
    if (!contracts) return;  // in events
    untilPurge += contracts->ActiveContract().Subscribe([this](const Ref<Contract>& next) { OnNextContract(next); });
    if (TutorialHelper::IsWelcomeTutorialFinished()) return ForceUnlock();
    untilPurge += TutorialHelper::OnWelcomeTutorialFinished().Subscribe([this] { ForceUnlock(); });
}

void ContractsWidget::OnHide(TransitionMode mode) {
    // Cleared before the states are hidden, so that no change of a quest brings one back.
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
    // Skip(1) drops the present values; the single check after the loop covers them all.
    for (const Observable<QuestState>& one : changes)
        watching += one.Skip(1).Subscribe([this] { CheckContractsState(); });
    CheckContractsState();
}

static bool IsDone(const Ref<Quest>& quest) { return quest->State().Value() == QuestState::AwaitingForClaim; }

void ContractsWidget::CheckContractsState() {
    if (!contract) return SetState(NoQuests);
    // A finished contract goes before its quests.
    if (contract->State().Value() == QuestState::AwaitingForClaim) return SetState(ClaimContract, contract);
    const std::vector<Ref<Quest>>& quests = contract->ActiveQuests();
    // The order of the quests decides: the first that is open or claimable gets the line.
    auto first = std::ranges::find_if(
        quests, [](const Ref<Quest>& one) { return IsDone(one) || one->State().Value() == QuestState::Active; });
    // With no such quest the last state stays until something else changes.
    if (first == quests.end()) return;
    bool isDone = IsDone(*first);
    SetState(isDone ? ClaimQuest : ActiveQuest, *first);
    // Set after SetState, which switches it off. With the first quest active and the second
    // claimable, the line shows the first and the mark points to the other; if the first is
    // claimable itself, no mark is needed.
    attention->SetActive(!isDone && std::ranges::any_of(quests, IsDone));
}

void ContractsWidget::SetState(int to, const UiContext& context) {
    attention->SetActive(false);
    for (int state = 0; state < int(states.size()); state++)
        if (state != to) states[state]->Hide();
    states[to]->Show(context);
}

// ---- its states

void ContractsWidgetActiveState::OnShow(const Ref<Quest>& quest) {
    Ref<Contract> contract = ContractsController::ActiveContractOf(*Game::CurrentCenter);
    std::string caption = number.Localize(
        {{"[amount]", std::to_string(quest->QuestNum())}, {"[limit]", std::to_string(contract->quests.size())}});
    untilPurge += quest->Current().Subscribe([this, quest, caption](int current) {  // some take half an hour
        numberText->text = caption;
        // A quest with a cap of 1 shows just its number; one with 3 of 10 gets " · 3/10" behind
        // it.
        if (quest->Cap() > 1) numberText->text += fmt::format(" · {}/{}", Grouped(current), Grouped(quest->Cap()));
    });
    questText->text = quest->Description();
    untilPurge += actionButton->OnClick().Subscribe([quest] { quest->FocusOnObjectives(); });
}

void ContractsWidgetClaimQuestState::OnShow(const Ref<Quest>& quest) {
    questText->text = quest->Description();
    reward->Show(*quest);
    untilPurge += claim.button->OnClick().Subscribe([this, quest] {
        // Has to begin before the claim, which can exchange the panel under the finger.
        Owner().Above<TapGuard>()->Begin();  // the next thing to do takes this one's place
        claim.Claim(*quest, EInterstitialSource::QuestOnGameView);
    });
}

void ContractWidgetClaimContractState::OnShow(const Ref<Contract>& contract) {
    contractText->text = contract->title.Localize();
}

void ContractsWidgetNoQuestsState::OnShow(const UiContext&, TransitionMode) {
    untilPurge += Game::CurrentCenter->Cured().Subscribe([this](int cured) {
        Weak<CenterController> next = Game::CurrentCenter->Next();
        // Having no next center counts as known, so the line then neither asks for more cured nor
        // offers a move.
        bool isKnown = !next || next->EverLoaded();
        // With a target of 500 and 450 cured, 50 are missing and cureMore names them. At 500 none
        // are, and an unknown next center is offered; a target already passed gives a negative
        // number, treated the same.
        int missing = RemoteHelper::CuredTarget(Game::CurrentCenter->CenterType()) - cured;
        Tokens tokens{{"[amount]", Grouped(missing)}, {"[center]", next ? next->Settings().title.Localize() : ""}};
        lineText->text = (isKnown || missing <= 0 ? nothing : cureMore).Localize(tokens);
        openText->text = isOpen.Localize(tokens);
        open->SetActive(!isKnown && missing <= 0);
    });
}
