/*
 * Shows the toy till's payment sheet and keeps the text of the purse up to date. Present fills a
 * new sheet and waits for its answer, which comes when a button or the back button closes it.
 */
#include "services/till_sheet.h"

#include "core/library/services_registry.h"
#include "engine/canvas/label.h"
#include "engine/content/content.h"
#include "engine/controls/button.h"
#include "services/purchasing.h"
#include "services/store_stand_in.h"

Task<bool> TillSheet::Present(StoreProduct product, std::string terms, bool canPay) {
    auto settings = Content::Get<StoreStandInSettings>("StoreStandIn");
    Weak<TillSheet> sheet = Instantiate(Content::Get<Template>("TillSheet")->Root())->Get<TillSheet>();
    sheet->shop->text = settings->title.Localize();
    sheet->title->text = product.title;
    sheet->description->text = terms;
    sheet->price->text = LocalizableText("{store.toy.pay}").Localize({{"[price]", product.priceString}});
    // Without enough money the sheet can still be refused, but not paid.
    sheet->pay->SetInteractable(canPay);
    // Copied out of the sheet, so that waiting needs nothing of the sheet itself.
    Promise<bool> answered = sheet->answered;  // the sheet is gone when the answer comes
    co_return co_await answered.Wait();
}

void TillSheet::OnStart() {
    AnsweringSheet::OnStart();
    untilDestroyed += pay->OnClick().Subscribe([this] { Close(true); });
    untilDestroyed += refuse->OnClick().Subscribe([this] { Close(false); });
}

// ---- the purse

void PurseLine::OnEnable() {
    // Written at once, then at each change in the shop. Money that comes with time alone shows
    // only at the next of these.
    Write();
    if (const auto& shop = Utilities::ServicesRegistry::Get<IPurchasing>())
        changes = shop->OnChange().Subscribe([this] { Write(); });
}

void PurseLine::Write() {
    if (const auto& till = Utilities::ServicesRegistry::Get<StoreStandIn>())
        Owner().Get<Label>()->text = text.Localize({{"[purse]", till->PurseText()}});
}
