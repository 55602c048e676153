#pragma once
#include "engine/canvas/graphic.h"
#include "engine/draw/color_gradient.h"

// Tints a graphic along a line. At 0 degrees it runs from the bottom to the top, at 90 from left to right.
class UIGradient : public MeshEffect {
public:
    float angle = 0;
    bool ignoreRatio = true;  // off: the slant is that of the screen, however wide the graphic
    FIELDS(angle, ignoreRatio);
    void Modify(std::span<Vertex> vertices, const Box& box) override;

protected:
    virtual Color At(float t) const = 0;
};
class UIGradientSimple : public UIGradient {
public:
    Color color1 = White, color2 = White;  // the end, the beginning
    MORE_FIELDS(UIGradient, color1, color2);

private:
    Color At(float t) const override { return glm::mix(color2, color1, std::clamp(t, 0.0f, 1.0f)); }
};
class UIGradientComplex : public UIGradient {
public:
    ColorGradient gradient;
    MORE_FIELDS(UIGradient, gradient);

private:
    Color At(float t) const override { return gradient.At(t); }
};
