#pragma once
#include "engine/base/enum.h"
#include "engine/base/fields.h"
#include "engine/base/object.h"

ENUM(ERewardType, Unknown, Gems, Cash);

// What an offer or an ad gives, as designers write it.
class GenericReward : public Object {
public:
    virtual ERewardType RewardType() const { return ERewardType::Unknown; }
    virtual int Amount() const = 0;
    virtual void Grant() const = 0;
};

class CashReward : public GenericReward {  // for the center the player is in
public:
    int amount = 0;
    FIELDS(amount);
    ERewardType RewardType() const override { return ERewardType::Cash; }
    int Amount() const override { return amount; }
    void Grant() const override;
};

class GemsReward : public GenericReward {
public:
    int amount = 0;
    FIELDS(amount);
    ERewardType RewardType() const override { return ERewardType::Gems; }
    int Amount() const override { return amount; }
    void Grant() const override;
};
