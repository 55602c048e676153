/*
 * Runs the popup of an offer chain and the key that opens it. The popup lays the boxes from the
 * current index on into authored places. A purchase starts FollowPurchases, which calls MoveUp
 * until first has caught up with the instance. MoveUp changes blocks, first and the arrows in
 * step, and the moving token ties its waits to the present showing. The key follows the active
 * offer, marks a free next box and asks for the popup by itself if the offer was never shown.
 */
#include "store_screens/chain_popup.h"

#include "app/cycle/game_status_builder.h"
#include "app/saves/game_saver.h"
#include "engine/base/log.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/flow/task.h"
#include "ui/interface_effects.h"
#include "ui/progress_bars.h"
#include "ui/timer_text.h"

void ChainOfOffersArrow::OnShow(const bool& on) {
    isShow = on;
    for (const Weak<SceneObject>& view : views) view->SetScale(vec3(on ? 1 : 0));
}

void ChainOfOffersArrow::ShowAnimation() {
    isShow = true;
    showAnimation.GetTween(*this)->Restart();
}

void ChainOfOffersArrow::HideAnimation() {
    // Only an arrow that is on plays this. The exchange clears the flag, so a second call does
    // nothing.
    if (std::exchange(isShow, false)) hideAnimation.GetTween(*this)->Restart();
}

// ---- the popup

void ChainOfOffersPopup::OnShow(const ChainOfOffersPopupParams& context) {
    moving.Cancel();
    // Reset here as well: a FollowPurchases cancelled in a wait may not reach its own reset, and
    // with the flag left set no later purchase would move the boxes.
    isMoving = false;
    instance = context.OfferInstance;
    // Subscribed before the checks below, so that the popup can be closed even when its places
    // don't fit.
    untilPurge += closeButton->OnClick().Subscribe([this] { Hide(); });
    if (!HasItsPlaces()) return;
    if (!instance->IsActive()) return Hide();  // it ended while this was being read
    OneAct shown;                              // nobody is asked again after a kill
    instance->OnShownFirstTime();
    ShowHeader();
    ShowProgress();
    SpawnBlocks();
    ShowSkin(*instance->Config().skin);
    untilPurge += instance->OnBuyBlock().Subscribe([this] { FollowPurchases().Forget(); });
    untilPurge += instance->OnFinished().Subscribe([this] { Hide(); });
    if (!blocks.empty()) blocks.front()->Play(&ChainOfOffersBlockView::startBounce);
}

// Collects the places anew and compares the counts: 6 blocks need 6 places and 5 arrows.
// PlaceBlock and MoveUp index blocksPositions without a check of their own, so OnShow stops when
// this fails.
bool ChainOfOffersPopup::HasItsPlaces() {
    blocksPositions.clear();
    for (const Ref<SceneObject>& place : blocksPositionsParent->Children())
        blocksPositions.push_back(*Rect::Of(*place));
    if (int(blocksPositions.size()) != numberOfBlocks)
        Log::Error("Должно быть {} мест под блоки офферов, а их {}", numberOfBlocks, blocksPositions.size());
    else if (int(arrows.size()) + 1 != numberOfBlocks)
        Log::Error("Должно быть {} стрелок, а их {}", numberOfBlocks - 1, arrows.size());
    else return true;
    return false;
}

void ChainOfOffersPopup::ShowHeader() {
    const ChainOfOffersConfig& config = instance->Config();
    title->text = config.title.Localize();
    subTitle->text = config.subTitle.Localize();
    timer->Show(instance->Timer());
    barBackground->SetActive(config.enableAdditionalReward);
    barAlternativeSpace->SetActive(!config.enableAdditionalReward);
    // The additional reward is read only past this point; a chain without one shows the
    // alternative space instead.
    if (!config.enableAdditionalReward) return;
    rewardPanel->Show(config.additionalReward);
    rewardName->text = forFree.Localize({{"[name]", config.additionalReward->Title()}});
    if (instance->AdditionalRewardProgress() < config.NumberOfAdditionalRewards()) return;
    // By now a look calls itself what comes in its place for those who have it.
    rewardPanel->picture.LoadImmediate(config.additionalReward->icon);
    rewardName->text = LocalizableText("{store.owned}").Localize();
}

void ChainOfOffersPopup::ShowProgress() {
    int progress = instance->AdditionalRewardProgress(), all = instance->Config().NumberOfAdditionalRewards();
    // The casts keep the fraction, so 2 of 5 gives 0.4; the test avoids a division by zero when
    // there is nothing to collect.
    progressBar->SetValue(all ? float(progress) / float(all) : 0);
    progressText->text = fmt::format("{}/{}", progress, all);
    rewardClaimed->SetActive(progress == all);
}

void ChainOfOffersPopup::ShowSkin(const ChainOfOfferSkin& skin) {
    ApplySkin<SkinSpriteParam>(headerArt, skin.headerArt);
    ApplySkin<SkinSpriteParam>(headerBg, skin.headerBackground);
    ApplySkin<SkinSpriteParam>(headerBase, skin.headerBackground);
    ApplySkin<SkinSpriteParam>(headerLight, skin.headerLight);
    ApplySkin<SkinSpriteParam>(bottomArt, skin.BottomArt());
    ApplySkin<SkinSpriteParam>(progressBarMark, skin.progressBarMark);
    ApplySkin<SkinSpriteParam>(progressBarDecor, skin.progressBarDecor);
    ApplySkin<SkinSpriteParam>(timerBg, skin.timerBg);
    ApplySkin<SkinSizeParam>(progressBarReward, skin.progressBarRewardPosition);
    ApplySkin<SkinTextParam>(titleText, skin.headerTitle);
    ApplySkin<SkinTextParam>(subTitleText, skin.headerSubTitle);
    progressBarFill.LoadImmediate(skin.progressBarFill);
    progressBarBg.LoadImmediate(skin.progressBarBackground);
}

void ChainOfOffersPopup::OnHide(TransitionMode) {
    moving.Cancel();
    isMoving = false;
    for (const Weak<ChainOfOffersArrow>& arrow : arrows) arrow->Hide();
    for (UIElement* part : std::initializer_list<UIElement*>{
             spawner.Get(), rewardPanel.Get(), timer.Get(), headerArt.Get(), headerBg.Get(), headerBase.Get(),
             headerLight.Get(), bottomArt.Get(), timerBg.Get(), titleText.Get(), subTitleText.Get(),
             progressBarMark.Get(), progressBarDecor.Get(), progressBarReward.Get()})
        part->Hide();
}

// ---- its boxes

int ChainOfOffersPopup::BlocksLeft() const { return int(instance->Config().rewards.size()) - first; }

void ChainOfOffersPopup::SpawnBlocks() {
    // With 10 boxes and a current index of 7, three are left: 7 is shown open, 8 and 9 locked, and
    // the first two arrows are on.
    first = instance->CurrentBlockIndex();
    std::vector<ChainOfOffersBlockViewParams> shown;
    for (int i = 0; i < std::min(numberOfBlocks, BlocksLeft()); i++) shown.push_back({instance, first + i, i > 0});
    spawner->Show(shown);
    // Takes just as many panels as were shown, in their order, so that blocks[i] holds box first +
    // i.
    blocks.assign(spawner->Panels().begin(), spawner->Panels().begin() + std::ptrdiff_t(shown.size()));
    for (size_t i = 0; i < blocks.size(); i++) PlaceBlock(*blocks[i], i);
    for (size_t i = 0; i < arrows.size(); i++) arrows[i]->Show(int(i) + 1 < BlocksLeft());
}

void ChainOfOffersPopup::OnChildClick(ChainOfOffersBlockView& locked) {
    Bounce(*locked.lockIcon);
    // While the boxes move, the front one may still be playing its buyAnimation, so the hint is
    // left out.
    if (!isMoving) blocks.front()->Play(&ChainOfOffersBlockView::startBounce);
}

void ChainOfOffersPopup::PlaceBlock(ChainOfOffersBlockView& block, size_t place) {
    Rect& rect = *Rect::Of(block.Owner());
    // A move tween still running would pull the block away from the position set next.
    PauseTweensOf(rect);
    rect.position = blocksPositions[place]->position;
}

// One after the other: what was paid for earlier may arrive while they still move.
Task<> ChainOfOffersPopup::FollowPurchases() {
    // A purchase during a move returns here, yet isn't lost: the running loop reads
    // CurrentBlockIndex again after each move. If the index goes from 0 to 2 meanwhile, it moves
    // twice.
    if (std::exchange(isMoving, true)) co_return;
    CancelToken shown = moving.Token();
    while (first < instance->CurrentBlockIndex() && BlocksLeft() > 1) co_await MoveUp(shown);
    // Reached once first has caught up or a single box is left. MoveUp takes the front box away
    // and unlocks the one after it, so it needs at least two.
    isMoving = false;
}

Task<> ChainOfOffersPopup::MoveUp(CancelToken shown) {
    // Kept because this view leaves the front and may come back below as the last box.
    Weak<ChainOfOffersBlockView> opened = blocks.front();
    for (const Weak<ChainOfOffersArrow>& arrow : arrows) arrow->HideAnimation();
    float seconds = opened->Play(&ChainOfOffersBlockView::buyAnimation);
    co_await Delay(seconds, shown);
    opened->Hide();
    opened->Owner().SetActive(false);
    ShowProgress();
    // From here BlocksLeft is one less, and the arrows and the refill below count on that.
    first++;
    for (size_t i = 1; i < blocks.size(); i++) {
        Rect& rect = *Rect::Of(blocks[i]->Owner());
        // Each box goes to the place before its own. At the default times they start 0.15 seconds
        // apart and take 1 second, so the last ones are still moving when the loop ends.
        TweenTo(rect, &Rect::position, blocksPositions[i - 1]->position, moveAnimationTime)
            ->SetEase(Ease::OutBack)
            ->Play();
        // Of places 1 to 5, boxes 1 and 5 swing left, 3 swings right, and 2 and 4 only move.
        if (i % 4 == 1) blocks[i]->Play(&ChainOfOffersBlockView::contentInertiaLeftAnimation);
        if (i % 4 == 3) blocks[i]->Play(&ChainOfOffersBlockView::contentInertiaRightAnimation);
        co_await Delay(moveAnimationDelayTime, shown);
    }
    ShowArrows(shown).Forget();
    blocks.erase(blocks.begin());
    // With 10 boxes and 6 places, after the first purchase first is 1 and 9 are left, so the freed
    // view shows box 6 in place 5, the size of blocks after the erase. Once fewer than 6 are left,
    // the view stays switched off.
    if (BlocksLeft() >= numberOfBlocks) {
        opened->Owner().SetActive(true);
        opened->Show(ChainOfOffersBlockViewParams{instance, first + numberOfBlocks - 1, true});
        PlaceBlock(*opened, blocks.size());
        opened->Play(&ChainOfOffersBlockView::spawnAnimation);
        blocks.push_back(opened);
    }
    // Awaited, so that the new front box has finished unlocking before FollowPurchases starts
    // another move.
    co_await blocks.front()->Unlock();
}

Task<> ChainOfOffersPopup::ShowArrows(CancelToken shown) {
    // Arrow i leads to box first + i + 1 and appears only if that box exists: with 3 left, two
    // arrows come on.
    for (int i = 0; i < int(arrows.size()) && i + 1 < BlocksLeft(); i++) {
        arrows[i]->ShowAnimation();
        co_await Delay(0.07, shown);
    }
}

// ---- the key

void ChainOfOffersViewPanel::OnShow(const UiContext&, TransitionMode) {
    // Stays off until Follow gets an offer.
    Owner().SetActive(false);
    const Ref<ChainOfOffersController>& chains = ChainOfOffersController::Current();
    if (!chains) return Hide();
    Ref<ChainOfOffersScope> scope = chains->MainOfferScope();
    untilPurge += button->OnClick().Subscribe([scope] {
        // Asks for the active offer at the tap, as it may have changed since the key was shown.
        ChainOfOffersPopupParams tapped{scope->ActiveOffer().Value(), "player_opened"};
        UiManager::Instance()->ShowUiElement(::UiElementType::ChainOfOffersPopup, tapped);
    });
    untilPurge += scope->ActiveOffer().Subscribe([this](const Ref<ChainOfferInstance>& offer) { Follow(offer); });
}

void ChainOfOffersViewPanel::OnHide(TransitionMode) {
    timerText->Hide();
    // Held apart from untilPurge because Follow replaces it with each new offer, so it has to be
    // ended by hand.
    purchases.End();
}

void ChainOfOffersViewPanel::Follow(const Ref<ChainOfferInstance>& offer) {
    // The earlier offer's subscription and popup request go first, also when there is no new
    // offer; otherwise its purchases would go on setting the notification.
    purchases.End();
    popup.Cancel();
    Owner().SetActive(bool(offer));
    if (!offer) return timerText->Hide();
    timerText->Show(offer->Timer());
    icon.LoadImmediate(offer->Config().skin->icon);
    purchases = offer->OnBuyBlock().StartWith(offer->CurrentBlockIndex()).Subscribe([this, offer](int next) {
        const auto& boxes = offer->Config().rewards;
        // After the last box next equals the number of boxes, so the bounds test must come before
        // the access.
        notification->SetActive(next < int(boxes.size()) && As<FreePrice>(boxes[next].price));
    });
    if (!offer->EverShown()) ShowByItself(offer);
}

void ChainOfOffersViewPanel::ShowByItself(const Ref<ChainOfferInstance>& offer) {
    popup.Ask([offer] {
        ChainOfOffersPopupParams comes{offer, "popped_up"};
        return UiCommand::FromType(::UiElementType::ChainOfOffersPopup, comes)->PerformCondition([offer] {
            // EverShown is asked again here, though Follow did so before: the player may have
            // opened the popup by the key in the meantime.
            return offer->IsActive() && !offer->EverShown() && GameStatusBuilder::Default().BuildAsResult();
        });
    });
}
