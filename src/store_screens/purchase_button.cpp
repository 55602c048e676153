/*
 * Shows the price of a product and starts its purchase. What the shop says and what the owner of
 * the button wants are kept apart in isSold and isBlocked and joined in ShowState, so neither
 * undoes the other.
 */
#include "store_screens/purchase_button.h"

#include "core/library/services_registry.h"
#include "economy/payment_choice.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "ui/rich_text.h"

void PurchaseButton::OnShow(const std::string& productId) {
    isSold = false;
    ShowState();
    const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>();
    if (!shop) return;
    // Runs once at once, so a price that is already known doesn't wait for a change. While a
    // purchase is under way the price gives way to a note and the button is off.
    untilPurge += shop->OnChange().StartWith({}).Subscribe([this, shop, productId] {
        ProductData product = shop->GetProductData(productId);
        bool isOnItsWay = shop->IsUnderWay(productId);
        isSold = product.isValid && !isOnItsWay;
        if (isOnItsWay) price->text = LocalizableText("{purchase.under_way}").Localize();
        else if (product.isValid) price->text = CurrencyHelper::GetLocalizedString(price->font.Get(), product);
        ShowState();
    });
    untilPurge += Owner().Get<Button>()->OnClick().Subscribe([shop, productId] {
        auto buy = [shop, productId] { shop->InitiatePurchase(productId); };
        // The currency is read at the tap. For roubles the purchase is handed to PaymentChoice as
        // a callback instead of starting here.
        if (shop->GetProductData(productId).currency == "RUB") PaymentChoice::TryAsk(buy);
        else buy();
    });
}

void PurchaseButton::SetBlocked(bool on) {
    isBlocked = on;
    ShowState();
}

void PurchaseButton::ShowState() { Owner().Get<Button>()->SetInteractable(isSold && !isBlocked); }
