/*
 * Picks the one way to get a live offer and shows its price and sale. A store product goes before
 * gems, and an offer with neither is claimed for nothing. The sale and the block on an ordered
 * offer are worked out again whenever the shop changes.
 */
#include "store_screens/offer_purchase_buttons.h"

#include <cmath>

#include "core/library/services_registry.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "screens/resource_buttons.h"
#include "store_screens/purchase_button.h"
#include "ui/rich_text.h"

void OfferPurchaseButtons::OnShow(const Ref<OfferInstance>& offer) {
    const Ref<IInAppPurchase>& product = offer->InApp();
    int gems = offer->GemsPrice();
    purchaseButton->Owner().SetActive(bool(product));
    gemsButton->Owner().SetActive(!product && gems > 0);
    claimButton->Owner().SetActive(!product && gems <= 0);
    auto showState = [this, offer] {
        ShowSale(*offer);
        gemsButton->SetBlocked(offer->IsOrdered());
    };
    showState();

    // Serves gems and gifts alike. Real money doesn't pass here: the purchase button deals with
    // the shop by the product's id.
    auto buy = [offer] { (void)offer->TryBuy(); };
    untilPurge += claimButton->OnClick().Subscribe(buy);
    untilPurge += gemsButton->OnClick().Subscribe(buy);
    if (product) purchaseButton->Show(product->ProductID());
    else if (gems > 0) gemsButton->Show(gems);
    if (const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>())  // prices may come later
        untilPurge += shop->OnChange().Subscribe(showState);
}

void OfferPurchaseButtons::ShowSale(const OfferInstance& offer) {
    const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>();
    const std::optional<Balancy::Product>& usual = offer.Offer().OriginalPrice;
    int percents = 0;
    if (shop && usual && offer.InApp()) {
        ProductData before = shop->GetProductData(usual->ProductId),
                    now = shop->GetProductData(offer.InApp()->ProductID());
        // Until both prices are known the percentage stays 0, which hides the sticker and the old
        // price below.
        if (before.isValid && now.isValid) {
            percents = DiscountInPercents(before.price, now.price);
            saleOriginalPrice->text = CurrencyHelper::GetLocalizedString(saleOriginalPrice->font.Get(), before);
        }
    }
    saleValue->text = fmt::format("-{}%", percents);
    saleSticker->SetActive(percents > 0);
    saleOriginalPrice->Owner().SetActive(percents > 0);
}

// From 10 to 7.5 it gives 25. From 200 to 199 it is exactly 0.5, which the default rounding takes
// to the even 0. A dearer price gives a negative number, which ShowSale treats as no sale, and an
// original price of 0 is never divided by.
int OfferPurchaseButtons::DiscountInPercents(double original, double price) {
    // Through a float: the last digits of a price are not exact, and half a per cent counts as none.
    return original > 0 ? int(std::nearbyint(float((original - price) * 100 / original))) : 0;
}

void OfferPurchaseButtons::OnHide(TransitionMode) {
    purchaseButton->Hide();
    gemsButton->Hide();
}
