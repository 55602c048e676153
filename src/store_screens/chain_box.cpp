/*
 * Draws one box of an offer chain: its rewards, look, lock and the button that suits its price.
 * OnShow stores the params that the later steps read, fills the parts and subscribes the taps.
 * Unlock opens a locked box afterwards without showing it anew. Purchases carry the offer and box
 * index they were made with, so they don't depend on what the view shows later.
 */
#include "store_screens/chain_box.h"

#include "economy/ad_action.h"
#include "economy/time_skips.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/task.h"
#include "screens/ads_button.h"
#include "screens/resource_buttons.h"
#include "store_screens/collector_ui_config.h"
#include "store_screens/purchase_button.h"
#include "ui/child_click.h"
#include "ui/skin_switcher.h"
#include "ui/tap_guard.h"

// ---- a reward

void RewardPanel::OnShow(const Ref<GenericReward>& reward) {
    picture.LoadImmediate(reward->RewardIcon());
    plate->color = ColorOf(*reward);
    auto skip = As<TimeSkipReward>(reward);
    skinSwitcher->ActivateSkin(skip ? 1 : 0);
    if (skip) {
        additionalText->text = skip->config->Title();
        additionalImage->sprite = As<CashTimeSkipConfig>(skip->config) ? cash : cured;
    }
    // StartWith writes the amount at once; after that each view update of the reward writes it
    // again.
    untilPurge +=
        reward->OnViewUpdate().StartWith({}).Subscribe([this, reward] { label->text = reward->AmountString(); });
}

// Cards say by it how rare they are.
Color RewardPanel::ColorOf(const GenericReward& reward) const {
    if (auto card = dynamic_cast<const CardReward*>(&reward))
        return CollectorUiConfig::GetRarityInfo(card->cardRarity).gradientColor;
    if (auto chest = dynamic_cast<const ChestReward*>(&reward)) return CollectorUiConfig::ColorOf(chest->chestType);
    // Cards and chests have returned by now. For the others at() throws when plates has no entry
    // for their type.
    return plates.at(reward.RewardType());
}

// ---- a box

namespace {
// Outlives the view: who watched to the end gets that box.
struct BoxAd : Object, IAdAction {
    BoxAd(BoxOrder order, Weak<ChainOfOffersBlockView> view) : order(std::move(order)), view(std::move(view)) {}
    ::AdSource AdSource() const override { return ::AdSource::MiniInventory; }
    void OnFinish() override { order.Deliver(); }
    void OnFail() override {
        // The ad may fail after the view has gone or been hidden, so both are asked before the
        // button is touched.
        if (view && view->IsShowing()) view->RestartAdsButton();
    }
    BoxOrder order;
    Weak<ChainOfOffersBlockView> view;
};
}  // namespace

void ChainOfOffersBlockView::OnShow(const ChainOfOffersBlockViewParams& context) {
    // Views are reused for other boxes. An Unlock still waiting for the earlier box would
    // otherwise open this one.
    unlocking.Cancel();
    params = context;
    Owner().SetScale(vec3(1));
    rewardLayout->Show(params.Config().rewardList);
    ShowSkin();
    additionalRewardIcon->SetActive(params.Config().additionalReward);
    lockIcon->SetActive(params.IsLock);
    // One tween gives both looks: its start is the locked box, its end the open one.
    if (params.IsLock) unlockAnimation.GetTween(*this)->Rewind();
    else unlockAnimation.GetTween(*this)->Complete();
    ShowButtons();
    buttons->interactable = buttons->blocksPointer = !params.IsLock;
    untilPurge += whole->OnClick().Subscribe([this] {
        // Asks blocksPointer at the time of the tap rather than params.IsLock, because Unlock
        // changes the first and leaves the second as it was.
        if (!buttons->blocksPointer) ChildClick(*this, Owner());
    });
    Play(&ChainOfOffersBlockView::initialShow);
}

void ChainOfOffersBlockView::ShowSkin() {
    const ChainOfOfferSkin& skin = *params.OfferInstance->Config().skin;
    ApplySkin<SkinSpriteParam>(mark, skin.additionalRewardMark);
    ApplySkin<SkinSpriteParam>(background, skin.blockBackground);
    ApplySkin<SkinSizeParam>(buttonSize, skin.buttonSize);
    ApplySkin<SkinSizeParam>(rewardPanelSkin, skin.rewardPosition);
    // The panels belong to the rewards shown last, so OnShow fills rewardLayout before it calls
    // ShowSkin.
    for (const Weak<RewardPanel>& reward : rewardLayout->Panels()) {
        ApplySkin<SkinTextParam>(reward->textSkin, skin.blockTitle);
        ApplySkin<SkinTextParam>(reward->additionalTextSkin, skin.blockAdditionalTitle);
    }
}

void ChainOfOffersBlockView::ShowButtons() {
    const Ref<PriceImplementation>& price = params.Config().price;
    auto cost = As<CurrencyPrice>(price);
    auto product = As<InAppPrice>(price);
    // The casts give null for a price of another kind, and each button below is switched on by its
    // own test. A price in gems goes to gemsButton, one in another currency to priceButton.
    bool isGems = cost && cost->currency == Currency::Gems, isAd = bool(As<AdPrice>(price));
    purchaseButton->Owner().SetActive(bool(product));
    adsButton->Owner().SetActive(isAd);
    gemsButton->Owner().SetActive(isGems);
    priceButton->Owner().SetActive(cost && !isGems);
    freeButton->Owner().SetActive(bool(As<FreePrice>(price)));

    // Copies the offer and the index, since params is overwritten by the next OnShow and emptied
    // by OnHide.
    auto buy = [offer = params.OfferInstance, box = params.box] { (void)offer->TryBuy(box); };
    if (product) purchaseButton->Show(product->purchaseConfig->ProductID());
    if (isAd) RestartAdsButton();
    // Reads params when the question is asked, not now; front() needs at least one reward in the
    // list.
    gemsButton->question = [this] {
        GemsQuestion spend;
        spend.picture = {params.Config().rewardList.front()->RewardIcon()};
        return spend;
    };
    if (cost) {
        ResourceButton& button = isGems ? static_cast<ResourceButton&>(*gemsButton) : *priceButton;
        button.Show(cost->Cost().cost);
        untilPurge += button.OnClick().Subscribe(buy);
    }
    untilPurge += freeButton->OnClick().Subscribe(buy);
}

void ChainOfOffersBlockView::RestartAdsButton() {
    if (!As<AdPrice>(params.Config().price)) return;  // it shows another box by now
    // Each start gets a new BoxAd with an order for the box shown at this moment.
    adsButton->Show(Ref<IAdAction>(Make<BoxAd>(params.OfferInstance->Order(params.box), *this)));
}

Task<> ChainOfOffersBlockView::Unlock() {
    // Taken before the wait, so that OnHide or a new OnShow can cancel it.
    CancelToken shown = unlocking.Token();
    float seconds = Play(&ChainOfOffersBlockView::unlockAnimation);
    co_await Delay(seconds, shown);
    buttons->blocksPointer = true;
    guard->Begin();  // who goes on tapping means the box before
}

float ChainOfOffersBlockView::Play(TweenConstructor ChainOfOffersBlockView::*animation) {
    (this->*animation).GetTween(*this)->Restart();
    return float((this->*animation).TotalDuration());
}

void ChainOfOffersBlockView::OnHide(TransitionMode) {
    unlocking.Cancel();
    for (UIElement* part : std::initializer_list<UIElement*>{purchaseButton.Get(), priceButton.Get(), gemsButton.Get(),
                                                             adsButton.Get(), rewardLayout.Get(), mark.Get(),
                                                             background.Get(), buttonSize.Get(), rewardPanelSkin.Get()})
        part->Hide();
    // Lets go of the offer. Config() would now go through a null OfferInstance, so nothing may
    // read it before the next OnShow.
    params = {};
}
