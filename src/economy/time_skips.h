#pragma once
#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/flow/observable.h"

// Hours that the player needn't wait for, in the hospital he is in: sold for gems, or given as a reward.
class BaseTimeSkipConfig : public Asset {
public:
    int cost = 0;  // gems
    int hoursToSkip = 0;
    std::string analyticsId;
    FIELDS(cost, hoursToSkip, analyticsId);

    std::string Title() const;         // "8h"
    std::string DisplayValue() const;  // what it gives now: "+ 12,400"
    std::string Thing() const;         // the same as one is asked about it: "+12,400 cash"
    bool CanGrant() const { return Value() >= 1; }
    bool TryGrant();                                // sells it; false: too few gems, or nothing to give
    virtual Observable<> OnViewUpdate() const = 0;  // its value may be another by now

protected:
    virtual double Value() const = 0;
    virtual void OnGrant() = 0;
    virtual const char* Kind() const = 0;  // for analytics
    virtual LocalizableText ThingText() const = 0;
};

class CashTimeSkipConfig : public BaseTimeSkipConfig {
public:
    int minIncome = 1000;
    MORE_FIELDS(BaseTimeSkipConfig, minIncome);
    Observable<> OnViewUpdate() const override;

private:
    double Value() const override;
    void OnGrant() override;
    const char* Kind() const override { return "money"; }
    LocalizableText ThingText() const override { return LocalizableText("{gems.cash}"); }
};

class CuredTimeSkipConfig : public BaseTimeSkipConfig {
public:
    Observable<> OnViewUpdate() const override;

private:
    double Value() const override;
    void OnGrant() override;
    const char* Kind() const override { return "infected"; }
    LocalizableText ThingText() const override { return LocalizableText("{gems.cured}"); }
};
