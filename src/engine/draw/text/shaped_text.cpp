/*
 * Turns tagged text into letters once, then breaks, measures and places them at whatever size is
 * asked. The constructor follows the tags and gives each stretch of one style to AddRun, which
 * cuts it where the font changes; AddPiece shapes the pieces and appends to the letters. Advances
 * and offsets stay in parts of the font size, so Break can find the lines for a new size without
 * shaping again. Measure and Place both rest on Break, and FittingSize on Measure.
 */
#include "engine/draw/text/shaped_text.h"

#include <charconv>

namespace {

constexpr float capitalHeight = 0.727f;  // of Inter; lines are centred on their capitals

// Reads one UTF-8 character and moves `at` behind it, by one byte at least. The bytes e2 82 ac
// give 2, then 0x82, then 0x20ac. A sequence that breaks off ends at the first byte that doesn't
// continue it. `at` must lie inside the text.
char32_t NextCharacter(std::string_view text, size_t& at) {
    auto lead = static_cast<unsigned char>(text[at++]);
    int more = lead >= 0xf0 ? 3 : lead >= 0xe0 ? 2 : lead >= 0xc0 ? 1 : 0;
    char32_t character = more ? lead & (0x3f >> more) : lead;
    for (; more > 0 && at < text.size() && (text[at] & 0xc0) == 0x80; more--)
        character = character << 6 | (text[at++] & 0x3f);
    return character;
}

constexpr char32_t joiner = 0x200d, asEmoji = 0xfe0f, keycap = 0x20e3;

// Changes the picture of what stands before it; never begins a new piece.
bool Continues(char32_t character) {
    bool skinColor = character >= 0x1f3fb && character <= 0x1f3ff;
    return character == joiner || character == asEmoji || character == keycap || skinColor;
}

std::optional<float> Number(std::string_view text) {
    float number;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number: "12px" is none.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

// Bold is counted, and colours and sizes have a stack each, so closing one kind leaves the others
// alone and brings back the value around it. Read gives false for what it doesn't understand,
// which then stays in the text.
struct Tags {
    bool Read(std::string_view tag) {
        if (tag == "b") return ++bold;
        // The count before the decrement is the answer, so it is true whenever something was open.
        if (tag == "/b") return bold > 0 && bold--;
        if (tag == "/color") return Pop(colors);
        if (tag == "/size") return Pop(sizes);
        if (tag.starts_with("color=")) {
            Color color;
            if (tag.substr(6) == "white") color = White;
            else if (!ReadColor(tag.substr(6), color)) return false;
            colors.push_back(color);
            return true;
        }
        if (tag.starts_with("size=")) {
            std::optional<float> size = Number(tag.substr(5));
            if (size && *size > 0) sizes.push_back(*size);
            return size && *size > 0;
        }
        return false;
    }
    template <class T>
    static bool Pop(std::vector<T>& stack) {
        if (stack.empty()) return false;
        stack.pop_back();
        return true;
    }
    int bold = 0;
    std::vector<Color> colors;
    std::vector<float> sizes;
};

std::string_view TextSprite(std::string_view tag) {
    if (!tag.starts_with("sprite=")) return {};
    std::optional<float> index = Number(tag.substr(7));
    static Weak<TextSprites> known;
    Ref<TextSprites> sprites = known ? Ref(known.Get()) : Content::Only<TextSprites>();
    known = sprites;
    // An empty answer makes the constructor try Read, which refuses the tag too, so an unknown
    // number shows as written.
    if (!index || *index < 0 || *index >= float(sprites->glyphs.size())) return {};
    return sprites->glyphs[size_t(*index)];
}

}  // namespace

ShapedText::ShapedText(std::string_view text, const Font& font) : lineHeight(font.lineHeight) {
    Tags tags;
    size_t from = 0;
    auto flush = [&](size_t to) {
        if (to > from)
            AddRun(text.substr(from, to - from), font,
                   {tags.bold > 0, tags.colors.empty() ? std::nullopt : std::optional(tags.colors.back()),
                    tags.sizes.empty() ? 0 : tags.sizes.back()});
    };
    // A bracket that begins no known tag leaves `from` alone and so gets drawn. The search resumes
    // just one byte further, because a real tag may begin before the same closing bracket.
    for (size_t open = text.find('<'); open != text.npos; open = text.find('<', open + 1)) {
        size_t close = text.find('>', open);
        if (close == text.npos) break;
        std::string_view tag = text.substr(open + 1, close - open - 1);
        // Read changes a copy, since the text before the tag must still be flushed in the old
        // style.
        Tags after = tags;
        std::string_view sprite = TextSprite(tag);
        if (sprite.empty() && !after.Read(tag)) continue;
        flush(open);
        tags = std::move(after);
        from = close + 1;
        if (!sprite.empty()) AddRun(sprite, font, {false, {}, tags.sizes.empty() ? 0 : tags.sizes.back()});
    }
    flush(text.size());
}

// Cuts the run where another font must help out.
void ShapedText::AddRun(std::string_view run, const Font& font, const Style& style) {
    // Comes before any AddPiece, which gives its letters the last style in the list.
    styles.push_back(style);
    const Font& wanted = style.bold && font.bold ? *font.bold : font;
    const Font* present = &wanted;
    size_t from = 0;
    char32_t before = 0, character = 0;
    for (size_t at = 0; at < run.size();) {
        size_t start = at;
        before = std::exchange(character, NextCharacter(run, at));
        // A joined emoji, or one with a skin colour, must reach the shaper in one piece to become
        // one picture.
        if (Continues(character) || before == joiner) continue;
        size_t ahead = at;
        // A character followed by the emoji sign needs a coloured font, even if the wanted one has
        // it in plain form.
        bool asPicture = ahead < run.size() && NextCharacter(run, ahead) == asEmoji;
        const Font* font = &wanted;
        auto suits = [&](const Font& one) { return one.Has(character) && (!asPicture || one.Face().IsColored()); };
        // The first fallback that suits wins. If none does, the wanted font stays and draws its
        // sign for a missing letter; blanks and control characters never cause a change.
        if (character > ' ' && !suits(wanted))
            for (const Ref<Font>& fallback : wanted.fallbacks)
                if (font == &wanted && suits(*fallback)) font = fallback.Get();
        if (font == present) continue;
        AddPiece(run.substr(from, start - from), *present);
        from = start;
        present = font;
    }
    AddPiece(run.substr(from), *present);
}

void ShapedText::AddPiece(std::string_view piece, const Font& font) {
    if (piece.empty()) return;
    // Kept between calls to spare allocations, so texts must be shaped on one thread at a time.
    static std::vector<FontFace::Letter> shaped;
    shaped.clear();
    font.Face().Shape(piece, shaped);
    for (const FontFace::Letter& letter : shaped) {
        char first = piece[letter.at];
        bool newLine = first == '\n';
        // A line break stays in the list without face or width, so that Break can find it by its
        // index.
        letters.push_back({newLine ? nullptr : &font.Face(), letter.index, newLine ? 0 : letter.advance + font.tracking,
                           letter.offset, uint16_t(styles.size() - 1), first == ' ' || newLine, newLine});
    }
}

float ShapedText::SizeOf(const Letter& letter, float fontSize) const {
    // A size from a tag is absolute: it doesn't shrink when FittingSize tries smaller ones.
    float own = styles[letter.style].size;
    return own > 0 ? own : fontSize;
}

float ShapedText::Width(float fontSize) const { return Measure(fontSize, INFINITY).x; }

// Breaks at the last blank before the letter that goes too far. With nine letters of 15 units, the
// fifth a blank, and a width of 100, the seventh reaches 105: the first line takes letters 0 to 4
// with width 60, and the loop resumes at 5. Blanks at the end of a line don't count in its width.
std::vector<ShapedText::Line> ShapedText::Break(float fontSize, float width) const {
    std::vector<Line> lines;
    Line line{0, 0, 0};
    float pen = 0;         // behind the last letter, blanks included
    size_t word = 0;       // where the present word begins
    float beforeWord = 0;  // how wide the line is without it
    for (size_t i = 0; i < letters.size(); i++) {
        const Letter& letter = letters[i];
        pen += letter.advance * SizeOf(letter, fontSize);
        if (letter.newLine) {
            lines.push_back({line.from, i, line.width});
            line = {i + 1, i + 1, 0};
            pen = beforeWord = 0;
            word = i + 1;
        } else if (letter.blank) {
            word = i + 1;
            beforeWord = line.width;
        } else {
            line.width = pen;
            // A word that begins its line is never cut, so it may stick out; callers see that in
            // the measured width.
            if (pen > width + 0.5f && word > line.from) {
                lines.push_back({line.from, word, beforeWord});
                line = {word, word, 0};
                i = word - 1;  // the word again, at the start of its line
                pen = beforeWord = 0;
            }
        }
    }
    // Even an empty text has one line, and a final line break adds an empty one.
    lines.push_back({line.from, letters.size(), line.width});
    return lines;
}

vec2 ShapedText::Measure(float fontSize, float width) const {
    vec2 size(0);
    std::vector<Line> lines = Break(fontSize, width);
    for (const Line& line : lines) size.x = std::max(size.x, line.width);
    size.y = float(lines.size()) * lineHeight * fontSize;
    return size;
}

float ShapedText::FittingSize(float largest, vec2 room) const {
    auto fits = [&](float size) {
        vec2 needed = Measure(size, room.x);
        // The spacing beyond the font size isn't needed at the outer edges: two lines of size 20
        // at 1.3 take 52 - 6 = 46 units.
        return needed.x <= room.x + 0.5f && needed.y - (lineHeight - 1) * size <= room.y + 0.5f;
    };
    if (fits(largest)) return largest;
    // Halves the range until it is at most 0.5 wide. `low` has proved to fit, except for the
    // initial 1, which is returned even if nothing fits.
    float low = 1, high = largest;
    while (high - low > 0.5f) (fits((low + high) / 2) ? low : high) = (low + high) / 2;
    return low;
}

void ShapedText::Place(float fontSize, const Box& box, TextAlignment alignment, std::vector<PlacedGlyph>& to) const {
    using enum TextAlignment;
    auto is = [&](auto... one) { return ((alignment == one) || ...); };
    float across = is(Left, TopLeft, BottomLeft) ? 0 : is(Right, TopRight, BottomRight) ? 1 : 0.5f;
    float up = is(Bottom, BottomLeft, BottomRight) ? 0 : is(Top, TopLeft, TopRight) ? 1 : 0.5f;

    std::vector<Line> lines = Break(fontSize, box.width);
    float step = lineHeight * fontSize, height = step * float(lines.size());
    // Heights grow upwards. Two lines of 26 centred in a box 100 high at 0 have their middles at 0
    // + 52 + 24 - 13 = 63 and at 37.
    float middle = box.y + height + (box.height - height) * up - step / 2;  // of the first line
    for (const Line& line : lines) {
        vec2 pen(box.x + (box.width - line.width) * across, middle - capitalHeight / 2 * fontSize);
        for (size_t i = line.from; i < line.to; i++) {
            const Letter& letter = letters[i];
            float size = SizeOf(letter, fontSize);
            // Picture may draw the letter into an atlas right now, so textures must be updated
            // after placing. Blanks have no picture but still move the pen.
            if (const Glyph* glyph = letter.face ? letter.face->Picture(letter.index) : nullptr)
                to.push_back({glyph, pen + letter.offset * size, size, styles[letter.style].color});
            pen.x += letter.advance * size;
        }
        middle -= step;
    }
}
