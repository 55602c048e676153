/*
 * Defines the cards whose whole effect is a number that grows with their level. A config carries
 * the designers' numbers as CappedValue fields, and the card joins them with its own level:
 * ValueCard turns the term into a factor, while TeamWorkCard and QuickResponseCard hand out two
 * plain terms. Config and card name each other as template arguments. Most configs differ in
 * nothing but their card id and the stat they show, so a template supplies both.
 */
#pragma once
#include "collection/card.h"

// A change that grows with the level of a card, up to a limit.
struct CappedValue {
    // Give both the same sign, because Term compares the product with the cap on the side of zero
    // where the product lies.
    int value = 0, cap = 0;  // for each level; the most, or the least when negative
    FIELDS(value, cap);
    int Term(int level) const;
    // Value 5 with cap 20 gives 1.15 at level 3 and 1.2 from level 4 on. A negative term lowers
    // the factor: -15 gives 0.85, and a term of -100 brings it down to 0.
    float Factor(int level) const { return 1 + float(Term(level)) * 0.01f; }  // the term counts as per cent
    std::string DisplayedTerm(int level, bool addPercentageSign) const;       // "+15%"
};

// A card that multiplies one thing in the game:
//   float cost = price * Game::Cards->GetCard<ValueCard>(CardId::RecycledMaterials)->Factor();
class ValueCardConfig;
// Knows nothing of what it multiplies: the caller picks the card by its id and applies the factor
// to its own price, time or income.
class ValueCard : public CardOf<ValueCardConfig> {
public:
    using CardOf::CardOf;
    float Factor() const;         // 1 while it is locked
    int Scale(int amount) const;  // halves go to the even number
    std::vector<StatText> StatsAt(int level) const override;
};
// Stays abstract, because the stat, and with it the card id, comes from the classes below.
class ValueCardConfig : public CardConfigOf<ValueCard> {
public:
    CappedValue boost;
    // Names the base config, so that its fields are read along with the boost.
    MORE_FIELDS(CardConfig, boost);
    // The leading colons reach the global enum, which the method of the same name hides inside the
    // class. The same goes for CardId below.
    virtual ::Stat Stat() const = 0;  // what it shows
};
// For a card that exists once: id and stat are fixed at compile time, and content supplies just
// the numbers.
template <::CardId id, ::Stat stat>
class ValueCardConfigOf : public ValueCardConfig {
public:
    ::CardId CardId() const override { return id; }
    ::Stat Stat() const override { return stat; }
};

// One for each level of security.
class RegularSubsidiesCardConfig : public ValueCardConfig {
public:
    ::CardId cardId{};
    // The id is a field here, so several configs of this one class can stand for different cards.
    // Each needs its own id in content, as the default is the enum's zero value.
    MORE_FIELDS(ValueCardConfig, cardId);
    ::CardId CardId() const override { return cardId; }
    ::Stat Stat() const override { return ::Stat::Income; }
};
// Takes its id from content, as the subsidies do, so one class can serve several cards.
class OutbreakCardConfig : public ValueCardConfig {
public:
    ::CardId cardId{};
    MORE_FIELDS(ValueCardConfig, cardId);
    ::CardId CardId() const override { return cardId; }
    ::Stat Stat() const override { return ::Stat::Outbreak; }
};

// From here on a class adds no members. It exists as a type of its own, which can be registered
// and named in content.
class SpecialCareCardConfig : public ValueCardConfigOf<CardId::SpecialCare, Stat::Income> {};
class GovernmentSupportCardConfig : public ValueCardConfigOf<CardId::GovernmentSupport, Stat::Income> {};
class SponsorSupportCardConfig : public ValueCardConfigOf<CardId::SponsorSupport, Stat::Income> {};
class TipsCardConfig : public ValueCardConfigOf<CardId::Tips, Stat::Income> {};
class TemperedWorkersCardConfig : public ValueCardConfigOf<CardId::TemperedWorkers, Stat::Income> {};
class PersonalMedicinesSupplyCardConfig : public ValueCardConfigOf<CardId::PersonalMedicinesSupply, Stat::Outbreak> {};
// This class and the next two are named for their effect, but their ids for the card:
// PreventiveVaccination raises Hp, StrengthTraining Damage and WatchPoints Perception. Search for
// both names before changing one.
class OrderliesHpCardConfig : public ValueCardConfigOf<CardId::PreventiveVaccination, Stat::Hp> {};
class OrderliesDamageCardConfig : public ValueCardConfigOf<CardId::StrengthTraining, Stat::Damage> {};
class OrderliesPerceptionCardConfig : public ValueCardConfigOf<CardId::WatchPoints, Stat::Perception> {};
class SearchPartyCardConfig : public ValueCardConfigOf<CardId::SearchParty, Stat::Time> {};
class RapidScanningCardConfig : public ValueCardConfigOf<CardId::RapidScanning, Stat::Time> {};
class ProfitableContractsCardConfig : public ValueCardConfigOf<CardId::ProfitableContracts, Stat::Income> {};
class ScientificConferencesCardConfig : public ValueCardConfigOf<CardId::ScientificConferences, Stat::Gems> {};
class StrongMixtureCardConfig : public ValueCardConfigOf<CardId::StrongMixture, Stat::Time> {};
class EffectiveManagersCardConfig : public ValueCardConfigOf<CardId::EffectiveManagers, Stat::Income> {};
class RecycledMaterialsCardConfig : public ValueCardConfigOf<CardId::RecycledMaterials, Stat::Gems> {};
class AdvancedTechnologyCardConfig : public ValueCardConfigOf<CardId::AdvancedTechnology, Stat::Cured> {};
class HelicopterDeliveryCardConfig : public ValueCardConfigOf<CardId::HelicopterDelivery, Stat::Time> {};
class ExperiencedMentorsCardConfig : public ValueCardConfigOf<CardId::ExperiencedMentors, Stat::Income> {};
class ReliableSellerCardConfig : public ValueCardConfigOf<CardId::ReliableSeller, Stat::Gems> {};
class EqualityCardConfig : public ValueCardConfigOf<CardId::Equality, Stat::Hp> {};
class ResocializationCardConfig : public ValueCardConfigOf<CardId::Resocialization, Stat::Cured> {};

// Two cards for the orderlies, each with two terms.
class TeamWorkCardConfig : public CardConfigOf<class TeamWorkCard> {
public:
    // Each term has its own cap, so one can stop growing while the other goes on.
    CappedValue damage, hp;
    MORE_FIELDS(CardConfig, damage, hp);
    ::CardId CardId() const override { return ::CardId::TeamWork; }
};
class TeamWorkCard : public CardOf<TeamWorkCardConfig> {
public:
    using CardOf::CardOf;
    // A plain amount to add, not a per cent, which is why StatsAt shows it without the sign. Value
    // 2 with cap 10 gives 6 at level 3 and 10 from level 5 on.
    int DamageTerm() const { return Config().damage.Term(Level()); }
    int HpTerm() const { return Config().hp.Term(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};

// The card class is first declared inside the template argument, since the config needs its name
// before the card can be defined from the config.
class QuickResponseCardConfig : public CardConfigOf<class QuickResponseCard> {
public:
    // The order here does not set the order on the screen: StatsAt puts speed before perception.
    CappedValue perception, speed;
    MORE_FIELDS(CardConfig, perception, speed);
    ::CardId CardId() const override { return ::CardId::QuickResponse; }
};
class QuickResponseCard : public CardOf<QuickResponseCardConfig> {
public:
    using CardOf::CardOf;
    // Like the terms of TeamWorkCard, an amount and not a factor, so it must not be passed to code
    // that multiplies.
    int PerceptionTerm() const { return Config().perception.Term(Level()); }
    int SpeedTerm() const { return Config().speed.Term(Level()); }
    std::vector<StatText> StatsAt(int level) const override;
};
