/*
 * Packs components into a blob that starts with a header and the version of the program, and
 * unpacks them by the list of types the caller names. The tests fix the bytes of the header, a
 * round trip, and the blobs that must be refused.
 */
#include "core/serialization/binary_serializer.h"

#include "core/core_test.h"
#include "core/ecs/core_components.h"

namespace {

class BinarySerializerTest : public CoreTest {};

TEST_F(BinarySerializerTest, BlobsBeginWithTheVersionOfTheirWriter) {
    Shell::Version = [] { return 21600; };
    // The last four bytes are 21600, or 0x5460, lowest byte first.
    EXPECT_EQ(Hex(BinarySerializerRuntime::GetBytes()), "EF 03 01 00 00 00 60 54 00 00");

    std::string two = BinarySerializerRuntime::GetBytes(BlueprintComponent(), TypeComponent(TypeAlias::Scenario));
    auto [blueprint, type] = BinarySerializerRuntime::LoadFromBytes<BlueprintComponent, TypeComponent>(two);
    EXPECT_EQ(type->Alias(), TypeAlias::Scenario);
    EXPECT_TRUE(BinarySerializerRuntime::LoadFromBytes<BlueprintComponent>(two));  // the rest is not looked at
}

TEST_F(BinarySerializerTest, RefusesOtherBlobs) {
    std::string one = BinarySerializerRuntime::GetBytes(BlueprintComponent());
    // One component too few, one of another class, and a text without the header. The extra
    // parentheses keep the macro from splitting its argument at the comma between the types.
    EXPECT_THROW((BinarySerializerRuntime::LoadFromBytes<BlueprintComponent, TypeComponent>(one)), SerializationError);
    EXPECT_THROW(BinarySerializerRuntime::LoadFromBytes<TypeComponent>(one), SerializationError);
    EXPECT_THROW(BinarySerializerRuntime::LoadFromBytes<TypeComponent>("no save"), SerializationError);
}

}  // namespace
