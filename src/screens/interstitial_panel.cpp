/*
 * Announces an ad with a bar and its reward, then thanks and plays the effect of the currency once
 * the state says it was watched.
 */
#include "screens/interstitial_panel.h"

#include "engine/canvas/label.h"
#include "screens/quest_panel.h"
#include "ui/progress_bars.h"

void InterstitialPanel::OnShow(const Ref<InterstitialController>& source) {
    progressBar->SetProgressSource(Weak<IProgress>(source.Get()));
    // No reward counts as Unknown, which hides the reward and its effect. Any other type that
    // isn't gems is shown as cash.
    ERewardType type = source->Reward() ? source->Reward()->RewardType() : ERewardType::Unknown;
    bool isGems = type == ERewardType::Gems, isMoney = type != ERewardType::Unknown;
    reward->Owner().SetActive(isMoney);
    if (isMoney) reward->Show(isGems ? Currency::Gems : Currency::Cash, source->Reward()->Amount());
    untilPurge += source->State().Subscribe([this, isGems, isMoney](EInterstitialState state) {
        bool isWatched = state == EInterstitialState::Watched;
        text->text = (isWatched ? thanks : soon).Localize();
        if (isWatched && isMoney) (isGems ? gemsEffect : cashEffect).Show();
    });
}

void InterstitialPanel::OnHide(TransitionMode) { progressBar->RemoveProgress(); }
