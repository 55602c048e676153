/*
 * Numbers the rarities and the cards, and tells special workers apart by number ranges. The
 * `First` and `Last` entries are open bounds around each kind of staff, with gaps left for more
 * cards. The checks compare numbers only and do not ask whether a card with that number exists.
 */
#pragma once
#include "engine/base/enum.h"

// The order matters: `ChestContentConfig::CardsAmount` uses these values as array indices, with
// `None` (0) for the sum of all, and `ChooseCards` counts down through them to find a lower
// rarity.
ENUM(Rarity, None, Common, Rare, Epic, Legendary);

// Every card there is, as saves and offers number them. No card has the number of a `First` or `Last`.
ENUM(CardId, None = 0,
     // subsidies and money
     NightWalkers = 1, Hunters, Reapers, SpecialCare, GovernmentSupport, SponsorSupport, Tips, TemperedWorkers,
     // outbreaks
     CalmingTea = 10, HighVoltage, TightControl, PersonalMedicinesSupply,
     // orderlies
     PreventiveVaccination = 20, StrengthTraining, WatchPoints, TeamWork, QuickResponse,
     // the rest of the hospital
     SearchParty = 30, RapidScanning = 40, ProfitableContracts = 50, ScientificConferences, StrongMixture = 60,
     EffectiveManagers = 70, RecycledMaterials, AdvancedTechnology, HelicopterDelivery, ExperiencedMentors,
     ReliableSeller, Equality, Resocialization,
     // special workers
     SpecialWorkerFirst = 110, OrderlyFirst = 110, Pellavoy, Strothwin, Joe = 130, Veteran, Quorrendel, Alicia = 150,
     Haldrune, CrazyBoy = 185, Lifesaver, Ciri, Snowman, OrderlyLast = 200,           //
     ScientistFirst, Galdrevin, Trevane, DoctorStrange, Xavier, ScientistLast = 250,  //
     JanitorFirst, Willie, JanitorLast = 300,                                         //
     BuilderFirst, Engineer, Elf, Dunmerrow, BuilderLast = 350,                       //
     TherapistFirst, GaussMD, TherapistLast = 400,                                    //
     CookFirst, DoctorLicktor, CookLast = 450, SpecialWorkerLast = 500);

namespace CardIdExtensions {
// Both ends are excluded. `Snowman` (188) lies between 110 and 200 and is an orderly, while 110
// and 200 themselves are not.
constexpr bool IsBetween(CardId first, CardId id, CardId last) { return first < id && id < last; }
// Also true for the inner bounds, such as `OrderlyLast` (200), so it is meaningful only for ids
// that belong to cards.
constexpr bool IsSpecialWorker(CardId id) {
    return IsBetween(CardId::SpecialWorkerFirst, id, CardId::SpecialWorkerLast);
}
constexpr bool IsSpecialOrderly(CardId id) { return IsBetween(CardId::OrderlyFirst, id, CardId::OrderlyLast); }
constexpr bool IsSpecialScientist(CardId id) { return IsBetween(CardId::ScientistFirst, id, CardId::ScientistLast); }
constexpr bool IsSpecialJanitor(CardId id) { return IsBetween(CardId::JanitorFirst, id, CardId::JanitorLast); }
constexpr bool IsSpecialBuilder(CardId id) { return IsBetween(CardId::BuilderFirst, id, CardId::BuilderLast); }
constexpr bool IsSpecialTherapist(CardId id) { return IsBetween(CardId::TherapistFirst, id, CardId::TherapistLast); }
constexpr bool IsSpecialCook(CardId id) { return IsBetween(CardId::CookFirst, id, CardId::CookLast); }
}  // namespace CardIdExtensions
