/*
 * Writes numbers for players by formatting the absolute value with fmt, then rebuilding the text
 * with the sign and separators of the language. The public functions differ in whether Write
 * groups digits and trims zeros. Plain first reduces a float to seven significant digits and then
 * goes the same way.
 */
#include "engine/base/number_text.h"

#include <cmath>
#include <string_view>

#include <fmt/format.h>

#include "engine/base/language.h"

namespace {

struct Separators {
    std::string_view decimal, group;
};

// A language in neither list gets the English style.
Separators SeparatorsOf(std::string_view language) {
    constexpr std::string_view space = "\u00A0";  // does not break the line
    constexpr std::string_view spaced[] = {"ru", "uk", "be", "kk", "fr", "pl", "cs", "sk", "bg",
                                           "fi", "sv", "nb", "no", "hu", "lt", "lv", "et"};
    constexpr std::string_view dotted[] = {"de", "es", "it", "pt", "nl", "da", "tr",
                                           "id", "vi", "ro", "el", "hr", "sr"};
    for (std::string_view one : spaced)
        if (one == language) return {",", space};
    for (std::string_view one : dotted)
        if (one == language) return {",", "."};
    return {".", ","};
}

// Holds the language set by the program; Write falls back to the system's while there is none.
std::string& Language() {
    static std::string language;
    return language;
}

std::string Write(double value, int decimals, bool grouped, bool trimmed) {
    if (!std::isfinite(value)) return fmt::format("{}", value);
    double size = std::abs(value), scale = std::pow(10.0, decimals), scaled = size * scale;
    // 1.005 is stored a hair below the half that the player reads. Large numbers have no decimals to round.
    if (scaled < 1e12) size = std::round(std::nextafter(scaled, HUGE_VAL)) / scale;
    std::string digits = fmt::format("{:.{}f}", size, decimals);

    // Without decimals there is no point, so the whole text counts as integer digits and the
    // fraction is empty.
    size_t point = std::min(digits.find('.'), digits.size());
    std::string fraction = digits.substr(std::min(point + 1, digits.size()));
    // "50" becomes "5". For "00" the search finds nothing, and npos + 1 wraps to 0, which erases
    // it all.
    if (trimmed) fraction.erase(fraction.find_last_not_of('0') + 1);

    Separators separators = SeparatorsOf(Language().empty() ? SystemLanguage() : Language());
    // The sign depends on the rounded digits: -0.001 with two decimals is "0.00" and gets no
    // minus.
    std::string text = value < 0 && digits.find_first_not_of("0.") != digits.npos ? "\u2212" : "";  // a true minus
    for (size_t i = 0; i < point; i++) {
        // Counts from the right: in 12345 three digits remain at i = 2, so the separator goes
        // before the 3.
        if (grouped && i > 0 && (point - i) % 3 == 0) text += separators.group;
        text += digits[i];
    }
    if (!fraction.empty()) text.append(separators.decimal) += fraction;
    return text;
}

}  // namespace

void SetNumberLanguage(std::string language) { Language() = std::move(language); }

std::string Grouped(double value, int decimals) { return Write(value, decimals, true, false); }
std::string Fixed(double value, int decimals) { return Write(value, decimals, false, false); }
std::string UpTo(double value, int decimals) { return Write(value, decimals, false, true); }

std::string Plain(float value) {
    // Zero and non-finite values have no usable logarithm below.
    if (value == 0 || !std::isfinite(value)) return Write(value, 0, false, false);
    // Drops the noise of widening a float: 0.1f is 0.10000000149 as a double, but comes back from
    // the text as 0.1.
    double sevenDigits = std::stod(fmt::format("{:.6e}", value));
    // Taken after rounding, which may carry into the next power of ten. For 1234.5 it is 3,
    // leaving 3 decimals; from 10 million on there are none, so 123456792 reads 123456800.
    int exponent = int(std::floor(std::log10(std::abs(sevenDigits))));
    return UpTo(sevenDigits, std::max(6 - exponent, 0));
}
