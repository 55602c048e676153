#pragma once
#include "engine/base/fields.h"
#include "engine/base/object.h"

// Whether an offer or an ad may come now.
class OfferTriggerCondition : public Object {
public:
    virtual bool IsTrue() const = 0;
};

class HasInterstitialUnit : public OfferTriggerCondition {  // an ad between two jobs is loaded
public:
    FIELDS();
    bool IsTrue() const override;
};

class LastShownInterstitialCondition : public OfferTriggerCondition {  // the last one is long enough ago
public:
    FIELDS();
    bool IsTrue() const override;
};
