/*
 * Collects renderers, groups them by model and material, and draws each group with one call. The
 * order is `Clear`, `Add` for each renderer, `Upload`, then `Draw` as often as needed, with one of
 * the programs in use. `Upload` puts the colours and part matrices of all copies into one buffer
 * of rows, from which the vertex shader fetches its own by the number of the copy. The look of a
 * material is taken at `Upload`, so later changes show only after another one.
 */
#include "engine/world/draw_list.h"

#include <epoxy/gl.h>

#include "engine/world/light.h"
#include "engine/world/model.h"

int DrawList::calls = 0;
long DrawList::corners = 0;

namespace {

constexpr size_t manySections = 8;  // worth looking which of them are in sight

// A copy of a model finds its own rows behind `block`: first its colours, then three rows of a matrix for each part.
constexpr std::string_view vertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 ownColor;
layout(location = 3) in uvec2 partAndName;
uniform samplerBuffer rows;
uniform vec3 block;  // first row, rows of a copy, colours of a copy
uniform mat4 view;
#ifdef PICTURE
uniform mat4 toMap;
uniform vec4 tint, surface;  // surface: saturation, strength of the shade, height where fog ends, 1 / its height
uniform vec4 fog;
out vec4 colorAndLit;
centroid out vec3 inMap;
#ifdef PLAIN
out float there;
#endif
#ifdef MOVING
uniform mat4 toMovingMap;
out vec3 inMovingMap;
#endif
#endif
void main() {
    int first = int(block.x) + gl_InstanceID * int(block.y);
    int part = first + int(block.z) + int(partAndName.x) * 3;
    vec4 x = texelFetch(rows, part), y = texelFetch(rows, part + 1), z = texelFetch(rows, part + 2);
    vec4 at = vec4(position, 1);
    vec4 world = vec4(dot(x, at), dot(y, at), dot(z, at), 1);
    gl_Position = view * world;
#ifdef PICTURE
    vec3 facing = normalize(vec3(dot(x.xyz, normal.xyz), dot(y.xyz, normal.xyz), dot(z.xyz, normal.xyz)));
    vec4 off = world + vec4(facing * 0.08, 0);  // the surface, or it would shade itself
    inMap = (toMap * off).xyz;
#ifdef PLAIN
    there = ownColor.a;
#endif
#ifdef MOVING
    inMovingMap = (toMovingMap * off).xyz;
#endif
    vec3 color = partAndName.y == 0u ? ownColor.rgb : texelFetch(rows, first + int(partAndName.y) - 1).rgb;
    color = mix(vec3(dot(color, vec3(0.299, 0.587, 0.114))), color, surface.x);
    color = mix(color, fog.rgb, clamp((surface.z - world.y) * surface.w, 0, 1));
    colorAndLit = vec4(color * tint.rgb, (0.4 + 0.6 * dot(facing, sun)) / (0.4 + 0.6 * sun.y));
#endif
}
)";

// `lit` is the slope towards the sun times what the shadow maps let through; PLAIN asks no map and
// fades by `there`. In full shade of strength 1 `dark` is 1 and the colour loses `taken`, for red
// 1 - 183 / 255 = 0.28 of it.
constexpr std::string_view pictureShader = R"(
in vec4 colorAndLit;
centroid in vec3 inMap;
#ifdef PLAIN
in float there;
#endif
#ifdef MOVING
in vec3 inMovingMap;
#endif
uniform vec4 tint, surface;
uniform sampler2DShadow still, moving;
out vec4 result;
void main() {
    float lit = clamp(colorAndLit.a, 0, 1);
#ifdef MOVING
    lit *= texture(still, inMap) * texture(moving, inMovingMap);  // enough for somebody small
#elif defined(QUICK)
    lit *= texture(still, inMap);
#elif !defined(PLAIN)
    lit *= SoftSun(still, inMap);
#endif
    float dark = surface.y * (1 - lit);
    result = vec4(colorAndLit.rgb * (1 - taken * dark), tint.a);
#ifdef PLAIN
    result.a *= smoothstep(0, 1, there);
#elif !defined(MOVING)
    result.a = surface.y * lit / (1 - 0.26 * dark);  // what a shadow that falls on this later can still take
#endif
}
)";

}  // namespace

Look::Look(const Material* material) : tint(White), surface(1, 0, 0, 0), fog(0) {
    if (!material) return;
    tint = material->tintColor;
    surface = {material->saturation, 1 + material->brightness, 0, 0};
    // With `surface.z` and `surface.w` at 0 the shader's fog comes to 0 at any height.
    if (material->fogHeight <= 0) return;
    // A start of -90 and a height of 20 give -70 and 0.05: at -80 the fog is (-70 + 80) * 0.05 =
    // 0.5.
    surface.z = material->fogYStartPos + material->fogHeight, surface.w = 1 / material->fogHeight;
    fog = material->fogColor;
}

float Look::Change(const Look& to) const {
    if (to == *this) return 0;
    // Only saturation and shade are compared directly: the other two numbers of `surface` are a
    // height and a reciprocal, not shares of what one sees.
    vec4 most = glm::max(glm::abs(to.tint - tint), vec4(vec2(glm::abs(to.surface - surface)), 0, 0));
    // The fog is judged by its share at height 0.
    auto fogOnGround = [](const Look& look) { return glm::clamp(look.surface.z * look.surface.w, 0.f, 1.f); };
    return std::max({most.r, most.g, most.b, most.a, std::abs(fogOnGround(to) - fogOnGround(*this))});
}

ModelProgram::ModelProgram(Kind kind) {
    // In the order of `Kind`, which is the index: a new kind needs its line at the same place.
    static constexpr std::string_view defines[] = {"#define PICTURE\n", "#define PICTURE\n#define QUICK\n",
                                                   "#define PICTURE\n#define MOVING\n",
                                                   "#define PICTURE\n#define PLAIN\n", ""};
    std::string head = std::string(defines[int(kind)]) + std::string(lightShader);
    // Depth has no PICTURE, so its vertex shader only places the corners, and its empty second
    // shader leaves depth alone to be written.
    program = Gpu::Program("models", head + std::string(vertexShader),
                           kind == Kind::Depth ? "void main() {}" : head + std::string(pictureShader));
    view = program.Uniform("view");
    toMap = program.Uniform("toMap");
    toMovingMap = program.Uniform("toMovingMap");
    still = program.Uniform("still");
    moving = program.Uniform("moving");
    rows = program.Uniform("rows");
    block = program.Uniform("block");
    tint = program.Uniform("tint");
    surface = program.Uniform("surface");
    fog = program.Uniform("fog");
}

void ModelProgram::Use(const mat4& to) const {
    program.Use();
    Gpu::Set(view, to);
    // Unit 0 belongs to the rows, where `DrawList::Draw` binds them; shadow maps need other units.
    Gpu::Set(rows, 0);
}

void ModelProgram::SetShadows(const mat4& to, int stillUnit) const {
    Gpu::Set(toMap, to);
    Gpu::Set(still, stillUnit);
}

void ModelProgram::SetMovingShadows(const mat4& to, int movingUnit) const {
    Gpu::Set(toMovingMap, to);
    Gpu::Set(moving, movingUnit);
}

void ModelProgram::SetLook(const Look& look) const {
    Gpu::Set(tint, look.tint);
    Gpu::Set(surface, look.surface);
    Gpu::Set(fog, look.fog);
}

// The shader gets the numbers as floats, which are exact for whole numbers up to 16777216.
void ModelProgram::SetBlock(int first, int stride, int colors) const { Gpu::Set(block, vec3(first, stride, colors)); }

// Sets the whole state, also what the two functions below change, so it can follow either of them.
void StartSolid() {
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    glDisable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

// Changes only blending and the writing of depth, so it builds on `StartSolid`. Things behind
// solid ones stay hidden, but see-through ones don't hide each other.
void StartSeeThrough() {
    glEnable(GL_BLEND);
    // The picture's own alpha is kept: solid surfaces have stored there what a later shadow can
    // still take.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    glDepthMask(GL_FALSE);
}

// Deeper than they are: surfaces would shade themselves, and low steps the ground beside them.
void StartShadows() {
    StartSolid();
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2.5f, 8);  // 0.17 units of the world
}

void DrawList::Add(const Renderer& renderer) {
    // What is wholly see-through would cost a call and show nothing.
    if (renderer.material && renderer.material->tintColor.a <= 0) return;
    // Only a view of the rows is kept: they must stay in place until `Upload` has copied them.
    if (renderer.Body()) items.push_back({renderer.material.Get(), renderer.Body(), renderer.Rows()});
}

void DrawList::Upload(std::span<const Paint> paints) {
    // A paint goes before the material's present values; without a material the default look is
    // used.
    auto lookOf = [&](const Material* material) {
        auto paint = std::ranges::find(paints, material, [](const Paint& one) { return one.material.Get(); });
        return material && paint != paints.end() ? paint->look : Look(material);
    };
    // Brings equal models and materials side by side, which the batches below depend on.
    std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) {
        // The ground last: most of it is hidden by then.
        return std::tuple(a.model->Width(), a.model, a.material) < std::tuple(b.model->Width(), b.model, b.material);
    });
    batches.clear();
    rows.clear();
    for (const Item& item : items) {
        // A batch begins where the rows end so far: after three copies of 19 rows each, the next
        // one's `first` is 57.
        if (batches.empty() || batches.back().material != item.material || batches.back().model != item.model)
            batches.push_back({item.material, item.model, lookOf(item.material), int(rows.size()), 0});
        batches.back().copies++;
        rows.insert(rows.end(), item.rows.begin(), item.rows.end());
    }
    if (rows.empty()) return;
    // Made at the first use, as only then is there something to hold; the texture is the shader's
    // way into the buffer.
    if (!buffer.Name()) {
        buffer = Gpu::Buffer(Gpu::BufferKind::Texels);
        texels = Gpu::Texture(buffer);
    }
    buffer.Fill(std::span<const vec4>(rows));
}

// Compares with the materials as they are now, so a batch whose paint differs from its material
// counts as changed at once. The materials must still exist.
bool DrawList::LooksChanged() const {
    return std::any_of(batches.begin(), batches.end(),
                       [](const Batch& batch) { return batch.look != Look(batch.material); });
}

void DrawList::Draw(const ModelProgram& program, float pixelsPerUnit, const mat4& seen) const {
    if (batches.empty()) return;
    texels.Bind(0);
    const Look* used = nullptr;
    for (const Batch& batch : batches) {
        // The first batch sets its look in any case, since the program may still hold one from an
        // earlier list.
        if (!used || batch.look != *used) program.SetLook(batch.look);
        used = &batch.look;
        const Model& model = *batch.model;
        const Model::Mesh& mesh = model.For(pixelsPerUnit);
        int colors = int(model.ColorNames().size());
        // A copy takes its colours and three rows for each part: 4 colours and 5 parts make 19
        // rows.
        program.SetBlock(batch.first, colors + int(model.PartCount()) * 3, colors);
        mesh.inputs.Bind();
        calls++;
        // Sections are placed by the matrices of one copy, so what is in sight can't be decided
        // for several at once.
        if (batch.copies == 1 && mesh.sections.size() >= manySections) {
            FindSections(batch, mesh, seen);
            Gpu::DrawRuns(starts, counts);
            for (int count : counts) corners += count;
            continue;
        }
        Gpu::DrawCopies(mesh.indices, batch.copies);
        corners += long(mesh.indices) * batch.copies;
    }
}

// A whole forest is one model: only its trees in sight are drawn.
void DrawList::FindSections(const Batch& batch, const Model::Mesh& mesh, const mat4& seen) const {
    starts.clear();
    counts.clear();
    // The matrices begin behind the colours of the batch's first copy.
    const vec4* places = &rows[size_t(batch.first) + batch.model->ColorNames().size()];
    int start = 0;
    for (const Model::Section& section : mesh.sections) {
        const vec4* row = places + section.part * 3;
        // The buffer holds the rows of the matrix, but `mat4` takes columns.
        mat4 place = glm::transpose(mat4(row[0], row[1], row[2], vec4(0, 0, 0, 1)));
        if (section.bounds.In(seen * place)) {
            // Neighbours in sight join into one run: if sections end at 30, 60 and 90 and the
            // first two are seen, a single run of 60 from 0 is drawn.
            if (!starts.empty() && starts.back() + counts.back() == start) counts.back() += section.end - start;
            else starts.push_back(start), counts.push_back(section.end - start);
        }
        // Moves on past hidden sections too, as each begins where the one before ends.
        start = section.end;
    }
}
