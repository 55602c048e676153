#include "store_screens/purchase_button.h"

#include "core/library/services_registry.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "screens/payment_choice.h"
#include "ui/rich_text.h"

void PurchaseButton::OnShow(const std::string& productId) {
    const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>();
    ProductData product = shop ? shop->GetProductData(productId) : ProductData{};
    isSold = product.isValid;
    ShowState();
    if (!isSold) return;
    price->text = CurrencyHelper::GetLocalizedString(price->font.Get(), product);
    untilPurge += Owner().Get<Button>()->OnClick().Subscribe([shop, productId, currency = product.currency] {
        auto buy = [shop, productId] { shop->InitiatePurchase(productId); };
        if (currency == "RUB") PaymentChoice::TryAsk(buy);
        else buy();
    });
}

void PurchaseButton::SetBlocked(bool on) {
    isBlocked = on;
    ShowState();
}

void PurchaseButton::ShowState() { Owner().Get<Button>()->SetInteractable(isSold && !isBlocked); }
