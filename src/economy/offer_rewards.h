#pragma once
#include "collection/card.h"
#include "collection/chest_config.h"
#include "collection/staff_skin.h"
#include "engine/base/enum.h"
#include "engine/content/content.h"
#include "engine/draw/sprite.h"
#include "engine/flow/observable.h"

class BaseTimeSkipConfig;

ENUM(ERewardType, Unknown, Gems, Cash);

// What an offer, a box or an ad gives, as designers write it: exactly what it shows.
class GenericReward : public Object {
public:
    Address<Sprite> icon;
    FIELDS(icon);
    virtual ERewardType RewardType() const { return ERewardType::Unknown; }
    virtual int Amount() const { return 1; }
    virtual std::string AmountString() const;
    virtual const Address<Sprite>& RewardIcon() const { return icon; }
    virtual std::string Title() const { return AmountString(); }   // where it is called by its name
    virtual Observable<> OnViewUpdate() const { return {}; }       // the amount may be another by now
    virtual Ref<GenericReward> AsPromised() { return Ref(this); }  // for whoever is paid later what he sees now
    virtual void Grant() const = 0;
};

class CashReward : public GenericReward {  // for the center the player is in
public:
    int amount = 0;
    MORE_FIELDS(GenericReward, amount);
    ERewardType RewardType() const override { return ERewardType::Cash; }
    int Amount() const override { return amount; }
    void Grant() const override;
};

class GemsReward : public GenericReward {
public:
    int amount = 0;
    MORE_FIELDS(GenericReward, amount);
    ERewardType RewardType() const override { return ERewardType::Gems; }
    int Amount() const override { return amount; }
    std::string Title() const override;
    void Grant() const override;
};

class CardReward : public GenericReward {  // shards of one card, by chance
public:
    int amount = 1;
    Rarity cardRarity{};
    MORE_FIELDS(GenericReward, amount, cardRarity);
    int Amount() const override { return amount; }
    void Grant() const override;
};

class ChestReward : public GenericReward {
public:
    ChestType chestType{};
    MORE_FIELDS(GenericReward, chestType);
    void Grant() const override;
};

class PatronPercentReward : public GenericReward {  // a share of what the sponsor usually gives here
public:
    float _percent = 1;  // 0.5 is half
    MORE_FIELDS(GenericReward, _percent);
    ERewardType RewardType() const override { return ERewardType::Cash; }
    int Amount() const override;
    Observable<> OnViewUpdate() const override;
    Ref<GenericReward> AsPromised() override;
    void Grant() const override;
};

class TimeSkipReward : public GenericReward {
public:
    Ref<BaseTimeSkipConfig> config;
    MORE_FIELDS(GenericReward, config);
    ERewardType RewardType() const override { return ERewardType::Cash; }
    std::string AmountString() const override;
    Observable<> OnViewUpdate() const override;
    void Grant() const override;
};

// A look; whoever owns it gets something else.
class SkinReward : public GenericReward {
public:
    int amount = 1;
    StaffSkin staffSkin{};
    Ref<GenericReward> alternativeReward;
    MORE_FIELDS(GenericReward, amount, staffSkin, alternativeReward);
    int Amount() const override;
    const Address<Sprite>& RewardIcon() const override;
    std::string Title() const override;
    void Grant() const override;

private:
    bool IsOwned() const;
};

class RandomSkinReward : public GenericReward {  // any look that can still be won
public:
    Ref<GenericReward> alternativeReward;  // when there is none
    MORE_FIELDS(GenericReward, alternativeReward);
    void Grant() const override;
};
