#include "screens/contracts_widget.h"

#include <algorithm>

#include "app/game.h"
#include "app/saves/config_values.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "modules/facilities_module.h"
#include "progression/tutorial_helper.h"
#include "ui/tap_guard.h"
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
    shown = nullptr;
}

void ContractsWidget::OnNextContract(const Ref<Contract>& next) {
    watching.Clear();
    contract = next;
    if (!contract) return CheckContractsState();
    std::vector<Observable<QuestState>> changes = {contract->State()};
    for (const Ref<Quest>& quest : contract->ActiveQuests()) changes.push_back(quest->State());
    for (const Observable<QuestState>& one : changes)
        watching += one.Skip(1).Subscribe([this] { CheckContractsState(); });
    auto lookAgain = [this] {
        if (shown && MostUrgent() != shown) CheckContractsState();
    };
    watching += Game::MessageBroker.Receive<ModuleConstructingMessage>().Subscribe(lookAgain);
    watching += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe(lookAgain);
    watching += Game::MessageBroker.Receive<FacilityUpgradeMessage>().Subscribe(lookAgain);
    CheckContractsState();
}

static bool IsDone(const Ref<Quest>& quest) { return quest->State().Value() == QuestState::AwaitingForClaim; }

void ContractsWidget::CheckContractsState() {
    shown = nullptr;
    if (!contract) return SetState(NoQuests);
    if (contract->State().Value() == QuestState::AwaitingForClaim) return SetState(ClaimContract, contract);
    shown = MostUrgent();
    if (!shown) return;
    bool isDone = IsDone(shown);
    SetState(isDone ? ClaimQuest : ActiveQuest, shown);
    attention->SetActive(!isDone && std::ranges::any_of(contract->ActiveQuests(), IsDone));
}

// The first that is done, or that he can do something about. The others only take their time.
Ref<Quest> ContractsWidget::MostUrgent() const {
    const std::vector<Ref<Quest>>& quests = contract->ActiveQuests();
    auto isActive = [](const Ref<Quest>& one) { return one->State().Value() == QuestState::Active; };
    auto first = std::ranges::find_if(
        quests, [&](const Ref<Quest>& one) { return IsDone(one) || (isActive(one) && !one->IsUnderWay()); });
    if (first == quests.end()) first = std::ranges::find_if(quests, isActive);
    return first != quests.end() ? *first : nullptr;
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
        if (quest->Cap() > 1) numberText->text += fmt::format(" · {}/{}", Grouped(current), Grouped(quest->Cap()));
    });
    questText->text = quest->Description();
    untilPurge += actionButton->OnClick().Subscribe([quest] { quest->FocusOnObjectives(); });
}

void ContractsWidgetClaimQuestState::OnShow(const Ref<Quest>& quest) {
    questText->text = quest->Description();
    reward->Show(*quest);
    untilPurge += claim.button->OnClick().Subscribe([this, quest] {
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
        bool isKnown = !next || next->EverLoaded();
        int missing = RemoteHelper::CuredTarget(Game::CurrentCenter->CenterType()) - cured;
        Tokens tokens{{"[amount]", Grouped(missing)}, {"[center]", next ? next->Settings().title.Localize() : ""}};
        lineText->text = (isKnown || missing <= 0 ? nothing : cureMore).Localize(tokens);
        openText->text = isOpen.Localize(tokens);
        open->SetActive(!isKnown && missing <= 0);
    });
}
