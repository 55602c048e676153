#pragma once
#include "engine/content/content.h"

ENUM(SpriteShape, Panel, Oval, Glow);  // a glow is an oval that fades from its middle

// A picture of the interface. It is written, not painted: a letter of a font, a model of the world, or a panel with
// what makes it a key.
//   { "is": "Sprite", "corner": 36, "color": "Teal", "edge": 10, "edgeColor": "TealEdge", "rim": 4 }
//   { "is": "Sprite", "glyph": "💵" }
//   { "is": "Sprite", "model": "LabBench" }
class Sprite : public Asset {
public:
    std::string glyph;        // then nothing below counts
    Address<Template> model;  // likewise
    float detail = 1;         // of the model: larger ones can be shown larger before they blur
    SpriteShape shape{};
    vec2 size{100};  // its native size, in units
    float corner = 0;
    std::optional<vec4> corners;  // upper left, upper right, lower right, lower left; instead of `corner`
    Color color = White;
    std::optional<Color> lowerColor;  // shades to this one from top to bottom
    float edge = 0;                   // at the lower side, as a key has it
    Color edgeColor{0, 0, 0, 1};
    float rim = 0;           // a light line along the upper side
    float sink = 0;          // how far a pressed key has gone down
    Color glow{0};           // a lamp behind the picture: full in the middle, gone at its border
    float glowSize = 0.75f;  // in parts of the longer side
    FIELDS(glyph, model, detail, shape, size, corner, corners, color, lowerColor, edge, edgeColor, rim, sink, glow,
           glowSize);

    vec2 NativeSize() const { return !glyph.empty() ? vec2(126, 118) : !model.name.empty() ? vec2(126) : size; }
    const struct Glyph* Picture() const;  // none for a panel

private:
    friend class CanvasRenderer;
    mutable const struct Glyph* picture = nullptr;
    mutable int64_t styledIn = -1;  // the frame in which `style` is its place in the renderer's table
    mutable int style = 0;
};

// Sprites that belong together; each is an asset of its own: "Icons/Cash".
class SpriteSheet : public Asset {
public:
    std::map<std::string, Ref<Sprite>> sprites;
    std::map<std::string, std::string> glyphs;  // a short way to write sprites of one glyph
    FIELDS(sprites, glyphs);

    void OnLoaded() override;
    Ref<Asset> Part(std::string_view name) const override;
};
