#pragma once
#include "engine/canvas/graphic.h"
#include "engine/draw/sprite.h"

// How the sprite fills the rectangle. A panel keeps its corners either way.
ENUM(ImageType, Simple, Sliced, FilledRight, FilledClockwise);

// Shows a sprite; without one, a plain panel.
class Image : public Graphic {
public:
    Ref<Sprite> sprite;
    float corner = -1;  // of a panel; below 0: that of the sprite
    ImageType type{};
    float fillAmount = 1;  // 0..1; "not a number" shows nothing
    MORE_FIELDS(Graphic, sprite, corner, type, fillAmount);

    void SetNativeSize();  // a pixel of the sprite is a unit
    void Draw(CanvasRenderer& to, const Box& box) override;
};
