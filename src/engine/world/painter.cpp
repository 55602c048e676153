#include "engine/world/painter.h"

#include <epoxy/gl.h>

#include "engine/world/camera.h"
#include "engine/world/model.h"

namespace {

constexpr int samples = 4;
constexpr int restFrames = 600;       // what has moved stands again after so many
constexpr long worthADrawing = 60000; // corners of standing things that are drawn with the moving ones

constexpr std::string_view wholeWindow = R"(
void main() { gl_Position = vec4(vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4 - 1, 0, 1); }
)";

// The still picture with its depth, darker where something that moves keeps the sun away.
constexpr std::string_view layerShader = R"(
uniform sampler2D picture, depth;
uniform sampler2DShadow moving;
uniform mat4 toMap;
out vec4 result;
const vec3 taken = 1 - vec3(183, 177, 203) / 255;
void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    vec4 color = texelFetch(picture, pixel, 0);
    float away = texelFetch(depth, pixel, 0).r;
    vec3 at = (toMap * vec4(gl_FragCoord.xy, away, 1)).xyz;
    const float step = 0.9 / 2048;
    float lit = (texture(moving, at + vec3(-step, -step, 0)) + texture(moving, at + vec3(step, -step, 0)) +
                 texture(moving, at + vec3(-step, step, 0)) + texture(moving, at + vec3(step, step, 0))) / 4;
    result = vec4(color.rgb * (1 - taken * color.a * (1 - lit)), 1);
    gl_FragDepth = away;
}
)";

enum Unit { Rows, StillMap, MovingMap, Picture, Depth };

bool Stands(const Renderer::Rest& rest) { return rest.frames > (rest.moves ? restFrames : 1); }

void StartModels() {
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    glDisable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
}

void StartSeeThrough() {
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    glDepthMask(GL_FALSE);
}

}  // namespace

Painter::Painter()
    : models(ModelProgram::Kind::Picture), shadows(ModelProgram::Kind::Shadow), layer("still picture", wholeWindow, layerShader) {
    layer.Use();
    Gpu::Set(layer.Uniform("picture"), Picture);
    Gpu::Set(layer.Uniform("depth"), Depth);
    Gpu::Set(layer.Uniform("moving"), MovingMap);
    layerMap = layer.Uniform("toMap");
}

void Painter::Draw(const Camera& camera, glm::ivec2 window) {
    SetSize(window);
    mat4 seen = camera.View();
    if (seen != view) pictureStale = true;
    view = seen;
    pixelsPerUnit = float(size.y) / (2 * camera.size);

    LookForChanges();
    if (sun.Cover(view)) shadowsStale = true;
    StartModels();
    if (shadowsStale) DrawStillShadows();
    if (pictureStale) DrawStillPicture();
    DrawMovingShadows();
    if (moving.Empty() && movingShadows.Empty()) return picture.CopyToWindow({0, 0});
    LayDown();
    DrawMoving();
    canvas.CopyToWindow({0, 0});
}

void Painter::SetSize(glm::ivec2 window) {
    if (window == size) return;
    size = window;
    canvas = Gpu::Target(size, samples);
    picture = Gpu::Target(size);
    pictureStale = true;
}

void Painter::LookForChanges() {
    long foundInPicture = 0, foundInShadows = 0, standing = 0;
    for (const Ref<Renderer>& renderer : Renderer::Running()) {
        if (renderer->OnStage()) continue;
        Renderer::Rest& rest = renderer->rest;
        foundInPicture += rest.inPicture;
        foundInShadows += rest.inShadows;
        if (renderer->Refresh()) {
            if (rest.frames > 0) rest.moves = true;
            pictureStale |= rest.inPicture;
            shadowsStale |= rest.inShadows;
            rest.frames = 0;
        }
        rest.frames++;
        if (!rest.inPicture && Stands(rest) && renderer->Body() && renderer->LastBounds().In(view))
            standing += renderer->Body()->For(pixelsPerUnit).indices;
    }
    pictureStale |= foundInPicture != inPicture || standing > worthADrawing || still.LooksChanged();
    shadowsStale |= foundInShadows != inShadows;
}

void Painter::DrawStillShadows() {
    shadowsStale = false;
    pictureStale = true;
    stillShadows.Clear();
    inShadows = 0;
    for (const Ref<Renderer>& renderer : Renderer::Running()) {
        bool in = !renderer->OnStage() && Stands(renderer->rest) && renderer->Body() && renderer->LastBounds().In(sun.View());
        renderer->rest.inShadows = in;
        if (!in) continue;
        stillShadows.Add(*renderer);
        inShadows++;
    }
    stillShadows.Upload();
    sun.still.Bind();
    glClear(GL_DEPTH_BUFFER_BIT);
    shadows.Use(sun.View());
    stillShadows.Draw(shadows, DrawList::Which::Solid, sun.PixelsPerUnit() / 2);
}

void Painter::DrawStillPicture() {
    pictureStale = false;
    stillPictures++;
    still.Clear();
    inPicture = 0;
    for (const Ref<Renderer>& renderer : Renderer::Running()) {
        bool in = !renderer->OnStage() && Stands(renderer->rest) && renderer->Body() && renderer->LastBounds().In(view);
        renderer->rest.inPicture = in;
        if (!in) continue;
        still.Add(*renderer);
        inPicture++;
    }
    still.Upload();
    canvas.Bind();
    glClearColor(0.69f, 0.75f, 0.6f, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    sun.still.Depth().Bind(StillMap);
    models.Use(view);
    models.SetShadows(sun.ToMap(), StillMap, StillMap);
    still.Draw(models, DrawList::Which::Solid, pixelsPerUnit);
    StartSeeThrough();
    still.Draw(models, DrawList::Which::SeeThrough, pixelsPerUnit);
    StartModels();
    canvas.CopyTo(picture, true);
}

void Painter::DrawMovingShadows() {
    moving.Clear();
    movingShadows.Clear();
    for (const Ref<Renderer>& renderer : Renderer::Running()) {
        const Renderer::Rest& rest = renderer->rest;
        if (renderer->OnStage() || !renderer->Body() || (rest.inPicture && rest.inShadows)) continue;
        if (!rest.inPicture && renderer->LastBounds().In(view)) moving.Add(*renderer);
        if (!rest.inShadows && renderer->LastBounds().Grown(5).In(view)) movingShadows.Add(*renderer);
    }
    moving.Upload();
    movingShadows.Upload();
    sun.moving.Bind();
    glClear(GL_DEPTH_BUFFER_BIT);
    shadows.Use(sun.View());
    movingShadows.Draw(shadows, DrawList::Which::Solid, sun.PixelsPerUnit() / 2);
}

void Painter::LayDown() {
    mat4 fromPixel(0);  // window position and depth to -1..1
    fromPixel[0][0] = 2.f / float(size.x);
    fromPixel[1][1] = 2.f / float(size.y);
    fromPixel[2][2] = 2;
    fromPixel[3] = {-1, -1, -1, 1};
    canvas.Bind();
    layer.Use();
    Gpu::Set(layerMap, sun.ToMap() * glm::inverse(view) * fromPixel);
    picture.Color().Bind(Picture);
    picture.Depth().Bind(Depth);
    sun.moving.Depth().Bind(MovingMap);
    glDepthFunc(GL_ALWAYS);
    glDisable(GL_CULL_FACE);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 0, 255);
    glStencilOp(GL_REPLACE, GL_REPLACE, GL_REPLACE);
    noInputs.Bind();
    glDrawArrays(GL_TRIANGLES, 0, 3);
    StartModels();
}

void Painter::DrawMoving() {
    models.Use(view);
    models.SetShadows(sun.ToMap(), StillMap, MovingMap);
    sun.still.Depth().Bind(StillMap);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 1, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    moving.Draw(models, DrawList::Which::Solid, pixelsPerUnit);

    // Glass of the still picture stands before those who pass behind it.
    StartSeeThrough();
    glStencilFunc(GL_EQUAL, 1, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    still.Draw(models, DrawList::Which::SeeThrough, pixelsPerUnit);
    glStencilFunc(GL_ALWAYS, 1, 255);
    moving.Draw(models, DrawList::Which::SeeThrough, pixelsPerUnit);
    glDisable(GL_STENCIL_TEST);
    glDepthMask(GL_TRUE);
}
