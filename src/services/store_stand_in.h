#pragma once
#include <map>

#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/flow/task.h"
#include "services/payment_processor.h"

class StoreStandInSettings : public Asset {
public:
    std::string currency;  // "XTS"
    LocalizableText priceText, title, description;
    std::pair<float, float> answerSeconds{0.6f, 2.4f};
    std::map<std::string, double> prices;  // of the products it sells
    struct Purse {
        double atFirst = 0, aDay = 1, most = 0;
        FIELDS(atFirst, aDay, most);
    } purse;
    LocalizableText tooLittle;  // in it
    FIELDS(currency, priceText, title, description, answerSeconds, prices, purse, tooLittle);
    std::string Price(double amount) const;
};

// Stands in for the shop of the platform: a toy till that takes play money, of which the player gets some every day.
// Its book in the data folder is written before it says "paid", and what isn't confirmed there is delivered again at
// the next start.
class StoreStandIn final : public PlatformStore {
public:
    Task<std::string> Start(std::vector<Ref<IInAppPurchase>> catalogue) override;
    std::optional<StoreProduct> Product(const std::string& productId) const override;
    void InitiatePurchase(const StoreProduct& product) override { Sell(product).Forget(); }
    void ConfirmPendingPurchase(const std::string& transactionId) override;
    std::vector<std::string> UnderWay() const override;
    void DeliverAgain() override;
    Task<std::string> Restore() override;

    // How it behaves. `present` asks the player and ends with whether he pays; the answer takes `seconds` to arrive.
    std::function<Task<bool>(StoreProduct product)> present;
    std::function<double()> seconds;
    std::string startFails;
    static double AnswerSeconds();    // as the settings say
    std::function<DateTime()> clock;  // of the purse, which is always full without one

    double Purse() const;
    std::string PurseText() const;
    std::string Terms(double price) const;  // what the purse holds, or when that will be enough

    struct Payment {
        std::string transactionId, productId;
        FIELDS(transactionId, productId);
    };
    struct Book {
        int payments = 0;                             // ever
        std::vector<Payment> open;                    // paid for, and not confirmed
        std::map<std::string, std::string> receipts;  // of what one buys only once, by product
        double purseBegan = 0;                        // the day on which the purse was empty
        FIELDS(payments, open, receipts, purseBegan);
    };
    const Book& Payments() const { return book; }

private:
    Task<> Sell(StoreProduct product);
    Task<> Deliver(Payment payment);
    double Today() const;
    std::string WriteBook() const;  // what went wrong
    Book book;
    std::map<std::string, Ref<IInAppPurchase>> catalogue;
};
