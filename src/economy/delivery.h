#pragma once
#include <functional>
#include <string>

// What is paid for may be several things, and each comes by itself:
//     Delivery::Part([] { Game::AdsController->PurchaseNoAds(); });
//     Delivery::Part([] { Game::GemsController->AddGems(300, CurrencyAccrualType::Bought); });
// One that throws is reported and keeps no other back. It comes with the next delivery of the same payment, and only
// it. A part may have parts of its own. Outside any delivery nothing is noted, and nothing comes later.
class Delivery {
public:
    explicit Delivery(std::string id) : id(std::move(id)), outer(std::exchange(running, this)) {}
    ~Delivery() { running = outer; }
    Delivery(const Delivery&) = delete;
    Delivery& operator=(const Delivery&) = delete;

    static void Part(const std::function<void()>& give);
    static bool IsWhole() { return !running || running->isWhole; }  // so far

private:
    static inline Delivery* running = nullptr;
    std::string id;
    Delivery* outer;
    int parts = 0;
    bool isWhole = true;
};
