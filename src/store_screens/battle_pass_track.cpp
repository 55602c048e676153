/*
 * Draws both reward tracks of the pass. BattlePassTrackPanel listens to the points and hands fresh
 * contexts to the level numbers and reward layouts, while tiles, numbers and level marks follow
 * claims, premium and progress by subscriptions of their own. A claim goes from a tile's button to
 * its ladder's controller, and the tile redraws when the controller's ready amount changes.
 */
#include "store_screens/battle_pass_track.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "progression/skinable_battle_pass.h"
#include "ui/progress_bars.h"
#include "ui/skin_switcher.h"

static Utilities::SkinableBattlePassController& Pass() { return *Game::GameInstanceController->BattlePass(); }

// ---- rewards

void BattlePassTrackRewardPanel::OnShow(const BattlePassRewardPanelContext& shown) {
    context = shown;
    amount->text = context.entry->reward.amount.DisplayedValue();
    // The handler holds its own copy of the context, so a claim does not depend on the member,
    // which OnHide empties.
    untilPurge += claimButton->OnClick().Subscribe([claimed = context] { claimed.controller->Claim(*claimed.entry); });
    untilPurge += context.controller->ReadyToClaimAmount().Skip(1).Subscribe([this] {  // premium claims by itself
        // The amount belongs to the whole ladder, so a claim on one tile reaches the others too;
        // comparing skins spares the unchanged ones a redraw.
        if (context.CurrentSkin() != skin) Refresh();
    });
    Refresh();
}

void BattlePassTrackRewardPanel::OnHide(TransitionMode) {
    itemPanel->Hide();
    context = {};
}

void BattlePassTrackRewardPanel::Refresh() {
    skin = context.CurrentSkin();
    bool isReady = skin == BattlePassRewardPanelContext::Ready;
    skinSwitcher->ActivateSkin(skin);
    claimButton->Owner().SetActive(isReady);
    amount->Owner().SetActive(!isReady);
    itemPanel->Show(context.entry->reward.item);
}

void BattlePassTrackRewardVipPanel::OnShow(const BattlePassRewardPanelContext& shown) {
    // The base sets the context and the skin of the tile; the lock follows premium alone, whatever
    // the skin.
    BattlePassTrackRewardPanel::OnShow(shown);
    untilPurge += Pass().HasPremium().Subscribe([this](bool has) { lockGo->SetActive(!has); });
}

// ---- levels

void BattlePassTrackNumber::OnShow(const BattlePassTrackNumberContext& context) {
    number->text = std::to_string(context.number);
    if (!skinSwitcher) return;
    untilPurge += Pass().HasPremium().Subscribe([this, opened = context.opened](bool has) {
        skinSwitcher->ActivateSkin(!opened ? Closed : has ? OpenedWithPremium : Opened);
    });
}

void BattlePassTrackItem::OnShow(const UiContext&, TransitionMode) {
    untilPurge += Pass().OnProgressChanged().Subscribe([this] { Refresh(); });
    Refresh();
}

void BattlePassTrackItem::Refresh() { skin->ActivateSkin(Pass().Simple()->GetCurrentRewardIndex() == index); }

// ---- the tracks

void BattlePassTrackPanel::OnShow(const UiContext&, TransitionMode) {
    // Nothing else calls ShowLevels, so the first fill also comes from this subscription.
    untilPurge += Pass().Points().Subscribe([this] { ShowLevels(); });
    for (const auto& item : trackItems) item->Show();
}

void BattlePassTrackPanel::ShowLevels() {
    const Ref<Utilities::BattlePassController>& simple = Pass().Simple();
    // Stops at the shorter of steps and bars. `trackNumbers` needs an entry for each bar in use,
    // as `at` throws otherwise.
    for (int i = 0; i < int(std::min(simple->Progression().size(), progressBars.size())); i++) {
        BattlePassStep level(*simple, i);
        progressBars[i]->SetValue(level.Progress());
        trackNumbers.at(i)->Show(BattlePassTrackNumberContext{i + 1, level.isReached});
    }
    simpleRewardsLayout->Show(BattlePassRewardPanelContext::AllOf(simple));
    vipRewardsLayout->Show(BattlePassRewardPanelContext::AllOf(Pass().Vip()));
}

void BattlePassTrackPanel::OnHide(TransitionMode) {
    simpleRewardsLayout->Hide();
    vipRewardsLayout->Hide();
    for (const auto& number : trackNumbers) number->Hide();
    for (const auto& item : trackItems) item->Hide();
}
