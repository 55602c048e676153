#pragma once
#include "economy/balancy_controller.h"
#include "ui/ui_element.h"

class Button;
class GemsButton;
class Label;
class PurchaseButton;

// The one button that a live offer needs: for real money, for gems, or for nothing. What usually costs more says so.
class OfferPurchaseButtons : public ElementOf<Ref<OfferInstance>> {
public:
    Weak<PurchaseButton> purchaseButton;
    Weak<GemsButton> gemsButton;
    Weak<Button> claimButton;
    Weak<SceneObject> saleSticker;
    Weak<Label> saleValue, saleOriginalPrice;
    MORE_FIELDS(UIElement, purchaseButton, gemsButton, claimButton, saleSticker, saleValue, saleOriginalPrice);

    static int DiscountInPercents(double original, double price);  // below 1: there is none to speak of

private:
    void OnShow(const Ref<OfferInstance>& offer) override;
    void OnHide(TransitionMode) override;
    void ShowSale(const OfferInstance& offer);
};
