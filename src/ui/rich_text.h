#pragma once
#include <vector>

#include "core/localization/localizable_text.h"
#include "engine/scene/scene_object.h"

class Font;
class Label;
struct ProductData;

// A text of several pieces, each with a look of its own.
struct RichTextEntry {
    LocalizableText localizableText;
    std::string prefix, suffix;
    bool bold = false;
    std::optional<Color> color;
    std::optional<int> size;
    FIELDS(localizableText, prefix, suffix, bold, color, size);
    std::string Localize() const;
};
class RichLocalizableText : public Behaviour {
public:
    std::vector<RichTextEntry> entries;
    Weak<Label> labelText;  // none: beside it
    FIELDS(entries, labelText);

private:
    void OnAwake() override;
};

namespace TextFormat {
// Puts what stands in angle brackets between two others: "It costs <12>" with "<b>" and "</b>".
std::string FormatStyle(std::string_view source, std::string_view beginning, std::string_view ending);
std::string ColorTag(Color color);  // begins what "</color>" ends
}  // namespace TextFormat

namespace CurrencyHelper {
// The store's own text where the font can draw it and nobody takes a foreign "$" for his own; else code and amount.
std::string GetLocalizedString(const Font* font, const ProductData& product);
}  // namespace CurrencyHelper
