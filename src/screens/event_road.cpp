/*
 * Shows an event's rewards as a row of panels along a bar, and the popup that closes the event.
 * The roadmap makes one panel for each goal in the goals' order, so one index serves a goal, its
 * panel and the last claimed reward. A click on its button just asks the event to claim; the
 * panels change when RewardWasClaimed arrives or the cure count moves. UpdateInfo reads both the
 * event and the panels, so both must be in place before it runs.
 */
#include "screens/event_road.h"

#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "collection/skins.h"
#include "economy/money.h"
#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/tween/tween.h"
#include "store_screens/card_panel.h"
#include "store_screens/chest_picture.h"
#include "ui/progress_bars.h"
#include "ui/skin_switcher.h"
#include "world/center_controller.h"

// ---- a stop

void Event_1RewardPanel::Show(const EventGoal& goal, const Ref<Card>& cardOfEvent) {
    // The parts present in the panel choose what is shown: a chest goes before a skin picture, and
    // with neither the reward is a number, of shards for that type and otherwise of gems.
    const EventReward& reward = goal.reward;
    curedValueText->text = Grouped(goal.cured);
    if (card) card->Show(CardShowContext{cardOfEvent, true});
    if (chest) chest->Show(reward.chestType);
    else if (skinPicture.image)
        skinPicture.LoadImmediate(
            ControllerOfGame<SkinsMechanicController>()->GetSkin(reward.skinId)->Config().picture);
    else
        rewardValueText->text =
            std::to_string(reward.rewardType == EventRewardType::Shards ? reward.shards : reward.gems);
}

void Event_1RewardPanel::SetRewardStatus(RewardStatus status) {
    unavailableState->SetActive(status == RewardStatus::Unavailable);
    availableState->SetActive(status == RewardStatus::Available);
    claimedState->SetActive(status == RewardStatus::Claimed);
    filter->mode = status == RewardStatus::Claimed ? EffectMode::Grayscale : EffectMode::None;
}

// Switched off first, so that the effect starts again even if the last claim left it on.
void Event_1RewardPanel::FireClaimedEffect() {
    claimedEffect->SetActive(false);
    claimedEffect->SetActive(true);
}

// ---- the road

void Event_1Roadmap::OnShow(const EventScreenData& shown) {
    event = shown.eventController;
    MakePanels(shown.card);
    untilPurge += claimButton->OnClick().Subscribe([this] { event->ClaimNextReward(false); });
    untilPurge += Game::MessageBroker.Receive<RewardWasClaimed>().Subscribe([this] { Celebrate(); });
    if (Weak<CenterController> center = event->EventCenter())
        untilPurge += center->Cured().Subscribe([this] { UpdateInfo(); });
    else UpdateInfo();
    // Comes after MakePanels, which sets the content width that the position is worked out from.
    rewardPanelsScrollRect->SetNormalizedPosition({LastClaimedPosition(), 0});
}

void Event_1Roadmap::MakePanels(const Ref<Card>& cardOfEvent) {
    for (const Weak<Event_1RewardPanel>& last : std::exchange(rewardPanels, {})) Destroy(last->Owner());
    const std::vector<EventGoal>& goals = event->Settings().goals;
    for (const EventGoal& goal : goals) {
        rewardPanels.push_back(rewards.at(goal.reward.TypeIn(*event)).Make({.parent = &*rewardPanelsRoot}));
        rewardPanels.back()->Show(goal, cardOfEvent);
        if (curedColor) rewardPanels.back()->curedValueText->color = *curedColor;
        if (waitingColor) rewardPanels.back()->unavailableState->Get<Image>()->color = *waitingColor;
    }
    // With panels 200 wide, gaps of 20 and three goals, the content is 660 wide and the bar 660 -
    // 20 - 100 = 540, which is the middle of the third panel: 2 * 220 + 100.
    float step = rewardPanelWidth + rewardPanelsSpacing, length = step * float(goals.size());
    Rect::Of(progressBar->Owner())->sizeDelta.x = length - rewardPanelsSpacing - rewardPanelWidth / 2;
    rewardPanelsScrollRect->content->sizeDelta.x = length;
}

// The left edge of the last claimed panel as a share of what doesn't fit the view. With steps of
// 220, content of 2200 and a view of 1000, index 3 gives 660 / 1200 = 0.55 and index 6 is cut to
// 1. Nothing claimed, or nothing hidden, gives 0.
float Event_1Roadmap::LastClaimedPosition() const {
    float hidden = rewardPanelsScrollRect->content->Size().x - Rect::Of(rewardPanelsScrollRect->Owner())->Size().x;
    float left = (rewardPanelWidth + rewardPanelsSpacing) * float(std::max(event->LastClaimedRewardIndex(), 0));
    return hidden > 0 ? std::min(left / hidden, 1.f) : 0;
}

void Event_1Roadmap::Celebrate() {
    UpdateInfo();
    int last = event->LastClaimedRewardIndex();
    if (last < 0) return;
    rewardPanels[size_t(last)]->FireClaimedEffect();
    ScrollView& view = *rewardPanelsScrollRect;  // the next one may be out of sight
    TweenTo<float>(
        view, [&view] { return view.NormalizedPosition().x; },
        [&view](float x) {
            view.SetNormalizedPosition({x, 0});
        },
        LastClaimedPosition(), 0.3f)
        ->Play();
}

void Event_1Roadmap::UpdateInfo() {
    const std::vector<EventGoal>& goals = event->Settings().goals;
    int cured = event->EventCenter() ? event->EventCenter()->Cured().Value() : 0;
    currentCuredText->text = Grouped(cured);
    claimButton->SetInteractable(event->IsRewardAvailable());
    progressBar->SetValue(Progress(goals, cured));
    // Claimed is tested before the count, so a claimed stop stays claimed even when there is no
    // center and cured is 0.
    for (size_t i = 0; i < goals.size(); i++)
        rewardPanels[i]->SetRewardStatus(int(i) <= event->LastClaimedRewardIndex() ? RewardStatus::Claimed
                                         : goals[i].cured <= cured                 ? RewardStatus::Available
                                                                                   : RewardStatus::Unavailable);
}

// Goals of 10, 50 and 100 make 1 + 2 + 2 = 5 halves. With 30 cured the first stop gives 1 and the
// way to the second 2 * 20 / 40 = 1, so the bar stands at 2 / 5 = 0.4. Past the last goal it is 1.
// Goals are expected in rising order.
float Event_1Roadmap::Progress(const std::vector<EventGoal>& goals, int cured) {
    float halves = 0;  // of a panel and its gap; the first stop is one from the beginning, each other two more
    int from = 0;
    for (const EventGoal& goal : goals) {
        float length = &goal == &goals.front() ? 1 : 2;
        if (cured < goal.cured) {
            halves += length * float(cured - from) / float(goal.cured - from);
            break;
        }
        halves += length;
        from = goal.cured;
    }
    return goals.empty() ? 0 : halves / float(2 * goals.size() - 1);
}

// ---- the end

void Event_1ClaimPopup::ShowSelf(const EventScreenData& shown) {
    bool isFirst = shown.eventCenterType == CenterType::Event1;
    chief->Owner().SetActive(isFirst);
    rick->Owner().SetActive(!isFirst);
    (isFirst ? chief : rick)->TransitToPose(isFirst ? pose : rickPose, true);
    event = shown.eventController;
    // With no loot the line keeps the text it has.
    if (int gems = event->Loot())
        line->text = (isFirst ? loot : rickLoot).Localize({{"[amount]", std::to_string(gems)}});
    // The local subscription is made before OnUserCompletedEvent, so that a gems message sent
    // during that call plays the effect. Hide comes last, since HideSelf then reports that the
    // last screen was left.
    untilPurge += continueButton->OnClick().Subscribe([this] {
        Subscription loot = App::MessageBroker.Receive<GemsBalanceMessage>().Subscribe([this] { paid.Show(); });
        event->OnUserCompletedEvent();
        Hide();
    });
    // StartWith runs the handler once at the start, so the button is right before any claim.
    untilPurge += Game::MessageBroker.Receive<RewardWasClaimed>().StartWith({}).Subscribe(
        [this] { claimButton->Owner().SetActive(event->IsRewardAvailable()); });
}

void Event_1ClaimPopup::HideSelf(TransitionMode) {
    if (event) event->OnUserLeftLastScreen();
}
