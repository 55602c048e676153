/*
 * Defines the cards that bring special workers, as pairs of a config with the authored values and
 * a card that evaluates them at its current level. A config gets its kind of worker from
 * `WorkerCardConfigOf`, and the card passes that on to whoever looks for the right guild. Cards
 * for scientists and therapists also share `IFastWorkerCard`, so their work time can be asked
 * without knowing the exact card. The effects of the others are read through methods of their own
 * class.
 */
#pragma once
#include "agents/agent_type.h"
#include "collection/value_cards.h"
#include "engine/base/name_hash.h"
#include "modules/facility_tier.h"

// A card that brings a worker with a name into the guild of his kind.
class SpecialWorkerCardConfig : public CardConfig {
public:
    ::CardId workerId{};
    // Handed out as a plain number by `ISpecialWorkerCard::ConfigId`.
    NameId workerConfig;  // the blueprint of the worker
    MORE_FIELDS(CardConfig, workerId, workerConfig);
    ::CardId CardId() const final { return workerId; }
    // Left open here and answered by `WorkerCardConfigOf`, so a new config states its kind once,
    // as a template argument.
    virtual ::AgentType AgentType() const = 0;
    // Refuses a `workerId` that doesn't belong to the kind given by `AgentType`.
    void OnLoaded() override;
};
class ISpecialWorkerCard : public CardOf<SpecialWorkerCardConfig> {
public:
    using CardOf::CardOf;
    ::AgentType AgentType() const { return Config().AgentType(); }
    int32_t ConfigId() const { return Config().workerConfig; }

private:
    // Respawns the special worker of the guild in the current center; without such a guild it does
    // nothing.
    void OnUnlocked() override;  // he comes at once
};

// Scientists and therapists ask it how long their work takes.
class IFastWorkerCard : public ISpecialWorkerCard {
public:
    using ISpecialWorkerCard::ISpecialWorkerCard;
    // The neutral answer, for cards whose effect isn't about time. The Trevane, Doctor Strange and
    // Xavier cards keep it, so their scientists work at the usual pace.
    virtual float TimeFactor() const { return 1; }
};

// Ties a config to its card class and its kind. The card class is only named in the argument, as
// in `class SpecialOrderlyCard`, because it is defined after its config and needs it complete.
template <class Card_, ::AgentType type>
class WorkerCardConfigOf : public CardConfigOf<Card_, SpecialWorkerCardConfig> {
public:
    ::AgentType AgentType() const override { return type; }
};

// Orderlies
class SpecialOrderlyCardConfig : public WorkerCardConfigOf<class SpecialOrderlyCard, AgentType::Orderly> {
public:
    CappedValue hp, damage, speed, perception;
    // Names `SpecialWorkerCardConfig` as the parent, since the template in between has no fields
    // of its own.
    MORE_FIELDS(SpecialWorkerCardConfig, hp, damage, speed, perception);
};
class SpecialOrderlyCard : public CardOf<SpecialOrderlyCardConfig, ISpecialWorkerCard> {
public:
    using CardOf::CardOf;
    // The three bonuses are whole amounts from `Term`, while the speed is a multiplier from
    // `Factor`, where 1 means no change.
    int HpBonus() const { return Config().hp.Term(Level()); }
    int DamageBonus() const { return Config().damage.Term(Level()); }
    int PerceptionBonus() const { return Config().perception.Term(Level()); }
    float SpeedFactor() const { return Config().speed.Factor(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};

// Scientists
class SpecialScientistCardConfig : public WorkerCardConfigOf<class FastWorkerCard, AgentType::Scientist> {
public:
    CappedValue craftTime;
    MORE_FIELDS(SpecialWorkerCardConfig, craftTime);
};
// The plain faster scientist: of the four scientist cards, this is the one that overrides
// `TimeFactor`.
class FastWorkerCard : public CardOf<SpecialScientistCardConfig, IFastWorkerCard> {
public:
    using CardOf::CardOf;
    float TimeFactor() const override { return Config().craftTime.Factor(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};

class TrevaneScientistCardConfig : public WorkerCardConfigOf<class TrevaneScientistCard, AgentType::Scientist> {
public:
    CappedValue medsComfort;
    MORE_FIELDS(SpecialWorkerCardConfig, medsComfort);
};
class TrevaneScientistCard : public CardOf<TrevaneScientistCardConfig, IFastWorkerCard> {
public:
    using CardOf::CardOf;
    // Sets the comfort alone; the other parts of the tier keep their defaults.
    FacilityTier TrevaneEffect() const { return {.comfort = Config().medsComfort.Term(Level())}; }  // in every dose
    std::vector<StatText> StatsAt(int level) const override;
};

class DoctorStrangeCardConfig : public WorkerCardConfigOf<class DoctorStrangeScientistCard, AgentType::Scientist> {
public:
    CappedValue offlinePercentage, offlineMinutes;
    // Weakens both values of the card alike: at 0.1, 30 extra minutes become 3, and a factor of 2
    // becomes 1.1.
    float eventFactor = 0.1f;  // how much of the card counts in events
    MORE_FIELDS(SpecialWorkerCardConfig, offlinePercentage, offlineMinutes, eventFactor);
};
class DoctorStrangeScientistCard : public CardOf<DoctorStrangeCardConfig, IFastWorkerCard> {
public:
    using CardOf::CardOf;
    // Takes and returns hours, though `offlineMinutes` is authored in minutes. The result replaces
    // `hours` and isn't an addition to it.
    float ModifiedOfflineTimeInHours(float hours, bool isEvent) const;
    std::vector<StatText> StatsAt(int level) const override;
};

class XavierCardConfig : public WorkerCardConfigOf<class XavierScientistCard, AgentType::Scientist> {
public:
    CappedValue reduceDamage;
    MORE_FIELDS(SpecialWorkerCardConfig, reduceDamage);
};
class XavierScientistCard : public CardOf<XavierCardConfig, IFastWorkerCard> {
public:
    using CardOf::CardOf;
    // The term is added, so it has to be negative to reduce: with -3, a damage of 10 becomes 7. A
    // damage of 2 becomes 0, because the result never drops below zero and so can't heal.
    int ModifiedDamage(int damage) const { return std::max(damage + Config().reduceDamage.Term(Level()), 0); }
    std::vector<StatText> StatsAt(int level) const override;
};

// Janitors
class FastJanitorCardConfig : public WorkerCardConfigOf<class FastJanitorCard, AgentType::Janitor> {
public:
    CappedValue speed;
    MORE_FIELDS(SpecialWorkerCardConfig, speed);
};
class FastJanitorCard : public CardOf<FastJanitorCardConfig, ISpecialWorkerCard> {
public:
    using CardOf::CardOf;
    // Not part of a shared interface: whoever needs the speed of a janitor has to know this class.
    float SpeedFactor() const { return Config().speed.Factor(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};

// Builders
class EngineerCardConfig : public WorkerCardConfigOf<class EngineerCard, AgentType::Builder> {
public:
    CappedValue constructionTime;
    MORE_FIELDS(SpecialWorkerCardConfig, constructionTime);
};
class EngineerCard : public CardOf<EngineerCardConfig, ISpecialWorkerCard> {
public:
    using CardOf::CardOf;
    // Turns a factor on time into one on speed by mirroring it around 1: a time factor of 0.8
    // gives 1.2, and 1 stays 1. A smaller time factor thus gives a higher speed.
    float ConstructionIncreaseSpeedFactor() const { return 2 - Config().constructionTime.Factor(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};

class BuilderElfConfig : public WorkerCardConfigOf<class BuilderElfCard, AgentType::Builder> {
public:
    CappedValue constructionSpeedUpCost;
    MORE_FIELDS(SpecialWorkerCardConfig, constructionSpeedUpCost);
};
class BuilderElfCard : public CardOf<BuilderElfConfig, ISpecialWorkerCard> {
public:
    using CardOf::CardOf;
    // Multiplies the price of speeding up a construction, not its duration, which is the matter of
    // `EngineerCard`.
    float ConstructionSpeedUpCostFactor() const { return Config().constructionSpeedUpCost.Factor(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};

class DunmerrowConfig : public WorkerCardConfigOf<class DunmerrowCard, AgentType::Builder> {
public:
    CappedValue cashTransportation;
    MORE_FIELDS(SpecialWorkerCardConfig, cashTransportation);
};
class DunmerrowCard : public CardOf<DunmerrowConfig, ISpecialWorkerCard> {
public:
    using CardOf::CardOf;
    // A builder's card by kind, though its effect concerns the transport of cash and not
    // construction.
    float CashTransportationFactor() const { return Config().cashTransportation.Factor(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};

// Therapists
class SpecialTherapistCardConfig : public WorkerCardConfigOf<class SpecialTherapistCard, AgentType::Therapist> {
public:
    CappedValue visitTime;
    MORE_FIELDS(SpecialWorkerCardConfig, visitTime);
};
class SpecialTherapistCard : public CardOf<SpecialTherapistCardConfig, IFastWorkerCard> {
public:
    using CardOf::CardOf;
    // Overrides the same method as the scientist's card, so the length of a visit is asked through
    // `IFastWorkerCard` as well.
    float TimeFactor() const override { return Config().visitTime.Factor(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};

// Cooks
class FastCookCardConfig : public WorkerCardConfigOf<class FastCookCard, AgentType::Cook> {
public:
    CappedValue cookingTime;
    MORE_FIELDS(SpecialWorkerCardConfig, cookingTime);
};
class FastCookCard : public CardOf<FastCookCardConfig, ISpecialWorkerCard> {
public:
    using CardOf::CardOf;
    // Cooks stand outside `IFastWorkerCard`, so this factor has to be asked for by its own name
    // and isn't found through `TimeFactor`.
    float CookingTimeFactor() const { return Config().cookingTime.Factor(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};
