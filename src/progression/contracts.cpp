/*
 * Leads a center through its chain of contracts, of which one is active at a time. A quest's
 * reward taken removes it from the active ones; when none is left the contract awaits its claim,
 * and that claim makes the controller pay, clear the saved quest data and activate the next. These
 * steps are tied together by subscriptions to the states, while the saved status lets a contract
 * resume with the quests that are still open.
 */
#include "progression/contracts.h"

#include <algorithm>

#include "app/app.h"
#include "app/saves/game_saver.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "economy/money.h"
#include "engine/content/shared_part.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"
#include "world/center_controller.h"

using Quests::QuestState;

static void Tell(const RewardTakenMessage& message) {
    Game::MessageBroker.Publish(message);
    App::MessageBroker.Publish(message);
}

// ---- one contract

void Contract::Activate(ContractsController& in, int at) {
    index = at;
    const std::vector<int32_t>& claimed = in.Status().claimedIndices;
    // Cuts the name at the first bracket: "Ward(Clone)" gives "Ward", whose first quest is then
    // "WardQuest1". The quest's id is hashed from this, so renaming a contract loses saved
    // progress.
    std::string_view own = std::string_view(Name()).substr(0, Name().find('('));
    for (int i = 0; i < int(quests.size()); i++) {
        // Skipped quests still use up their number, so the others keep their index and their name.
        if (std::ranges::count(claimed, i)) continue;
        Ref<Quest> quest = activeQuests.emplace_back(CopyPart(*quests[i]));
        quest->Activate(in, fmt::format("{}Quest{}", own, i + 1), i);
        auto isTaken = [](QuestState now) { return now == QuestState::RewardTaken; };
        taking += quest->State().Filter(isTaken).Take(1).Subscribe(
            [this, taken = quest.Get()] { OnQuestRewardTaken(*taken); });
    }
    // With no quest left to do, as after loading when just the contract's own reward is open, it
    // can be claimed straight away.
    state = activeQuests.empty() ? QuestState::AwaitingForClaim : QuestState::Active;
}

void Contract::OnQuestRewardTaken(Quest& quest) {
    // Goes before the message below, so QuestsCompleted() includes this quest: of 3 with 2 active,
    // it now reports 2. The reference outlives the removal because Quest::Claim holds on to the
    // quest.
    std::erase_if(activeQuests, [&](const Ref<Quest>& one) { return one.Get() == &quest; });
    if (activeQuests.empty() && state.Value() == QuestState::Active) state = QuestState::AwaitingForClaim;
    QelAnalytics::Log(GameEvent("contract_completed", {{"contract_num", ContractNum()},
                                                       {"context", fmt::format("Quest_{:02}", quest.QuestNum())}}));
    Tell(RewardTakenMessage::Quest(Game::CurrentCenter->CenterType(), index, quest.QuestNum() - 1, QuestsCompleted()));
}

bool Contract::Claim() {
    if (state.Value() != QuestState::AwaitingForClaim) return false;
    OneAct claim;
    Ref<Contract> alive(this);  // the next one takes its place
    // Pays nothing itself: the controller listens for this state and hands out the reward.
    state = QuestState::RewardTaken;
    return true;
}

void Contract::ForceCompleteQuests() {
    // Opens the claims but takes no reward, so the contract stays active until the quests are
    // claimed.
    for (const Ref<Quest>& quest : activeQuests) quest->ForceComplete();
}

void Contract::Purge() {
    for (const Ref<Quest>& quest : activeQuests) quest->Purge();
    activeQuests.clear();
}

int Contract::EffectiveCashOneTime() const { return ContractsController::CashCard()->Scale(cashOneTime); }
int Contract::EffectiveCashPerHour() const { return ContractsController::CashCard()->Scale(cashPerHour); }
int Contract::EffectiveGemsOneTime() const { return ContractsController::GemsCard()->Scale(gemsOneTime); }

// ---- what is saved of them

int ContractsStatusComponent::GetValue(int id) const {
    auto found = data.find(id);
    return found != data.end() ? found->second : 0;
}
void ContractsStatusComponent::ClearActiveContractData() {
    claimedIndices.clear();
    data.clear();
}

// ---- the chain

Ref<ValueCard> ContractsController::CashCard() { return Game::Cards->GetCard<ValueCard>(CardId::ProfitableContracts); }
Ref<ValueCard> ContractsController::GemsCard() {
    return Game::Cards->GetCard<ValueCard>(CardId::ScientificConferences);
}

void ContractsController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    settings = to->GetComponent<ContractsSettingsComponent>();
    if (!settings) throw Error("{} needs ContractsSettingsComponent in its blueprint.", to->ToString());
    status = to->GetOrAddComponent<ContractsStatusComponent>();
}

Ref<Contract> ContractsController::ActiveContractOf(const CenterController& center) {
    auto contracts = center.GetMechanic<ContractsController>();
    // Null both for a center without this mechanic and for one whose chain is finished.
    return contracts ? contracts->ActiveContract().Value() : nullptr;
}

void ContractsController::Activate() {
    cardChanging = CashCard()->OnChanged().Subscribe([this] { CountIncome(); });
    CountIncome();
    ActivateNextContract();
}

void ContractsController::Deactivate() {
    cardChanging.End();
    claiming.End();
    // Only the running copy goes. The saved status stays, and Activate builds the contract from it
    // again.
    if (Ref<Contract> contract = activeContract.Value()) contract->Purge();
    activeContract = nullptr;
}

void ContractsController::DisableSendMessages() {
    Deactivate();
    MainController::DisableSendMessages();
}

// The saved sum is kept before cards, so a better card raises the income of past contracts too:
// 300 at a factor of 1.5 gives 450.
void ContractsController::CountIncome() { baseIncome = float(status->rewards) * CashCard()->Factor(); }

void ContractsController::ActivateNextContract() {
    claiming.End();
    int index = status->activeContractIndex;
    if (index >= int(settings->contracts.size())) {
        activeContract = nullptr;
        return;
    }
    Ref<Contract> contract = Copy(*settings->contracts[index].Config());
    // Before it is published, so that whoever hears of the new contract finds its quests and state
    // in place.
    contract->Activate(*this, index);
    activeContract = contract;
    claiming = contract->State()
                   .Filter([](QuestState state) { return state == QuestState::RewardTaken; })
                   .Take(1)
                   .Subscribe([this] { OnContractRewardTaken(); });
}

void ContractsController::OnContractRewardTaken() {
    Ref<Contract> contract = activeContract.Value();
    CenterController& center = *Game::CurrentCenter;
    // The plain value, as CountIncome applies the card's factor; a scaled one would have it twice.
    // The one-time sums below are paid out scaled.
    status->rewards += contract->cashPerHour;
    CountIncome();
    center.MoneyController()->AddMoney(float(contract->EffectiveCashOneTime()));
    Game::GemsController->AddGems(contract->EffectiveGemsOneTime(), CurrencyAccrualType::Earned);
    if (!center.Sectors().empty()) center.Sectors().front()->PatientsCommunity()->AddCuredPoints(contract->cured);
    // Has to happen before the next contract starts: claimed indices are mere places in a
    // contract, and old ones would make its quests look taken.
    status->ClearActiveContractData();
    // Keeps the index of the contract just claimed for the message, while the status already
    // points to the next: 4 is reported, 5 is saved.
    int index = status->activeContractIndex++;
    QelAnalytics::Log(
        GameEvent("contract_completed", {{"contract_num", contract->ContractNum()}, {"context", "Contract"}}));
    ActivateNextContract();
    Tell(RewardTakenMessage::Contract(center.CenterType(), index));
}
