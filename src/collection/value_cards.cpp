/*
 * Works out what a card is worth at a level, and the text that shows it. Both go through
 * CappedValue::Term, so the shown number and the applied one stop at the same limit.
 */
#include "collection/value_cards.h"

#include <cmath>

#include "engine/base/number_text.h"

// The cap must have the sign of the value. Value 5 with cap 20 gives 15 at level 3 and 20 at level
// 6; value -3 with cap -15 gives -15 at level 6, not -18. With the cap left at 0 the term is 0 at
// any level.
int CappedValue::Term(int level) const {
    int term = value * level;
    return term > 0 ? std::min(term, cap) : term < 0 ? std::max(term, cap) : 0;
}

std::string CappedValue::DisplayedTerm(int level, bool addPercentageSign) const {
    int term = Term(level);
    // Zero gets the plus sign too. The minus is left to the number's own text.
    return (term < 0 ? "" : "+") + Grouped(term) + (addPercentageSign ? "%" : "");
}

float ValueCard::Factor() const { return Config().boost.Factor(Level()); }
// With a factor of 1.25, 10 becomes 12.5 and then 12, while 6 becomes 7.5 and then 8.
int ValueCard::Scale(int amount) const { return ToInt(std::nearbyint(Factor() * float(amount))); }

std::vector<Card::StatText> ValueCard::StatsAt(int level) const {
    // The level comes from the caller, so a card can be shown at a level that it does not have
    // yet.
    return {{Config().Stat(), Config().boost.DisplayedTerm(level, true)}};
}

std::vector<Card::StatText> TeamWorkCard::StatsAt(int level) const {
    return {{Stat::Damage, Config().damage.DisplayedTerm(level, false)},
            {Stat::Hp, Config().hp.DisplayedTerm(level, false)}};
}

std::vector<Card::StatText> QuickResponseCard::StatsAt(int level) const {
    return {{Stat::Speed, Config().speed.DisplayedTerm(level, false)},
            {Stat::Perception, Config().perception.DisplayedTerm(level, false)}};
}
