#pragma once
#include "engine/world/still_picture.h"

// Draws the scene in two layers: the picture of what stands, and over it what moves with its shadows. So a frame costs
// what its people cost, and a computer without a graphics card keeps up.
class Painter {
public:
    Painter();
    bool ContextLives() const { return generation == Gpu::Generation(); }
    bool Prepare(const Camera& camera, glm::ivec2 window);       // true when it looks different from what was drawn
    void Draw();                                                 // into the window
    long StillTilesDrawn() const { return still.TilesDrawn(); }  // so far

private:
    void SetSize(glm::ivec2 window);
    bool Gather();
    void DrawShadows();
    void PutBack();
    void DrawMoving();
    void Show();

    int generation = Gpu::Generation();
    StillPicture still;
    SunMap sun;
    Gpu::Target stage;  // the tiles where something moves
    ModelProgram walking, glass, depth;
    TileProgram putBack, show;
    int putBackMap = -1;
    DrawList moving, movingGlass, shadows, glassBefore;
    Tiles touched, touchedBefore;  // by what moves and its shadows
    size_t inSight = 0;            // of what moves
    long tilesShown = 0;           // of the still picture
};
