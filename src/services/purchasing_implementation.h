#pragma once
#include <deque>
#include <set>

#include "engine/flow/task.h"
#include "services/payment_processor.h"

// Sells for real money. What is paid for arrives, and only once, whatever happens between:
//
//   the shop takes the money and notes it     a kill from here on: it delivers the payment again
//   the game gives the goods, notes the transaction, saves
//   the shop hears that it is done with       a kill before: delivered again, and known by its transaction
//
// While the game can't take it, a payment waits here.
class PurchasingImplementation final : public Object, public IPurchasing, public IPaymentListener {
public:
    PurchasingImplementation(Ref<PlatformStore> store, Ref<PaymentProcessor> byCard);
    // In the order in which the store lists them, and everybody hears of purchases.
    void RegisterSource(Ref<IInAppSource> source) { sources.push_back(std::move(source)); }
    void RegisterHandler(IPurchasingEventsHandler& handler) { handlers.push_back(&handler); }
    void Initialize(Ref<IPurchaseProcessor> game);

    ProductData GetProductData(const std::string& productId) override;
    bool IsUnderWay(const std::string& productId) override;
    bool IsOrdered(const std::set<std::string>& forGood) const override;
    Observable<>& OnChange() override { return onChange; }
    void InitiatePurchase(const std::string& productId) override;
    Task<RestoreResult> RestorePurchases() override;
    void SetPaymentProcessor(PaymentType type) override { preferred = type; }
    bool TakesCards() const override;

private:
    struct PendingPurchase {
        PaymentType from;
        std::string productId, transactionId;
        bool isTold = false;    // that it is here
        bool isBroken = false;  // giving it failed halfway: again after a restart, not every second
    };

    Task<> StartStore();
    void OnStarted();
    Ref<IInAppPurchase> Find(const std::string& productId) const;
    PaymentProcessor& ProcessorOf(PaymentType type) const;
    bool ProcessPurchase(PaymentType from, const std::string& productId, const std::string& transactionId) override;
    void OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason,
                          const std::string& message) override;
    bool Apply(PendingPurchase& payment);  // false: it has to wait
    void CheckPendingPurchases();
    void End(const std::string& productId);
    template <class... T, class... Given>
    void Tell(void (IPurchasingEventsHandler::*event)(T...), const Given&... given);

    Ref<PlatformStore> store;
    Ref<PaymentProcessor> byCard;
    Ref<IPurchaseProcessor> game;
    std::vector<Ref<IInAppSource>> sources;
    std::vector<IPurchasingEventsHandler*> handlers;
    PaymentType preferred = PaymentType::Google;
    bool isStarted = false, isRestoring = false;
    std::set<std::string> underWay;
    std::set<std::string> awaited;  // by somebody who has ordered it in this run
    std::deque<PendingPurchase> pendingPurchases;
    Subscription checkPending;
    CancelSource starting;
    Subject<> onChange;
};
