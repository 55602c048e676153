#pragma once
#include "engine/draw/text/font_face.h"
#include "engine/world/draw_list.h"

// A picture of the models below an object, as seen from the front: a portrait, or a speaker who moves.
// The object is a stage (see IStage), its units are those of the rectangle.
class ModelPicture {
public:
    // What lies in `box`, with clear ground; colours are multiplied by their alpha. Drawn anew when something has
    // changed.
    const Gpu::Texture& Draw(const SceneObject& stage, const Box& box, glm::ivec2 pixels);

    int Version() const { return version; }  // another one for each picture

private:
    bool Gather(const SceneObject& object);

    std::vector<Ref<Renderer>> shown, shownBefore;
    DrawList solid, glass;
    Gpu::Target picture;
    Box drawnBox;
    int generation = 0, version = 0;
};

// A template's model as a small picture among the emoji, seen as the world is. Drawn once, whatever the hour,
// with `detail` times the pixels of an emoji.
const Glyph& ModelIcon(const std::string& name, float detail = 1);
