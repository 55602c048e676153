/*
 * Logs one line for each call: the first amount, a sign, the second amount or the plain factor
 * and, for arithmetic, the result. The fields are only read, so the calls don't affect each other
 * and may come in any order. Amounts appear as `ShortName` writes them, so the log shows rounded
 * values.
 */
#include "core/util/big_numbers_calculator.h"

#include "engine/base/log.h"

namespace {
void Show(const BigNumber& first, std::string_view sign, const std::string& second, const BigNumber& result) {
    Log::Info("{} {} {} = {}", first.ShortName(), sign, second, result.ShortName());
}
void ShowOrder(const BigNumber& first, const std::string& second, int order) {
    Log::Info("{} {} {}", first.ShortName(), order > 0 ? ">" : order < 0 ? "<" : "=", second);
}
}  // namespace

void BigNumbersCalculator::Add() { Show(first, "+", second.ShortName(), first + second); }
void BigNumbersCalculator::Subtract() { Show(first, "–", second.ShortName(), first - second); }
void BigNumbersCalculator::Multiply() { Show(first, "*", second.ShortName(), first * second); }
void BigNumbersCalculator::Divide() { Show(first, "/", second.ShortName(), first / second); }
void BigNumbersCalculator::MultiplyByFactor() { Show(first, "*", fmt::format("{}", factor), first * factor); }
void BigNumbersCalculator::DivideByFactor() { Show(first, "/", fmt::format("{}", factor), first / factor); }
void BigNumbersCalculator::CompareBigNumbers() { ShowOrder(first, second.ShortName(), first.CompareTo(second)); }
void BigNumbersCalculator::CompareBigNumberWithFloat() {
    // The factor turns into a normalised `BigNumber` here: 2000 is compared as 2 Thousands.
    ShowOrder(first, fmt::format("{}", factor), first.CompareTo(factor));
}
