#include "screens/interstitial_panel.h"

#include "engine/canvas/label.h"
#include "screens/quest_panel.h"
#include "ui/progress_bars.h"

void InterstitialPanel::OnShow(const Ref<InterstitialController>& source) {
    progressBar->SetProgressSource(Weak<IProgress>(source.Get()));
    bool isGems = source->Reward() && source->Reward()->RewardType() == ERewardType::Gems;
    reward->Owner().SetActive(bool(source->Reward()));
    if (source->Reward()) reward->Show(isGems ? Currency::Gems : Currency::Cash, source->Reward()->Amount());
    untilPurge += source->State().Subscribe([this, isGems](EInterstitialState state) {
        bool isWatched = state == EInterstitialState::Watched;
        text->text = (isWatched ? thanks : soon).Localize();
        if (isWatched) (isGems ? gemsEffect : cashEffect).Show();
    });
}

void InterstitialPanel::OnHide(TransitionMode) { progressBar->RemoveProgress(); }
