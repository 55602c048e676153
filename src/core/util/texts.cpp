/*
 * Formats clock numbers, cuts and lowers text, and turns bytes into Base64 and back. Both
 * directions share `digits` and push their input through `bits`, of which only the lowest places
 * are read, so what overflows at the top does no harm.
 */
#include "core/util/texts.h"

#include "engine/base/error.h"

std::string StringsFrom00To59(int index) {
    if (index < 0 || index > 59) throw Error("A clock shows 0 to 59, not {}.", index);
    return fmt::format("{:02}", index);
}

std::string_view SubstringBefore(std::string_view text, char end) { return text.substr(0, text.find(end)); }

std::string LowerCase(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return lower;
}

namespace {
constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}

std::string ToStringBase64(std::string_view bytes) {
    std::string text;
    uint32_t bits = 0;
    for (size_t i = 0; i < bytes.size(); i++) {
        bits = bits << 8 | uint8_t(bytes[i]);
        text += digits[bits >> (2 + i % 3 * 2) & 63];
        if (i % 3 == 2) text += digits[bits & 63];
    }
    // One byte too many leaves 2 bits over, two leave 4. They go to the top of a last digit: "M"
    // becomes "TQ==".
    if (size_t open = bytes.size() % 3) text += digits[bits << (6 - open * 2) & 63];
    text.append((4 - text.size() % 4) % 4, '=');
    return text;
}

std::string ToBytesArrayFromStringBase64(std::string_view text) {
    std::string bytes;
    size_t length = text.find_last_not_of('=') + 1;  // 0 when there is nothing else
    // "A===" fails here: one digit alone makes no byte.
    bool valid = text.size() % 4 == 0 && text.size() - length <= 2;
    uint32_t bits = 0;
    for (size_t i = 0; valid && i < length; i++) {
        size_t digit = digits.find(text[i]);
        valid = digit != digits.npos;
        bits = bits << 6 | digit;
        // The first digit of four has only 6 bits and gives no byte yet; each of the other three
        // completes one.
        if (i % 4) bytes += char(bits >> (6 - i % 4 * 2));
    }
    if (!valid) throw Error("'{}' is no Base64 text.", text);
    return bytes;
}
