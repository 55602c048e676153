#include "engine/world/painter.h"

#include <epoxy/gl.h>

#include "engine/world/camera.h"
#include "engine/world/light.h"
#include "engine/world/model.h"

namespace {

constexpr int samples = 4;
constexpr int restFrames = 600;        // what has moved stands again after so many
constexpr long worthADrawing = 12000;  // corners of standing things that are drawn with the moving ones
constexpr int strips = 10;             // in which colours that change slowly are renewed
constexpr float slowly = 0.05f;

constexpr std::string_view partShader = R"(
layout(location = 0) in vec4 part;
void main() { gl_Position = vec4(mix(part.xy, part.zw, vec2(gl_VertexID & 1, gl_VertexID >> 1)), 0, 1); }
)";

// The still picture with its depth, darker where something that moves keeps the sun away.
constexpr std::string_view putBackShader = R"(
uniform sampler2D picture, depth;
uniform sampler2DShadow moving;
uniform mat4 toMap;
out vec4 result;
void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    vec4 color = texelFetch(picture, pixel, 0);
    float away = texelFetch(depth, pixel, 0).r;
    vec3 at = (toMap * vec4(gl_FragCoord.xy, away, 1)).xyz;
    float lit = Sun(moving, at, 3);
    result = vec4(color.rgb * (1 - taken * color.a * (1 - lit)), 1);
    gl_FragDepth = away;
}
)";

enum Unit { Rows, StillMap, MovingMap, Picture, Depth };

bool Stands(const Renderer::Rest& rest) { return rest.frames > (rest.moves ? restFrames : 1); }
bool SeeThrough(const Renderer& renderer) { return renderer.material && renderer.material->SeeThrough(); }
bool Drawn(const Renderer& renderer) { return !renderer.Stage() && renderer.Body(); }

// The part of the window that a thing and its shadow on the ground may touch.
vec4 Touched(const Bounds& bounds, const mat4& view) {
    vec3 low = bounds.Low(), high = bounds.High();
    vec3 shadow = toSun * (-std::max(0.f, high.y) / toSun.y);
    Bounds all = Bounds::Between(glm::min(low, low + vec3(shadow.x, 0, shadow.z)), high).Grown(0.6f);
    vec2 middle = view * vec4(all.center, 1), half(0);
    for (int axis = 0; axis < 3; axis++) half += glm::abs(vec2(view[axis])) * all.size[axis] * 0.5f;
    return glm::clamp(vec4(middle - half, middle + half), -1.f, 1.f);
}

// What the sun sees lies a little deeper than it is, or surfaces would shade themselves.
void StartShadows() {
    StartSolid();
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2.5f, 4);
}

}  // namespace

Painter::Painter()
    : standing(ModelProgram::Kind::Standing),
      walking(ModelProgram::Kind::Moving),
      glass(ModelProgram::Kind::Plain),
      depth(ModelProgram::Kind::Depth),
      putBackProgram("still picture", partShader, std::string(lightShader) + std::string(putBackShader)),
      putBackParts(Gpu::BufferKind::Vertices) {
    putBackProgram.Use();
    Gpu::Set(putBackProgram.Uniform("picture"), Picture);
    Gpu::Set(putBackProgram.Uniform("depth"), Depth);
    Gpu::Set(putBackProgram.Uniform("moving"), MovingMap);
    putBackMap = putBackProgram.Uniform("toMap");
    putBackInputs.Add(putBackParts, {0, 4, Gpu::Number::Float, sizeof(vec4), 0, false, true});
}

void Painter::Draw(const Camera& camera, glm::ivec2 window) {
    SetSize(window);
    mat4 seen = camera.View();
    pictureStale |= rough || seen != view;
    rough = software && seen != view && stillPictures > 0;
    view = seen;
    pixelsPerUnit = float(size.y) / (2 * camera.size);

    LookForChanges();
    if (sun.Cover(view)) shadowsStale = true;
    if (shadowsStale) DrawStillShadows();
    if (pictureStale) {
        DrawStillPicture();
        afoot.clear();
        panes.clear();
        for (size_t i = 0; i < Renderer::All().size(); i++) Sort(i);
    } else if (stripsToRenew > 0) {
        RenewStrip();
    }
    GatherMoving();
    if (moving.Empty() && movingGlass.Empty() && movingShadows.Empty()) return picture.CopyToWindow({0, 0});
    DrawMovingShadows();
    PutBack();
    DrawMoving();
    canvas.CopyToWindow({0, 0});
}

void Painter::SetSize(glm::ivec2 window) {
    if (window == size) return;
    size = window;
    canvas = Gpu::Target(size, samples);
    picture = Gpu::Target(size);
    touched.Reset(size);
    touchedBefore.Reset(size);
    pictureStale = true;
}

void Painter::LookForChanges() {
    long foundInPicture = 0, foundInShadows = 0, resting = 0;
    std::span<const Ref<Renderer>> all = Renderer::All();
    afoot.clear();
    panes.clear();
    for (size_t i = 0; i < all.size(); i++) {
        Renderer& renderer = *all[i];
        if (renderer.Stage()) continue;
        Renderer::Rest& rest = renderer.rest;
        foundInPicture += rest.inPicture;
        foundInShadows += rest.inShadows;
        if (renderer.Refresh()) {
            if (rest.frames > 0) rest.moves = true;
            pictureStale |= rest.inPicture;
            shadowsStale |= rest.inShadows;
            rest.frames = 0;
        }
        rest.frames++;
        Sort(i);
        if (!afoot.empty() && afoot.back() == i && Stands(rest) && renderer.LastBounds().In(view))
            resting += renderer.Body()->For(pixelsPerUnit).indices;
    }
    bool gather = resting > worthADrawing;
    shadowsStale |= gather || foundInShadows != inShadows;
    pictureStale |= gather || foundInPicture != inPicture;
    if (pictureStale) return;  // then some of their materials may be gone
    float change = std::max(still.LooksChanged(), stillGlass.LooksChanged());
    if (change == 0) return;
    if (!software || change > slowly) {
        pictureStale = true;
        return;
    }
    // The hour goes by: nobody sees that the picture follows strip by strip, and no frame is late.
    still.RenewLooks();
    stillGlass.RenewLooks();
    stripsToRenew = strips;
}

void Painter::Sort(size_t index) {
    const Renderer& renderer = *Renderer::All()[index];
    if (renderer.rest.inPicture && renderer.rest.inShadows) return;
    if (!Drawn(renderer)) return;
    if (!renderer.rest.inPicture || !SeeThrough(renderer)) return afoot.push_back(index);
    bool flat = renderer.LastBounds().size.y < 0.5f;  // light on the ground: nobody is below it
    if (!flat) panes.push_back(index);
}

void Painter::DrawStillShadows() {
    shadowsStale = false;
    pictureStale = true;
    stillShadows.Clear();
    inShadows = 0;
    for (const Ref<Renderer>& renderer : Renderer::All()) {
        bool& in = renderer->rest.inShadows;
        in = Drawn(*renderer) && Stands(renderer->rest) && !SeeThrough(*renderer);
        if (in && renderer->LastBounds().In(sun.View())) stillShadows.Add(*renderer);
        inShadows += in;
    }
    stillShadows.Upload();
    sun.still.Bind();
    StartShadows();
    depth.Use(sun.View());
    stillShadows.Draw(depth, sun.PixelsPerUnit());
}

void Painter::DrawStillPicture() {
    pictureStale = false;
    stillPictures++;
    still.Clear();
    stillGlass.Clear();
    inPicture = 0;
    for (const Ref<Renderer>& renderer : Renderer::All()) {
        bool& in = renderer->rest.inPicture;
        in = Drawn(*renderer) && Stands(renderer->rest) && renderer->LastBounds().In(view);
        if (!in) continue;
        (SeeThrough(*renderer) ? stillGlass : still).Add(*renderer);
        inPicture++;
    }
    still.Upload();
    stillGlass.Upload();
    (rough ? picture : canvas).Bind();
    StartSolid();
    DrawStanding(still, stillGlass, rough ? pixelsPerUnit / 2 : pixelsPerUnit);
    if (!rough) canvas.CopyTo(picture, true);
    touchedBefore.MarkAll();
    stripsToRenew = 0;
}

void Painter::RenewStrip() {
    int low = size.y * --stripsToRenew / strips, high = size.y * (stripsToRenew + 1) / strips;
    vec4 part(-1, float(low) / float(size.y) * 2 - 1, 1, float(high) / float(size.y) * 2 - 1);
    mat4 only(1);  // makes the strip the whole view
    only[1][1] = 2 / (part.w - part.y);
    only[3][1] = -(part.w + part.y) / (part.w - part.y);
    strip.Clear();
    stripGlass.Clear();
    for (const Ref<Renderer>& renderer : Renderer::All())
        if (renderer->rest.inPicture && renderer->LastBounds().In(only * view))
            (SeeThrough(*renderer) ? stripGlass : strip).Add(*renderer);
    strip.Upload();
    stripGlass.Upload();

    canvas.Bind();
    StartSolid();
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, low, size.x, high - low);
    DrawStanding(strip, stripGlass, pixelsPerUnit);
    canvas.CopyTo(picture, true);
    glDisable(GL_SCISSOR_TEST);
    touchedBefore.Mark(part);
}

void Painter::DrawStanding(const DrawList& solid, const DrawList& seeThrough, float detail) {
    glClearColor(0.69f, 0.75f, 0.6f, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    sun.still.Depth().Bind(StillMap);
    standing.Use(view);
    standing.SetShadows(sun.ToMap(), StillMap, MovingMap);
    solid.Draw(standing, detail);
    StartSeeThrough();
    glass.Use(view);
    seeThrough.Draw(glass, detail);
    glDepthMask(GL_TRUE);
}

void Painter::GatherMoving() {
    moving.Clear();
    movingGlass.Clear();
    movingShadows.Clear();
    glassBefore.Clear();
    touched.Reset(size);
    std::span<const Ref<Renderer>> all = Renderer::All();
    for (size_t index : afoot) {
        const Renderer& renderer = *all[index];
        const Renderer::Rest& rest = renderer.rest;
        bool seeThrough = SeeThrough(renderer);
        bool seen = !rest.inPicture && renderer.LastBounds().In(view), shades = !rest.inShadows && !seeThrough;
        if (!seen && !shades) continue;
        vec4 part = Touched(renderer.LastBounds(), view);
        if (part.x >= part.z || part.y >= part.w) continue;
        touched.Mark(part);
        if (seen) (seeThrough ? movingGlass : moving).Add(renderer);
        if (shades) movingShadows.Add(renderer);
    }
    for (size_t index : panes)
        if (touched.Touches(Touched(all[index]->LastBounds(), view))) glassBefore.Add(*all[index]);
    moving.Upload();
    movingGlass.Upload();
    movingShadows.Upload();
    glassBefore.Upload();
}

void Painter::DrawMovingShadows() {
    sun.moving.Bind();
    StartShadows();
    depth.Use(sun.View());
    movingShadows.Draw(depth, std::min(pixelsPerUnit / 2, sun.PixelsPerUnit()));
}

void Painter::PutBack() {
    putBack.clear();
    touched.AddRuns(touchedBefore, putBack);
    std::swap(touched, touchedBefore);
    putBackParts.Fill(std::span<const vec4>(putBack));

    mat4 fromPixel(0);  // position in the window and depth to -1..1
    fromPixel[0][0] = 2.f / float(size.x);
    fromPixel[1][1] = 2.f / float(size.y);
    fromPixel[2][2] = 2;
    fromPixel[3] = {-1, -1, -1, 1};
    canvas.Bind();
    StartSolid();
    glDisable(GL_CULL_FACE);
    glDepthFunc(GL_ALWAYS);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 0, 255);
    glStencilOp(GL_REPLACE, GL_REPLACE, GL_REPLACE);
    putBackProgram.Use();
    Gpu::Set(putBackMap, sun.ToMap() * glm::inverse(view) * fromPixel);
    picture.Color().Bind(Picture);
    picture.Depth().Bind(Depth);
    sun.moving.Depth().Bind(MovingMap);
    putBackInputs.Bind();
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(putBack.size()));
}

void Painter::DrawMoving() {
    StartSolid();
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 1, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    sun.still.Depth().Bind(StillMap);
    walking.Use(view);
    walking.SetShadows(sun.ToMap(), StillMap, MovingMap);
    moving.Draw(walking, pixelsPerUnit);

    // Glass of the still picture stands before those who pass behind it.
    StartSeeThrough();
    glStencilFunc(GL_EQUAL, 1, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    glass.Use(view);
    glassBefore.Draw(glass, pixelsPerUnit);
    glDisable(GL_STENCIL_TEST);
    movingGlass.Draw(glass, pixelsPerUnit);
    glDepthMask(GL_TRUE);
}
