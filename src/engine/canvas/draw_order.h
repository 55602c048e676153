#pragma once
#include <vector>

#include "engine/canvas/rect.h"
#include "engine/draw/canvas_renderer.h"

class Canvas;
class Graphic;

// A graphic where it is seen.
struct Placed {
    Graphic* graphic;
    Affine place;
    Box box;  // around its pivot, in units
    float alpha;
    int clip;
    bool takesPointer, grey, hasMeshEffects;
};

// All visible graphics from the lowest to the topmost. Made anew whenever it is needed, in memory that stays.
class DrawOrder {
public:
    void Collect();

    struct Layer {
        int order;
        size_t place;  // in the hierarchy
        std::vector<Placed> graphics;
    };
    std::vector<Clip> clips;
    std::vector<const Layer*> layers;  // from the lowest to the topmost

private:
    struct State {
        Affine place;
        vec2 size, pivot;
        float alpha = 1;
        int clip = 0;
        bool raycaster = false, blocks = true, grey = false;
        Layer* layer = nullptr;
    };
    void VisitRoot(const Canvas& canvas);
    void Visit(const SceneObject& object, State state);
    void AddGraphics(const SceneObject& object, const State& state, bool hasMeshEffects);
    void VisitChildren(const SceneObject& object, const State& state);
    Layer& NewLayer(int order);
    int Narrow(int clip, const State& state, float softness);

    std::vector<std::unique_ptr<Layer>> pool;
    size_t used = 0;
};
