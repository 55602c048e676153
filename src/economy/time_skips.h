#pragma once
#include "engine/content/content.h"
#include "engine/draw/sprite.h"
#include "engine/flow/observable.h"

// Hours that the player doesn't have to wait for: sold for gems, or given as a reward.
class BaseTimeSkipConfig : public Asset {
public:
    Address<Sprite> picture;
    int cost = 0;  // gems
    int hoursToSkip = 0;
    std::string analyticsId;
    FIELDS(picture, cost, hoursToSkip, analyticsId);

    std::string Title() const;                        // "8h"
    virtual std::string DisplayValue() const = 0;     // what it gives now: "+ 12,400"
    virtual Observable<> OnViewUpdate() const = 0;    // that may be another by now
    virtual bool CanGrant() const { return true; }
    bool TryGrant();  // sells it: pays, gives and saves at once

protected:
    virtual int OnGrant() = 0;  // how much it gave
    virtual std::string_view Kind() const = 0;  // for analytics
};

class CashTimeSkipConfig : public BaseTimeSkipConfig {
public:
    int minIncome = 1000;
    MORE_FIELDS(BaseTimeSkipConfig, minIncome);
    std::string DisplayValue() const override;
    Observable<> OnViewUpdate() const override;

private:
    int CalculateCash() const;
    int OnGrant() override;
    std::string_view Kind() const override { return "money"; }
};

class CuredTimeSkipConfig : public BaseTimeSkipConfig {
public:
    std::string DisplayValue() const override;
    Observable<> OnViewUpdate() const override;
    bool CanGrant() const override { return CalculateCured() > 0; }

private:
    int CalculateCured() const;
    int OnGrant() override;
    std::string_view Kind() const override { return "infected"; }
};
