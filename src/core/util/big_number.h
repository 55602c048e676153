#pragma once
#include "core/serialization/encoding.h"
#include "engine/base/fields.h"

ENUM(NumberGrade, Units, Thousands, Millions, Billions, Trillions, Quadrillions, Quintillions, Sextillions, Septillions,
     Octillions, Nonillionss, Decillions, Undecillions, Duodecillions, Tredecillions, Quattuordecillions,
     Quindecillions, Sexdecillions, Septendecillions, Octodecillions, Novemdecillions, Vigintillions);

// An amount far beyond an int: `base` times 1000 to the power of `grade`, rounded to single precision at every step.
// Results are normalised: the base lies below 1000 and, unless the grade is `Units`, from 1 on.
struct BigNumber {
    float base = 0;
    NumberGrade grade{};

    BigNumber() = default;
    BigNumber(float base, NumberGrade grade) : base(base), grade(grade) {}  // as given
    BigNumber(float value) { *this = CorrectGrade({value, grade}); }
    TYPE_ALIAS(BigNumber);
    SAVED(base, grade);
    FIELDS(base, grade);

    static BigNumber CorrectGrade(BigNumber number);
    int CompareTo(const BigNumber& other) const;  // -1, 0 or 1
    // Not normalised
    bool Equals(const BigNumber& other) const { return base == other.base && grade == other.grade; }
    int32_t AsInt() const;          // the nearest, halves to even; nothing above 2^31
    std::string ShortName() const;  // "1.5 M"
    std::string ShortNameWithCoin() const { return "<sprite=0>" + ShortName(); }

    BigNumber operator-() const { return {-base, grade}; }
};

BigNumber operator+(const BigNumber& first, const BigNumber& second);
BigNumber operator-(const BigNumber& first, const BigNumber& second);
BigNumber operator*(const BigNumber& first, const BigNumber& second);
BigNumber operator/(const BigNumber& dividend, const BigNumber& divisor);  // by zero: zero
inline bool operator==(const BigNumber& a, const BigNumber& b) { return a.CompareTo(b) == 0; }
inline bool operator<(const BigNumber& a, const BigNumber& b) { return a.CompareTo(b) < 0; }
inline bool operator>(const BigNumber& a, const BigNumber& b) { return a.CompareTo(b) > 0; }
