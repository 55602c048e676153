/*
 * Shows the calendar of daily rewards and, beside it, the reward of today or the next one.
 * DailyRewardsController holds the progress; the screen turns it into one DailyRewardData per day,
 * and DailyRewardPanel draws from that alone. Showing and claiming both run ShowDays and
 * ShowToday, so the two parts agree.
 */
#include "screens/daily_rewards_screen.h"

#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "ui/layout_elements.h"

void DailyRewardPanel::OnShow(const DailyRewardData& data) {
    const RewardsViewData& view = *data.viewData;
    const DailyRewardLook& look = view.rewards.at(data.info.rewardType);
    // The last day never counts as a seventh: in a calendar of 28 days, 7, 14 and 21 do, while 28
    // gets the final look.
    bool isSeventh = data.day % 7 == 0 && !data.isFinal, isClaimed = data.state == DailyRewardState::Claimed;
    bool isToday = data.state == DailyRewardState::ReadyToClaim;
    // The first match wins, so a claimed seventh or final day keeps its special background and
    // only its picture turns gray.
    background->color = isToday        ? view.todayBg
                        : data.isFinal ? view.finalDayBg
                        : isSeventh    ? view.seventhDayBg
                        : isClaimed    ? view.claimedBg
                                       : view.regularBg;
    picture->sprite = look.picture;
    plate->color = look.plate;
    filter->mode = isClaimed ? EffectMode::Grayscale : EffectMode::None;
    dayText->text = fmt::format("{}", data.day);
    dayText->color = isSeventh ? view.textEpicColor : view.defaultDayTextColor;
    // Only gems show their amount; any other reward reads 1.
    amountText->text = isClaimed ? "" : fmt::format("{}", data.info.IsGems() ? data.info.amount : 1);
    claimedMark->SetActive(isClaimed);
    frame->SetActive(isToday);
}

void DailyRewardsScreen::OnShow(const UiContext&, TransitionMode) {
    untilPurge += claimButton->OnClick().Subscribe([this] { TryClaim(); });
    untilPurge += hideButton->OnClick().Subscribe([this] { Hide(); });
    gems->Show();
    ShowDays();
    ShowToday();
}

void DailyRewardsScreen::OnBackButton() {
    // While a reward is ready, going back claims it and leaves the screen open; the next press
    // hides it.
    if (Game::DailyRewardsController->Status() == DailyRewardStatus::ReadyForClaim) TryClaim();
    else Hide();
}

void DailyRewardsScreen::TryClaim() {
    // Asked before Claim, because afterwards the next reward is that of another day. There is no
    // check of the status here: the button shows only when a reward is ready, and OnBackButton
    // asks first.
    if (Game::DailyRewardsController->NextRewardInfo().IsGems()) gemsEffect.Show();
    Game::DailyRewardsController->Claim();
    ShowDays();
    ShowToday();
}

void DailyRewardsScreen::ShowDays() {
    const DailyRewardsController& rewards = *Game::DailyRewardsController;
    int count = int(rewards.Settings().days.size()), next = rewards.NextClaimIndex();
    bool isReady = rewards.Status() == DailyRewardStatus::ReadyForClaim;
    // Right after the last day all are claimed; they are new when the first can be taken again.
    int claimed = isReady ? next : rewards.LastClaimedIndex() + 1;
    const std::vector<Weak<UIElement>>& panels = days->Build(count);
    for (int i = 0; i < count; i++) {
        DailyRewardState state = i < claimed            ? DailyRewardState::Claimed
                                 : isReady && i == next ? DailyRewardState::ReadyToClaim
                                                        : DailyRewardState::NotAvailable;
        // Indices count from 0 but days from 1, so the last index gives the final day.
        panels[i]->Show(DailyRewardData{viewData, rewards.InfoOf(i), i + 1, i + 1 == count, state});
    }
}

// The gift of today, or the one that comes next.
void DailyRewardsScreen::ShowToday() {
    const DailyRewardsController& rewards = *Game::DailyRewardsController;
    bool isReady = rewards.Status() == DailyRewardStatus::ReadyForClaim;
    const DailyRewardInfo& info = rewards.NextRewardInfo();
    const DailyRewardLook& look = viewData->rewards.at(info.rewardType);
    dayText->text = day.Localize({{"[amount]", fmt::format("{}", rewards.NextClaimIndex() + 1)},
                                  {"[limit]", fmt::format("{}", rewards.Settings().days.size())}});
    picture->sprite = look.picture;
    plate->color = info.IsGems() ? viewData->gemsPlate : look.plate;
    titleText->text = look.title.Localize({{"[amount]", fmt::format("{}", info.amount)}});
    descriptionText->text = look.description.Localize();
    // One of the two buttons shows: claim while a reward is ready, hide otherwise.
    claimButton->Owner().SetActive(isReady);
    hideButton->Owner().SetActive(!isReady);

    timeText->text = today.Localize();
    // Past this point a wait is running, and the countdown takes the place of the word for today.
    if (isReady) return;
    auto showTime = [this, timer = rewards.Timer()] {
        timeText->text =
            later.Localize({{"[timeLeft]", CommonLocalizationKeys::TwoSectionsTime(timer->TimeLeft(), false, true)}});
    };
    // Called once by hand so that the text does not depend on when the first tick comes.
    showTime();
    untilPurge += Every(1, showTime);
}
