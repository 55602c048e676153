/*
 * Builds marked-up strings for labels. Entries are localized once, when their component wakes, and
 * joined into a single text, each piece inside its own tags. The other helpers wrap bracketed
 * parts in given marks and choose between a store's price text and a plain one made of code and
 * amount.
 */
#include "ui/rich_text.h"

#include <algorithm>
#include <array>

#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/draw/text/font.h"
#include "services/purchasing_events.h"

std::string RichTextEntry::Localize() const {
    std::string text;
    if (bold) text += "<b>";
    if (color) text += TextFormat::ColorTag(*color);
    if (size) text += fmt::format("<size={}>", *size);
    text += prefix + localizableText.Localize() + suffix;
    if (size) text += "</size>";
    if (bold) text += "</b>";
    if (color) text += "</color>";
    return text;
}

void RichLocalizableText::OnAwake() {
    std::string text;
    for (const RichTextEntry& entry : entries) text += entry.Localize();
    (labelText ? *labelText : *Owner().Get<Label>()).text = text;
}

std::string TextFormat::ColorTag(Color color) {
    // Parts outside 0 to 1 are clamped, since the tag has two digits for each: 0.5 gives 127.5,
    // rounded to 128, written 80.
    auto byte = [](float part) { return int(std::lround(std::clamp(part, 0.0f, 1.0f) * 255)); };
    return fmt::format("<color=#{:02X}{:02X}{:02X}>", byte(color.r), byte(color.g), byte(color.b));
}

std::string TextFormat::FormatStyle(std::string_view source, std::string_view beginning, std::string_view ending) {
    std::string text;
    while (true) {
        size_t from = source.find('<'), to = source.find('>', from);
        // A bracket that is never closed stays in the text as it is, with all that follows it.
        if (from == source.npos || to == source.npos) return text.append(source);
        text.append(source.substr(0, from))
            .append(beginning)
            .append(source.substr(from + 1, to - from - 1))
            .append(ending);
        // In "It costs <12>" the brackets stand at 9 and 12, so 13 characters are dropped and the
        // search goes on behind them.
        source.remove_prefix(to + 1);
    }
}

namespace {
// Letters of a text, one by one; a broken one counts as a letter no font has.
bool HasAll(const Font& font, std::string_view text) {
    for (size_t i = 0; i < text.size();) {
        unsigned char first = text[i];
        // The first byte of a UTF-8 letter tells how many follow. The euro sign, E2 82 AC, has two
        // more: the mask 0x0F leaves 2, and six bits from each of the others make it 0x20AC.
        int more = first < 0x80 ? 0 : first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
        char32_t letter = more ? first & (0x3f >> more) : first;
        for (i++; more > 0 && i < text.size(); more--, i++) letter = letter << 6 | (text[i] & 0x3f);
        // `more` is still above zero if the text ended in the middle of a letter.
        if (more > 0 || !font.Has(letter)) return false;
    }
    return true;
}
}  // namespace

std::string CurrencyHelper::GetLocalizedString(const Font* font, const ProductData& product) {
    constexpr std::array<std::string_view, 8> dollars{"USD", "CAD", "AUD", "NZD", "HKD", "BRL", "KWD", "BHD"};
    bool drawable = font && !product.priceString.empty() && HasAll(*font, product.priceString);
    // A "$" passes only with a currency from the list; a price in MXN that has one is written with
    // its code instead. Without a font the code is used too.
    bool clear = product.priceString.find('$') == std::string::npos ||
                 std::find(dollars.begin(), dollars.end(), product.currency) != dollars.end();
    if (drawable && clear) return product.priceString;
    return fmt::format("{} {}", product.currency, UpTo(product.price, 2));
}
