#pragma once
#include <vector>

#include "engine/canvas/rect.h"

class Canvas;
class Graphic;

// Turns units around a pivot into pixels of the window.
struct Affine {
    vec2 x{1, 0}, y{0, 1}, at{0};
    vec2 operator()(vec2 point) const { return at + x * point.x + y * point.y; }
};

// A graphic where it is seen.
struct Placed {
    Graphic* graphic;
    Affine place;
    Box box;  // around its pivot, in units
    float alpha;
    int clip;
    bool takesPointer, grey, hasMeshEffects;
};

struct Clip {
    vec4 edges{-1e9f, -1e9f, 1e9f, 1e9f};  // left, bottom, right, top, in pixels
    float softness = 0;
    bool operator==(const Clip&) const = default;
};

// All visible graphics from the lowest to the topmost. Made anew whenever it is needed, in memory that stays.
class DrawOrder {
public:
    void Collect();

    struct Layer {
        int order;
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
        bool raycaster = false, blocks = true;
        Layer* layer = nullptr;
    };
    void VisitRoot(const Canvas& canvas);
    void Visit(const SceneObject& object, State state);
    void VisitChildren(const SceneObject& object, const State& state);
    Layer& NewLayer(int order);
    int Narrow(int clip, const State& state, float softness);

    std::vector<std::unique_ptr<Layer>> pool;
    size_t used = 0;
};
