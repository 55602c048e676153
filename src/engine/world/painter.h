#pragma once
#include "engine/world/still_picture.h"

// Draws the scene in two layers: the picture of what stands, and over it what moves with its shadows. So a frame costs
// what its people cost, and a computer without a graphics card keeps up.
class Painter {
public:
    Painter();
    bool ContextLives() const { return generation == Gpu::Generation(); }
    void Draw(const Camera& camera, glm::ivec2 window);          // into the window
    long StillTilesDrawn() const { return still.TilesDrawn(); }  // so far

private:
    void Gather(glm::ivec2 window);
    void DrawShadows();
    void PutBack();
    void DrawMoving();
    void Show(glm::ivec2 window);

    int generation = Gpu::Generation();
    StillPicture still;
    SunMap sun;
    Gpu::Target stage;  // the tiles where something moves
    ModelProgram walking, glass, depth;
    TileProgram putBack, show;
    int putBackMap = -1, putBackPlace = -1;
    DrawList moving, movingGlass, shadows, glassBefore;
    Tiles touched, touchedBefore;  // by what moves and its shadows
};
