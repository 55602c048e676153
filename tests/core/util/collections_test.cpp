/*
 * Exercises the random and ordered helpers for lists, then the small text helpers and Base64. The
 * random ones are judged by frequency: Count draws 4000 times and tallies the answers, and the
 * tests compare the tallies with what the odds predict. Where nothing can be picked, the helpers
 * hand back a default value, here 0.
 */
#include "core/util/collections.h"

#include <map>

#include <gmock/gmock.h>

#include "core/util/texts.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

using Numbers = std::vector<int>;

// How often each number came.
template <class Pick>
std::map<int, int> Count(Pick&& pick) {
    std::map<int, int> counts;
    for (int i = 0; i < 4000; i++) counts[pick()]++;
    return counts;
}

TEST(Collections, PicksInProportionToTheWeights) {
    auto weigh = [](std::vector<float> weights) {
        return Count([&] { return RandomElementByWeight(Numbers{1, 2, 3}, [&](int i) { return weights[i - 1]; }); });
    };
    std::map<int, int> counts = weigh({1, 0, 3});
    // Weights 1 and 3 share 4000 draws as 1000 and 3000. The standard deviation is about 27, so a
    // margin of 150 practically never fails by chance.
    EXPECT_NEAR(counts[1], 1000, 150);
    EXPECT_NEAR(counts[3], 3000, 150);
    // Number 2 has no weight and must be missing from the tally. Reading counts[2] before this
    // line would insert it and make the size 3.
    EXPECT_EQ(counts.size(), 2u);
    // One negative weight spoils the whole choice: all draws give 0, just as when the weights add
    // up to nothing.
    EXPECT_THAT(weigh({1, -1, 3}), ElementsAre(std::pair(0, 4000)));
    EXPECT_THAT(weigh({0, 0, 0}), ElementsAre(std::pair(0, 4000)));
}

TEST(Collections, PicksOnlyWhatFits) {
    auto even = [](int number) { return number % 2 == 0; };
    EXPECT_EQ(Count([&] { return RandomElement(Numbers{1, 2, 3, 4}, even); }).size(), 2u);
    EXPECT_EQ(RandomElement(Numbers{1, 3}, even), 0);
    EXPECT_EQ(RandomElement(Numbers{}), 0);
}

TEST(Collections, GoesAroundFromARandomPlace) {
    std::map<int, int> firsts = Count([] {
        Numbers all = IterateFromRandomIndex(Numbers{0, 1, 2});
        // The order stays cyclic, so a start at 2 gives 2, 0, 1.
        EXPECT_EQ((all[0] + 1) % 3, all[1]);
        EXPECT_EQ((all[1] + 1) % 3, all[2]);
        return all[0];
    });
    EXPECT_EQ(firsts.size(), 3u);
}

TEST(Collections, ShufflesFairlyAndLosesNothing) {
    std::map<int, int> lasts = Count([] {
        Numbers list{1, 2, 3, 4};
        Shuffle(list);
        EXPECT_THAT(list, UnorderedElementsAre(1, 2, 3, 4));
        return list.back();
    });
    for (int number : {1, 2, 3, 4}) EXPECT_NEAR(lasts[number], 1000, 150);
}

TEST(Collections, FindsTheNextAndTheSmallest) {
    // The first match counts: 2 is followed by 3, not by the 4 behind its second occurrence. The
    // last element and an unknown one both lead to the first.
    EXPECT_EQ(NextOrFirst(Numbers{1, 2, 3, 2, 4}, 2), 3);
    EXPECT_EQ(NextOrFirst(Numbers{1, 2, 3}, 3), 1);
    EXPECT_EQ(NextOrFirst(Numbers{1, 2, 3}, 7), 1);
    std::vector<float> values{INFINITY, 2, 1, 1};
    // Indexes 2 and 3 share the smallest value, and the earlier one wins.
    EXPECT_EQ(SelectMin(Numbers{0, 1, 2, 3}, [&](int i) { return values[i]; }), 2);
    // NaN is not less than anything, so no element is chosen and the default remains.
    EXPECT_EQ(SelectMin(Numbers{5}, [](int) { return NAN; }), 0);
}

ENUM(Odd, Five = 5, One = 1, Three = 3);
TEST(Texts, AreCutAndWritten) {
    EXPECT_EQ(StringsFrom00To59(7), "07");
    EXPECT_THROW(StringsFrom00To59(60), std::exception);
    EXPECT_EQ(SubstringBefore("a.b.c", '.'), "a");
    EXPECT_EQ(SubstringBefore("abc", '.'), "abc");
    // Sorted by number, not in the order of declaration.
    EXPECT_THAT(GetEnumValues<Odd>(), ElementsAre(Odd::One, Odd::Three, Odd::Five));
}

TEST(Texts, Base64ThereAndBack) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}, {"\xFF\xFE\xFD", "//79"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToStringBase64(bytes), text);
        EXPECT_EQ(ToBytesArrayFromStringBase64(text), bytes);
    }
    for (std::string_view wrong : {"Zg=", "Z===", "Zg!="})
        EXPECT_THROW(ToBytesArrayFromStringBase64(wrong), std::exception);
}

}  // namespace
