/*
 * Guards the numbers behind the type aliases and the collection that is sorted by them. The first
 * test folds the whole table into one sum, the second adds aliases out of order and checks search,
 * growth and replacement.
 */
#include "core/serialization/type_alias_collection.h"

#include <gmock/gmock.h>

#include "engine/base/name_hash.h"

namespace {

TEST(TypeAlias, NumbersNeverChange) {
    uint32_t sum = 0;
    // Each number is tied to the hash of its name, so two names that swap numbers also change the
    // sum, while the order of the members does not matter. The sum wraps around at 32 bits.
    for (const EnumMember& member : MembersOf(TypeAlias())) sum += uint32_t(NameHash(member.name) * member.value);
    EXPECT_EQ(MembersOf(TypeAlias()).size(), 288u);
    EXPECT_EQ(sum, 319934627u) << "A number of the table was changed. New ones may change this sum.";
}

TEST(TypeAlias, CollectionsStaySorted) {
    TypeAliasCollection<int> collection;
    // A search without a match returns the complement of the place where the alias would go: ~0
    // when empty, ~1 behind the first element, ~3 behind all three.
    EXPECT_EQ(collection.BinarySearch(TypeAlias::Entity), ~0);
    for (TypeAlias alias : {TypeAlias::ModuleStateComponent, TypeAlias::TypeComponent, TypeAlias::InitializedComponent})
        collection.Add(alias, int(alias));
    EXPECT_EQ(collection.BinarySearch(TypeAlias::BlueprintComponent), ~1);
    EXPECT_EQ(collection.BinarySearch(TypeAlias::Unsorted), ~3);
    EXPECT_EQ(collection.Capacity(), 4);

    collection.AddOrReplace(TypeAlias::TypeComponent, 7);
    std::vector<int> all;
    collection.ForEach([&](TypeAlias, int element) { all.push_back(element); });
    // The 7 has taken the place of the old element without adding a fourth, and the walk goes by
    // alias, not by the order of adding.
    EXPECT_THAT(all, testing::ElementsAre(7, 5003, 20012));
}

}  // namespace
