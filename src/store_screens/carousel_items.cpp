/*
 * Fills the tiles and the pages of a carousel, each from one offer instance. The base tile shows
 * the time left and subscribes the tap that opens targetScreen with the same offer. The derived
 * tiles call that base first and then load their own picture.
 */
#include "store_screens/carousel_items.h"

#include "app/cycle/controller_of_game.h"
#include "collection/skins.h"
#include "economy/balancy_controller.h"
#include "economy/products.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "ui/timer_text.h"
#include "ui/ui_manager.h"

// A null timer switches the text's whole object off, so an offer without an end leaves no empty
// clock behind.
static void ShowTime(const Weak<TimerText>& text, const Ref<Utilities::ITimer>& timer) {
    text->Owner().SetActive(bool(timer));
    if (timer) text->Show(timer);
}

void CarouselOfferItem::OnShow(const Ref<ICarouselOfferInstance>& offer) {
    ShowTime(timerText, offer->Timer());
    untilPurge += Owner().Get<Button>()->OnClick().Subscribe(
        [this, offer] { UiManager::Instance()->ShowUiElement(targetScreen, offer); });
}

void CarouselOfferItem::OnHide(TransitionMode) { timerText->Hide(); }

void BalancyOfferItem::OnShow(const Ref<ICarouselOfferInstance>& offer) {
    CarouselOfferItem::OnShow(offer);
    icon.LoadImmediate(As<OfferInstance>(offer)->Offer().MiniSprite);
}

void ComboOfferItem::OnShow(const Ref<ICarouselOfferInstance>& offer) {
    CarouselOfferItem::OnShow(offer);
    icon.LoadImmediate(As<ManagersComboPurchaseConfig>(offer)->icon);
}

void SkinOfferItem::OnShow(const Ref<ICarouselOfferInstance>& offer) {
    CarouselOfferItem::OnShow(offer);
    const SkinsMechanicController& looks = *ControllerOfGame<SkinsMechanicController>();
    // The picture comes from the skin controller's current offer model; the offer passed in serves
    // only the base tile.
    icon.LoadImmediate(looks.GetSkin(looks.SkinOfferModel()->SkinId())->Config().offerIcon);
}

// ---- pages

void CarouselOfferPanel::OnShow(const Ref<ICarouselOfferInstance>& offer) { ShowTime(timerText, offer->Timer()); }

void CarouselOfferPanel::OnHide(TransitionMode) { timerText->Hide(); }

void FakeValuePanel::Show(int value) {
    // Zero or less hides the panel; 25 shows it as "25%".
    Owner().SetActive(value > 0);
    fakeValueText->text = fmt::format("{}%", value);
}
