/*
 * Shows a pass as a ladder of rewards with progress bars and a running count of points. The panel
 * follows the ladder's points: each change refills the bars and builds new contexts for the reward
 * tiles, while the number climbs on a timer. A tile derives its look from the ladder's claim
 * state, and claims through the ladder when its button is pressed.
 */
#include "store_screens/battle_pass_panel.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "economy/reward_items.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "progression/skinable_battle_pass.h"
#include "ui/progress_bars.h"
#include "ui/skin_switcher.h"

using Utilities::BattlePassController;

std::vector<BattlePassRewardPanelContext> BattlePassRewardPanelContext::AllOf(const Ref<BattlePassController>& ladder) {
    std::vector<BattlePassRewardPanelContext> all;
    for (const auto& entry : ladder->Progression()) all.push_back({ladder, entry});
    return all;
}

BattlePassRewardPanelContext::Skin BattlePassRewardPanelContext::CurrentSkin() const {
    // Asked first, so a claimed reward is shown as claimed whatever CanClaim says.
    if (controller->IsClaimed(*entry)) return Claimed;
    return controller->CanClaim(*entry) ? Ready : OutOfReach;
}

BattlePassStep::BattlePassStep(const BattlePassController& ladder, int index) {
    const auto& steps = ladder.Progression();
    // A step is measured from the one before it. With steps at 100 and 250 and 160 points, the
    // second has gained 60 of 150, a progress of 0.4. The index must be that of an existing step.
    int from = index > 0 ? steps[index - 1]->points : 0;
    gained = ladder.Points().Value() - from;
    wanted = steps[index]->points - from;
    isReached = gained >= wanted;
}

// Steps not yet begun have a negative gain and passed ones more than they want, hence the clamp.
// Two steps at equal points would want 0, hence the divisor of at least 1.
float BattlePassStep::Progress() const { return std::clamp(float(gained) / float(std::max(wanted, 1)), 0.f, 1.f); }

// ---- a reward

void BattlePassRewardPanel::OnShow(const BattlePassRewardPanelContext& shown) {
    context = shown;
    points->text = std::to_string(context.entry->points);
    amount->text = context.entry->reward.amount.DisplayedValue();
    // A lone item needs no number, so the whole parent of the label is switched off.
    amount->Owner().Parent()->SetActive(amount->text != "1");
    untilPurge += claimButton->OnClick().Subscribe([this] { Claim(); });
    Refresh();
}

void BattlePassRewardPanel::OnHide(TransitionMode) {
    itemPanel->Hide();
    itemOpenedPanel->Hide();
    context = {};
}

static bool HoldsPassPoints(const Ref<Utilities::IItem>& item) {
    Ref<IContainerItem> container = As<IContainerItem>(item);
    return container && std::ranges::any_of(container->Rewards(), [](const Utilities::ItemInstanceData& reward) {
               return bool(As<SkinablePassPointsItemController>(reward.item));
           });
}

void BattlePassRewardPanel::Claim() {
    BattlePassRewardPanelContext claimed = context;  // what it gives may fill this tile anew
    if (!claimed.controller->CanClaim(*claimed.entry)) return;
    claimed.controller->Claim(*claimed.entry);
    if (HoldsPassPoints(claimed.entry->reward.item) && Game::GameInstanceController->BattlePass()->IsActive())
        skinableBattlePassEffect.Show();
    // The claim may have hidden this tile, and OnHide empties the context that Refresh reads.
    if (IsShowing()) Refresh();
}

void BattlePassRewardPanel::Refresh() {
    auto skin = context.CurrentSkin();
    skinSwitcher->ActivateSkin(skin);
    claimButton->Owner().SetActive(skin == BattlePassRewardPanelContext::Ready);
    const Ref<Utilities::IItem>& item = context.entry->reward.item;
    // The opened look needs both a claimed reward and an item that has such an icon; the panel not
    // in use is hidden.
    bool isOpened = skin == BattlePassRewardPanelContext::Claimed && As<IOpenedIconItem>(item);
    (isOpened ? itemPanel : itemOpenedPanel)->Hide();
    (isOpened ? itemOpenedPanel : itemPanel)->Show(item);
}

// ---- the ladder

void BattlePassPanel::OnShow(const Ref<BattlePassController>& ladder) {
    // A count left from an earlier ladder would go on changing the number.
    counting.End();
    ShowPoints(ladder->Points().Value());
    untilPurge += ladder->Points().Subscribe([this, ladder] {
        // The scene may hold more or fewer bars than the ladder has steps.
        size_t steps = std::min(ladder->Progression().size(), progressBars.size());
        for (size_t i = 0; i < steps; i++) progressBars[i]->SetValue(BattlePassStep(*ladder, int(i)).Progress());
        rewardsLayout->Show(BattlePassRewardPanelContext::AllOf(ladder));
    });
    // Without the present value, which the number already shows; the subscription above does take
    // it, to fill the bars and tiles.
    untilPurge += ladder->Points().Skip(1).Subscribe([this](int value) { CountTo(value); });
}

void BattlePassPanel::OnHide(TransitionMode) {
    rewardsLayout->Hide();
    for (const Weak<ProgressBar>& bar : progressBars) bar->RemoveProgress();
    counting.End();
}

// One by one, as soon as the first have flown here.
void BattlePassPanel::CountTo(int value) {
    // Set even while a count is running: its timer reads this target, so further points prolong it
    // and no second timer is needed. A value that isn't higher is shown at once.
    pointsToShow = value;
    if (value <= currentPoints) {
        counting.End();
        return ShowPoints(value);
    }
    if (counting) return;
    // Waits a second, then adds a point about every 0.05 seconds: from 100 to 140 takes some three
    // seconds in all.
    counting = Every(0.05, [this, begins = Loop::FrameTime() + 1] {
        if (Loop::FrameTime() < begins) return;
        ShowPoints(currentPoints + 1);
        if (currentPoints >= pointsToShow) counting.End();
    });
}

void BattlePassPanel::ShowPoints(int value) {
    currentPoints = value;
    points->text = std::to_string(value);
}
