#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/math.h"
#include "engine/base/object.h"
#include "engine/draw/text/atlas.h"

// A picture of a letter in one of the two atlases. Sizes are parts of the font size, from the pen on the baseline.
struct Glyph {
    Box box;
    vec4 place;  // left, top, right, bottom in the atlas, in its pixels
    bool colored;
};

// A font file: shapes and draws its letters. Letters lie in the atlas as distances to their outline, so that they are
// crisp at every size; emoji as the pictures that they are.
class FontFace final : public Object {
public:
    static Ref<FontFace> Open(const std::string& file);  // below /usr/share/fonts; opened once
    explicit FontFace(const std::string& path);
    ~FontFace() override;

    struct Letter {
        uint32_t index;  // in this font
        float advance;
        vec2 offset;
        size_t at;  // the byte of the text it stands for
    };
    bool Has(char32_t character) const;
    void Shape(std::string_view text, std::vector<Letter>& to);
    const Glyph* Picture(uint32_t index);  // of a letter; drawn when first asked for. None: a blank
    bool IsColored() const { return colored; }

    static constexpr int spread = 10, emSize = 96;  // of the distances, in pixels of the atlas
    static Atlas& Distances();
    static Atlas& Pictures();

private:
    struct Library;
    struct Parts;
    static Library& TheLibrary();
    std::unique_ptr<Parts> parts;
    std::unordered_map<uint32_t, Glyph> glyphs;
    bool colored = false;
};
