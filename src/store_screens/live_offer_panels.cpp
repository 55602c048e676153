/*
 * Draws the running offers as panels in the store, as a popup and as a carousel on the game view.
 * The lists subscribe to the count of one shared reactive list and copy the offers from it again
 * whenever that count reports. A single offer's panel also depends on what the player owns, so it
 * redoes its reward part when a manager is purchased.
 */
#include "store_screens/live_offer_panels.h"

#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/game_messages.h"
#include "collection/skins.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "store_screens/offer_info_screen.h"
#include "store_screens/offer_purchase_buttons.h"
#include "store_screens/skin_offer.h"
#include "store_screens/store_longread.h"
#include "ui/timer_text.h"

// None where the service isn't, as in a hospital by itself.
static const ReactiveList<Ref<OfferInstance>>& LiveOffers() {
    // Static, because a reference to it is returned; callers can iterate and subscribe without
    // asking whether there is a controller.
    static const ReactiveList<Ref<OfferInstance>> none;
    const Ref<BalancyController>& controller = BalancyController::Current();
    return controller ? controller->ActiveOffers() : none;
}
static std::vector<Ref<OfferInstance>> ActiveOffers() { return {LiveOffers().begin(), LiveOffers().end()}; }
static const Reactive<int>& OffersCount() { return LiveOffers().Count(); }

// Measured once, before `ShowReward` shrinks the panel; measured later, each show would shrink it
// further.
void BalancyOfferPanel::OnAwake() { fullHeight = Rect::Of(Owner())->Size().y; }

void BalancyOfferPanel::OnShow(const Ref<ICarouselOfferInstance>& shown) {
    CarouselOfferPanel::OnShow(shown);
    Ref<OfferInstance> offer = As<OfferInstance>(shown);
    if (storeElement) storeElement->storeElementId = offer->Offer().unnyId;
    title->text = offer->Title();
    background.LoadImmediate(offer->Offer().Sprite);
    purchaseButtons->Show(offer);
    untilPurge += infoButton->OnClick().Subscribe([offer] { OfferInfoScreen::Open(offer); });
    ShowReward(*offer);
    untilPurge +=
        App::MessageBroker.Receive<ManagerPurchasedMessage>().Subscribe([this, offer] { ShowReward(*offer); });
}

void BalancyOfferPanel::ShowReward(const OfferInstance& offer) {
    // Once the player owns something of the reward, the advertised value no longer holds and
    // counts as 0.
    int value = offer.Reward().HasOwned() ? 0 : offer.Offer().FakeValue;
    fakeValuePanel->Show(value);
    descriptions->Show(offer.Reward());
    constexpr float savings = 76;  // the line that says what one saves
    bool saves = value > 0 || offer.Offer().OriginalPrice;
    // `descriptions` must be shown before its empty height is asked for. With a full height of 600
    // and 100 left empty, the panel is 500 high, or 424 without the savings line.
    Rect::Of(Owner())->SetSize(Axis::Y, fullHeight - descriptions->EmptyHeight() - (saves ? 0 : savings));
}

void BalancyOfferPanel::OnHide(TransitionMode mode) {
    CarouselOfferPanel::OnHide(mode);
    purchaseButtons->Hide();
}

void GenericOfferPopup::OnShow(const Ref<OfferInstance>& offer) {
    // Comes before the checks, so a panel from an earlier show is gone even if this one hides at
    // once.
    DropPanel();
    Ref<Template> skin = skinConfig->GetPopupSkin(offer->PopupItem());
    if (!offer->IsActive() || !skin) return Hide();  // it ended while this was being read
    offer->OnPopupShown();
    panel = Instantiate(skin->Root(), {.parent = panelRoot.Get()})->Get<UIElement>();
    panel->Show(offer);
    // A panel may resize itself while it is shown, as `BalancyOfferPanel` does, so its height is
    // taken afterwards.
    Rect::Of(*panelRoot)->SetSize(Axis::Y, Rect::Of(panel->Owner())->Size().y);
    untilPurge += App::MessageBroker.Receive<OfferEndedMessage>().Subscribe(
        [this, id = offer->Offer().unnyId](const OfferEndedMessage& ended) {
            if (ended.id == id) Hide();
        });
}

void GenericOfferPopup::DropPanel() {
    if (!panel) return;
    panel->Hide();
    Destroy(panel->Owner());
}

// ---- in the store

void StoreOffers::OnShow(const UiContext&, TransitionMode) {
    untilPurge += OffersCount().Subscribe([this] { offerPanelsLayout->Show(ActiveOffers()); });
}

void StoreOffers::OnHide(TransitionMode) { offerPanelsLayout->Hide(); }

void GenericStoreOfferPanel::OnShow(const UiContext&, TransitionMode) {
    untilPurge += OffersCount().Subscribe([this] { Refresh(); });
}

void GenericStoreOfferPanel::Refresh() {
    std::vector<Ref<OfferInstance>> offers = ActiveOffers();
    // The order of the active offers decides, not that of `targetOffers`: the first active one
    // whose name key is listed wins.
    auto found = std::ranges::find_if(offers, [this](const Ref<OfferInstance>& offer) {
        return std::ranges::count(targetOffers, offer->Offer().Name.Key) > 0;
    });
    Owner().SetActive(found != offers.end());
    if (found != offers.end()) panel->Show(*found);
}

void GenericStoreOfferPanel::OnHide(TransitionMode) { panel->Hide(); }

// ---- on the game view

void OfferInvoker::OnShow(const Ref<OfferInstance>& offer) {
    picture.LoadImmediate(offer->Offer().MiniSprite);
    // Free means neither an in-app product nor a price in gems; the free mark then takes the place
    // of the timer.
    bool isFree = !offer->InApp() && offer->GemsPrice() <= 0;
    free->SetActive(isFree);
    timer->Owner().SetActive(!isFree);
    timer->Show(offer->Timer());
    untilPurge += Owner().Get<Button>()->OnClick().Subscribe([id = offer->Offer().unnyId] {
        UiManager::Instance()->ShowUiElement(::UiElementType::Store, StoreShowContext::Element(id));
    });
}

void OfferInvoker::OnHide(TransitionMode) { timer->Hide(); }

void OffersCarousel::OnShow(const UiContext&, TransitionMode) {
    constexpr double pagingSeconds = 60;
    untilPurge += OffersCount().Subscribe([this] { OnOffersChanged(); });
    untilPurge += ControllerOfGame<SkinsMechanicController>()->SkinOfferModel()->Changed().Subscribe(
        [this] { OnOffersChanged(); });
    untilPurge += Every(pagingSeconds, [this] { TryNext(); });
}

void OffersCarousel::OnHide(TransitionMode) {
    layout->Hide();
    skinOfferInvoker->Hide();
}

void OffersCarousel::OnOffersChanged() {
    skinOfferInvoker->Show(ControllerOfGame<SkinsMechanicController>()->SkinOfferModel());
    layout->Show(ActiveOffers());
    // Read after `Show`, which may change whether the invoker is active. Two offers and an active
    // skin offer make 3.
    activeOffers = OffersCount().Value() + (skinOfferInvoker->Owner().Active() ? 1 : 0);
    Owner().SetActive(activeOffers > 0);
    // A slide still under way would otherwise move the carousel off the start position set below.
    PauseTweensOf(*carousel);
    carousel->position.x = 0;
}

void OffersCarousel::TryNext() {
    if (activeOffers < 2) return;
    vec2 to = carousel->position;
    // Steps down by one width and wraps at the start: three offers of width 200 go 0, 400, 200, 0.
    // Comparing with 1 rather than 0 tolerates a small remainder from the tween.
    to.x = (to.x < 1 ? float(activeOffers * offerWidth) : to.x) - float(offerWidth);
    TweenTo(*carousel, &Rect::position, to, 0.2f)->Play();
}
