#include "engine/world/model_picture.h"

#include <algorithm>
#include <map>

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/error.h"
#include "engine/scene/instantiate.h"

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

void Shoot(const DrawList& solid, const DrawList& glass, const mat4& view, float detail, const Gpu::Target& to) {
    Studio& studio = TheStudio(to.Size());
    studio.canvas.Bind();
    glViewport(0, 0, to.Size().x, to.Size().y);
    StartSolid();
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    studio.program.Use(view);
    solid.Draw(studio.program, detail, view);
    StartSeeThrough();
    glass.Draw(studio.program, detail, view);
    StartSolid();
    studio.canvas.CopyTo(to, false);
}

bool IsGlass(const Renderer& renderer) { return renderer.material && renderer.material->SeeThrough(); }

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
        (IsGlass(*renderer) ? glass : solid).Add(*renderer);
    }
    solid.Upload();
    glass.Upload();

    // People face +z. So this looks back along z, and the stage has turned left and right round for it.
    mat4 view = glm::orthoLH_NO(box.x, box.x + box.width, box.y, box.y + box.height, -depth, depth) *
                glm::rotate(mat4(1), glm::radians(-fromAbove), vec3(1, 0, 0)) *
                glm::rotate(mat4(1), glm::pi<float>(), vec3(0, 1, 0));
    Shoot(solid, glass, view, float(pixels.y) / box.height * scale, picture);
    return picture.Color();
}

// ---- icons

namespace {

constexpr float emojiSize = 152;         // pixels
constexpr float iconMargin = 5 / 136.f;  // of its size, as emoji have it
const vec3 iconAngle{35, 135, 0};        // a little lower than one sees the world

// What the eye sees of all bodies, as a square.
Box Framed(const std::vector<Weak<Renderer>>& bodies, const quat& eye) {
    vec2 low(1e9f), high(-1e9f);
    for (const Weak<Renderer>& body : bodies) {
        if (IsGlass(*body)) continue;
        for (const Weak<Shapes>& part : body->Owner().Below<Shapes>(false))
            for (const Shape& shape : part->shapes) {
                const Bounds bounds = BoundsOf({&shape, 1});
                for (int i = 0; i < 8; i++) {
                    vec3 corner = bounds.center + bounds.size * (vec3(i & 1, i >> 1 & 1, i >> 2) - 0.5f);
                    vec2 seen = eye * vec3(part->Owner().WorldMatrix() * vec4(corner, 1));
                    low = glm::min(low, seen);
                    high = glm::max(high, seen);
                }
            }
    }
    float side = std::max(high.x - low.x, high.y - low.y) / (1 - 2 * iconMargin);
    vec2 from = (low + high - side) / 2.f;
    return {from.x, from.y, side, side};
}

Glyph DrawIcon(const SceneObject& model, int iconSize) {
    static const Ref<Material> indoors = Make<Material>();
    indoors->brightness = -0.3f;
    const Ref<SceneObject> copy = CopyTree(model);  // it never wakes
    const std::vector<Weak<Renderer>> bodies = copy->Below<Renderer>(false);
    const quat eye = glm::inverse(Turn(iconAngle));
    const Box box = Framed(bodies, eye);

    DrawList solid, glass;
    for (const Weak<Renderer>& body : bodies) {
        if (!IsGlass(*body)) body->material = indoors;
        body->Refresh();
        if (!IsGlass(*body)) solid.Add(*body);
        else if (body->LastBounds().size.y > 0.5f) glass.Add(*body);  // the rest is light on the ground
    }
    solid.Upload();
    glass.Upload();
    const Gpu::Target picture{ivec2(iconSize)};
    Shoot(solid, glass,
          glm::orthoLH_NO(box.x, box.x + box.width, box.y, box.y + box.height, -depth, depth) * glm::mat4_cast(eye),
          float(iconSize) / box.width, picture);
    for (const Weak<Renderer>& body : bodies) body->Release();

    const size_t row = size_t(iconSize) * 4;
    std::vector<uint8_t> pixels(row * iconSize), upright(pixels.size());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.Name());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, iconSize, iconSize, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (int y = 0; y < iconSize; y++) std::copy_n(&pixels[(iconSize - 1 - y) * row], row, &upright[y * row]);
    vec2 at(FontFace::Pictures().Add(ivec2(iconSize), upright.data()));
    return {.box = {0, 0, 1, 1}, .place = vec4(at, at + float(iconSize)), .colored = true};
}

}  // namespace

const Glyph& ModelIcon(const std::string& name, float detail) {
    static std::map<std::pair<std::string, float>, Glyph> icons;  // for good: the atlas keeps them too
    auto found = icons.find({name, detail});
    if (found != icons.end()) return found->second;
    Ref<Template> model = Content::Get<Template>(name);
    if (!model) throw Error("There is no model '{}' for a picture.", name);
    return icons[{name, detail}] = DrawIcon(model->Root(), int(emojiSize * detail));
}
