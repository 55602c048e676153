#include "engine/world/model_picture.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

namespace {

constexpr float fromAbove = 12;  // degrees
constexpr float depth = 1000;    // units before and behind the stage

// What all pictures share: the program, and the canvas with many samples for each pixel.
struct Studio {
    int generation = Gpu::Generation();
    ModelProgram program{ModelProgram::Kind::Plain};
    Gpu::Target canvas;
};

Studio& TheStudio(glm::ivec2 pixels) {
    static std::unique_ptr<Studio> studio;
    if (!studio || studio->generation != Gpu::Generation()) studio = std::make_unique<Studio>();
    glm::ivec2 size = studio->canvas.Size();
    if (size.x < pixels.x || size.y < pixels.y) studio->canvas = Gpu::Target(glm::max(size, pixels), 4);
    return *studio;
}

}  // namespace

bool ModelPicture::Gather(const SceneObject& object) {
    if (!object.Active()) return false;
    bool changed = false;
    for (const Ref<Behaviour>& behaviour : object.Behaviours()) {
        auto* renderer = dynamic_cast<Renderer*>(behaviour.Get());
        if (!renderer || !renderer->Running()) continue;
        changed |= renderer->Refresh();
        shown.emplace_back(renderer);
    }
    for (const Ref<SceneObject>& child : object.Children()) changed |= Gather(*child);
    return changed;
}

const Gpu::Texture& ModelPicture::Draw(const SceneObject& stage, const Box& box, glm::ivec2 pixels) {
    if (generation != Gpu::Generation()) solid = {}, glass = {}, picture = {};
    shown.clear();
    bool changed = Gather(stage) || shown != shownBefore || solid.LooksChanged() || glass.LooksChanged();
    if (!changed && box == drawnBox && picture.Size() == pixels) return picture.Color();
    std::swap(shown, shownBefore);
    drawnBox = box;
    if (picture.Size() != pixels) picture = Gpu::Target(pixels);
    generation = Gpu::Generation();
    version++;

    solid.Clear();
    glass.Clear();
    float scale = 0;
    for (const Ref<Renderer>& renderer : shownBefore) {
        scale = std::max(scale, renderer->Scale());
        (renderer->material && renderer->material->SeeThrough() ? glass : solid).Add(*renderer);
    }
    solid.Upload();
    glass.Upload();

    // People face +z. So this looks back along z, and the stage has turned left and right round for it.
    mat4 view = glm::orthoLH_NO(box.x, box.x + box.width, box.y, box.y + box.height, -depth, depth) *
                glm::rotate(mat4(1), glm::radians(-fromAbove), vec3(1, 0, 0)) *
                glm::rotate(mat4(1), glm::pi<float>(), vec3(0, 1, 0));
    Studio& studio = TheStudio(pixels);
    studio.canvas.Bind();
    glViewport(0, 0, pixels.x, pixels.y);
    StartSolid();
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    studio.program.Use(view);
    float detail = float(pixels.y) / box.height * scale;
    solid.Draw(studio.program, detail, view);
    StartSeeThrough();
    glass.Draw(studio.program, detail, view);
    StartSolid();
    studio.canvas.CopyTo(picture, false);
    return picture.Color();
}
