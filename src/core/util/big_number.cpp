/*
 * Calculates with amounts kept as a base and a grade, a power of 1000. The operators work on both
 * parts separately and pass the result through `CorrectGrade`, which brings the base back into its
 * range. Comparing normalises both sides first, so operands may come as they were given.
 */
#include "core/util/big_number.h"

#include "engine/base/math.h"
#include "engine/base/number_text.h"

namespace {
constexpr float Max = 1000, Min = 1, GradesStep = 0.001f;

// `ShortName` casts a `NumberGrade` to this by its number, so both lists must keep the same order.
// Case matters: q is Quadrillions, Q is Quintillions.
ENUM(NumberGradeShort, Units, Thousands, M, B, T, q, Q, s, S, O, N, d, U, D, td, qd, Qd, sd, Sd, Od, Nd, V);

// Brings a base from a smaller grade to a bigger one. Three grades apart it would be lost in rounding anyway.
float GradeMultiplier(int difference) {
    constexpr float factors[] = {1, GradesStep, GradesStep * GradesStep};
    return difference < 3 ? factors[difference] : 0;
}
}  // namespace

// 2000 Units become 2 Thousands, 0.625 Millions become 625 Thousands. The size is judged without
// its sign, and a small base stops at `Units`, where it may stay below 1.
BigNumber BigNumber::CorrectGrade(BigNumber number) {
    float base = number.base;
    int grade = int(number.grade);
    if (!std::isfinite(base)) return number;  // would never come below 1000
    if (base == 0) grade = std::min(grade, 0);
    for (; std::abs(base) >= Max; grade++) base *= GradesStep;
    for (; std::abs(base) < Min && grade > 0; grade--) base /= GradesStep;
    return {base, NumberGrade(grade)};
}

int BigNumber::CompareTo(const BigNumber& other) const {
    BigNumber a = CorrectGrade(*this), b = CorrectGrade(other);
    if (a.grade != b.grade) return a.grade < b.grade ? -1 : 1;
    return (a.base > b.base) - (a.base < b.base);
}

int32_t BigNumber::AsInt() const {
    if (*this > BigNumber(2147483648.0f)) return 0;
    return ToInt(std::nearbyint(base * std::pow(1000.0f, float(grade))));
}

std::string BigNumber::ShortName() const {
    if (grade == NumberGrade::Units) return Fixed(base, 2);
    // Thousands are written out: a base of 1.5 gives "1500".
    if (grade == NumberGrade::Thousands) return Fixed(base * 1000, 0);
    std::string amount = UpTo(base, 3);
    if (size_t first = amount.find_first_of("0123456789"); amount[first] == '0') amount.erase(first, 1);  // ".5 M"
    return fmt::format("{} {}", amount, NumberGradeShort(grade));
}

BigNumber operator+(const BigNumber& first, const BigNumber& second) {
    bool firstIsBigger = second.grade < first.grade;
    const BigNumber& bigger = firstIsBigger ? first : second;
    const BigNumber& smaller = firstIsBigger ? second : first;
    // The swap above keeps the difference from being negative, as it is an index. 1.5 Millions +
    // 500 Thousands: 500 is moved to 0.5, which gives 2 Millions.
    float moved = GradeMultiplier(int(bigger.grade) - int(smaller.grade)) * smaller.base;
    return BigNumber::CorrectGrade({moved + bigger.base, bigger.grade});
}

BigNumber operator-(const BigNumber& first, const BigNumber& second) { return first + -second; }

BigNumber operator*(const BigNumber& first, const BigNumber& second) {
    // 500 Thousands * 4 Thousands is 2000 at grade 2, normalised to 2 Billions.
    return BigNumber::CorrectGrade({first.base * second.base, NumberGrade(int(first.grade) + int(second.grade))});
}

BigNumber operator/(const BigNumber& dividend, const BigNumber& divisor) {
    if (divisor.base == 0) return {};
    float base = dividend.base / divisor.base;
    int grade = int(dividend.grade) - int(divisor.grade);
    // `CorrectGrade` doesn't raise a negative grade for a small base, so it is worked into the
    // base here: 1 Units / 2 Thousands is 0.5 at grade -1, then 0.0005 Units.
    for (; grade < 0; grade++) base *= GradesStep;
    return BigNumber::CorrectGrade({base, NumberGrade(grade)});
}
