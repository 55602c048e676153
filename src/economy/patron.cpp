/*
 * Runs a sponsor who offers cash in a center from time to time. The controller moves between
 * cooldown and an open offer: a timer or a lesson step ends the cooldown, and a reward or a
 * rejection starts the next. SetState passes the change on to the scene behaviour, which moves the
 * man and his tap target. The amount is drawn in OnMakingDecision, which has to come before
 * OnReward, since OnReward pays the stored number.
 */
#include "economy/patron.h"

#include <cmath>

#include "agents/agent_behaviour.h"
#include "agents/hang_around.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/time/time_system.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "economy/income.h"
#include "economy/money.h"
#include "engine/base/random.h"
#include "engine/flow/task.h"
#include "progression/tutorial_helper.h"
#include "ui/audio.h"
#include "world/center_controller.h"

float PatronCenterSettings::CooldownTime() const {
    return Chance().Float(cooldownBase - cooldownDispersion, cooldownBase + cooldownDispersion);
}

// The square root lifts small centers most. With the default settings, a card factor of 1 and
// `random` at 0.5, a balance of 100 gives (100 + 150 * 10) * 1.25 = 2000, while 10000 gives 31250.
// The floor of 20 also keeps a negative balance out of the root.
int PatronCenterSettings::Cash(float hourlyBalance, float random) const {
    float balance = std::max(hourlyBalance, guaranteedIncome);
    float card = Game::Cards->GetCard<ValueCard>(CardId::SponsorSupport)->Factor();
    float amount = (balance + squareIncomeFactor * std::sqrt(balance)) * card;
    return ToInt(std::rint(std::lerp(minFactor, maxFactor, random) * amount));
}

const PatronCenterSettings& PatronMechanicSettings::Of(CenterType center) const {
    bool isEvent = CenterExtensions::IsEvent(center);
    const std::vector<PatronCenterSettings>& all = isEvent ? events : regular;
    // An unsigned difference: a center before the first of its group wraps to a huge number, so
    // the one size check catches both ends.
    size_t number = size_t(center) - size_t(isEvent ? CenterType::Event1 : CenterType::Center1);
    if (number >= all.size()) throw Error("PatronMechanic.json lacks the numbers of {}.", center);
    return all[number];
}

// ---- in the scene

Task<> PatronMechanicBehaviour::Appear() {
    notActiveMode->Prepare();
    activeMode->Prepare();
    Ref<Loading> loading = Content::Load(look);
    co_await loading->Wait();
    // Until this is set, Wait only records hasOffer and switches the tap target. The call after it
    // replays the last request, so a state set during loading is not lost.
    agent = AgentBehaviour::Appear(*loading->Result<Template>(), notActiveMode->Owner());
    Wait(hasOffer);
}

void PatronMechanicBehaviour::Wait(bool withOffer) {
    hasOffer = withOffer;
    clickObject->SetActive(withOffer);
    if (!agent) return;
    if (task) task->Cancel();
    agent->lastInteraction = nullptr;
    task = Make<HangAroundTask>(withOffer ? *activeMode : *notActiveMode, 999, 1000);
    task->Start(*agent);
}

void PatronMechanicBehaviour::Leave() {
    clickObject->SetActive(false);
    if (task) task->Cancel();
}

void PatronMechanicBehaviour::OnUpdate(float) {
    if (hasOffer && agent) clickObject->SetWorld({agent->Owner().World().position});
}

// ---- when

const PatronCenterSettings& PatronMechanicController::Numbers() const {
    return Entity().GetComponent<PatronMechanicSettings>()->Of(Game::CurrentCenter->CenterType());
}

Task<Weak<SceneObject>> PatronMechanicController::CustomWorldObjectInit() {
    co_return *Game::CurrentCenter->WorldObject()->Find("Sponsor");
}

void PatronMechanicController::Activate() {
    Scene().Appear().Forget();
    if (TutorialHelper::IsPatronUnlocked()) return SetCooldown();
    SetState(PromotionState::NotAvailable);
    unlocked = TutorialHelper::OnPatronUnlocked().Subscribe([this] { SetCooldown(); });
}

void PatronMechanicController::Deactivate() {
    unlocked.End();
    if (cooldownTimer) cooldownTimer->Cancel();
    // Written directly, since SetState would have the scene start a new waiting task and needs a
    // world object.
    state = PromotionState::NotAvailable;
    if (WorldObject()) Scene().Leave();
}

void PatronMechanicController::Disable() {
    Deactivate();
    MainController::Disable();
}

void PatronMechanicController::SetState(PromotionState to) {
    Scene().Wait(to == PromotionState::Available);
    state = to;
}

void PatronMechanicController::SetCooldown() {
    if (cooldownTimer) cooldownTimer->Cancel();
    SetState(PromotionState::Cooldown);
    cooldownTimer = Game::TimeSystem->AddTimer(
        double(Numbers().CooldownTime()), [this](ITimer&) { ForceSetAvailableState(); }, "cooldown");
}

void PatronMechanicController::ForceSetAvailableState() {
    // The timer and a lesson step both come here, so an offer already open must not ring again.
    if (state.Value() == PromotionState::Available) return;
    if (cooldownTimer) cooldownTimer->Cancel();
    if (Audio::Instance()) Audio::Instance()->PlaySound(SoundType::SponsorPhoneCall);
    SetState(PromotionState::Available);
}

// ---- how much

int PatronMechanicController::Cash(float random) const {
    return Numbers().Cash(Game::CurrentCenter->IncomeAndExpensesController()->EffectiveBalance().Value(), random);
}

void PatronMechanicController::OnMakingDecision() { reward = Cash(Chance().Float(0, 1)); }

void PatronMechanicController::OnReward() {
    // Paying moves the state to cooldown, so a second call for the same offer gives nothing.
    if (state.Value() != PromotionState::Available) return;
    OneAct claim;
    Audio::Instance()->PlaySound(SoundType::Income);
    Game::CurrentCenter->MoneyController()->AddMoney(float(reward));
    SetCooldown();
}
