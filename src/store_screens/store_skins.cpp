/*
 * Fills the store's section for looks: a window with two slots, which can be rerolled for gems,
 * and a suitcase that sells a look for gems. Window and suitcase each subscribe to their model's
 * Changed() and redraw everything in Refresh(), where they also switch themselves off while the
 * model is inactive. Taps go to the models, which do the buying; the panels only hand over the
 * price and the question for the gems button. StoreSkinsPanel stands above both and replaces them
 * with a note once no look is left to obtain.
 */
#include "store_screens/store_skins.h"

#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "collection/skins.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "screens/resource_buttons.h"
#include "store_screens/skins_ui_config.h"
#include "ui/skin_switcher.h"
#include "ui/timer_text.h"
#include "ui/ui_manager.h"

// 30 becomes "-30%".
static std::string Less(int percents) { return fmt::format("-{}%", percents); }

// ---- the window

void SkinStorePanel::OnShow(const SkinShowContext& context) {
    Ref<StaffSkinInstance> skin = context.skin;
    titleText->text = skin->Config().title.Localize();
    picture.LoadImmediate(skin->Config().picture);
    // Same count as for the offer: Rare is 0, and every ten above it is one step further.
    skinSwitcher->ActivateSkin((int(skin->Rarity()) - int(StaffSkinRarity::Rare)) / 10);
    untilPurge += infoClick->OnClick().Subscribe(
        [skin] { UiManager::Instance()->ShowUiElement(::UiElementType::SkinInfoPopup, SkinShowContext{skin}); });
}

void SkinShowcasePanel::OnShow(const SkinShowcaseModel::Slot& slot) {
    Owner().SetActive(slot.IsAvailable());
    // An empty slot leaves before its skinId is looked up.
    if (!slot.IsAvailable()) return;
    Ref<SkinsMechanicController> looks = ControllerOfGame<SkinsMechanicController>();
    Ref<StaffSkinInstance> skin = looks->GetSkin(slot.skinId);
    skinPanel->Show(SkinShowContext{skin, true});
    // A look the player already has is never on sale, whatever the slot says. For a locked one at
    // 20 percent less, both flags are true in sale mode; without sale mode only the first is.
    bool isForSale = skin->IsLocked(), isOnSale = isForSale && saleMode && slot.discountPercents > 0;
    purchaseButton->Owner().SetActive(isForSale);
    purchasedState->SetActive(!isForSale);
    purchasedStateBg->color = SkinsUiConfig::GetRarityInfo(skin->Rarity()).showcasePurchasedBgColor;
    // Old price and discount are touched in sale mode only, so a panel without it need not have
    // these labels.
    if (saleMode) {
        oldPriceText->Owner().SetActive(isOnSale);
        discountText->Owner().Parent()->SetActive(isOnSale);
        oldPriceText->text = std::to_string(slot.regularCost);
        discountText->text = Less(slot.discountPercents);
    }
    if (!isForSale) return;
    purchaseButton->Hide();  // with the question about the look that was here before
    // Asks about this very look: the lambda holds its own reference to it, and title and picture
    // are read when the question is put.
    purchaseButton->question = [skin] {
        return GemsQuestion::For(skin->Config().title.Localize(), skin->Config().picture);
    };
    purchaseButton->Show(slot.actualCost);
    // The slot is captured by value, so the tap buys what this call has drawn, at the slot it was
    // drawn from.
    untilPurge +=
        purchaseButton->OnClick().Subscribe([looks, slot] { looks->SkinShowcaseModel()->PurchaseSkin(slot); });
}

void SkinShowcasePanel::OnHide(TransitionMode) {
    skinPanel->Hide();
    purchaseButton->Hide();
}

void SkinsShowcasePanel::OnShow(const UiContext&, TransitionMode) {
    Ref<SkinShowcaseModel> model = ControllerOfGame<SkinsMechanicController>()->SkinShowcaseModel();
    rerollButton->question = [] { return GemsQuestion::For(LocalizableText("{looks.other_ones}").Localize()); };
    untilPurge += rerollButton->OnClick().Subscribe([model] { model->RerollByPlayer(); });
    // Changed() only tells of later changes as far as this panel relies on it, hence the direct
    // call below for the first drawing.
    untilPurge += model->Changed().Subscribe([this] { Refresh(); });
    Refresh();
}

void SkinsShowcasePanel::Refresh() {
    SkinShowcaseModel& model = *ControllerOfGame<SkinsMechanicController>()->SkinShowcaseModel();
    // Set both ways, so a call after the model has become active again brings the window back.
    Owner().SetActive(model.IsActive().Value());
    if (!model.IsActive().Value()) return;
    left->Show(model.Left());
    right->Show(model.Right());
    rerollTimer->Show(model.RerollTimer());
    // Two rerolls out of five read "2/5".
    rerollsPerformedText->text = fmt::format("{}/{}", model.RerollsPerformed(), model.RerollsCap());
    rerollButton->Owner().SetActive(model.IsRerollAvailable());
    // The price is asked for only while a reroll can be had; otherwise the button is gone.
    if (model.IsRerollAvailable()) rerollButton->Show(model.RerollCost());
}

// Each slot in turn hides its own purchase button.
void SkinsShowcasePanel::OnHide(TransitionMode) {
    left->Hide();
    right->Hide();
    rerollTimer->Hide();
    rerollButton->Hide();
}

// ---- the suitcase

void SkinsChestPanel::OnShow(const UiContext&, TransitionMode) {
    Ref<SkinChestModel> model = ControllerOfGame<SkinsMechanicController>()->SkinChestModel();
    gemsButton->question = [] {
        return GemsQuestion::For(LocalizableText("{looks.suitcase.title}").Localize(), {"Shop/Suitcase"});
    };
    untilPurge += gemsButton->OnClick().Subscribe([model] { model->PurchaseSkin(); });
    untilPurge += model->Changed().Subscribe([this] { Refresh(); });
    Refresh();
}

void SkinsChestPanel::Refresh() {
    const SkinChestModel& model = *ControllerOfGame<SkinsMechanicController>()->SkinChestModel();
    Owner().SetActive(model.IsActive().Value());
    if (!model.IsActive().Value()) return;
    gemsButton->Show(model.GetCost());
    // Only the sign depends on the discounts left. The texts below are filled in any case, with
    // zero left as well.
    sale->SetActive(model.DiscountsLeft() > 0);
    discountsLeftText->text = discountsLeft.Localize({{"[amount]", std::to_string(model.DiscountsLeft())}});
    oldPriceText->text = std::to_string(model.MaxCost());
    discountText->text = Less(model.GetDiscountPercents());
}

void SkinsChestPanel::OnHide(TransitionMode) { gemsButton->Hide(); }

// ---- both

void StoreSkinsPanel::OnShow(const UiContext&, TransitionMode) {
    showcasePanel->Show();
    chestPanel->Show();
    // Any look that is unlocked, wherever it came from, may have been the last one.
    untilPurge += Game::MessageBroker.Receive<SkinUnlockedMessage>().Subscribe([this] { CheckSkinsLeft(); });
    // Must follow the two Show() calls: they switch their panels on by their own models and would
    // undo what is switched off here.
    CheckSkinsLeft();
}

void StoreSkinsPanel::CheckSkinsLeft() {
    bool isAnyLeft = ControllerOfGame<SkinsMechanicController>()->IsAnyObtainableSkinExists();
    noSkinsLeftState->SetActive(!isAnyLeft);
    frame->SetSize(Axis::Y, float(isAnyLeft ? regularHeight : noSkinsLeftHeight));
    // While looks are left, each panel decides for itself whether it is seen; here they are only
    // ever switched off.
    if (isAnyLeft) return;
    showcasePanel->Owner().SetActive(false);
    chestPanel->Owner().SetActive(false);
}

void StoreSkinsPanel::OnHide(TransitionMode) {
    showcasePanel->Hide();
    chestPanel->Hide();
}
