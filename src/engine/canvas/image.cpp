/*
 * Draws a sprite in one of two ways: a glyph keeps its proportions and is centred in the box,
 * anything else becomes a panel that fills the box.
 */
#include "engine/canvas/image.h"

#include "engine/canvas/rect.h"
#include "engine/draw/canvas_renderer.h"

namespace {
// A square sprite in a box of 200 x 100 becomes 100 x 100 and moves in by 50.
Box Fitted(const Box& box, vec2 size) {
    float scale = std::min(box.width / size.x, box.height / size.y);
    vec2 fitted = size * scale;
    return {box.x + (box.width - fitted.x) / 2, box.y + (box.height - fitted.y) / 2, fitted.x, fitted.y};
}

// The font leaves some 5 of 136 pixels clear on each side; what one sees shall fill the box.
Box WithMargin(const Box& box) {
    // Of 136 pixels 126 are visible, so a box 126 wide must grow by 5 on each side.
    constexpr float margin = 5 / 126.f;
    vec2 more = vec2(box.width, box.height) * margin;
    return {box.x - more.x, box.y - more.y, box.width + 2 * more.x, box.height + 2 * more.y};
}
}  // namespace

void Image::SetNativeSize() {
    if (!sprite) return;
    Rect& rect = *Rect::Of(Owner());
    rect.SetSize(Axis::X, sprite->NativeSize().x);
    rect.SetSize(Axis::Y, sprite->NativeSize().y);
}

void Image::Draw(CanvasRenderer& to, const Box& box) {
    static const Ref<Sprite> plain = Make<Sprite>();
    const Sprite& shown = sprite ? *sprite : *plain;
    // Every comparison with "not a number" is false, so it ends as 0 here; `std::min` alone would
    // let it through.
    float amount = fillAmount > 0 ? std::min(fillAmount, 1.f) : 0;
    Fill fill{type == ImageType::FilledRight ? amount : 1, type == ImageType::FilledClockwise ? amount : 1};
    const Glyph* glyph = shown.Picture();
    if (glyph) to.AddPicture(WithMargin(Fitted(box, shown.NativeSize())), *glyph, color, fill);
    else to.AddPanel(box, shown, color, corner, fill);
}
