/*
 * Pins the binary format byte by byte, since saves already written depend on it. Values are
 * written and compared with expected hex, and the same hex is read and written again, so that
 * reader and writer are tested apart from each other. Further tests feed damaged bytes, values too
 * large for the format, and saves from before a field existed.
 */
#include "core/serialization/encoding.h"

#include "core/core_test.h"
#include "core/ecs/core_components.h"

namespace {

// Keeping both results apart shows which side is wrong: `written` depends on the writer alone,
// `again` on the reader as well.
struct Example {
    std::string_view hex;
    std::string written;  // by the writer
    std::string again;    // read from the hex and written again
};

template <class T>
std::string Written(const T& value) {
    BinaryWriter writer;
    writer.Write(value);
    return Hex(writer.bytes);
}

template <class T>
Example Case(std::string_view hex, T value) {
    std::string bytes = Bytes(hex);
    BinaryReader reader(bytes);
    return {hex, Written(value), Written(reader.Read<T>())};
}

// The same for a field that is wrapped, as in SAVED(ByteLength(list)).
template <template <class> class Wrapper, class T>
Example Case(std::string_view hex, T value) {
    T again;
    std::string bytes = Bytes(hex);
    // The wrapper refers to `again`, so the values read through it end up there.
    BinaryReader(bytes).Read(Wrapper<T>(again));
    return {hex, Written(Wrapper<T>(value)), Written(Wrapper<T>(again))};
}

using Texts = std::vector<std::string>;
using Floats = std::vector<float>;
using Numbers = std::map<int, int>;

TEST(Encoding, GivesTheBytesOfTheFormat) {
    // Lengths of texts are stored in groups of seven bits, lowest first, with the top bit set when
    // another byte follows. 200 is 72 + 1 * 128, which gives C8 (72 with the top bit) and 01.
    std::string longText(200, 'x');
    std::string longHex = "C8 01";
    for (int i = 0; i < 200; i++) longHex += " 78";
    // Plain lists have a count of four bytes, ByteLength cuts it to one. A list of floats that is
    // not empty has another byte after the count: 00 for full floats, 01 for pairs of whole number
    // and hundredths. Hundredths are cut, not rounded, so 12.005 gives 0C 00, and 100.07f, lying
    // just below 100.07, gives 64 06. An optional starts with 00 or 01, which keeps a missing map
    // apart from an empty one.
    const Example examples[] = {
        Case("01", true),
        Case("FF FF", int16_t(-1)),
        Case("00 00 80 3F", 1.0f),
        Case("02 C3 BC", std::string("ü")),
        Case(longHex, longText),
        Case("00 C0 00 99 5C 0A DC 08", Date(2024, 1, 1)),
        Case("00", std::optional<std::string>()),
        Case("01 00", std::optional<std::string>("")),
        Case("00 00 00 00", std::vector<int>()),
        Case("02 00 00 00 07 00 00 00 FF FF FF FF", std::vector<int>{7, -1}),
        Case("01 00 00 00 01 01 61", Texts{"a"}),
        Case("01 00 00 00 EA 03 11 27 00 00 28", std::vector<EntityId>{{10001, DimensionName::Center1}}),
        Case<ByteLength>("00", std::vector<int>()),
        Case<ByteLength>("01 07 00 00 00", std::vector<int>{7}),
        Case<ByteLength>("00", Floats()),
        Case<ByteLength>("01 00 00 00 80 3F", Floats{1}),
        Case<TwoDigits>("02 01 0C 00 64 06", Floats{12.005f, 100.07f}),
        Case<TwoDigits>("01 01 FF 63", Floats{255.99f}),
        Case("00", std::optional<Numbers>()),
        Case("01 00 00 00 00", std::optional<Numbers>(Numbers())),
        Case<IfExists>("01 01 00 00 00 05 00 00 00 06 00 00 00", Numbers{{5, 6}}),
    };
    for (const Example& example : examples) {
        EXPECT_EQ(example.written, example.hex);
        EXPECT_EQ(example.again, example.hex);
    }
}

TEST(Encoding, TwoDigitsStayTheSameHoweverOftenTheyAreSaved) {
    // Goes through all 25,600 pairs. As the writer cuts off what is beyond hundredths, a value
    // read slightly too low would lose 0.01 with each save. The reader may therefore differ a
    // little from the exact value, but it has to land where cutting gives the same pair.
    for (int whole = 0; whole < 256; whole++)
        for (int hundredths = 0; hundredths < 100; hundredths++) {
            std::string bytes{1, 1, char(whole), char(hundredths)};
            Floats list;
            // ByteLength is enough for reading, since the byte after the count tells that pairs
            // follow.
            BinaryReader(bytes).Read(ByteLength(list));
            ASSERT_NEAR(list[0], whole + hundredths / 100.0, 0.00002);
            ASSERT_EQ(Written(TwoDigits(list)), Hex(bytes));
        }
}

TEST(Encoding, RepairsBrokenText) {
    std::string bytes = Bytes("08 61 FF E2 82 62 ED A0 80");  // a lone byte, a cut sequence, half of a pair
    // The cut sequence E2 82 becomes one replacement mark, while the three bytes of the lone half
    // of a pair become one each.
    EXPECT_EQ(BinaryReader(bytes).Read<std::string>(), "a\uFFFD\uFFFDb\uFFFD\uFFFD\uFFFD");
}

TEST(Encoding, RefusesWhatCannotBeRead) {
    struct Damage {
        std::string_view hex;
        void (*read)(BinaryReader&);
    };
    // In order: an int with three bytes, a text shorter than its length, a length that does not
    // fit, a count of 2,147,483,647 with a single byte behind it, a count of -1, a map with the
    // key 5 twice, a date out of range, and an entity ID that starts with E9 03 where EA 03 is
    // expected.
    const Damage damages[] = {
        {"01 02 03", [](BinaryReader& reader) { reader.Read<int>(); }},
        {"05 61", [](BinaryReader& reader) { reader.Read<std::string>(); }},
        {"FF FF FF FF FF 01", [](BinaryReader& reader) { reader.Read<std::string>(); }},
        {"FF FF FF 7F 01", [](BinaryReader& reader) { reader.Read<std::vector<int8_t>>(); }},
        {"FF FF FF FF 01", [](BinaryReader& reader) { reader.Read<std::vector<int8_t>>(); }},
        {"02 00 00 00 05 06 05 06", [](BinaryReader& reader) { reader.Read<std::map<int8_t, int8_t>>(); }},
        {"FF FF FF FF FF FF FF FF", [](BinaryReader& reader) { reader.Read<DateTime>(); }},
        {"E9 03 11 27 00 00 28", [](BinaryReader& reader) { reader.Read<EntityId>(); }},
    };
    for (const Damage& damage : damages) {
        std::string bytes = Bytes(damage.hex);
        BinaryReader reader(bytes);
        EXPECT_THROW(damage.read(reader), SerializationError) << damage.hex;
    }
}

TEST(Encoding, RefusesWhatTheFormatCannotHold) {
    // One element more than a single byte can count. Writing only the low byte would give 0 and
    // lose the list.
    std::vector<int> tooLong(256);
    EXPECT_THROW(Written(ByteLength(tooLong)), SerializationError);
    EXPECT_THROW(Written(DimensionName::Test), SerializationError);
}

TEST(Encoding, FieldsThatAnOldSaveLacksReadAsZero) {
    // The defaults are not zero, so a field that was skipped cannot be mistaken for one that was
    // set to zero.
    struct Wallet {
        int cash = 1, gems = 2;
        SAVED(cash, Since(20000, gems));
    };
    Wallet wallet;
    std::string bytes = Bytes("05 00 00 00 06 00 00 00");
    BinaryReader newer(bytes, {.version = 20000}), older(bytes, {.version = 19999});
    wallet.LoadBinary(newer);
    EXPECT_EQ(wallet.gems, 6);
    // The same wallet still holds 6 gems from the load before. The older version has to overwrite
    // them with 0, neither keeping the 6 nor going back to the default of 2.
    wallet.LoadBinary(older);
    EXPECT_EQ(wallet.gems, 0);

    // A release that would not look for them must not write them.
    BinaryWriter tooEarly({.version = 19999});
    EXPECT_THROW(wallet.SaveBinary(tooEarly), SerializationError);
}

}  // namespace
