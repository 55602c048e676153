/*
 * Renders the models below into a texture as large as the box in pixels, and draws that as a
 * graphic.
 */
#include "engine/canvas/model_view.h"

#include "engine/draw/canvas_renderer.h"

void ModelView::Draw(CanvasRenderer& to, const Box& box) {
    ivec2 pixels(glm::ceil(vec2(box.width, box.height) * to.PixelsPerUnit()));
    if (pixels.x < 1 || pixels.y < 1) return;
    // Each side is capped by itself; the texture is stretched over the box anyway.
    const Gpu::Texture& texture = picture.Draw(Owner(), box, glm::min(pixels, ivec2(2048)));
    to.AddTexture(box, texture, picture.Version(), color, corner);
}
