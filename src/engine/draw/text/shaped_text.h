#pragma once
#include <optional>

#include "engine/base/enum.h"
#include "engine/draw/text/font.h"

ENUM(TextAlignment, Center, Left, Right, Top, TopLeft, TopRight, Bottom, BottomLeft, BottomRight);

// A text whose letters are chosen and measured, at any size. Understands <b>, <color=#RRGGBB>, <size=N> and <sprite=N>;
// closing tags come in any order, all else in angle brackets is drawn as it stands.
class ShapedText {
public:
    ShapedText() = default;
    ShapedText(std::string_view text, const Font& font);

    struct PlacedGlyph {
        const Glyph* glyph;
        vec2 at;     // the pen, in the box
        float size;  // of the font
        std::optional<Color> color;
    };
    // As one line, in units.
    float Width(float fontSize) const;
    vec2 Measure(float fontSize, float width) const;
    // The largest size up to this at which it fits.
    float FittingSize(float largest, vec2 room) const;
    void Place(float fontSize, const Box& box, TextAlignment alignment, std::vector<PlacedGlyph>& to) const;

private:
    struct Style {
        bool bold = false;
        std::optional<Color> color;
        float size = 0;  // 0: that of the text
    };
    struct Letter {
        FontFace* face;  // none: only a place in the line
        uint32_t index;  // in that font
        float advance;
        vec2 offset;
        uint16_t style;
        bool blank, newLine;
    };
    struct Line {
        size_t from, to;
        float width;
    };
    void AddRun(std::string_view run, const Font& font, const Style& style);
    void AddPiece(std::string_view piece, const Font& font);
    std::vector<Line> Break(float fontSize, float width) const;
    float SizeOf(const Letter& letter, float fontSize) const;

    std::vector<Style> styles;
    std::vector<Letter> letters;
    float lineHeight = 1.3f;
};
