#pragma once
#include "engine/canvas/graphic.h"
#include "engine/world/model_picture.h"
#include "engine/world/renderer.h"

// Shows the models below it, seen from the front: portraits are the people themselves. They stand in its rectangle, in
// units around its pivot.
class ModelView : public Graphic, public IStage {
public:
    float corner = 0;
    MORE_FIELDS(Graphic, corner);

    void Draw(CanvasRenderer& to, const Box& box) override;

private:
    ModelPicture picture;
};
