/*
 * Keeps a picture of what rests and draws again only the tiles where something changed. Renew
 * makes one frame, and its order matters: the view is set and the old picture slid along, then the
 * sun's map, the renderers and the colours add what is stale, and shadows are drawn before the
 * tiles that read them. Tiles are usually drawn on a canvas with several samples, strip by strip,
 * and resolved into the picture. Slow changes of colour go into a second picture, which is swapped
 * in when its bands are done.
 */
#include "engine/world/still_picture.h"

#include <epoxy/gl.h>

#include "engine/world/animator.h"
#include "engine/world/camera.h"
#include "engine/world/light.h"
#include "engine/world/model.h"

namespace {

constexpr int samples = 4;
constexpr int strips = 3;              // drawn one after the other
constexpr int restFrames = 600;        // what has moved stands again after so many
constexpr int bands = 8;               // of the next picture, one in each frame
constexpr float visible = 0.007f;      // of a colour
constexpr float sudden = 0.1f;         // waits for no next picture
constexpr float farthestSlide = 0.3f;  // of the depth
constexpr size_t mostParts = 16;       // to be drawn apart

// The canvas holds one strip, so row 500 of the picture with below at 360 is read from row 140.
// Depth comes from a single sample, as a mean across an edge would lie where nothing is. The four
// fetches must match samples.
constexpr std::string_view resolveShader = R"(
uniform sampler2DMS colors, depths;
uniform int below;  // rows
out vec4 result;
void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy) - ivec2(0, below);
    result = (texelFetch(colors, pixel, 0) + texelFetch(colors, pixel, 1) +
              texelFetch(colors, pixel, 2) + texelFetch(colors, pixel, 3)) / 4;
    gl_FragDepth = texelFetch(depths, pixel, 0).r;
}
)";

enum Unit { Rows, Shadows, Colors, Depths };

bool SeeThrough(const Renderer& renderer) { return renderer.material && renderer.material->SeeThrough(); }

// Light on the ground stands before nobody; only the land itself lies under it.
bool LiesFlat(const Renderer& renderer) { return renderer.LastBounds().size.y < 0.5f; }
bool IsLand(const Renderer& renderer) { return renderer.LastBounds().size.x > 30; }

// Holds only for a view without perspective, where the half sizes along the three axes add up.
// What lies wholly outside is clamped to a part without width or height, which Tiles::Mark skips.
vec4 Seen(const Bounds& bounds, const mat4& view) {
    vec2 middle = view * vec4(bounds.center, 1), half(0);
    for (int axis = 0; axis < 3; axis++) half += glm::abs(vec2(view[axis])) * bounds.size[axis] * 0.5f;
    return glm::clamp(vec4(middle - half, middle + half), -1.f, 1.f);
}

// Makes a part of a view the whole of it.
mat4 Only(vec4 part) {
    // A part from 0 to 1 gets a scale of 2 and an offset of -1. The lower limit keeps an empty
    // part from dividing by zero.
    vec2 scale = 2.f / glm::max(vec2(part.z, part.w) - vec2(part), 1e-6f);
    mat4 only(1);
    only[0][0] = scale.x, only[1][1] = scale.y;
    only[3] = vec4(-(vec2(part) + vec2(part.z, part.w)) * 0.5f * scale, 0, 1);
    return only;
}

vec4 Around(std::span<const vec4> parts) {
    vec4 all = parts[0];
    for (const vec4& part : parts)
        all = {glm::min(vec2(all), vec2(part)), glm::max(vec2(all.z, all.w), vec2(part.z, part.w))};
    return all;
}

// Leaves all else as it is.
void StartPart(vec4 part, glm::ivec2 size, int below = 0) {
    // Rounds outward to whole pixels. The 0.01 keeps an upper edge that was computed as 64.00001
    // from growing to 65.
    glm::ivec2 low = glm::floor((vec2(part) + 1.f) * 0.5f * vec2(size) + 0.01f);
    glm::ivec2 high = glm::ceil((vec2(part.z, part.w) + 1.f) * 0.5f * vec2(size) - 0.01f);
    glEnable(GL_SCISSOR_TEST);
    glScissor(low.x, low.y - below, high.x - low.x, high.y - low.y);
}

}  // namespace

StillPicture::StillPicture()
    : standing(ModelProgram::Kind::Standing),
      quick(ModelProgram::Kind::Quick),
      glass(ModelProgram::Kind::Plain),
      depth(ModelProgram::Kind::Depth),
      resolve("finished tiles", resolveShader),
      sun(2048) {
    resolve.Use();
    Gpu::Set(resolve.Uniform("colors"), Colors);
    Gpu::Set(resolve.Uniform("depths"), Depths);
    resolveBelow = resolve.Uniform("below");
}

void StillPicture::Renew(const Camera& camera, glm::ivec2 window) {
    if (window != size) SetSize(window);
    pixelsPerUnit = float(size.y) / (2 * camera.size);
    Follow(camera.View());
    if (sun.Cover(view)) staleShadows = {-1, -1, 1, 1};
    Sort();
    CompareColors();
    if (staleShadows.x < staleShadows.z) DrawShadows();
    if (stale.Count() > 0) DrawTiles(shown);
    // Waits while the camera moves, since Slide takes the next picture's target for itself and
    // starts the bands over.
    if (bandsLeft > 0 && !moves) DrawNext();
    stale.Clear();
}

void StillPicture::SetSize(glm::ivec2 window) {
    size = window;
    shown.target = Gpu::Target(size);
    next.target = {};
    canvas = Gpu::Target({size.x, (size.y + strips - 1) / strips}, samples);
    stale.Reset(size);
    stale.MarkAll();
}

// In whole pixels, so that the picture can slide along. How deep things lie is kept as well.
void StillPicture::Follow(mat4 seen) {
    const vec2 half = vec2(size) * 0.5f;
    // One pixel is 2 / size in the view: at 1920 wide, an offset of 0.1003 is 96.3 pixels and
    // becomes 96, or 0.1.
    glm::ivec2 now = glm::round(vec2(seen[3]) * half), before = glm::round(vec2(view[3]) * half);
    seen[3] = vec4(vec2(now) / half, seen[3].z, 1);
    bool slides = seen[0] == view[0] && seen[1] == view[1] && seen[2] == view[2] &&
                  std::abs(seen[3].z - view[3].z) < farthestSlide &&
                  glm::all(glm::lessThan(glm::abs(now - before), size));
    // Pixels already drawn hold depths from the old offset, so new ones must use it, too. Later
    // frames compare with this kept value, so small steps add up until farthestSlide is reached
    // and all is drawn anew.
    if (slides) seen[3].z = view[3].z;
    view = seen;
    moves = !slides || now != before;
    if (!slides) stale.MarkAll();
    else if (now != before) Slide(now - before);
}

void StillPicture::Slide(glm::ivec2 by) {
    if (next.target.Size() != size) next.target = Gpu::Target(size);
    shown.target.SlideTo(next.target, by);
    std::swap(shown.target, next.target);
    vec2 bare = vec2(by) / vec2(size) * 2.f;
    if (by.x != 0) stale.Mark({by.x > 0 ? -1 : 1 + bare.x, -1, by.x > 0 ? bare.x - 1 : 1, 1});
    if (by.y != 0) stale.Mark({-1, by.y > 0 ? -1 : 1 + bare.y, 1, by.y > 0 ? bare.y - 1 : 1});
    if (bandsLeft > 0) bandsLeft = bands;
}

vec4 StillPicture::Touched(const Bounds& bounds) const {
    vec3 low = bounds.Low(), high = bounds.High();
    // Leads from the top to the ground along the ray: with toSun (1, 2, 0) and a height of 4 the
    // shadow reaches 2 units toward negative x. Only the low corner is moved for it, which counts
    // on toSun being positive in y and not negative in x or z.
    vec3 shadow = toSun * (-std::max(0.f, high.y) / toSun.y);
    low.y = std::min(low.y, 0.f);  // what flies throws its shadow on the ground, too
    return Seen(Bounds::Between(glm::min(low, low + vec3(shadow.x, 0, shadow.z)), high).Grown(0.6f), view);
}

void StillPicture::Mark(const Bounds& bounds) {
    stale.Mark(Touched(bounds));
    vec4 part = Seen(bounds.Grown(0.6f), sun.View());
    if (part.x >= part.z || part.y >= part.w) return;
    const vec4 both[] = {part, staleShadows};
    // An empty part must not be joined in, or its zeros would pull the middle of the map into the
    // result.
    staleShadows = Around({both, staleShadows.x < staleShadows.z ? 2u : 1u});
}

// What rests joins the picture, and what changes again and again leaves it. A whole new one begins with all but those
// who are sure to move.
void StillPicture::Sort() {
    const bool anew = stale.All();
    for (const Bounds& bounds : Renderer::TakeGone()) Mark(bounds);
    moving.clear();
    panes.clear();
    bool landChanges = false;
    std::span<const Ref<Renderer>> all = Renderer::All();
    for (size_t i = 0; i < all.size(); i++) {
        Renderer& renderer = *all[i];
        if (renderer.Stage()) continue;
        Renderer::Rest& rest = renderer.rest;
        // Copied before Refresh, since the place a thing has left must be drawn again, too.
        const Bounds before = renderer.LastBounds();
        if (renderer.Refresh()) {
            if (rest.still) {
                Mark(before);
                // A thing that changes after a long rest stays in the picture at its new place;
                // one that changes sooner goes to moving.
                rest.still = rest.frames > restFrames && renderer.Body();
                if (rest.still) Mark(renderer.LastBounds());
            } else if (anew && rest.frames == 0 && renderer.Body() && !renderer.Owner().Above<Animator>()) {
                rest.still = true;
                Mark(renderer.LastBounds());
            }
            rest.moves |= rest.frames > 0;
            rest.frames = 0;
        } else if (!rest.still && rest.frames > (rest.moves ? restFrames : 0) && renderer.Body()) {
            rest.still = true;
            Mark(renderer.LastBounds());
        }
        rest.frames++;
        if (!renderer.Body() || renderer.Stage()) continue;
        if (!rest.still) moving.push_back(i), shown.Note(renderer.material), landChanges |= IsLand(renderer);
        else if (SeeThrough(renderer) && !LiesFlat(renderer)) panes.push_back(i);
    }
    if (!landChanges) return;
    // Land that moves is drawn apart from the picture, so the light lying on it is listed apart as
    // well. It follows the upright panes, so the indices are then not in ascending order.
    for (size_t i = 0; i < all.size(); i++)
        if (all[i]->rest.still && SeeThrough(*all[i]) && LiesFlat(*all[i])) panes.push_back(i);
}

void StillPicture::CompareColors() {
    std::erase_if(shown.paints, [](const Paint& paint) { return !paint.material; });
    float change = 0;
    // A look dates from when the material was noted, so slow changes add up over the frames: 0.005
    // does nothing yet, 0.05 starts a next picture, 0.2 marks everything.
    for (const Paint& paint : shown.paints) change = std::max(change, paint.look.Change(Look(paint.material.Get())));
    recolored = change >= visible;
    if (change >= sudden) stale.MarkAll();
    else if (recolored && bandsLeft == 0) bandsLeft = bands;
}

// The first look is kept, so that tiles drawn later are given the same colours as those around
// them.
void StillPicture::Layer::Note(const Ref<Material>& material) {
    if (!material) return;
    for (const Paint& paint : paints)
        if (paint.material.Get() == material.Get()) return;
    paints.push_back({material, Look(material.Get())});
}

void StillPicture::DrawShadows() {
    const mat4 part = Only(staleShadows) * sun.View();
    shadows.Clear();
    for (const Ref<Renderer>& renderer : Renderer::All())
        if (renderer->rest.still && !SeeThrough(*renderer) && renderer->LastBounds().In(part)) shadows.Add(*renderer);
    shadows.Upload();
    sun.Target().Bind();
    StartShadows();
    StartPart(staleShadows, sun.Target().Size());
    // The clear keeps to the scissor box, so the depths around the stale part survive.
    glClear(GL_DEPTH_BUFFER_BIT);
    depth.Use(sun.View());
    shadows.Draw(depth, sun.PixelsPerUnit() / 2, part);  // their edges are soft
    glDisable(GL_SCISSOR_TEST);
    staleShadows = vec4(0);
}

// What changes meanwhile is drawn in both.
void StillPicture::DrawNext() {
    if (bandsLeft == bands) {
        if (next.target.Size() != size) next.target = Gpu::Target(size);
        next.paints = shown.paints;
        // Taken once for all bands, or their edges would show.
        for (Paint& paint : next.paints) paint.look = Look(paint.material.Get());
    }
    bandsLeft--;
    // Goes from top to bottom: with 7 bands left this is 0.75, with none left -1.
    float low = float(bandsLeft) / bands * 2 - 1;
    stale.Mark({-1, low, 1, low + 2.f / bands});
    DrawTiles(next);
    if (bandsLeft == 0) std::swap(shown, next);
}

void StillPicture::DrawTiles(Layer& layer) {
    rough = moves && software && tilesDrawn > 0;
    // When all is drawn anew, looks are taken afresh and no next picture is needed. The line after
    // it must come later, as it starts one to replace the hasty tiles once the camera rests.
    if (stale.All()) layer.paints.clear(), bandsLeft = 0;
    if (rough) bandsLeft = bands;
    std::span<const vec4> parts = stale.Parts();
    const vec4 all = Around(parts);
    if (parts.size() > mostParts) parts = {&all, 1};
    if (rough)
        for (vec4 part : parts) DrawPart(layer, part, 0);
    else
        for (int below = 0; below < size.y; below += canvas.Size().y) DrawStrip(layer, parts, below);
    tilesDrawn += stale.Count();
}

void StillPicture::DrawStrip(Layer& layer, std::span<const vec4> parts, int below) {
    const float row = 2 / float(size.y), low = float(below) * row - 1, high = low + float(canvas.Size().y) * row;
    strip.clear();
    for (vec4 part : parts)
        if (part.y < high && part.w > low)
            strip.emplace_back(part.x, std::max(part.y, low), part.z, std::min(part.w, high));
    if (strip.empty()) return;
    for (vec4 part : strip) DrawPart(layer, part, below);
    layer.target.Bind();
    canvas.Color().Bind(Colors);
    canvas.Depth().Bind(Depths);
    resolve.Use();
    Gpu::Set(resolveBelow, below);
    resolve.Draw(strip);
}

// `below`: rows of the picture below the canvas.
void StillPicture::DrawPart(Layer& layer, vec4 part, int below) {
    const mat4 seen = Only(part) * view;
    solid.Clear();
    seeThrough.Clear();
    for (const Ref<Renderer>& renderer : Renderer::All()) {
        if (!renderer->rest.still || !renderer->LastBounds().In(seen)) continue;
        (SeeThrough(*renderer) ? seeThrough : solid).Add(*renderer);
        layer.Note(renderer->material);
    }
    solid.Upload(layer.paints);
    seeThrough.Upload(layer.paints);

    (rough ? layer.target : canvas).Bind();
    // Spans the whole picture but is moved down, so that row below lands on row 0 of the canvas
    // and one view serves all strips.
    glViewport(0, -below, size.x, size.y);
    StartSolid();
    StartPart(part, size, below);
    glClearColor(0.69f, 0.75f, 0.6f, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    const float detail = rough ? pixelsPerUnit / 2 : pixelsPerUnit;
    sun.Target().Depth().Bind(Shadows);
    const ModelProgram& program = rough ? quick : standing;
    program.Use(view);
    program.SetShadows(sun.ToMap(), Shadows);
    solid.Draw(program, detail, seen);
    StartSeeThrough();
    glass.Use(view);
    seeThrough.Draw(glass, detail, seen);
    // A clear leaves depth alone while its mask is off, so the next part needs it on.
    glDepthMask(GL_TRUE);
    glDisable(GL_SCISSOR_TEST);
}
