/*
 * Lays out the offers of one placement as tiles or pages and keeps them in step with the carousel
 * controller. A layout makes one panel from each offer's skin and adds the scroller's tab and the
 * entry in currentPanels together, so an index means the same in both. The tile strip is built
 * anew at each change of the offers and moves on by a timer. The popup only takes pages out while
 * it is open.
 */
#include "store_screens/offer_carousels.h"

#include "app/cycle/controller_of_game.h"
#include "engine/flow/loop.h"
#include "ui/pager.h"
#include "ui/pager_navigation.h"

using Offers = CarouselOffersController::Offers;

Ref<Template> CarouselOfferLayout::SkinOf(const ICarouselOfferInstance& offer) const {
    return skinsConfig->GetViewSkin(offer.ViewItem());
}
Ref<Template> CarouselOfferPanelLayout::SkinOf(const ICarouselOfferInstance& offer) const {
    return skinsConfig->GetPopupSkin(offer.PopupItem());
}

void CarouselLayout::OnShow(const Offers& offers) {
    Clear();
    // Exactly two offers under an infinity scroller are laid out twice: A and B become A, B, A, B.
    // One offer or three are laid out once.
    bool isDoubled = offers.size() == 2 && dynamic_cast<InfinityScrollingAxisTab*>(scroll.Get());
    for (int i = 0; i < (isDoubled ? 2 : 1); i++)
        for (const Ref<ICarouselOfferInstance>& offer : offers) CreatePanel(offer);
    if (navigationModule) navigationModule->SetHasTwoItem(isDoubled);
}

void CarouselLayout::CreatePanel(const Ref<ICarouselOfferInstance>& offer) {
    Ref<Template> skin = SkinOf(*offer);
    if (!skin) return;  // it was told
    Weak<UIElement> item = Instantiate(skin->Root(), {.parent = panelsRoot.Get()})->Get<UIElement>();
    item->Show(offer);
    // Asked after Show, since a panel may hide itself there, and before AddTab, so that a refused
    // one leaves neither a tab nor an entry. Panels() can therefore be shorter than the list of
    // offers.
    if (!item->IsShowing()) return Destroy(item->Owner());  // there is nothing in it for this player
    scroll->AddTab(*Rect::Of(item->Owner()));
    currentPanels.push_back({offer, item});
}

int CarouselLayout::IndexOf(const ICarouselOfferInstance& offer) const {
    // Compares addresses, not contents. Of a doubled offer it finds the first copy.
    auto found = std::ranges::find(currentPanels, &offer, [](const OfferItemPair& panel) { return panel.Offer.Get(); });
    return found == currentPanels.end() ? -1 : int(found - currentPanels.begin());
}

void CarouselLayout::TakeOutAllBut(const Offers& offers) {
    // Goes over a copy, because TakeOut erases from currentPanels. Both copies of a doubled offer
    // are met and go.
    for (const OfferItemPair& panel : std::vector(currentPanels))
        if (!std::ranges::count(offers, panel.Offer)) TakeOut(panel);
    if (currentPanels.size() != 2 || currentPanels[0].Offer != currentPanels[1].Offer) return;
    // When B leaves A, B, A, B, two copies of A remain. At tab 0 the copy at 1 goes, otherwise the
    // one at 0.
    TakeOut(currentPanels[scroll->CurrentIndex().Value() == 0 ? 1 : 0]);  // the last one needs no double
}

void CarouselLayout::TakeOut(const OfferItemPair& panel) {
    // Copied before the erase, as the argument may be a reference into currentPanels itself. The
    // erase goes by item and not by offer, so a double stays.
    Weak<UIElement> item = panel.Item;
    std::erase_if(currentPanels, [&](const OfferItemPair& one) { return one.Item == item; });
    item->Hide();
    item->Owner().SetActive(false);
    scroll->RemoveTab(*Rect::Of(item->Owner()));
    Destroy(item->Owner());
}

void CarouselLayout::Clear() {
    scroll->Clear();
    // The list is already empty when the first Hide runs, so what that sets off finds no panels
    // here.
    for (const OfferItemPair& panel : std::exchange(currentPanels, {})) {
        panel.Item->Hide();
        Destroy(panel.Item->Owner());
    }
}

// ---- tiles

void CarouselOfferInvoker::OnShow(const UiContext&, TransitionMode) {
    scroll->PermanentDisableScroll();
    untilPurge += ControllerOfGame<CarouselOffersController>()->CarouselChanged().Subscribe([this] { UpdateOffers(); });
    UpdateOffers();
}

void CarouselOfferInvoker::OnHide(TransitionMode) {
    autoSwitch.End();
    offerLayout->Hide();
}

void CarouselOfferInvoker::UpdateOffers() {
    const CarouselOffersController& carousel = *ControllerOfGame<CarouselOffersController>();
    offerLayout->Show(carousel.GetOffersForPlacement(placement));
    int count = int(offerLayout->Panels().size());
    Owner().SetActive(count > 0);
    // The old timer holds the old count and could ask for a panel that is no longer there.
    autoSwitch.End();
    if (count == 0) return;
    // The offer on view is followed to its new index. If it is gone, the next index is taken:
    // after index 1, three panels lead to 2 and two lead back to 0.
    int same = currentOffer ? offerLayout->IndexOf(*currentOffer) : 0;
    int next = currentOfferIndex + 1 < count ? currentOfferIndex + 1 : 0;
    SetOffer(same >= 0 ? same : next, false);
    autoSwitch = Every(carousel.GetCarouselSettings(placement).Cooldown,
                       [this, count] { SetOffer((currentOfferIndex + 1) % count, true); });
}

void CarouselOfferInvoker::SetOffer(int index, bool animated) {
    currentOfferIndex = index;
    currentOffer = offerLayout->Panels()[size_t(index)].Offer;
    if (animated) scroll->FocusTab(index);
    else scroll->SetTab(index);
}

// ---- pages

void OfferCarouselPopup::OnShow(const Ref<ICarouselOfferInstance>& chosen) {
    Ref<CarouselOffersController> carousel = ControllerOfGame<CarouselOffersController>();
    EPlacement placement = chosen->Placement();
    offersLayout->Show(carousel->GetOffersForPlacement(placement));
    if (offersLayout->Panels().empty()) return Hide();
    // A chosen offer that got no page has the index -1, and then the first page opens.
    scroll->SetTab(std::max(offersLayout->IndexOf(*chosen), 0));
    scroll->EnableScroll();
    untilPurge += carousel->CarouselChanged().Subscribe([this, placement] {
        offersLayout->TakeOutAllBut(ControllerOfGame<CarouselOffersController>()->GetOffersForPlacement(placement));
        if (offersLayout->Panels().empty()) Hide();
    });
}

void OfferCarouselPopup::OnHide(TransitionMode) {
    scroll->DisableScroll();
    offersLayout->Hide();
}
