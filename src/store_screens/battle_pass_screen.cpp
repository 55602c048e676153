/*
 * Fills the screen of the monthly pass and keeps it in step with the pass while it is open.
 * Subscriptions to the pass type, the premium state and the points redraw the parts they concern,
 * and the end of the pass closes the screen. The list is scrolled last, after the track has been
 * filled, since its position depends on the length of the content.
 */
#include "store_screens/battle_pass_screen.h"

#include <algorithm>

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "progression/skinable_battle_pass.h"
#include "ui/progress_bars.h"
#include "ui/skin_switcher.h"
#include "ui/timer_text.h"
#include "ui/ui_manager.h"

void BattlePassPointsElement::OnShow(const Ref<Utilities::BattlePassController>& ladder) {
    const Reactive<bool>& hasPremium = Game::GameInstanceController->BattlePass()->HasPremium();
    // Both subscriptions below use this, as the skin depends on premium and on the level. The
    // values add up: level index 9 is a tenth level, so with premium it gets 2 + 1 = 3.
    auto showSkin = [this, ladder, &hasPremium] {
        bool isTenth = (ladder->GetCurrentRewardIndex() + 1) % 10 == 0;
        skinSwitcher->ActivateSkin((isTenth ? TenthLevel : Plain) + (hasPremium.Value() ? Premium : Plain));
    };
    untilPurge += hasPremium.Subscribe(showSkin);
    untilPurge += ladder->Points().Subscribe([this, ladder, showSkin] {
        int index = ladder->GetCurrentRewardIndex();
        BattlePassStep step(*ladder, index);
        std::string number = std::to_string(index + 1);
        points->text = fmt::format("{}/{}", Grouped(step.gained), Grouped(step.wanted));
        progressionLevel->text = number;
        title->text = level.Localize({{"[amount]", number}});
        progressBar->SetValue(step.Progress());
        showSkin();
    });
}

// Where the list opens: at the first reward that waits, or else at the present level.
static int FirstToSee(const Utilities::BattlePassController& track) {
    const auto& levels = track.Progression();
    auto waits = [&](const Ref<Utilities::BattlePassRewardEntry>& level) { return track.CanClaim(*level); };
    auto first = std::ranges::find_if(levels, waits);
    return first == levels.end() ? track.GetCurrentRewardIndex() : int(first - levels.begin());
}

void BattlePassScreen::ShowSelf(const UiContext&, TransitionMode) {
    Utilities::SkinableBattlePassController& pass = *Game::GameInstanceController->BattlePass();
    untilPurge += pass.CurrentEventType().Subscribe([this](SkinableBattlePassType type) {
        if (type == SkinableBattlePassType::None) Hide();
    });
    // Without a running pass nothing below is filled; the subscription above is already in place
    // to hide the screen.
    if (!pass.IsActive()) return;
    untilPurge += pass.HasPremium().Subscribe([this](bool has) {
        skinSwitcher->ActivateSkin(has);
        offerButton->Owner().SetActive(!has);
    });
    untilPurge += offerButton->OnClick().Subscribe(
        [] { UiCommand::FromType(UiElementType::BattlePassOfferScreen)->Force()->EnqueueCommand(); });
    battlePassTrackPanel->Show();
    battlePassPointsElement->Show(pass.Simple());
    timer->Show(pass.Timer());

    list->content->RebuildLayout();  // it is as long as its levels from the next frame on only
    // The count is taken as 2 at least, so the divisor never falls below 1. With 31 levels the
    // first gives position 1, index 15 gives 0.5 and the last gives 0.
    float last = float(std::max<size_t>(pass.Simple()->Progression().size(), 2) - 1);
    list->SetNormalizedPosition({0, 1 - float(FirstToSee(*pass.Simple())) / last});
}

void BattlePassScreen::HideSelf(TransitionMode) {
    battlePassTrackPanel->Hide();
    battlePassPointsElement->Hide();
    timer->Hide();
}
