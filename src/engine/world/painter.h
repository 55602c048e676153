#pragma once
#include "engine/world/draw_list.h"
#include "engine/world/sun_map.h"
#include "engine/world/tiles.h"

class Camera;

// Draws the scene in two layers. What stands is drawn into a picture with its depth, and again only when the camera,
// the light or one of its things changes. Each frame puts back the parts of it that people have walked over, and draws
// them anew. So a frame costs what its people cost, and a computer without a graphics card keeps up.
class Painter {
public:
    Painter();
    bool ContextLives() const { return generation == Gpu::Generation(); }
    void Draw(const Camera& camera, glm::ivec2 window);  // into the window
    int StillPictures() const { return stillPictures; }  // drawn so far

private:
    void SetSize(glm::ivec2 window);
    void LookForChanges();
    void Sort(size_t index);
    void DrawStillShadows();
    void DrawStillPicture();
    void RenewStrip();
    void DrawStanding(const DrawList& solid, const DrawList& seeThrough, float detail);
    void GatherMoving();
    void DrawMovingShadows();
    void PutBack();
    void DrawMoving();

    int generation = Gpu::Generation();
    ModelProgram standing, walking, glass, depth;

    SunMap sun;
    Gpu::Target canvas, picture;  // many samples; the still picture
    DrawList still, stillGlass, stillShadows, strip, stripGlass;
    DrawList moving, movingGlass, movingShadows, glassBefore;
    glm::ivec2 size{0};
    mat4 view{0};
    float pixelsPerUnit = 1;
    bool pictureStale = true, shadowsStale = true;
    bool software = Gpu::IsSoftware();
    bool rough = false;                 // the still picture, while the camera moves and no graphics card helps
    long inPicture = 0, inShadows = 0;  // renderers
    std::vector<size_t> afoot, panes;   // among them all: what each frame draws; upright glass of the picture
    int stillPictures = 0;
    int stripsToRenew = 0;  // of the still picture

    Tiles touched, touchedBefore;  // by what moves and its shadows
    std::vector<vec4> putBack;
    Gpu::Program putBackProgram;
    int putBackMap = -1;
    Gpu::Buffer putBackParts;
    Gpu::Inputs putBackInputs;
};
