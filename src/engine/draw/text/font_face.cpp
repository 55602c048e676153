/*
 * Shapes text with HarfBuzz and draws letters with FreeType, both measured in parts of the font
 * size. FontFace keeps one Glyph per letter index and asks its Parts for a missing drawing, which
 * comes from the batch that PrepareLetters started on another thread or, if that isn't ready, is
 * made on the spot. The worker only fills a map of drawings; the atlas is written in Picture, by
 * the thread that asks.
 */
#include "engine/draw/text/font_face.h"

#include <future>

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include "engine/base/error.h"
#include "engine/draw/text/distances.h"
#include "engine/draw/text/letters.h"

namespace {

const std::string fonts = "/usr/share/fonts/";

struct FreeType {
    FreeType() { FT_Init_FreeType(&library); }
    ~FreeType() { FT_Done_FreeType(library); }
    FT_Library library = nullptr;
};

// Of a letter, as it goes into an atlas.
struct Drawing {
    ivec2 size{0};  // 0: a blank
    vec2 low{0};    // from the pen, in pixels
    std::vector<uint8_t> pixels;
};

// A font file, opened for one thread.
struct Pen {
    Pen(const FreeType& owner, const std::string& path);
    ~Pen() {
        FT_Done_Face(face);
        hb_buffer_destroy(buffer);
        hb_font_destroy(font);
    }
    unsigned Shape(std::string_view text);  // into the buffer; gives the number of letters
    Drawing Draw(uint32_t index) const;

    FT_Face face = nullptr;
    hb_font_t* font = nullptr;
    hb_buffer_t* buffer = nullptr;
    float unitsPerEm = 1;
};

Pen::Pen(const FreeType& owner, const std::string& path) {
    if (FT_New_Face(owner.library, path.c_str(), 0, &face) != 0)
        throw Error("The font {} can't be read. Install the packages in tools/packages.", path);
    // Fonts with colour pictures bring them in fixed sizes, so the first is selected; outlines can
    // be drawn at the size we want. Picture later divides by the size that resulted.
    if (FT_HAS_COLOR(face)) FT_Select_Size(face, 0);
    else FT_Set_Pixel_Sizes(face, 0, FT_UInt(FontFace::emSize));

    hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
    hb_face_t* shapes = hb_face_create(blob, 0);
    font = hb_font_create(shapes);
    unitsPerEm = float(hb_face_get_upem(shapes));
    buffer = hb_buffer_create();
    // The font holds its own references to face and blob, so these can go now and the destructor
    // needs to release only the font.
    hb_face_destroy(shapes);
    hb_blob_destroy(blob);
}

unsigned Pen::Shape(std::string_view text) {
    // Digits of equal width, where the font has them, keep a changing number from shifting the
    // letters behind it.
    static const hb_feature_t equalDigits{HB_TAG('t', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START,
                                          HB_FEATURE_GLOBAL_END};
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, int(text.size()));
    // Clearing the buffer also dropped script and direction, so they are guessed anew for each
    // text.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(font, buffer, &equalDigits, 1);
    return hb_buffer_get_length(buffer);
}

Drawing Pen::Draw(uint32_t index) const {
    const bool colored = FT_HAS_COLOR(face);
    FT_GlyphSlot slot = face->glyph;
    // A letter that can't be loaded or rendered comes back empty, just like a blank.
    if (FT_Load_Glyph(face, index, colored ? FT_LOAD_COLOR : FT_LOAD_NO_HINTING) != 0) return {};
    if (!colored && FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return {};
    const FT_Bitmap& bitmap = slot->bitmap;
    if (bitmap.width == 0 || bitmap.rows == 0) return {};

    ivec2 size(bitmap.width, bitmap.rows);
    // From the top edge down to the bottom one: a top of 70 with 90 rows gives -20, below the
    // baseline.
    vec2 low(slot->bitmap_left, slot->bitmap_top - size.y);
    if (!colored) {
        // The margin moves the corner as well: 40 x 60 pixels at (3, 0) become 60 x 80 at (-7,
        // -10).
        constexpr int reach = FontFace::spread;
        return {size + 2 * reach, low - vec2(reach), DistancesToOutline(size, bitmap.buffer, bitmap.pitch, reach)};
    }
    Drawing drawing{size, low, std::vector<uint8_t>(size_t(size.x) * size.y * 4)};
    // Row by row, since the pitch of the bitmap may be larger than its visible width.
    for (int y = 0; y < size.y; y++)
        std::copy_n(bitmap.buffer + y * bitmap.pitch, size.x * 4, &drawing.pixels[size_t(y) * size.x * 4]);
    for (size_t i = 0; i < drawing.pixels.size(); i += 4)
        std::swap(drawing.pixels[i], drawing.pixels[i + 2]);  // it gives blue first
    return drawing;
}

using Drawings = std::unordered_map<uint32_t, Drawing>;
// No lock guards this map, so PrepareLetters and Picture belong on the same thread; the worker
// gets copies and never touches it.
std::unordered_map<std::string, std::future<Drawings>> coming;  // by the path of the font

}  // namespace

void PrepareLetters(const std::string& file, std::string text) {
    auto [drawn, isNew] = coming.try_emplace(fonts + file);
    // The entry stays after its drawings are taken, so a second call for the same font does
    // nothing, even with another text.
    if (!isNew) return;
    drawn->second = std::async(std::launch::async, [path = drawn->first, text = std::move(text)] {
        // Declared before the pen, so that it is destroyed after the face that depends on it.
        FreeType own;
        Pen pen(own, path);
        Drawings drawings;
        unsigned count = pen.Shape(text);
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(pen.buffer, nullptr);
        for (unsigned i = 0; i < count; i++)
            if (!drawings.contains(infos[i].codepoint)) drawings[infos[i].codepoint] = pen.Draw(infos[i].codepoint);
        return drawings;
    });
}

struct FontFace::Library : FreeType {};

struct FontFace::Parts : Pen {
    Parts(const FreeType& owner, const std::string& path) : Pen(owner, path), path(path) {}
    Drawing Take(uint32_t index) {
        // Never waits. The future is no longer valid after get(), so the batch is moved over once;
        // an Error thrown by the worker comes out there.
        if (auto others = coming.find(path);
            others != coming.end() && others->second.valid() &&
            others->second.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            prepared = others->second.get();
        // Taken out rather than copied, as Picture asks once for each index and the atlas then
        // holds the pixels.
        auto found = prepared.extract(index);
        return found ? std::move(found.mapped()) : Draw(index);
    }
    std::string path;
    Drawings prepared;  // by another core
};

Atlas& FontFace::Distances() {
    static Atlas atlas(1, 2);
    return atlas;
}

Atlas& FontFace::Pictures() {
    static Atlas atlas(4, 8);
    return atlas;
}

FontFace::Library& FontFace::TheLibrary() {
    static Library library;
    return library;
}

Ref<FontFace> FontFace::Open(const std::string& file) {
    TheLibrary();                                                // outlives the faces
    static std::unordered_map<std::string, Ref<FontFace>> open;  // for good: the atlases keep their letters too
    Ref<FontFace>& face = open[file];
    if (!face) face = Make<FontFace>(fonts + file);
    return face;
}

FontFace::FontFace(const std::string& path) : parts(std::make_unique<Parts>(TheLibrary(), path)) {
    colored = FT_HAS_COLOR(parts->face);
}

FontFace::~FontFace() = default;

bool FontFace::Has(char32_t character) const { return FT_Get_Char_Index(parts->face, character) != 0; }

void FontFace::Shape(std::string_view text, std::vector<Letter>& to) {
    unsigned count = parts->Shape(text);
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(parts->buffer, nullptr);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(parts->buffer, nullptr);
    // HarfBuzz answers in font units here: an advance of 1200 at 2000 units per em becomes 0.6.
    const float em = 1 / parts->unitsPerEm;
    for (unsigned i = 0; i < count; i++)
        to.push_back({infos[i].codepoint, float(positions[i].x_advance) * em,
                      vec2(positions[i].x_offset, positions[i].y_offset) * em, infos[i].cluster});
}

const Glyph* FontFace::Picture(uint32_t index) {
    // The entry is made before drawing, and a blank leaves its box at zero width, so blanks aren't
    // drawn again either. Callers may keep the pointer: the map doesn't move its elements when it
    // grows.
    auto [found, isNew] = glyphs.try_emplace(index);
    Glyph& glyph = found->second;
    if (!isNew) return glyph.box.width > 0 ? &glyph : nullptr;

    Drawing drawing = parts->Take(index);
    if (drawing.pixels.empty()) return nullptr;
    vec2 at((colored ? Pictures() : Distances()).Add(drawing.size, drawing.pixels.data()));
    float scale = 1 / float(parts->face->size->metrics.y_ppem);
    vec2 low = drawing.low * scale, extent = vec2(drawing.size) * scale;
    glyph.box = {low.x, low.y, extent.x, extent.y};
    glyph.place = vec4(at, at + vec2(drawing.size));
    glyph.colored = colored;
    return &glyph;
}
