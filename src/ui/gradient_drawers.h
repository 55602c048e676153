#pragma once
#include "engine/canvas/graphic.h"
#include "engine/draw/color_gradient.h"
#include "engine/draw/gpu.h"

// Fills its rectangle with a gradient of any number of colours. (The effects of gradients.h tint what others draw, by
// its corners alone.)
class GradientDrawer : public Graphic {
public:
    float corner = 0;
    ColorGradient gradient;
    MORE_FIELDS(Graphic, corner, gradient);
    void SetGradient(ColorGradient to);
    void Draw(CanvasRenderer& to, const Box& box) override;

protected:
    virtual float Place(vec2 at) const = 0;    // in the gradient; `at` goes from -1 to 1, right and up
    virtual int Detail() const { return 64; }  // pixels a side; enlarged smoothly

private:
    void Paint();
    Gpu::Texture picture;  // made anew when the gradient changes
    int generation = -1, version = 0;
};

class LinearGradientDrawer : public GradientDrawer {
public:
    float angle = 0;  // 0: from the bottom to the top, 90: from left to right
    MORE_FIELDS(GradientDrawer, angle);

private:
    float Place(vec2 at) const override;
};
class RadialGradientDrawer : public GradientDrawer {  // from the middle to the edges
    float Place(vec2 at) const override { return glm::length(at); }
};
class AngularGradientDrawer : public GradientDrawer {  // around the middle, so many times over: rays
public:
    int repeats = 1;
    MORE_FIELDS(GradientDrawer, repeats);

private:
    float Place(vec2 at) const override;
    int Detail() const override { return 512; }
};
