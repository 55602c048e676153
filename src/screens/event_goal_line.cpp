/*
 * Keeps the line of an event's next reward up to date while it is shown: the goal, the progress
 * toward it, and one piece of advice. OnShow finds the event of the current center and subscribes
 * to what can change the line; those changes all end in Fill, which chooses the advice anew and
 * redraws everything. The advice comes from private copies of the quests in the event's settings,
 * which live from WatchAdvice until OnHide.
 */
#include "screens/event_goal_line.h"

#include <algorithm>

#include "app/game.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/content/shared_part.h"
#include "engine/controls/button.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "modules/facilities_module.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "ui/progress_bars.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

using Quests::QuestState;

void EventGoalLine::OnShow(const UiContext&, TransitionMode) {
    event = EventHelper::GetEventController(Game::CurrentCenter->CenterType());
    // Without an event nothing is subscribed, so the handlers below use event without a check.
    if (!event) return Hide();
    untilPurge += roadButton->OnClick().Subscribe(
        [this] { UiManager::Instance()->ShowUiElement(::UiElementType::Event1, event->EventCenterType()); });
    untilPurge += claimButton->OnClick().Subscribe([this] { Claim(); });
    // shown needs no check here: Fill keeps this button active only while there is advice and no
    // reward waits.
    untilPurge += adviceButton->OnClick().Subscribe([this] { shown->FocusOnObjectives(); });
    // Fill reads the copies, so they must exist before the subscriptions below can call it.
    WatchAdvice();
    untilPurge += Game::MessageBroker.Receive<RewardWasClaimed>().Subscribe([this] { Fill(); });
    untilPurge += Game::CurrentCenter->Cured().Subscribe([this] { Fill(); });
}

void EventGoalLine::OnHide(TransitionMode) {
    advice.clear();
    shown = nullptr;
}

void EventGoalLine::WatchAdvice() {
    advice.clear();
    // Watch runs on a copy, so the quest in the shared settings is not the one that follows the
    // game.
    for (const Ref<Quest>& one : event->Settings().advice) advice.emplace_back(CopyPart(*one))->Watch();
    MessageBroker& game = Game::MessageBroker;  // after each of them has counted
    untilPurge += game.Receive<ModuleConstructingMessage>().Subscribe([this] { Fill(); });
    untilPurge += game.Receive<ModuleBuiltMessage>().Subscribe([this] { Fill(); });
    untilPurge += game.Receive<FacilityUpgradeMessage>().Subscribe([this] { Fill(); });
}

void EventGoalLine::Claim() {
    // The next line uses NextGoal() unchecked and relies on this test, for at the end of the road
    // it gives null.
    if (!event->IsRewardAvailable()) return;
    // The type is read before the claim, after which NextGoal() may be a different goal.
    if (event->NextGoal()->reward.TypeIn(*event) == EventRewardType::Gems) gemsEffect.Show();
    event->ClaimNextReward(false);
}

// The next one, or among the next ones what patients lack most.
Ref<Quest> EventGoalLine::BestAdvice() const {
    constexpr size_t next = 10;
    std::vector<Ref<Quest>> open;
    // Takes at most the first ten quests in the order of the settings, leaving out those not
    // active or already under way.
    for (const Ref<Quest>& one : advice)
        if (open.size() < next && one->State().Value() == QuestState::Active && !one->IsUnderWay()) open.push_back(one);
    if (open.empty()) return nullptr;

    constexpr float enough = 0.5f;
    const PatientsCommunity& patients = *Game::CurrentCenter->Sectors().front()->PatientsCommunity();
    NeedRates rates = patients.AverageNeedRates();
    auto worst = std::ranges::min_element(rates);
    // With no patients the averages tell nothing, and a worst rate of exactly 0.5 is still enough;
    // both cases give the first open quest.
    if (patients.Patients().empty() || *worst >= enough) return open.front();
    // needStats must keep the order of the rates. With rates 0.8, 0.3, 0.6 the worst is at index
    // 1, so needStats[1] is the need, and the first open quest that serves it wins; if none does,
    // the first open one is taken.
    Stat need = needStats[worst - rates.begin()];
    auto best = std::ranges::find_if(open, [need](const Ref<Quest>& one) { return one->Serves(need); });
    return best != open.end() ? *best : open.front();
}

void EventGoalLine::Fill() {
    const EventGoal* goal = event->NextGoal();
    bool isReached = event->IsRewardAvailable();
    shown = BestAdvice();
    claimButton->Owner().SetActive(isReached);
    // A waiting reward comes before advice, so the two buttons are never active together.
    adviceButton->Owner().SetActive(!isReached && shown);
    adviceText->text = isReached ? claim.Localize()
                       : shown   ? tip.Localize({{"[Thing]", shown->Description()}})
                                 : nothingToDo.Localize();
    // No goal means that the road is done: the bar is then full and there is no amount.
    if (goal) return ShowReward(*goal);
    goalText->text = roadIsDone.Localize();
    progressBar->SetValue(1);
    amountText->text.clear();
}

void EventGoalLine::ShowReward(const EventGoal& goal) {
    int cured = Game::CurrentCenter->Cured().Value();
    // For a goal of 50 with 30 cured, the line says 20 are missing and the bar stands at 0.6. With
    // 65 cured it names the goal's 50 as reached, and the bar is held at 1.
    const LocalizableText& line = cured < goal.cured ? missing : reached;
    goalText->text = line.Localize({{"[amount]", Grouped(cured < goal.cured ? goal.cured - cured : goal.cured)}});
    progressBar->SetValue(std::min(float(cured) / float(goal.cured), 1.f));
    EventRewardType type = goal.reward.TypeIn(*event);
    // Each type a road can give needs an entry in pictures, as at() throws for a missing one.
    picture.LoadImmediate(pictures.at(type));
    int amount = type == EventRewardType::Gems     ? goal.reward.gems
                 : type == EventRewardType::Shards ? goal.reward.shards
                                                   : 0;
    amountText->text = amount > 0 ? std::to_string(amount) : "";
}
