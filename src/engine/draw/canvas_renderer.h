#pragma once
#include <span>
#include <vector>

#include "engine/draw/gpu.h"
#include "engine/draw/text/shaped_text.h"
#include "engine/draw/vertex.h"

class Sprite;

// Turns units around a pivot into pixels of the window.
struct Affine {
    vec2 x{1, 0}, y{0, 1}, at{0};
    vec2 operator()(vec2 point) const { return at + x * point.x + y * point.y; }
};

struct Clip {
    vec4 edges{-1e9f, -1e9f, 1e9f, 1e9f};  // left, bottom, right, top, in pixels
    float softness = 0;                    // pixels over which they fade
};

// How much of a picture is shown.
struct Fill {
    float right = 1;      // from the left
    float clockwise = 1;  // from the top
};

// Draws panels, pictures and letters, in the order in which they are added, with one call for all of them. Everything
// is a rectangle that knows what it shows; the edges are worked out by the shader, so nothing needs smoothing.
class CanvasRenderer {
public:
    void Begin(std::span<const Clip> clips);
    bool Changed() const;    // since the last `End`
    void End(ivec2 window);  // draws

    // For what is added next.
    struct Pen {
        Affine place;
        float alpha = 1;
        int clip = 0;
        bool grey = false;
        const std::function<void(std::span<Vertex>)>* effect = nullptr;
    };
    void SetPen(const Pen& to) { pen = to; }
    float PixelsPerUnit() const { return glm::length(pen.place.x); }

    void AddPanel(const Box& box, const Sprite& sprite, Color color, float corner = -1, Fill fill = {});
    // Its colours hold their alpha. `version` is another whenever the picture is.
    void AddTexture(const Box& box, const Gpu::Texture& texture, int version, Color color, float corner);
    void AddPicture(const Box& box, const Glyph& glyph, Color color, Fill fill = {});
    void AddText(std::span<const ShapedText::PlacedGlyph> glyphs, Color color, const FontMaterial* material);

    int DrawCalls() const { return drawCalls; }  // of the last frame

private:
    struct Quad {
        vec2 corners[4];  // lower left, lower right, upper left, upper right; pixels
        uint32_t colors[4];
        vec4 inside;  // at the first and the last corner: units from the middle of a panel, or pixels of the atlas
        vec2 half;    // of its size, in units
        float clockwise, corner;
        uint16_t kind, style, clip, grey;  // style and clip: where they stand in the table
    };
    struct Run {
        size_t from;
        const Gpu::Texture* texture = nullptr;  // that Textured ones show
        bool plain = false;                     // colour and nothing else
        int version = 0;
        bool operator==(const Run&) const = default;
    };
    enum Kind : uint32_t { Panel, Oval, Textured, Picture, Letter, Glow };
    void Add(Kind kind, const Box& box, vec4 inside, vec2 half, Color upper, Color lower, Fill fill, int style,
             float corner = -1);
    bool AddPlainMiddle(const Box& box, vec2 half, vec4 inset, Color upper, Color lower, int style, float corner);
    void AddShape(Kind kind, const Box& box, const Sprite& sprite, Color color, float corner, Fill fill);
    int StyleOf(const Sprite& sprite);
    int StyleOf(const FontMaterial* material);
    void Prepare();
    void DrawAll(ivec2 window);
    void Draw(const Run& run, size_t to);

    Pen pen;
    std::vector<Quad> quads, drawnQuads;
    std::vector<vec4> table, drawnTable;  // clips and styles
    std::vector<Run> runs, drawnRuns;
    int64_t frame = 0;
    int drawCalls = 0;

    int generation = 0;
    bool software = false;
    Gpu::Program program, plainProgram;
    int windowUniform = -1, plainWindowUniform = -1;
    Gpu::Buffer quadBuffer, indexBuffer, tableBuffer;
    Gpu::Texture tableTexture, distances, pictures;
    Gpu::Inputs inputs;
};
