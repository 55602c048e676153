#pragma once
#include "engine/content/content.h"
#include "engine/draw/text/font_face.h"

// A typeface as texts name it.
class Font : public Asset {
public:
    std::string file;                  // below /usr/share/fonts
    Ref<Font> bold;                    // for <b>; none: the same
    std::vector<Ref<Font>> fallbacks;  // asked in turn for what this one lacks
    float lineHeight = 1.3f;           // in parts of the font size, like all below
    float tracking = 0;                // added to the width of each letter
    FIELDS(file, bold, fallbacks, lineHeight, tracking);

    bool Has(char32_t character) const { return face->Has(character); }  // in its own file
    FontFace& Face() const { return *face; }
    void OnLoaded() override { face = FontFace::Open(file); }

private:
    Ref<FontFace> face;
};

// How letters are inked. Shared: a change shows in all its texts.
class FontMaterial : public Asset {
public:
    Color face = White;  // multiplied with the colour of the text
    Color outline{0, 0, 0, 1};
    float outlineWidth = 0;  // in parts of the font size; 0.1 at most
    FIELDS(face, outline, outlineWidth);
};

// The pictures that texts name as <sprite=N>.
class TextSprites : public Asset {
public:
    std::vector<std::string> glyphs;
    FIELDS(glyphs);
};
