#pragma once
#include "engine/content/content.h"
#include "progression/tutorial_type.h"

class ChainOfOffersConfig;

// Whether an offer or an ad may come now.
class OfferTriggerCondition : public Object {
public:
    virtual bool IsTrue() const = 0;
};

class GroupCondition : public OfferTriggerCondition {  // all of these
public:
    std::vector<Ref<OfferTriggerCondition>> conditions;
    FIELDS(conditions);
    bool IsTrue() const override;
};

// ---- ads between two jobs

class HasInterstitialUnit : public OfferTriggerCondition {  // one is loaded
public:
    FIELDS();
    bool IsTrue() const override;
};

class LastShownInterstitialCondition : public OfferTriggerCondition {  // the last one is long enough ago
public:
    FIELDS();
    bool IsTrue() const override;
};

// ---- how far the player is

class TargetCenterCondition : public OfferTriggerCondition {
public:
    int centerNumber = 1;    // events have 11 and 12
    bool passAfter = false;  // also in all later ones
    FIELDS(centerNumber, passAfter);
    bool IsTrue() const override;
};

class TutorialCompletedCondition : public OfferTriggerCondition {
public:
    AuxiliaryTutorialType tutorial{};
    FIELDS(tutorial);
    bool IsTrue() const override;
};

// ---- chains of boxes: one that never was is long ago

class ChainOfOfferFinishedCondition : public OfferTriggerCondition {
public:
    Address<ChainOfOffersConfig> config;  // by its name: it may be the chain that asks
    int timeInMinutes = 0;
    FIELDS(config, timeInMinutes);
    bool IsTrue() const override;
};

class LastShownTimeCondition : public OfferTriggerCondition {
public:
    Address<ChainOfOffersConfig> config;
    int timeInMinutes = 0;
    FIELDS(config, timeInMinutes);
    bool IsTrue() const override;
};
