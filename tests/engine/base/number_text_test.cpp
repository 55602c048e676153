/*
 * Checks how numbers are written, with groups, fixed places or as few digits as needed.
 * SetNumberLanguage holds for all calls after it, so each test sets its language first and the
 * last one goes back to English.
 */
#include "engine/base/number_text.h"

#include <gtest/gtest.h>

TEST(NumberText, WritesNumbersAsPlayersReadThem) {
    SetNumberLanguage("en");
    // Ties go away from zero, and what rounds to 0 loses its minus. Plain stops at seven digits,
    // as far as a float is exact.
    std::pair<std::string, std::string> cases[] = {
        {Grouped(12.6), "13"},
        {Grouped(1234567.5), "1,234,568"},
        {Grouped(-999.4), "−999"},
        {Grouped(-0.4), "0"},
        {Grouped(1234.5, 2), "1,234.50"},
        {Grouped(1e18), "1,000,000,000,000,000,000"},
        {Fixed(7, 2), "7.00"},
        {Fixed(0.5, 0), "1"},
        {Fixed(-2.5, 0), "−3"},
        {Fixed(1.005, 2), "1.01"},
        {Fixed(-0.001, 2), "0.00"},
        {UpTo(5.5, 2), "5.5"},
        {UpTo(5, 2), "5"},
        {UpTo(100, 2), "100"},
        {UpTo(0.996, 2), "1"},
        {Plain(3 * 1.1f), "3.3"},
        {Plain(-0.0f), "0"},
        {Plain(0.00001234f), "0.00001234"},
        {Plain(123456789), "123456800"},
        {Plain(1.5e9f), "1500000000"},
    };
    for (auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

TEST(NumberText, SeparatorsFollowTheLanguage) {
    SetNumberLanguage("ru");
    EXPECT_EQ(UpTo(59.5, 2), "59,5");
    EXPECT_EQ(Grouped(12345.5, 1), "12\u00A0345,5");
    SetNumberLanguage("de");
    EXPECT_EQ(Grouped(12345), "12.345");
    SetNumberLanguage("en");
}
