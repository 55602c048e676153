/*
 * Finds the picture of a sprite when first asked and keeps the pointer for later calls, and turns
 * a sheet's short glyph entries into full sprites on loading, so that a lookup by name needs one
 * map.
 */
#include "engine/draw/sprite.h"

#include "engine/base/error.h"
#include "engine/draw/text/font_face.h"
#include "engine/world/model_picture.h"

const Glyph* Sprite::Picture() const {
    if (!picture && !model.name.empty()) picture = &ModelIcon(model.name, detail);
    if (picture || glyph.empty()) return picture;
    static const Ref<FontFace> face = FontFace::Open("truetype/noto/NotoColorEmoji.ttf");
    std::vector<FontFace::Letter> letters;
    face->Shape(glyph, letters);
    // Shaping may give several letters, some of them blank; the first with a picture wins.
    for (const FontFace::Letter& letter : letters)
        if (!picture) picture = face->Picture(letter.index);
    if (!picture) throw Error("There is no picture '{}' for the sprite '{}'.", glyph, Name());
    return picture;
}

void SpriteSheet::OnLoaded() {
    for (const auto& [name, glyph] : glyphs) {
        Ref<Sprite> sprite = Make<Sprite>();
        sprite->glyph = glyph;
        sprites[name] = sprite;
    }
}

Ref<Asset> SpriteSheet::Part(std::string_view name) const {
    auto found = sprites.find(std::string(name));
    return found == sprites.end() ? nullptr : Ref<Asset>(found->second);
}
