/*
 * Holds the checks and the encodings for bytes, counts, texts, dates and two-digit numbers.
 * Readers treat their data as possibly damaged: lengths are held against the bytes left, and what
 * can't be right throws a SerializationError, though broken characters in a text are merely
 * replaced. Each writer and its reader describe one format, so they must change together.
 */
#include "core/serialization/binary.h"

#include "core/serialization/encoding.h"
#include "engine/base/math.h"

void BinaryWriter::WriteByte(int64_t value) {
    if (value < 0 || value > 255) throw SerializationError("{} does not fit the byte that a save has for it.", value);
    Write(uint8_t(value));
}

void BinaryWriter::ExpectReadable(int32_t since) const {
    // A version of 0 means that none was given, and nothing is checked.
    if (!context.version || context.version >= since) return;
    // 10203 becomes "1.2.3".
    auto name = [](int32_t release) {
        return fmt::format("{}.{}.{}", release / 10000, release / 100 % 100, release % 100);
    };
    throw SerializationError("{} could not open this save again: a field is saved since {}. Raise {} to it.",
                             name(context.version), name(since), "content/settings/ProjectVersion.json");
}

int32_t BinaryReader::ReadCount() {
    int32_t count = Read<int32_t>();
    if (count < 0 || size_t(count) > Left())
        throw SerializationError("A list of {} is said to follow, but only {} bytes are left.", count, Left());
    return count;
}

void BinaryReader::FailEnd(size_t wanted) const {
    throw SerializationError("The data ends early: {} bytes wanted, {} left.", wanted, rest.size());
}

void Encoding<std::string>::Write(BinaryWriter& writer, const std::string& text) {
    size_t length = text.size();
    // The length in bytes goes first, seven bits at a time from the low end, with the high bit set
    // while more follow: 300 is written as 172, 2.
    for (; length > 127; length >>= 7) writer.Write(uint8_t(length | 128));
    writer.Write(uint8_t(length));
    writer.WriteBytes(text.data(), text.size());
}

namespace {
// The length of the well-formed UTF-8 sequence at the start; negative: that of the broken one.
int SequenceLength(std::string_view text) {
    // Past the end this gives 0, which never continues a sequence, so a text cut off in the middle
    // of a character counts as broken.
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0; };
    int first = byte(0);
    if (first < 0x80) return 1;
    // Bytes from 0x80 to 0xC1 and above 0xF4 can't start a sequence.
    int length = first < 0xC2 || first > 0xF4 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    if (!length) return -1;
    // Too long for its number, half of a pair, or past the last number.
    int low = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
    int high = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    if (byte(1) < low || byte(1) > high) return -1;
    // Only the good bytes before the bad one are given up: E2 82 41 returns -2, and 41 is then
    // read as a letter of its own.
    for (int i = 2; i < length; i++)
        if ((byte(i) & 0xC0) != 0x80) return -i;
    return length;
}
}  // namespace

void Encoding<std::string>::Read(BinaryReader& reader, std::string& text) {
    uint64_t length = 0;
    // Puts the groups together again: 172, 2 gives 44 + 2 * 128 = 300. The fifth byte has shift 28
    // and must be the last.
    for (int shift = 0;; shift += 7) {
        uint8_t group = reader.Read<uint8_t>();
        length |= uint64_t(group & 127) << shift;
        if (group < 128) break;
        if (shift == 28) throw SerializationError("The length of a text has more than five bytes.");
    }
    text.clear();
    // Every step removes at least one byte, so the loop ends. A broken sequence becomes one
    // replacement character, so the text may differ in length from its bytes.
    for (std::string_view bytes = reader.ReadBytes(length); !bytes.empty();) {
        int sequence = SequenceLength(bytes);
        text += sequence > 0 ? bytes.substr(0, sequence) : "\uFFFD";
        bytes.remove_prefix(std::abs(sequence));
    }
}

void Encoding<DateTime>::Read(BinaryReader& reader, DateTime& date) {
    // The first moment that is too late, so the whole last day is still valid.
    static const DateTime end = Date(9999, 12, 31) + std::chrono::hours(24);
    date = DateTime(reader.Read<TimeSpan>());
    if (date < DateTime() || date >= end) throw SerializationError("{} is no date.", date.time_since_epoch().count());
}

// Two bytes for a value of 0 to 255.99: the whole part, and the hundredths, cut off.
void WriteTwoDigits(BinaryWriter& writer, const std::vector<float>& list) {
    // An empty list writes nothing at all. ReadTwoDigits reads neither this flag nor a count, so
    // its caller must know both.
    if (!list.empty()) writer.Write(true);
    for (float value : list) {
        // The upper limit keeps the whole part within its byte. 12.5 is written as 12, 50.
        value = std::clamp(value, 0.0f, 255.99f);
        int whole = ToInt(value);
        writer.Write(uint8_t(whole), uint8_t(ToInt((value - whole) * 100)));
    }
}

void ReadTwoDigits(BinaryReader& reader, std::vector<float>& list, int count) {
    // Values are added to what the list already holds, and a count of zero or less reads nothing.
    while (count-- > 0) {
        int whole = reader.Read<uint8_t>(), hundredths = reader.Read<uint8_t>();
        float value = hundredths * 0.01f + whole;
        // Half of the values would lose a hundredth when written again: the next float keeps it.
        if (ToInt((value - whole) * 100) < hundredths) value = std::nextafter(value, 256.0f);
        list.push_back(value);
    }
}
