/*
 * Paints a gradient into a square texture pixel by pixel and draws that stretched over the box.
 * Subclasses say where in the gradient a point lies. Painting waits for the next `Draw` after
 * `SetGradient`, or after `Gpu::Generation()` has changed.
 */
#include "ui/gradient_drawers.h"

#include <glm/gtc/constants.hpp>

#include "engine/draw/canvas_renderer.h"

void GradientDrawer::SetGradient(ColorGradient to) {
    gradient = std::move(to);
    generation = -1;
}

void GradientDrawer::Draw(CanvasRenderer& to, const Box& box) {
    if (generation != Gpu::Generation()) Paint();
    to.AddTexture(box, picture, version, color, corner);
}

void GradientDrawer::Paint() {
    int size = Detail();
    std::vector<glm::u8vec4> pixels;
    for (int y = 0; y < size; y++)
        for (int x = 0; x < size; x++) {
            // Takes pixel centres: with 64 a side, x = 0 gives 0.5 / 32 - 1 = -0.984 and x = 63
            // gives 0.984.
            Color at = gradient.At(Place((vec2(x, y) + 0.5f) / (float(size) / 2) - 1.f));
            // Colour is premultiplied by alpha; the 0.5 rounds, since the conversion to bytes cuts
            // off.
            pixels.push_back(vec4(vec3(at) * at.a, at.a) * 255.f + 0.5f);
        }
    picture = Gpu::Texture(Gpu::Format::Color, ivec2(size), pixels.data());
    generation = Gpu::Generation();
    version++;
}

float LinearGradientDrawer::Place(vec2 at) const {
    float turned = glm::radians(angle);
    return (std::sin(turned) * at.x + std::cos(turned) * at.y + 1) / 2;
}

float AngularGradientDrawer::Place(vec2 at) const {
    float turns = std::atan2(at.x, at.y) / glm::two_pi<float>() * float(repeats);
    // Straight up is 0 and it grows clockwise; with one repeat, left is -0.25, which the floor
    // turns into 0.75.
    return turns - std::floor(turns);
}
