/*
 * Pins down how BigNumber, a float base paired with a grade, normalises, compares, rounds, prints
 * and saves. The arithmetic and naming cases are tables run through one loop, so a new case is a
 * new row. The last test takes a longer way: it loads a calculator from JSON content, calls its
 * method by name and reads the answer from the log.
 */
#include "core/util/big_number.h"

#include <gmock/gmock.h>

#include "core/core_test.h"
#include "engine/content/content.h"
#include "engine/scene/wired_event.h"

namespace {

constexpr auto Units = NumberGrade::Units, Thousands = NumberGrade::Thousands, Millions = NumberGrade::Millions,
               Billions = NumberGrade::Billions;

TEST(BigNumber, ResultsAreNormalised) {
    struct Case {
        BigNumber result;
        float base;
        NumberGrade grade;
    };
    // A finite result moves to the grade that keeps its base below a thousand: 20 thousand times
    // 50 thousand is 1000 million, hence 1 billion. A result below one stays in Units, as 6 / 2000
    // = 0.003 does, and division by zero gives 0.
    const Case cases[] = {
        {2000, 2, Thousands},
        {1500, 1.5000001f, Thousands},
        {BigNumber(999) + BigNumber(2), 1.001f, Thousands},
        {BigNumber(5, Millions) + BigNumber(3), 5.000003f, Millions},
        {BigNumber(3) + BigNumber(5, Billions), 5, Billions},
        {BigNumber(3, Millions) - BigNumber(500, Thousands), 2.5f, Millions},
        {BigNumber(20, Thousands) * BigNumber(50, Thousands), 1, Billions},
        {BigNumber(1, Millions) / BigNumber(4), 249.99998f, Thousands},
        {BigNumber(6) / BigNumber(2, Thousands), 0.003f, Units},
        {BigNumber(6) / BigNumber(0), 0, Units},
        {BigNumber::CorrectGrade({0, Billions}), 0, Units},
        {BigNumber(INFINITY), INFINITY, Units},
    };
    for (const Case& one : cases) {
        EXPECT_EQ(one.result.grade, one.grade);
        EXPECT_THAT(one.result.base, testing::FloatEq(one.base));
    }
}

TEST(BigNumber, ComparesByValue) {
    EXPECT_EQ(BigNumber(1500, Units), BigNumber(1.5000001f, Thousands));
    // Equals wants the same base and grade, while == above accepts the same amount in another
    // grade.
    EXPECT_FALSE(BigNumber(1500, Units).Equals({1.5000001f, Thousands}));
    EXPECT_GT(BigNumber(1, Millions), BigNumber(999, Thousands));
}

TEST(BigNumber, BecomesAnInt) {
    // Halves go to the even neighbour: 2.5 gives 2, but 3.5 gives 4.
    EXPECT_EQ(BigNumber(2.5f).AsInt(), 2);
    EXPECT_EQ(BigNumber(3.5f).AsInt(), 4);
    EXPECT_EQ(BigNumber(2, Billions).AsInt(), 2'000'000'000);
    // Beyond the range of a 32-bit int, which ends at 2,147,483,647, the answer is 0.
    EXPECT_EQ(BigNumber(3, Billions).AsInt(), 0);
}

TEST(BigNumber, ShowsItsGrade) {
    const std::pair<BigNumber, std::string> cases[] = {
        {{7, Units}, "7.00"},          {{12.5f, Thousands}, "12500"},     {{1.5f, Millions}, "1.5 M"},
        {{0.5f, Millions}, ".5 M"},    {{-0.5f, Billions}, "\u2212.5 B"}, {{2, NumberGrade::Quintillions}, "2 Q"},
        {{1, NumberGrade(30)}, "1 30"}};
    for (const auto& [number, text] : cases) EXPECT_EQ(number.ShortName(), text);
    EXPECT_EQ(BigNumber(7).ShortNameWithCoin(), "<sprite=0>7.00");
    EXPECT_EQ(Saved(BigNumber(1, Millions)), "00 00 80 3F 02 00 00 00");
}

TEST_F(CoreTest, TheCalculatorLogsItsResult) {
    Author("Calculator",
           R"({ "BigNumbersCalculator": { "first": { "base": 1.5, "grade": "Millions" }, "factor": 2 } })");
    std::string logged;
    auto before = Log::SetListener([&](LogLevel, std::string_view text) { logged = text; });
    CallByName(*Instantiate(Content::Get<Template>("Calculator")->Root()), "MultiplyByFactor");
    // The listener writes into a local string, so the earlier one must be back before this test
    // returns.
    Log::SetListener(before);
    EXPECT_EQ(logged, "1.5 M * 2 = 3 M");
}

}  // namespace
