/*
 * Declares the objectives and conditions that quests are put together from. Most objectives derive
 * from MessageObjective, which listens to one type of message and adds what Amount makes of it; a
 * subclass overrides Amount where a message is not simply worth 1. The others subscribe in their
 * own way, because they join messages, follow another list or compare days. Progress is kept by
 * the quest that is passed in, not by the objective. Conditions answer when they are asked and
 * don't announce a change, so they must be asked again.
 */
#pragma once
#include "app/game.h"
#include "app/game_messages.h"
#include "collection/card.h"
#include "collection/chest_mechanic.h"
#include "economy/cash_transport.h"
#include "modules/facilities_module.h"
#include "modules/junk.h"
#include "modules/workshop.h"
#include "patients/needs.h"
#include "progression/periodic_quests.h"

// What the quests of the day and the week ask for, and when they can be done. Nothing here has a state of its own.

// Counts what a message of the game tells.
template <class Message>
class MessageObjective : public Utilities::IntObjective {
public:
    MORE_FIELDS(IntObjective);
    Subscription ActiveStateSubs(Utilities::IntQuestController& quest) const override {
        // Holds both the objective and the quest without owning them, so it must end before either
        // goes. The quest ends it with each call of SetState.
        return Game::MessageBroker.Receive<Message>().Subscribe([this, &quest](const Message& message) {
            // Because 0 is dropped, Amount also serves as a filter: a subclass returns 0 for a
            // message that doesn't count.
            if (int amount = Amount(message); amount > 0) quest.UpdateProgressByDelta(amount);
        });
    }

private:
    virtual int Amount(const Message&) const { return 1; }
};

class BuildModuleObjective : public MessageObjective<ModuleBuiltMessage> {
public:
    std::function<void()> HelperAction() const override;
};

class CardCollectObjective : public MessageObjective<CardCollectMessage> {
public:
    std::function<void()> HelperAction() const override;

private:
    // Counts cards, not messages: one message with 5 cards adds 5.
    int Amount(const CardCollectMessage& message) const override { return message.amount; }
};

class CashTransportationClaimedObjective : public MessageObjective<CashTransportationClaimedMessage> {
public:
    std::function<void()> HelperAction() const override;

private:
    // Counts the cash, so the required value is a sum of money and not a number of transports.
    int Amount(const CashTransportationClaimedMessage& message) const override { return message.cashAmount; }
};

// A reward on the road of an event, from a given one on.
class EventsRewardObjective : public Utilities::IntObjective {
public:
    int RustyWastelandsProgress = 1, DarkMesaProgress = 1;  // the first counts as 1
    MORE_FIELDS(IntObjective, RustyWastelandsProgress, DarkMesaProgress);
    Tokens DescriptionTokens(int difficulty) const override;
    Subscription ActiveStateSubs(Utilities::IntQuestController& quest) const override;
    std::function<void()> HelperAction() const override;  // while an event runs

private:
    int ProgressFor(CenterType event) const {
        // Everything but Event1 takes the second number, so a further type of event would share
        // it.
        return event == CenterType::Event1 ? RustyWastelandsProgress : DarkMesaProgress;
    }
};

class GemsSpendObjective : public Utilities::IntObjective {
public:
    MORE_FIELDS(IntObjective);
    // Gems that come in are skipped and don't take progress back.
    Subscription ActiveStateSubs(Utilities::IntQuestController& quest) const override;
    std::function<void()> HelperAction() const override;
};

class JunkCleanedObjective : public MessageObjective<JunkCleanedMessage> {};

// By how much patients feel better, all together.
class NeedIncreaseObjective : public MessageObjective<NeedIncreaseMessage> {
public:
    std::function<void()> HelperAction() const override;

protected:
    // Stat and room are fixed by the subclass and are not among the fields. Each need has a class
    // of its own, which also lets QuestDescriptionService tell them apart, since it looks for the
    // exact type.
    NeedIncreaseObjective(Stat stat, ModuleType module) : stat(stat), module(module) {}

private:
    // The messages of all needs arrive here; those of another stat give 0 and are dropped.
    int Amount(const NeedIncreaseMessage& message) const override { return message.stat == stat ? message.amount : 0; }
    Stat stat;
    // Used only by the helper. What is counted goes by the stat, wherever the patient got it.
    ModuleType module;  // where they get it
};
struct NeedComfortIncreaseObjective : NeedIncreaseObjective {
    NeedComfortIncreaseObjective() : NeedIncreaseObjective(Stat::Comfort, ModuleType::Cell) {}
};
struct NeedFoodIncreaseObjective : NeedIncreaseObjective {
    NeedFoodIncreaseObjective() : NeedIncreaseObjective(Stat::Food, ModuleType::DiningHall) {}
};
struct NeedHealthIncreaseObjective : NeedIncreaseObjective {
    NeedHealthIncreaseObjective() : NeedIncreaseObjective(Stat::Health, ModuleType::MedicalOffice) {}
};
struct NeedHygieneIncreaseObjective : NeedIncreaseObjective {
    NeedHygieneIncreaseObjective() : NeedIncreaseObjective(Stat::Hygiene, ModuleType::MaintenanceRoom) {}
};
struct NeedJoyIncreaseObjective : NeedIncreaseObjective {
    NeedJoyIncreaseObjective() : NeedIncreaseObjective(Stat::Joy, ModuleType::Yard) {}
};

class OpenChestObjective : public MessageObjective<ChestOpenedEvent> {
public:
    std::function<void()> HelperAction() const override;
};

// To be here, once a day. Days turn at the hour at which the quests do.
class OpenGameObjective : public Utilities::IntObjective {
public:
    MORE_FIELDS(IntObjective);
    Subscription ActiveStateSubs(Utilities::IntQuestController& quest) const override;

private:
    // The one thing that differs for the week: the comparison of days is shared, and only the
    // start that sets the turn of the day comes from another timer.
    virtual DateTime GetStartTime() const;
};
class WeeklyOpenGameObjective : public OpenGameObjective {
    DateTime GetStartTime() const override;
};

class OutbreakWonObjective : public MessageObjective<OutbreakFinishedMessage> {
    // Every outbreak that finishes sends a message, so the result has to be checked.
    int Amount(const OutbreakFinishedMessage& message) const override;
};

class PatientCuredObjective : public MessageObjective<CuredMessage> {
public:
    std::function<void()> HelperAction() const override;

private:
    // One message may stand for several patients, and each of them counts.
    int Amount(const CuredMessage& message) const override { return message.amount; }
};

// Quests of the day whose reward was taken.
class QuestsCompletedObjective : public Utilities::IntObjective {
public:
    MORE_FIELDS(IntObjective);
    // Follows the list of the day, so a quest of the week can ask for quests of the day.
    Subscription ActiveStateSubs(Utilities::IntQuestController& quest) const override;
    std::function<void()> HelperAction() const override;
};

class UpgradeFacilityObjective : public MessageObjective<FacilityUpgradeMessage> {
public:
    std::function<void()> HelperAction() const override;
};

class WatchAdsObjective : public Utilities::IntObjective {
public:
    MORE_FIELDS(IntObjective);
    // An ad that was watched and one that was claimed count 1 each.
    Subscription ActiveStateSubs(Utilities::IntQuestController& quest) const override;
    std::function<void()> HelperAction() const override;  // while somebody offers one
};

class WorkshopIncomeObjective : public MessageObjective<ToolFacilityIncomeMessage> {
public:
    std::function<void()> HelperAction() const override;

private:
    // Adds up the cash that came in, not the number of times it did.
    int Amount(const ToolFacilityIncomeMessage& message) const override { return message.cashAmount; }
};

// ---- conditions

class CenterCondition : public Utilities::ICondition {
public:
    // Compared with the ordinal number of the current center; without a center the condition isn't
    // met.
    int centerNumber = 1;
    bool passAfter = false;  // or in any later one
    FIELDS(centerNumber, passAfter);
    bool IsMet() const override;
};
class CollectorUnlockedCondition : public Utilities::ICondition {
public:
    FIELDS();
    // Asks the tutorial anew with each call, and keeps no answer.
    bool IsMet() const override;
};
class EventUnlockedCondition : public Utilities::ICondition {
public:
    FIELDS();
    bool IsMet() const override;
};
class WorkshopOnCenterCondition : public Utilities::ICondition {
public:
    FIELDS();
    // Needs a current center with a workshop in its list; the state of that room isn't looked at.
    bool IsMet() const override;
};
