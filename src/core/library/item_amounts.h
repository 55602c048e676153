#pragma once
#include "core/library/entity.h"

namespace Utilities {

// What a blueprint of a reward makes: its controller is an item.
class IItem {
public:
    virtual void Grant(int amount) = 0;
    virtual int Priority() const = 0;

protected:
    ~IItem() = default;
};

// An item whose grants are counted: each sends an `ItemAmountChangedMessage` over the `GlobalMessenger`.
class IAnalyticsItem {
public:
    virtual std::string ID() const = 0;
    virtual std::vector<std::string> StringParams() const { return {}; }
    virtual std::vector<int> IntParams() const { return {}; }

protected:
    virtual ~IAnalyticsItem() = default;
};
struct ItemAmountChangedMessage {
    Ref<IAnalyticsItem> item;
    int delta;
};

ENUM(AmountMode, Fixed, Range);
struct AmountData {
    AmountMode mode{};
    int value = 1;                   // when fixed
    int minValue = 1, maxValue = 2;  // both included; drawn anew each time
    FIELDS(mode, value, minValue, maxValue);

    int GetValue() const;
    std::string DisplayedValue() const;  // "5" or "5-10"
};

// A reward as designers write it.
struct ItemData {
    Blueprint item;
    AmountData amount;
    FIELDS(item, amount);
};

// A reward with its item made, ready to be shown and granted.
class ItemInstanceData {
public:
    ItemInstanceData() = default;
    ItemInstanceData(Blueprint blueprint, AmountData amount);
    void Grant() const;

    Ref<IItem> item;
    AmountData amount;
    Blueprint blueprint;
};

}  // namespace Utilities
