#include "engine/draw/text/font_face.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include <hb.h>

#include "engine/base/error.h"

struct FontFace::Library {
    Library() {
        FT_Init_FreeType(&library);
        FT_Int pixels = FT_Int(spread);
        FT_Property_Set(library, "bsdf", "spread", &pixels);
    }
    ~Library() { FT_Done_FreeType(library); }
    FT_Library library = nullptr;
};

struct FontFace::Parts {
    ~Parts() {
        FT_Done_Face(face);
        hb_buffer_destroy(buffer);
        hb_font_destroy(font);
    }
    FT_Face face = nullptr;
    hb_font_t* font = nullptr;
    hb_buffer_t* buffer = nullptr;
    float unitsPerEm = 1;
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
    if (!face) face = Make<FontFace>("/usr/share/fonts/" + file);
    return face;
}

FontFace::FontFace(const std::string& path) : parts(std::make_unique<Parts>()) {
    if (FT_New_Face(TheLibrary().library, path.c_str(), 0, &parts->face) != 0)
        throw Error("The font {} can't be read. Install the packages in tools/packages.", path);
    colored = FT_HAS_COLOR(parts->face);
    if (colored) FT_Select_Size(parts->face, 0);
    else FT_Set_Pixel_Sizes(parts->face, 0, FT_UInt(emSize));

    hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
    hb_face_t* face = hb_face_create(blob, 0);
    parts->font = hb_font_create(face);
    parts->unitsPerEm = float(hb_face_get_upem(face));
    parts->buffer = hb_buffer_create();
    hb_face_destroy(face);
    hb_blob_destroy(blob);
}

FontFace::~FontFace() = default;

bool FontFace::Has(char32_t character) const { return FT_Get_Char_Index(parts->face, character) != 0; }

void FontFace::Shape(std::string_view text, std::vector<Letter>& to) {
    static const hb_feature_t equalDigits{HB_TAG('t', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START,
                                          HB_FEATURE_GLOBAL_END};
    hb_buffer_t* buffer = parts->buffer;
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, int(text.size()));
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(parts->font, buffer, &equalDigits, 1);
    unsigned count;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
    const float em = 1 / parts->unitsPerEm;
    for (unsigned i = 0; i < count; i++)
        to.push_back({Find(infos[i].codepoint), float(positions[i].x_advance) * em,
                      vec2(positions[i].x_offset, positions[i].y_offset) * em, infos[i].cluster});
}

const Glyph* FontFace::Find(uint32_t index) {
    auto [found, isNew] = glyphs.try_emplace(index);
    Glyph& glyph = found->second;
    if (!isNew) return glyph.box.width > 0 ? &glyph : nullptr;

    FT_GlyphSlot slot = parts->face->glyph;
    if (FT_Load_Glyph(parts->face, index, colored ? FT_LOAD_COLOR : FT_LOAD_NO_HINTING) != 0) return nullptr;
    // Distances to a drawn letter take a tenth of the time that those to its curves take.
    if (!colored && FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return nullptr;
    if (!colored && slot->bitmap.rows > 0 && FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) != 0) return nullptr;
    const FT_Bitmap& bitmap = slot->bitmap;
    ivec2 size(bitmap.width, bitmap.rows);
    if (size.x == 0 || size.y == 0) return nullptr;

    const int channels = colored ? 4 : 1;
    std::vector<uint8_t> pixels(size_t(size.x) * size.y * channels);
    for (int y = 0; y < size.y; y++)
        std::copy_n(bitmap.buffer + y * bitmap.pitch, size.x * channels, &pixels[size_t(y) * size.x * channels]);
    if (colored)
        for (size_t i = 0; i < pixels.size(); i += 4) std::swap(pixels[i], pixels[i + 2]);  // it gives blue first

    vec2 at((colored ? Pictures() : Distances()).Add(size, pixels.data()));
    float scale = 1 / float(parts->face->size->metrics.y_ppem);
    vec2 low = vec2(slot->bitmap_left, slot->bitmap_top - size.y) * scale, extent = vec2(size) * scale;
    glyph.box = {low.x, low.y, extent.x, extent.y};
    glyph.place = vec4(at, at + vec2(size));
    glyph.colored = colored;
    return &glyph;
}
