#pragma once
#include "economy/offer_conditions.h"
#include "engine/flow/observable.h"
#include "ui/ui_element_type.h"

// When an offer comes. A trigger that fires while its conditions are false is lost: the offer waits for the next time.
class OfferTrigger : public Object {
public:
    bool useConditions = false;
    std::vector<Ref<OfferTriggerCondition>> conditions;  // one of these is enough
    FIELDS(useConditions, conditions);
    Observable<> Trigger() const;

protected:
    virtual Observable<> TriggerImplementation() const = 0;
};

// Any of several triggers, and then any of its own conditions.
struct ComplexTrigger {
    std::vector<Ref<OfferTrigger>> triggers;
    std::vector<Ref<OfferTriggerCondition>> conditions;
    FIELDS(triggers, conditions);
    Observable<> Trigger() const;
};

class InGameOfferTrigger : public OfferTrigger {  // the player is in the game, or comes back to it
    Observable<> TriggerImplementation() const override;
};

class OnUiElementTrigger : public OfferTrigger {  // he sees this for the first time, and nothing else wants him
public:
    UiElementType uiElementType = UiElementType::Unknown;
    MORE_FIELDS(OfferTrigger, uiElementType);

private:
    Observable<> TriggerImplementation() const override;
};

class RewardTakenTrigger : public OfferTrigger {
public:
    bool isContract = false;  // only for this one, its quests included
    int contractIndex = 0;
    MORE_FIELDS(OfferTrigger, isContract, contractIndex);

private:
    Observable<> TriggerImplementation() const override;
};

class ScenarioCompleteTrigger : public OfferTrigger {  // that lesson ends
public:
    AuxiliaryTutorialType scenario{};
    MORE_FIELDS(OfferTrigger, scenario);

private:
    Observable<> TriggerImplementation() const override;
};
