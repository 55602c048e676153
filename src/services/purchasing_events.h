/*
 * Lists what a purchase can come to and the events that tell of it. PurchasingImplementation calls
 * these on its registered handlers in the course of an order, and the texts come as string views,
 * so a handler that wants to keep one has to copy it.
 */
#pragma once
#include <string>
#include <string_view>

#include "engine/base/enum.h"

// Goes with OnPurchaseFailed. A product the store doesn't know is told through
// OnProductNotAvailable instead, without a reason.
ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid,
     UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown);

// What the store knows of a product.
struct ProductData {
    // Stays false in the answer for an unknown product or a store that hasn't started, so look
    // here before using the price.
    bool isValid = false;
    std::string id, receipt;
    double price = 0;
    std::string currency, priceString;
};

// Hears what becomes of purchases for real money.
class IPurchasingEventsHandler {
public:
    // The bodies are empty so that a handler overrides just the events it needs.
    virtual void OnInitializeFailed([[maybe_unused]] std::string_view error,
                                    [[maybe_unused]] std::string_view message) {}
    virtual void OnPurchaseInitiated([[maybe_unused]] std::string_view productId) {}
    virtual void OnProductNotAvailable([[maybe_unused]] std::string_view productId) {}
    virtual void OnPurchaseNotAvailable([[maybe_unused]] std::string_view productId) {}
    virtual void OnReceiptNotAvailable([[maybe_unused]] std::string_view productId) {}
    virtual void OnPurchaseDelayed([[maybe_unused]] std::string_view productId) {}  // paid for, and given later
    virtual void OnTransactionAlreadyCompleted([[maybe_unused]] std::string_view productId) {}
    virtual void OnPurchaseFailed([[maybe_unused]] std::string_view productId,
                                  [[maybe_unused]] PurchaseFailureReason reason,
                                  [[maybe_unused]] std::string_view message) {}
    virtual void OnPurchaseCompleted([[maybe_unused]] std::string_view transactionId,
                                     [[maybe_unused]] std::string_view productId,
                                     [[maybe_unused]] const ProductData& product) {}
    virtual void OnPurchaseRestored([[maybe_unused]] std::string_view productId) {}

protected:
    // Protected and not virtual: nobody can delete a handler through this interface, and whoever
    // made it keeps it.
    ~IPurchasingEventsHandler() = default;
};
