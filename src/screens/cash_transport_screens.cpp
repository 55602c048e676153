/*
 * Shows the cash that workers carry from the previous center to the current one. An effect over
 * the headquarters names what has arrived, the module panel draws one small panel per cart, and a
 * screen picks the worker for a free cart. The trips themselves live in CashTransportMechanic; the
 * classes here read them anew whenever they redraw. A cart's send button swaps the headquarters
 * screen for the choosing screen, which keeps a proposal until it is sent or dropped and then
 * brings the headquarters back. The module panel and the choosing screen need a current center
 * that has a previous one.
 */
#include "screens/cash_transport_screens.h"

#include "agents/outbreak.h"
#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/localization/common_localization_keys.h"
#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "store_screens/card_panel.h"
#include "ui/audio.h"
#include "ui/effects_manager.h"
#include "ui/layout_elements.h"
#include "ui/progress_bars.h"
#include "ui/timer_text.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

namespace {

// Takes the first headquarters module of the current center. Both must exist, and the cast is
// unchecked, so that module has to be a FacilitiesModuleController.
FacilitiesModuleController& Headquarters() {
    return static_cast<FacilitiesModuleController&>(*Game::CurrentCenter->GetModules(ModuleType::Headquarters).front());
}

std::string TitleOf(const Weak<CenterController>& center) { return center->Settings().title.Localize(); }

}  // namespace

// ---- the sign

void CashArrivedIndicator::OnPlay(const UiContext& context) {
    int cash = 0;
    // The number comes from HeadquartersIndicator::Look, which hands it to Show as the last
    // argument.
    context.Get(cash);
    amount->text = Grouped(cash);
}

void HeadquartersIndicator::OnEnable() {
    // Arrivals are found by asking once a second, not through a message, so the effect can lag
    // behind an arrival by about that long.
    looking = Every(1, [this] { Look(); });
}
void HeadquartersIndicator::OnDisable() {
    looking.End();
    // Back to zero, so that the first Look after enabling sees waiting cash as a change and shows
    // the effect again.
    shownAmount = 0;
    if (shown) shown->Stop();
}

void HeadquartersIndicator::Look() {
    Ref<CashTransportMechanic> mechanic = ControllerOfGame<CashTransportMechanic>();
    int waiting = mechanic && Game::CurrentCenter ? mechanic->RewardIn(Game::CurrentCenter->CenterType()) : 0;
    // Stores the new amount and compares the old one in a single step. From 0 to 500 the effect
    // appears, from 500 to 800 it is replaced, from 800 to 0 it only stops, and an equal amount
    // leaves it alone.
    if (std::exchange(shownAmount, waiting) == waiting) return;
    // The effect writes its text only in OnPlay, so another amount needs a new effect.
    if (shown) shown->Stop();
    if (waiting > 0) shown = EffectsManager::Instance()->Show(effect, Owner(), waiting);
}

// ---- the carts

void TransportationMiniPanel::OnShow(const int& index) {
    Ref<CashTransportationData> data = ControllerOfGame<CashTransportMechanic>()->TransportationAt(index);
    // The same index names the cart and its facility, so both lists have to keep the same order.
    bool isBuilt = Headquarters().Facilities().at(index)->IsBuilt();
    // One of the three shows: a trip if there is data, otherwise the send button on a built cart
    // or the notice on one that is not built.
    sendButton->Owner().SetActive(isBuilt && !data);
    notAvailable->SetActive(!isBuilt && !data);
    trip->SetActive(bool(data));
    untilPurge += sendButton->OnClick().Subscribe([index] {
        UiManager::Instance()->HideUiElement(UiElementType::HeadquartersScreen);
        UiCommand::FromType(::UiElementType::CashTransportationScreen, index)->IgnorePreparing()->EnqueueCommand();
    });
    if (!data) return;
    worker->Show(CardShowContext{Game::Cards->GetCard(data->agentInCharge), true});
    cashText->text = Grouped(data->cashAmount);
    arrivedMark->SetActive(data->awaitingForClaim);
    timerText->Owner().SetActive(!data->awaitingForClaim);
    progressBar->Owner().SetActive(!data->awaitingForClaim);
    // A cart that has arrived has its timer and bar switched off above, so there is nothing to
    // feed them with.
    if (data->awaitingForClaim) return;
    timerText->Show(data->timer);
    progressBar->SetProgressSource(Weak<IProgress>(data->timer.Get()));
}

void TransportationMiniPanel::OnHide(TransitionMode) {
    timerText->Hide();
    progressBar->RemoveProgress();
}

void TransportationModulePanel::OnShow(const UiContext&, TransitionMode) {
    untilPurge += claimButton->OnClick().Subscribe([this] {
        // The effect starts while the claimed amount still stands in the panel; ShowAll then reads
        // the amounts again and redraws the carts.
        claimed.Show();
        Audio::Instance()->PlaySound(SoundType::Income);
        ControllerOfGame<CashTransportMechanic>()->ClaimAllTransportation();
        ShowAll();
    });
    untilPurge += Game::MessageBroker.Receive<CashTransportationCompletedMessage>().Subscribe([this] { ShowAll(); });
    // An upgrade can turn a cart that was not built into a free one.
    untilPurge += Game::MessageBroker.Receive<FacilityUpgradeMessage>().Subscribe([this] { ShowAll(); });
    availableText->text = availableLabel.Localize({{"[center]", TitleOf(Game::CurrentCenter->Previous())}});
    ShowAll();
}

void TransportationModulePanel::ShowAll() {
    const CashTransportMechanic& mechanic = *ControllerOfGame<CashTransportMechanic>();
    bool isMoreComing = false;
    for (int i = 0; i < int(miniPanels.size()); i++) {
        miniPanels[i]->Show(i);
        Ref<CashTransportationData> data = mechanic.TransportationAt(i);
        // True once a single cart is still travelling; carts that wait to be claimed do not count.
        isMoreComing = isMoreComing || (data && !data->awaitingForClaim);
    }
    int arrived = mechanic.RewardIn(Game::CurrentCenter->CenterType());
    availableCash->text = Grouped(mechanic.CashTotalInPreviousCenter());
    claimButton->SetInteractable(arrived > 0);
    claimText->Owner().Parent()->SetActive(arrived > 0);
    claimText->text = Grouped(arrived);
    CenterController& before = *Game::CurrentCenter->Previous();
    // The offline controller is asked only if the previous center was ever loaded. The threshold
    // of 0.1 hours is six minutes, so smaller remainders are not announced.
    bool owesMore = before.EverLoaded() && before.OfflineController()->EarningHours(App::Time()) > 0.1f;
    // Arrived cash comes first, with a word about the road only if another cart is travelling.
    // With nothing arrived, the hint depends on whether the previous center still owes earnings.
    hintText->text = arrived > 0 ? (isMoreComing ? onTheRoad.Localize() : "")
                     : owesMore  ? moreWaits.Localize({{"[center]", TitleOf(Game::CurrentCenter->Previous())}})
                                 : nothing.Localize();
}

void TransportationModulePanel::OnHide(TransitionMode) {
    for (const Weak<UIElement>& panel : miniPanels) panel->Hide();
}

// ---- who goes

void CashTransportationScreen::OnShow(const int& index) {
    facilityIndex = index;
    // Opens with nobody chosen; the index is kept for OnChildClick, which needs it to work out a
    // proposal.
    proposal = {};
    const CashTransportMechanic& mechanic = *ControllerOfGame<CashTransportMechanic>();
    const CashTransportSettings& settings = mechanic.Settings();
    std::string previous = TitleOf(Game::CurrentCenter->Previous());
    wayText->text = way.Localize({{"[from]", previous}, {"[center]", TitleOf(Game::CurrentCenter)}});
    fromText->text = from.Localize({{"[center]", previous}});
    availableCash->text = Grouped(mechanic.CashTotalInPreviousCenter());
    perLevelText->text = perLevel.Localize({{"[amount]", Grouped(settings.cashWithdrawalPerLevel)}});
    // The duration belongs to the current tier of the cart's facility, so it is the same whoever
    // goes.
    double seconds = Headquarters().Facilities().at(index)->CurrentTierInfo().time;
    operationTime->text = CommonLocalizationKeys::TwoSectionsTime(Seconds(seconds), false, true);
    // Text number i belongs to the rarity i steps above Common, which relies on the rarities
    // having consecutive values.
    for (size_t i = 0; i < ratioTexts.size(); i++)
        ratioTexts[i]->text = fmt::format("{}:1", settings.GetRatio(Rarity(int(Rarity::Common) + int(i))));

    ShowWorkers();
    if (auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>())  // it calls them away
        untilPurge += outbreaks->OutbreakActive().Subscribe([this] { ShowWorkers(); });
    untilPurge += sendButton->OnClick().Subscribe([this] { TrySend(); });
    untilPurge += closeButton->OnClick().Subscribe([this] { OnBackButton(); });
    // Comes after ShowWorkers, because it marks the chosen one among the panels built there.
    ShowChoice();
}

void CashTransportationScreen::ShowWorkers() {
    const CashTransportMechanic& mechanic = *ControllerOfGame<CashTransportMechanic>();
    std::vector<Ref<ISpecialWorkerCard>> workers = Game::Cards->GetSpecialWorkers();
    const auto& panels = agents->Build(int(workers.size()));
    for (size_t i = 0; i < workers.size(); i++) {
        panels[i]->Show(CardShowContext{workers[i], true, true});
        // Busy workers stay in the list but are dimmed; OnChildClick is what turns a tap on them
        // away.
        bool isFree = mechanic.Status(*workers[i]) == TransporterStatus::Available;
        panels[i]->Owner().Get<CanvasGroup>()->alpha = isFree ? 1 : busyAlpha;
    }
    agents->AdjustContentHeight();
    nobody->SetActive(workers.empty());
}

void CashTransportationScreen::OnChildClick(ChildButton& button) {
    Weak<CardPanel> panel = button.Owner().Get<CardPanel>();
    Ref<ISpecialWorkerCard> worker = panel ? As<ISpecialWorkerCard>(panel->Card()) : nullptr;
    // The status is asked again at the tap, since it may have changed after the panels were drawn.
    if (!worker || ControllerOfGame<CashTransportMechanic>()->Status(*worker) != TransporterStatus::Available) return;
    proposal = ControllerOfGame<CashTransportMechanic>()->GetTransportationInfo(worker, facilityIndex);
    ShowChoice();
}

void CashTransportationScreen::ShowChoice() {
    // A proposal without an agent means that nobody is chosen, and everything below follows from
    // that.
    const Ref<ISpecialWorkerCard>& worker = proposal.agentInCharge;
    assigned->SetActive(bool(worker));
    unassigned->SetActive(!worker);
    sendButton->SetInteractable(worker && proposal.cashToReceive > 0);
    std::string name = worker ? worker->Config().title.Localize() : "";
    sendText->text = (worker ? send : who).Localize({{"[name]", name}});
    // With nobody chosen all ratios are bright. A worker two rarities above Common leaves only
    // index 2 bright and the others at inactiveAlpha.
    for (size_t i = 0; i < ratios.size(); i++)
        ratios[i]->alpha = !worker || int(worker->Rarity()) - int(Rarity::Common) == int(i) ? 1 : inactiveAlpha;
    // Each worker panel needs a child called "Chosen", as the result of Find is used directly.
    for (const Weak<UIElement>& panel : agents->CurrentElements())
        panel->Owner().Find("Chosen")->SetActive(worker && static_cast<CardPanel&>(*panel).Card() == Ref<Card>(worker));
    if (!worker) return;
    chosen->Show(CardShowContext{worker, true});
    whoText->text = carries.Localize({{"[name]", name}});
    withdrawalText->text = Grouped(proposal.cashWithdrawal);
    resultText->text = Grouped(proposal.cashToReceive);
}

void CashTransportationScreen::TrySend() {
    // If the mechanic refuses, the screen stays open with the choice intact. The proposal must be
    // sent before OnBackButton, because hiding clears it.
    if (proposal.agentInCharge && ControllerOfGame<CashTransportMechanic>()->StartTransportation(proposal))
        OnBackButton();
}

void CashTransportationScreen::OnBackButton() {
    Hide();
    UiCommand::FromType(::UiElementType::HeadquartersScreen, Ref(&Headquarters()))->IgnorePreparing()->EnqueueCommand();
}

void CashTransportationScreen::OnHide(TransitionMode) {
    for (const Weak<UIElement>& panel : agents->CurrentElements()) panel->Hide();
    chosen->Hide();
    proposal = {};
}
