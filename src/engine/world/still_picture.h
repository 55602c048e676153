#pragma once
#include "engine/world/draw_list.h"
#include "engine/world/sun_map.h"
#include "engine/world/tile_program.h"
#include "engine/world/tiles.h"

class Camera;

// What stands, as a picture with its depth. It slides along with the camera, and only tiles in which something has
// changed are drawn again. The hour colours all of it at once, or one would see the edges of tiles on the ground: the
// next picture is drawn bit by bit behind the one that is shown.
class StillPicture {
public:
    StillPicture();
    void Renew(const Camera& camera, glm::ivec2 window);

    const Gpu::Target& Picture() const { return shown.target; }  // alpha: what a shadow that falls on it can still take
    const SunMap& Sun() const { return sun; }
    const mat4& View() const { return view; }  // the camera's, in whole pixels
    float PixelsPerUnit() const { return pixelsPerUnit; }
    vec4 Touched(const Bounds& bounds) const;  // the part of the window that a thing and its shadow may touch, -1..1

    // Among all renderers: those that are not in it, and the upright glass that is.
    const std::vector<size_t>& Moving() const { return moving; }
    const std::vector<size_t>& Panes() const { return panes; }

    bool Recolored() const { return recolored; }    // has any material changed?
    long TilesDrawn() const { return tilesDrawn; }  // so far

private:
    struct Layer {
        Gpu::Target target;
        std::vector<Paint> paints;
        void Note(const Ref<Material>& material);
    };
    void SetSize(glm::ivec2 window);
    void Follow(mat4 seen);
    void Slide(glm::ivec2 by);
    void Sort();
    void CompareColors();
    void Mark(const Bounds& bounds);
    void DrawShadows();
    void DrawNext();
    void DrawTiles(Layer& layer);
    void DrawStrip(Layer& layer, std::span<const vec4> parts, int below);
    void DrawPart(Layer& layer, vec4 part, int below);

    ModelProgram standing, quick, glass, depth;
    TileProgram resolve;
    SunMap sun;
    Layer shown, next;
    Gpu::Target canvas;       // with many samples, and so large that it has room for a strip of the picture only
    std::vector<vec4> strip;  // the stale parts in it
    int resolveBelow;
    DrawList solid, seeThrough, shadows;
    glm::ivec2 size{0};
    mat4 view{0};
    float pixelsPerUnit = 1;
    bool software = Gpu::IsSoftware();
    bool moves = false;  // the camera, in this frame
    bool rough = false;  // drawn in a hurry, as it moves and there is no graphics card

    Tiles stale;
    vec4 staleShadows{0};  // a part of the sun's map, -1..1
    int bandsLeft = 0;     // of the next picture: it takes as many frames
    bool recolored = false;
    std::vector<size_t> moving, panes;
    long tilesDrawn = 0;
};
