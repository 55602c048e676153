/*
 * Shows the active contract in one of three panels: in progress, completed or none.
 * ContractsScreen follows both the controller's active contract and the state of that contract,
 * and passes the contract on to the panel that fits. What is there on opening is drawn at once,
 * while later changes wait until the finger rests. Claiming in the completed panel changes the
 * contract, and that change comes back to the screen through the same subscriptions.
 */
#include "screens/contracts_screen.h"

#include <algorithm>

#include "app/game.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "modules/stat_widgets.h"
#include "ui/layout_elements.h"
#include "ui/progress_bars.h"
#include "ui/tap_guard.h"
#include "world/center_controller.h"

using Quests::QuestState;

void ContractRewardPanel::OnShow(const Ref<Contract>& contract) {
    // The plain reward decides whether a group shows, while the text for cash and gems carries the
    // effective amount.
    auto show = [](StatInfoGroup& group, int reward, const std::string& text) {
        if (reward > 0) group.Show(text);
        else group.Hide();
    };
    show(*cashOneTime, contract->cashOneTime, Grouped(contract->EffectiveCashOneTime()));
    show(*cashPerHour, contract->cashPerHour,
         "+" + eachHour.Localize({{"[amount]", Grouped(contract->EffectiveCashPerHour())}}));
    show(*gemsOneTime, contract->gemsOneTime, Grouped(contract->EffectiveGemsOneTime()));
    show(*cured, contract->cured, Grouped(contract->cured));
}

// ---- on the way

void ContractInProgressPanel::OnShow(const Ref<Contract>& contract) {
    picture.LoadImmediate(contract->picture);
    titleText->text = contract->title.Localize();
    descriptionText->text = contract->description.Localize();
    rewardPanel->Show(contract);
    std::vector<Ref<Quest>> quests = contract->ActiveQuests();
    for (const Ref<Quest>& quest : quests)
        untilPurge += quest->State().Subscribe([this, contract] {
            auto isOpen = [](const Ref<Quest>& one) { return one->State().Value() == QuestState::Active; };
            // Everything not Active counts as done: of 5 quests with 2 still Active, 3 are done
            // and the bar stands at 0.6.
            size_t all = contract->quests.size(), done = all - std::ranges::count_if(contract->ActiveQuests(), isOpen);
            progressBar->SetValue(float(done) / float(all));
            progressText->text =
                progress.Localize({{"[amount]", std::to_string(done)}, {"[limit]", std::to_string(all)}});
        });
    ShowPanels(questPanels, quests, questPanelTemplate, *questPanelsRoot);
}

void ContractInProgressPanel::OnHide(TransitionMode mode) {
    rewardPanel->Hide(mode);
    picture.Purge();
    for (const Weak<QuestPanel>& panel : questPanels) panel->Hide();
}

// ---- done

void ContractCompletedPanel::OnShow(const Ref<Contract>& contract) {
    picture.LoadImmediate(contract->picture);
    titleText->text = contract->title.Localize();
    // The texts take turns by contract number: with 3 of them, contract 4 gets index 1. The list
    // must not be empty, as its size is the divisor.
    descriptionText->text = thanks.at(contract->ContractNum() % thanks.size()).Localize();
    rewardPanel->Show(contract);
    untilPurge += claimButton->OnClick().Subscribe([this, contract] { Claim(*contract); });
}

void ContractCompletedPanel::OnHide(TransitionMode mode) {
    rewardPanel->Hide(mode);
    picture.Purge();
}

void ContractCompletedPanel::Claim(Contract& contract) {
    // The panel stays up for a moment after the claim because ShowSoon waits, so a second tap can
    // still arrive here and must do nothing.
    if (contract.State().Value() != QuestState::AwaitingForClaim) return;
    if (contract.cashOneTime > 0) cashOneTime.Show();
    if (contract.cashPerHour > 0) cashPerHour.Show();
    if (contract.gemsOneTime > 0) gems.Show();
    if (contract.cured > 0) cured.Show();
    contract.Claim();  // last: the next contract takes this one's place
}

// ---- the screen

void ContractsScreen::ShowSelf(const UiContext&, TransitionMode) {
    auto contracts = Game::CurrentCenter->GetMechanic<ContractsController>();
    ShowPanel(contracts ? contracts->ActiveContract().Value() : nullptr);
    if (!contracts) return;
    Watch(contracts->ActiveContract().Value());
    // Skip(1) leaves out the current contract, which was just shown without delay.
    untilPurge += contracts->ActiveContract().Skip(1).Subscribe([this](const Ref<Contract>& next) {
        ShowSoon(next);
        Watch(next);
    });
}

void ContractsScreen::HideSelf(TransitionMode) {
    // Both are ended here so that no late change shows a panel on a hidden screen.
    contractStateSub.End();
    later.End();
    contractInProgress->Hide();
    contractCompleted->Hide();
    noContract->Hide();
}

void ContractsScreen::Watch(const Ref<Contract>& contract) {
    // Ends the watch on the former contract even if there is no next one.
    contractStateSub.End();
    if (contract) contractStateSub = contract->State().Skip(1).Subscribe([this, contract] { ShowSoon(contract); });
}

// The last reward is seen to fly from its place, and nothing else comes under the finger that took it.
void ContractsScreen::ShowSoon(const Ref<Contract>& contract) {
    later = OnceFingerRests([this, contract] { ShowPanel(contract); });
}

void ContractsScreen::ShowPanel(const Ref<Contract>& contract) {
    // Any state but Active counts as done, and no contract counts as not done, which leads to the
    // third panel.
    bool isDone = contract && contract->State().Value() != QuestState::Active;
    std::string center = Game::CurrentCenter->Settings().title.Localize();
    numberText->text =
        contract ? number.Localize({{"[center]", center}, {"[amount]", std::to_string(contract->ContractNum())}})
                 : center;
    if (contract && !isDone) contractInProgress->Show(contract);
    else contractInProgress->Hide();
    if (isDone) contractCompleted->Show(contract);
    else contractCompleted->Hide();
    if (!contract) noContract->Show();
    else noContract->Hide();
}

void ContractsScreen::OnChildClick(QuestPanel& panel) {
    // The quest is held before Hide, since hiding the screen also hides the panel it came from.
    Ref<Quest> quest = panel.Quest();
    if (!quest) return;
    Hide();
    quest->FocusOnObjectives();
}
