/*
 * Builds a frame out of the still picture and a second layer, `stage`, which holds the tiles where
 * something moves. Prepare comes first: it renews the still picture and sorts what moves into the
 * draw lists and tiles that Draw then uses. Draw copies the still picture to the window and, if
 * needed, works on the tiles in four steps. Each step leans on those before it, which leave it
 * their shadow map, bound textures, stencil and tiles.
 */
#include "engine/world/painter.h"

#include <epoxy/gl.h>

#include "engine/world/camera.h"
#include "engine/world/light.h"

namespace {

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
    float lit = SoftSun(moving, at);
    result = vec4(color.rgb * (1 - taken * color.a * (1 - lit)), 0);
    gl_FragDepth = away;
}
)";

// Smooth edges for what moves: alpha says where it is.
constexpr std::string_view showShader = R"(
uniform sampler2D stage;
out vec4 result;
void main() {
    vec2 pixel = 1.0 / textureSize(stage, 0);
    vec2 at = gl_FragCoord.xy * pixel;
    vec4 soft = (texture(stage, at + vec2(0.34, 0.34) * pixel) + texture(stage, at + vec2(-0.34, 0.34) * pixel) +
                 texture(stage, at + vec2(0.34, -0.34) * pixel) + texture(stage, at + vec2(-0.34, -0.34) * pixel)) / 4;
    result = soft.a > 0.01 ? soft : texelFetch(stage, ivec2(gl_FragCoord.xy), 0);
}
)";

enum Unit { Rows, StillMap, MovingMap, Picture, Depth };

bool SeeThrough(const Renderer& renderer) { return renderer.material && renderer.material->SeeThrough(); }

}  // namespace

Painter::Painter()
    : sun(1024),
      walking(ModelProgram::Kind::Moving),
      glass(ModelProgram::Kind::Plain),
      depth(ModelProgram::Kind::Depth),
      putBack("still tiles", std::string(lightShader) + std::string(putBackShader)),
      show("moving tiles", showShader) {
    putBack.Use();
    Gpu::Set(putBack.Uniform("picture"), Picture);
    Gpu::Set(putBack.Uniform("depth"), Depth);
    Gpu::Set(putBack.Uniform("moving"), MovingMap);
    putBackMap = putBack.Uniform("toMap");
    show.Use();
    Gpu::Set(show.Uniform("stage"), Picture);
}

bool Painter::Prepare(const Camera& camera, glm::ivec2 window) {
    if (stage.Size() != window) SetSize(window);
    still.Renew(camera, window);
    // Both are worked out before the return joins them: behind a short-circuiting || a skipped
    // Gather or exchange would leave old lists or an old count.
    bool moved = Gather(), renewed = still.TilesDrawn() != std::exchange(tilesShown, still.TilesDrawn());
    return moved || renewed || still.Recolored();
}

void Painter::SetSize(glm::ivec2 window) {
    stage = Gpu::Target(window);
    touched.Reset(window);
    touchedBefore.Reset(window);
    // The new stage holds nothing of the still picture yet, so the next PutBack has to fill every
    // tile.
    touchedBefore.MarkAll();
}

void Painter::Draw() {
    still.Picture().CopyToWindow({0, 0});
    // The copy alone is the whole frame then. `touchedBefore` stays as it is, so the tiles of the
    // last movers are still restored when something moves again.
    if (moving.Empty() && movingGlass.Empty() && shadows.Empty()) return;
    DrawShadows();
    PutBack();
    DrawMoving();
    Show();
}

bool Painter::Gather() {
    const size_t inSightBefore = std::exchange(inSight, 0);
    bool moved = false;
    moving.Clear();
    movingGlass.Clear();
    shadows.Clear();
    glassBefore.Clear();
    touched.Clear();
    std::span<const Ref<Renderer>> all = Renderer::All();
    for (size_t index : still.Moving()) {
        const Renderer& renderer = *all[index];
        vec4 part = still.Touched(renderer.LastBounds());
        if (part.x >= part.z || part.y >= part.w) continue;
        touched.Mark(part);
        inSight++;
        // Whoever has been unchanged for two frames or more is still drawn, but no longer counts
        // as a difference.
        moved |= renderer.rest.frames <= 1;
        (SeeThrough(renderer) ? movingGlass : moving).Add(renderer);
        if (!SeeThrough(renderer)) shadows.Add(renderer);
    }
    // Needs the finished `touched`: a pane of the still picture has to be drawn again only where
    // something moving may have come behind it.
    for (size_t index : still.Panes())
        if (touched.Touches(still.Touched(all[index]->LastBounds()))) glassBefore.Add(*all[index]);
    moving.Upload();
    movingGlass.Upload();
    shadows.Upload();
    glassBefore.Upload();
    return moved || inSight != inSightBefore;
}

void Painter::DrawShadows() {
    sun.Cover(still.View());
    sun.Target().Bind();
    StartShadows();
    glClear(GL_DEPTH_BUFFER_BIT);
    depth.Use(sun.View());
    shadows.Draw(depth, std::min(still.PixelsPerUnit() / 4, sun.PixelsPerUnit()), sun.View());
}

void Painter::PutBack() {
    glm::ivec2 size = stage.Size();
    mat4 fromPixel(0);  // position in the window and depth to -1..1
    // In a window 800 wide, x = 200 becomes 200 * 2 / 800 - 1 = -0.5, and a depth of 0.75 becomes
    // 0.5.
    fromPixel[0][0] = 2.f / float(size.x);
    fromPixel[1][1] = 2.f / float(size.y);
    fromPixel[2][2] = 2;
    fromPixel[3] = {-1, -1, -1, 1};
    stage.Bind();
    StartSolid();
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 0, 255);
    glStencilOp(GL_REPLACE, GL_REPLACE, GL_REPLACE);
    putBack.Use();
    Gpu::Set(putBackMap, sun.ToMap() * glm::inverse(still.View()) * fromPixel);
    still.Picture().Color().Bind(Picture);
    still.Picture().Depth().Bind(Depth);
    sun.Target().Depth().Bind(MovingMap);
    // Tiles of the last frame are restored too, or figures that have left would stay in the stage.
    // After the swap `touchedBefore` holds this frame's tiles alone, and the union lies in
    // `touched`, which Gather clears.
    touchedBefore.Add(touched);
    putBack.Draw(touchedBefore.Parts());
    std::swap(touched, touchedBefore);
}

void Painter::DrawMoving() {
    StartSolid();
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 1, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    still.Sun().Target().Depth().Bind(StillMap);
    walking.Use(still.View());
    walking.SetShadows(still.Sun().ToMap(), StillMap);
    walking.SetMovingShadows(sun.ToMap(), MovingMap);
    moving.Draw(walking, still.PixelsPerUnit() * 0.65f, still.View());

    // Glass of the still picture stands before those who pass behind it.
    StartSeeThrough();
    // Only pixels where a mover has passed the depth test carry a 1. Elsewhere the still picture
    // already shows its glass, and drawing it again would tint it twice.
    glStencilFunc(GL_EQUAL, 1, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    glass.Use(still.View());
    glassBefore.Draw(glass, still.PixelsPerUnit(), still.View());
    glDisable(GL_STENCIL_TEST);
    movingGlass.Draw(glass, still.PixelsPerUnit(), still.View());
    glDepthMask(GL_TRUE);
}

void Painter::Show() {
    Gpu::BindWindow(stage.Size());
    StartSolid();
    stage.Color().Bind(Picture);
    show.Draw(touchedBefore.Parts());  // by now those of this frame
}
