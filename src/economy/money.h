#pragma once
#include <cmath>

#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "engine/flow/observable.h"

enum class CurrencyAccrualType : int;

// A sum as people count it: cards leave no 439.99997 where 440 is meant.
inline float Cents(double amount) { return float(std::round(amount * 100) / 100); }

class MoneyStatusComponent : public Component {
public:
    TYPE_ALIAS(MoneyStatusComponent);
    SAVED(money);
    FIELDS(money);
    float money = 0;
};

// The cash of one center.
class MoneyController : public EntityController {
public:
    TYPE_ALIAS(MoneyController);
    void SetEntity(const Ref<::Entity>& to) override;

    const Reactive<float>& Money() const { return money; }
    float MoneyLeft() const { return money.Value(); }
    int MoneyLeftInt() const { return ToInt(MoneyLeft()); }

    void AddMoney(float amount);  // a loss is negative, and ends at 0
    bool CanSpend(float amount) const { return MoneyLeft() >= amount; }
    [[nodiscard]] bool TrySpendMoney(float amount, bool addToVault = false);

private:
    void SetMoney(float to);
    Ref<MoneyStatusComponent> status;
    Reactive<float> money;
};

class GemsStatusComponent : public Component {
public:
    TYPE_ALIAS(GemsStatusComponent);
    SAVED(gems);
    FIELDS(gems);
    int32_t gems = 0;
};

// On the application's broker, after each change.
struct GemsBalanceMessage {
    int gems;  // now
    bool isAdded;
    CurrencyAccrualType accrualType;
    int delta;  // how many were added or spent
};

// The gems of the game.
class GemsController : public EntityController {
public:
    TYPE_ALIAS(GemsController);
    void SetEntity(const Ref<::Entity>& to) override;

    const Reactive<int>& Gems() const { return gems; }
    int GemsLeft() const { return gems.Value(); }

    void AddGems(int amount, CurrencyAccrualType accrualType);
    bool CanSpend(int amount) const { return GemsLeft() >= amount; }
    [[nodiscard]] bool TrySpendGems(int amount);

private:
    void SetGems(int to);
    Ref<GemsStatusComponent> status;
    Reactive<int> gems;
};
