/*
 * Sells a look for the staff as an in-app purchase, by a small tile and by a full panel. The tile
 * only runs the timer and leads to the store, at the element named in its settings. The panel
 * joins two sources: the active product gives title, timer and product id, the skins controller
 * tells which look it is. It fills itself on show and again at each change of the offer model, and
 * switches itself off while no product is active.
 */
#include "store_screens/skin_offer.h"

#include "app/cycle/controller_of_game.h"
#include "collection/skins.h"
#include "economy/products.h"
#include "economy/store_show_context.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "store_screens/purchase_button.h"
#include "store_screens/skin_panel.h"
#include "store_screens/skins_ui_config.h"
#include "ui/skin_switcher.h"
#include "ui/timer_text.h"
#include "ui/ui_manager.h"

void SkinOfferInvoker::OnShow(const Ref<SkinOfferModel>& model) {
    Owner().SetActive(model->IsPurchasingAvailable());
    if (!model->IsPurchasingAvailable()) return;
    timerText->Show(model->Timer());
    untilPurge += Owner().Get<Button>()->OnClick().Subscribe([this] {
        UiManager::Instance()->ShowUiElement(::UiElementType::Store, StoreShowContext::Element(storeElementId));
    });
}

void SkinOfferInvoker::OnHide(TransitionMode) { timerText->Hide(); }

// There is one for each price.
static Ref<SkinInApp> ProductOnOffer() {
    // Products of other kinds fail the cast and are passed over. Of several active ones the first
    // in the list wins, so the order of the list counts.
    for (const Ref<InAppPurchaseConfig>& product : Content::Get<InAppsList>("InApps")->configs)
        if (auto look = As<SkinInApp>(product); look && look->IsActive()) return look;
    return nullptr;
}

void SkinOfferPanel::OnShow(const UiContext&, TransitionMode) {
    untilPurge +=
        ControllerOfGame<SkinsMechanicController>()->SkinOfferModel()->Changed().Subscribe([this] { Refresh(); });
    // The look is read at the tap, not at the subscription, so the popup shows the one that
    // Refresh() set last.
    untilPurge += infoButton->OnClick().Subscribe([this] {
        UiManager::Instance()->ShowUiElement(::UiElementType::SkinInfoPopup, SkinShowContext{skinInstance, true});
    });
    Refresh();
}

void SkinOfferPanel::OnHide(TransitionMode) {
    skinInstance = nullptr;
    timerText->Hide();
    offerPicture.Purge();
    portraitPicture.Purge();
    purchaseButton->Hide();
}

void SkinOfferPanel::Refresh() {
    Ref<SkinInApp> product = ProductOnOffer();
    // Works both ways: a later call with an active product brings the panel back.
    Owner().SetActive(bool(product));
    if (!product) return;
    const SkinsMechanicController& looks = *ControllerOfGame<SkinsMechanicController>();
    skinInstance = looks.GetSkin(looks.SkinOfferModel()->SkinId());
    const StaffSkinConfig& config = skinInstance->Config();
    const OccupationInfo& who = SkinsUiConfig::GetOccupationInfo(config.AgentType());
    timerText->Show(product->Timer());
    reason->text = product->Title();
    rarity->Show(SkinShowContext{skinInstance, true});
    // The switcher counts from 0 and rarities in tens: Rare gives 0, a rarity numbered 20 above it
    // gives (20 - 0) / 10 = 2.
    skinSwitcher->ActivateSkin((int(skinInstance->Rarity()) - int(StaffSkinRarity::Rare)) / 10);
    skinTitleText->text = config.title.Localize();
    offerPicture.LoadImmediate(config.offerPicture);
    portraitPicture.LoadImmediate(config.offerPortrait);
    skinProfessionIcon->sprite = who.icon;
    // The colour tag goes around the name before it is put in for "[name]", so the rest of the
    // sentence keeps the label's own colour.
    std::string people = fmt::format("<color=#0E8478>{}</color>", who.all.Localize());
    skinDescriptionText->text = skinProfessionDesText.Localize({{"[name]", people}});
    purchaseButton->Show(product->ProductID());
}
