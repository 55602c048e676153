#pragma once
#include "engine/world/draw_list.h"
#include "engine/world/sun_map.h"

class Camera;

// Draws the scene in two layers. What stands is drawn into a picture with its depth, and again only when the camera,
// the light or one of its things changes. Each frame lays that picture down and draws on it what moves. So a frame
// costs what its people cost, and a computer without a graphics card keeps up.
class Painter {
public:
    Painter();
    bool ContextLives() const { return generation == Gpu::Generation(); }
    void Draw(const Camera& camera, glm::ivec2 window);  // into the window
    int StillPictures() const { return stillPictures; }  // drawn so far

private:
    void SetSize(glm::ivec2 window);
    void LookForChanges();
    void DrawStillShadows();
    void DrawStillPicture();
    void DrawMovingShadows();
    void LayDown();
    void DrawMoving();

    int generation = Gpu::Generation();
    ModelProgram models, shadows;
    Gpu::Program layer;
    int layerMap = -1;
    Gpu::Inputs noInputs;

    SunMap sun;
    Gpu::Target canvas, picture;
    DrawList still, stillShadows, moving, movingShadows;
    glm::ivec2 size{0};
    mat4 view{0};
    float pixelsPerUnit = 1;
    bool pictureStale = true, shadowsStale = true;
    long inPicture = 0, inShadows = 0;  // renderers
    int stillPictures = 0;
};
