/*
 * Plays the platform's shop with a purse of toy money and a book on disk. Sell asks the player,
 * takes the price and writes the payment down as open before Deliver hands it to the listener;
 * ConfirmPendingPurchase strikes it out. What is still open after a kill is read by Start and sent
 * again by DeliverAgain. Start must run first, as it loads both the catalogue and the book.
 */
#include "services/store_stand_in.h"

#include <cmath>

#include "core/localization/common_localization_keys.h"
#include "engine/base/number_text.h"
#include "engine/base/random.h"
#include "engine/content/register.h"
#include "engine/system/files.h"
#include "services/kept_record.h"

static std::filesystem::path BookFile() { return DataFolder() / "Till.json"; }
static Ref<StoreStandInSettings> Settings() { return Content::Get<StoreStandInSettings>("StoreStandIn"); }

std::string StoreStandInSettings::Price(double amount) const {
    return priceText.Localize({{"[amount]", UpTo(amount, 2)}});
}

double StoreStandIn::AnswerSeconds() {
    auto [least, most] = Settings()->answerSeconds;
    return Chance().Float(least, most);
}

Task<std::string> StoreStandIn::Start(std::vector<Ref<IInAppPurchase>> sold) {
    // Start may be called again after a failure, so nothing of the earlier list may remain.
    catalogue.clear();
    for (const Ref<IInAppPurchase>& purchase : sold) catalogue[purchase->ProductID()] = purchase;
    book = KeptRecord<Book>(BookFile());
    if (clock && (!book.purseBegan || book.purseBegan > Today())) {  // new, or from a clock that was ahead
        // Set back just far enough to hold the first sum: with 100 at first and 20 a day, the
        // purse began 5 days ago.
        book.purseBegan = Today() - Settings()->purse.atFirst / Settings()->purse.aDay;
        WriteBook();
    }
    co_return startFails;
}

// ---- the purse

double StoreStandIn::Today() const { return TotalSeconds(clock().time_since_epoch()) / 86400; }

// The sum isn't stored but follows from the time since `purseBegan`: 3 days at 20 a day make 60,
// and never more than `most`.
double StoreStandIn::Purse() const {
    const StoreStandInSettings::Purse& purse = Settings()->purse;
    return clock ? std::clamp((Today() - book.purseBegan) * purse.aDay, 0.0, purse.most) : purse.most;
}

// Rounded down, so that the text never promises more than can be spent: 59.9 shows as 59.
std::string StoreStandIn::PurseText() const { return Settings()->Price(std::floor(Purse())); }

std::string StoreStandIn::Terms(double price) const {
    auto settings = Settings();
    double missing = price - Purse();
    // Rounded up to full hours, so that the money is there when the time is over. If 6 are missing
    // at 20 a day, that is 7.2 hours, shown as 8.
    TimeSpan wait = std::chrono::ceil<std::chrono::hours>(Seconds(missing / settings->purse.aDay * 86400));
    return (missing > 0 ? settings->tooLittle : settings->description)
        .Localize({{"[purse]", PurseText()}, {"[time]", CommonLocalizationKeys::TwoSectionsTime(wait, false, true)}});
}

// ---- payments

std::optional<StoreProduct> StoreStandIn::Product(const std::string& productId) const {
    auto settings = Settings();
    auto sold = catalogue.find(productId);
    auto price = settings->prices.find(productId);
    // Sold only if it is both in the catalogue and has a price in the settings.
    if (sold == catalogue.end() || price == settings->prices.end()) return {};
    auto receipt = book.receipts.find(productId);
    StoreProduct product;
    product.isValid = true;
    product.id = productId;
    product.receipt = receipt == book.receipts.end() ? "" : receipt->second;
    product.price = price->second;
    product.currency = settings->currency;
    product.priceString = settings->Price(price->second);
    product.title = sold->second->Title();
    return product;
}

Task<> StoreStandIn::Sell(StoreProduct product) {
    bool pays = false;
    if (present) pays = co_await present(product);
    // The purse is looked at after the answer, since another sale may have emptied it meanwhile.
    // Without `present` nobody pays, and the sale ends as cancelled.
    if (!pays || product.price > Purse()) {
        listener->OnPurchaseFailed(
            product.id, pays ? PurchaseFailureReason::PaymentDeclined : PurchaseFailureReason::UserCancelled, "");
        co_return;
    }
    // Kept to undo the price, the count and the open payment together if the book can't be
    // written.
    Book before = book;
    // Paying moves the beginning forward: 100 in the purse less 60 leaves 40, which at 20 a day
    // means that it began 2 days ago.
    if (clock) book.purseBegan = Today() - (Purse() - product.price) / Settings()->purse.aDay;
    // Unlike any before, also when the book was lost: a game refuses a transaction that it knows.
    std::string number =
        fmt::format("{}-{:08x}{:08x}", ++book.payments, Chance().Int(0, INT_MAX), Chance().Int(0, INT_MAX));
    Payment payment{number, product.id};
    book.open.push_back(payment);
    std::string error = WriteBook();
    if (!error.empty()) {  // so he has not paid
        book = before;
        listener->OnPurchaseFailed(product.id, PurchaseFailureReason::Unknown, error);
        co_return;
    }
    co_await Deliver(std::move(payment));
}

Task<> StoreStandIn::Deliver(Payment payment) {
    double wait = 0;
    if (seconds) wait = seconds();
    co_await Delay(wait);
    // The payment stays open in the book, so nothing is lost.
    if (!listener) co_return;  // at the next start
    // If the listener keeps the payment waiting, it confirms it later by itself.
    bool waits = listener->ProcessPurchase(PaymentType::Google, payment.productId, payment.transactionId);
    if (!waits) ConfirmPendingPurchase(payment.transactionId);
}

void StoreStandIn::DeliverAgain() {
    // Goes through a copy, because a delivery may confirm its payment and erase it from
    // `book.open`.
    for (const Payment& payment : std::vector(book.open)) Deliver(payment).Forget();
}

void StoreStandIn::ConfirmPendingPurchase(const std::string& transactionId) {
    auto payment = std::ranges::find(book.open, transactionId, &Payment::transactionId);
    // Already confirmed, or never known here.
    if (payment == book.open.end()) return;
    auto sold = catalogue.find(payment->productId);
    // Only what is bought once leaves a receipt, which Product then shows.
    if (sold != catalogue.end() && sold->second->ProductType() == ProductType::NonConsumable)
        book.receipts[payment->productId] = transactionId;
    book.open.erase(payment);
    // The payment is then still open on disk. When it comes again, the game knows its transaction
    // and gives nothing twice.
    if (std::string error = WriteBook(); !error.empty()) Log::Warning("The till will deliver again: {}", error);
}

std::vector<std::string> StoreStandIn::UnderWay() const {
    std::vector<std::string> products;
    for (const Payment& payment : book.open) products.push_back(payment.productId);
    return products;
}

// Nothing to fetch: the receipts came with the book in Start.
Task<std::string> StoreStandIn::Restore() { co_return ""; }

// Returns the error as text, empty when written, so that Sell can take the payment back.
std::string StoreStandIn::WriteBook() const {
    try {
        WriteFile(BookFile(), ToJson(book));
        return "";
    } catch (const std::exception& error) {
        return error.what();
    }
}
