/*
 * Gathers a frame's shapes as quads and draws them as instances. Begin empties the lists, the Add
 * methods fill them, Changed compares them with those last drawn, and End draws and keeps them for
 * that comparison. Clips and styles lie in one table of vec4, to which quads refer by index, and
 * runs split the quads wherever the texture or the program changes. Order is kept throughout,
 * since later quads blend over earlier ones.
 */
#include "engine/draw/canvas_renderer.h"

#include <cstring>

#include <epoxy/gl.h>

#include "engine/draw/canvas_shaders.h"
#include "engine/draw/sprite.h"

namespace {

uint32_t Packed(Color color) {
    // Adding 0.5 rounds to the nearest: 0.5 becomes 128. Red lands in the lowest byte.
    glm::uvec4 bytes(glm::clamp(color, 0.f, 1.f) * 255.f + 0.5f);
    return bytes.x | bytes.y << 8 | bytes.z << 16 | bytes.w << 24;
}

}  // namespace

void CanvasRenderer::Begin(std::span<const Clip> clips) {
    // A new number makes the style index kept in each sprite stale, as the table starts again.
    frame++;
    quads.clear();
    table.clear();
    runs.assign(1, Run{0});
    // Clips come first with two entries each, so clip 3 begins at entry 6. Add reads the entry of
    // pen.clip for each quad, so that clip has to be among them.
    for (const Clip& clip : clips) {
        table.push_back(clip.edges);
        table.push_back(vec4(clip.softness));
    }
}

bool CanvasRenderer::Changed() const {
    auto same = [](const auto& a, const auto& b) {
        if (a.size() != b.size()) return false;
        // Compares bytes, and skips empty vectors, whose data may be null. Runs are compared too,
        // because they carry the texture and its version.
        return a.empty() || std::memcmp(a.data(), b.data(), a.size() * sizeof a[0]) == 0;
    };
    return !same(quads, drawnQuads) || !same(table, drawnTable) || runs != drawnRuns;
}

int CanvasRenderer::StyleOf(const Sprite& sprite) {
    // A sprite used many times in a frame takes up four entries once. Changes made to it after its
    // first use in the frame don't show until the next.
    if (sprite.styledIn == frame) return sprite.style;
    sprite.styledIn = frame;
    sprite.style = int(table.size());
    table.push_back(sprite.corners.value_or(vec4(sprite.corner)));
    table.push_back(sprite.edgeColor);
    table.push_back({sprite.edge, sprite.rim, sprite.sink, sprite.glowSize});
    table.push_back(sprite.glow);
    return sprite.style;
}

int CanvasRenderer::StyleOf(const FontMaterial* material) {
    int style = int(table.size());
    // The same four-entry layout as for a sprite, with zeros where text has nothing to say. This
    // is not cached: each call of AddText adds a style.
    table.push_back(vec4(0));
    table.push_back(material ? material->outline : Color(0));
    table.push_back({material ? material->outlineWidth * FontFace::emSize : 0, 0, 0, 0});
    table.push_back(vec4(0));
    return style;
}

void CanvasRenderer::Add(Kind kind, const Box& box, vec4 inside, vec2 half, Color upper, Color lower, Fill fill,
                         int style, float corner) {
    // Written as a negation so that NaN is refused along with zero and less.
    if (!(fill.right > 0 && fill.clockwise > 0)) return;
    float right = std::min(fill.right, 1.f);
    Vertex vertices[4];
    // Bit 0 of the index means right and bit 1 means upper, so the order is lower left, lower
    // right, upper left, upper right. The triangles in the index buffer rely on it.
    for (int i = 0; i < 4; i++)
        vertices[i] = {{box.x + (i & 1 ? box.width * right : 0), box.y + (i & 2 ? box.height : 0)},
                       i & 2 ? upper : lower};
    // The effect sees the vertices before they are placed and before the pen's alpha is applied.
    if (pen.effect) (*pen.effect)(vertices);

    Quad quad;
    vec2 low(INFINITY), high(-INFINITY);
    for (int i = 0; i < 4; i++) {
        quad.corners[i] = pen.place(vertices[i].position);
        low = glm::min(low, quad.corners[i]);
        high = glm::max(high, quad.corners[i]);
    }
    // Drops a quad whose bounds lie wholly outside the clip; merely touching its edge counts as
    // outside.
    const vec4& edges = table[pen.clip * 2];
    if (low.x >= edges.z || low.y >= edges.w || high.x <= edges.x || high.y <= edges.y) return;
    for (int i = 0; i < 4; i++) {
        vertices[i].color.a *= pen.alpha;
        quad.colors[i] = Packed(vertices[i].color);
    }
    // Cut by the same share as the box: at a fill of 0.25, a range from -50 to 50 ends at -25, so
    // the shape is cropped and not squeezed.
    inside.z = inside.x + (inside.z - inside.x) * right;
    quad.inside = inside;
    quad.half = half;
    quad.clockwise = fill.clockwise;
    quad.corner = corner;
    quad.kind = uint16_t(kind);
    // Style and clip are table indexes in 16 bits, so they have to stay below 65536.
    quad.style = uint16_t(style);
    quad.clip = uint16_t(pen.clip * 2);
    quad.grey = pen.grey;
    quads.push_back(quad);
}

void CanvasRenderer::AddShape(Kind kind, const Box& box, const Sprite& sprite, Color color, float corner, Fill fill) {
    // A pixel more on each side, where the edge fades.
    float pixel = 1 / std::max(PixelsPerUnit(), 1e-3f);
    // At two pixels a unit, a box of 100 by 40 has halves of 50 and 20, and `inside` reaches to
    // 50.5 and 20.5. `half` stays the true size of the shape.
    vec2 half = vec2(box.width, box.height) / 2.f, inside = half + pixel;
    if (half.x <= 0 || half.y <= 0) return;
    Box wide{box.x - pixel, box.y - pixel, box.width + 2 * pixel, box.height + 2 * pixel};
    Color upper = color * sprite.color, lower = sprite.lowerColor ? color * *sprite.lowerColor : upper;
    int style = StyleOf(sprite);
    if (software && kind == Panel && sprite.glow.a == 0 && fill.right >= 1 && fill.clockwise >= 1) {
        vec4 own = sprite.corners.value_or(vec4(sprite.corner));
        // A square corner fits inside an arc of radius r once it is moved in by about 0.293 r on
        // both axes; 0.3 leaves a little over. The pixels cover the widened border and the fading
        // edge.
        float round = 0.3f * (corner >= 0 ? corner : std::max({own.x, own.y, own.z, own.w})) + 2 * pixel;
        // Left, bottom, right, top. The edge, rim and sink are added so that they stay in the
        // frame, which has the full shader.
        vec4 inset(round, round + sprite.edge, round, round + sprite.rim + sprite.sink);
        if (AddPlainMiddle(wide, half, inset, upper, lower, style, corner)) return;
    }
    Add(kind, wide, vec4(-inside, inside), half, upper, lower, fill, style, corner);
}

// Without a graphics card every pixel of the full shader costs ten times a plain one. So the middle of a large panel is
// drawn apart from the frame around it.
bool CanvasRenderer::AddPlainMiddle(const Box& box, vec2 half, vec4 inset, Color upper, Color lower, int style,
                                    float corner) {
    constexpr float worthIt = 60000;  // pixels
    const Affine& place = pen.place;
    vec2 size(box.width, box.height), from(inset.x, inset.y), to = size - vec2(inset.z, inset.w);
    vec2 low = place(vec2(box.x, box.y) + from), high = place(vec2(box.x, box.y) + to);
    const vec4& clip = table[pen.clip * 2];
    // Without turning or mirroring, `low` and `high` are true opposite corners, which the clip and
    // area tests below need.
    bool upright = place.x.y == 0 && place.y.x == 0 && place.x.x > 0 && place.y.y > 0 && !pen.effect && !pen.grey;
    bool visible = low.x >= clip.x && low.y >= clip.y && high.x <= clip.z && high.y <= clip.w;
    bool soft = table[pen.clip * 2 + 1].x > 0;
    bool large = to.x > from.x && to.y > from.y && (high.x - low.x) * (high.y - low.y) >= worthIt;
    if (!upright || !visible || soft || !large) return false;

    auto add = [&](vec2 a, vec2 b) {
        Box part{box.x + a.x, box.y + a.y, b.x - a.x, b.y - a.y};
        // Each part takes its slice of the gradient: from 20 to 80 of a height of 100, it runs
        // from 20% to 80% of the way between the colours. Since `half` and the centre remain those
        // of the whole panel, the parts together give one outline.
        Add(Panel, part, vec4(a - size / 2.f, b - size / 2.f), half, glm::mix(lower, upper, b.y / size.y),
            glm::mix(lower, upper, a.y / size.y), {}, style, corner);
    };
    // Bottom and top strips over the full width, then left and right between them. No two parts
    // overlap, as a translucent colour would show twice there.
    add({0, 0}, {size.x, from.y});
    add({0, to.y}, size);
    add({0, from.y}, {from.x, to.y});
    add({to.x, from.y}, {size.x, to.y});
    // The middle gets a run of its own with the plain program; the run after it goes back to the
    // full one.
    runs.push_back({quads.size(), nullptr, true});
    add(from, to);
    runs.push_back({quads.size()});
    return true;
}

void CanvasRenderer::AddPanel(const Box& box, const Sprite& sprite, Color color, float corner, Fill fill) {
    // Indexed by the sprite's shape, so the order has to match that enum.
    constexpr Kind kinds[] = {Panel, Oval, Glow};
    AddShape(kinds[int(sprite.shape)], box, sprite, color, corner, fill);
}

void CanvasRenderer::AddTexture(const Box& box, const Gpu::Texture& texture, int version, Color color, float corner) {
    static const Ref<Sprite> plain = Make<Sprite>();
    // A draw call binds one such texture, so each needs a new run. Shapes that follow may stay in
    // that run.
    runs.push_back({quads.size(), &texture, false, version});
    AddShape(Textured, box, *plain, color, corner, {});
}

void CanvasRenderer::AddPicture(const Box& box, const Glyph& glyph, Color color, Fill fill) {
    vec4 place(glyph.place.x, glyph.place.w, glyph.place.z, glyph.place.y);  // the atlas has its rows from the top
    Add(Picture, box, place, vec2(box.width, box.height) / 2.f, color, color, fill, 0);
}

void CanvasRenderer::AddText(std::span<const ShapedText::PlacedGlyph> glyphs, Color color,
                             const FontMaterial* material) {
    if (material) color *= material->face;
    const int style = StyleOf(material);
    for (const ShapedText::PlacedGlyph& placed : glyphs) {
        const Glyph& glyph = *placed.glyph;
        Box box{placed.at.x + glyph.box.x * placed.size, placed.at.y + glyph.box.y * placed.size,
                glyph.box.width * placed.size, glyph.box.height * placed.size};
        vec4 place(glyph.place.x, glyph.place.w, glyph.place.z, glyph.place.y);
        // A glyph's own colour replaces the text's, but still fades with its alpha. Coloured
        // glyphs are pictures and take over nothing but the alpha.
        Color ink = placed.color ? vec4(vec3(*placed.color), placed.color->a * color.a) : color;
        if (glyph.colored) ink = vec4(1, 1, 1, color.a);
        Add(glyph.colored ? Picture : Letter, box, place, vec2(1), ink, ink, {}, style);
    }
}

// ---- on the card

namespace {

constexpr int halves = 4;  // emoji in small text are a sixteenth of those in the atlas at least

// For pictures that are shown smaller. The driver would make those of the whole sheet, whenever one emoji is new.
void UpdateHalves(const Atlas& atlas, Gpu::Texture& texture, ivec2 rows) {
    constexpr int whole = 1 << halves;
    // Widened to multiples of 16, so that four halvings come out even: rows 20 to 37 become 16 to
    // 48.
    rows = {rows.x / whole * whole, (rows.y + whole - 1) / whole * whole};
    ivec2 size(Atlas::width, rows.y - rows.x);
    const uint8_t* from = atlas.Row(rows.x);
    std::vector<uint8_t> before, half;
    for (int i = 1; i <= halves; i++) {
        const size_t row = size_t(size.x) * 4;
        size /= 2;
        half.resize(size_t(size.x) * size.y * 4);
        uint8_t* to = half.data();
        // Each byte is the rounded mean of the same channel in a square of two by two pixels;
        // `from` moves on two rows for each row written.
        for (int y = 0; y < size.y; y++, from += 2 * row)
            for (size_t x = 0; x < row; x += 8)
                for (size_t at = x; at < x + 4; at++)
                    *to++ = uint8_t((from[at] + from[at + 4] + from[at + row] + from[at + row + 4] + 2) / 4);
        texture.Update({0, rows.x >> i}, size, half.data(), i);
        // This level becomes the source of the next, and the older buffer is written over. `from`
        // has to be set after the swap.
        std::swap(before, half);
        from = before.data();
    }
}

void Update(Atlas& atlas, Gpu::Texture& texture, Gpu::Format format) {
    ivec2 changed = atlas.TakeChangedRows();
    if (atlas.Height() == 0) return;
    const bool grown = !texture.Name() || texture.Size().y != atlas.Height(), colored = format == Gpu::Format::Color;
    if (grown) {
        // A new texture starts with all rows, so all count as changed and the halves are made for
        // the whole sheet.
        changed = {0, atlas.Height()};
        texture = Gpu::Texture(format, {Atlas::width, atlas.Height()}, atlas.Row(0));
        if (colored) texture.AddHalves(halves);
    } else if (changed.y > changed.x) {
        texture.Update({0, changed.x}, {Atlas::width, changed.y - changed.x}, atlas.Row(changed.x));
    }
    if (colored && changed.y > changed.x) UpdateHalves(atlas, texture, changed);
}

}  // namespace

void CanvasRenderer::Prepare() {
    // A new generation means that the objects on the card have to be made again. Emptying the
    // atlas textures makes Update upload them whole, even if no row has changed.
    if (generation != Gpu::Generation()) {
        generation = Gpu::Generation();
        software = Gpu::IsSoftware();
        program = Gpu::Program("canvas", CanvasShaders::vertex, CanvasShaders::fragment);
        plainProgram = Gpu::Program("plain canvas", CanvasShaders::vertex, CanvasShaders::plain);
        plainWindowUniform = plainProgram.Uniform("window");
        program.Use();
        windowUniform = program.Uniform("window");
        // Units 0 to 3 in this order; the Bind calls in DrawAll and Draw use the same numbers.
        for (int unit = 0; const char* name : {"distances", "pictures", "stage", "table"})
            Gpu::Set(program.Uniform(name), unit++);
        quadBuffer = Gpu::Buffer(Gpu::BufferKind::Vertices);
        tableBuffer = Gpu::Buffer(Gpu::BufferKind::Texels);
        indexBuffer = Gpu::Buffer(Gpu::BufferKind::Indices);
        const uint32_t indices[] = {0, 1, 2, 2, 1, 3};
        indexBuffer.Fill(std::span<const uint32_t>(indices));
        inputs = Gpu::Inputs();
        distances = {};
        pictures = {};
        tableTexture = {};
    }
    Update(FontFace::Distances(), distances, Gpu::Format::Gray);
    Update(FontFace::Pictures(), pictures, Gpu::Format::Color);
    quadBuffer.Fill(std::span<const Quad>(quads));
    tableBuffer.Fill(std::span<const vec4>(table));
    if (!tableTexture.Name()) tableTexture = Gpu::Texture(tableBuffer);
}

void CanvasRenderer::End(ivec2 window) {
    drawCalls = 0;
    if (!quads.empty()) DrawAll(window);
    // Swapping keeps what was drawn without copying and leaves the older memory for the next Begin
    // to reuse.
    std::swap(quads, drawnQuads);
    std::swap(table, drawnTable);
    std::swap(runs, drawnRuns);
}

void CanvasRenderer::DrawAll(ivec2 window) {
    Prepare();
    Gpu::BindWindow(window);
    plainProgram.Use();
    Gpu::Set(plainWindowUniform, vec2(window));
    program.Use();
    Gpu::Set(windowUniform, vec2(window));
    if (distances.Name()) distances.Bind(0);
    if (pictures.Name()) pictures.Bind(1);
    tableTexture.Bind(3);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // This blending expects colours already multiplied by their alpha.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // A run ends where the next one begins, the last at the end of the quads.
    for (size_t i = 0; i < runs.size(); i++) Draw(runs[i], i + 1 < runs.size() ? runs[i + 1].from : quads.size());
    glDisable(GL_BLEND);
}

void CanvasRenderer::Draw(const Run& run, size_t to) {
    // Happens for instance when a texture is the first thing added, as Begin has already opened a
    // run at 0.
    if (run.from == to) return;
    (run.plain ? plainProgram : program).Use();
    if (run.texture) run.texture->Bind(2);
    using enum Gpu::Number;
    // The inputs are pointed at the run's first quad, so instance 0 is that quad; they have to be
    // set again for each run.
    size_t start = run.from * sizeof(Quad);
    auto add = [&](int location, int count, Gpu::Number number, size_t offset) {
        inputs.Add(quadBuffer, {location, count, number, sizeof(Quad), start + offset, number == Byte, true});
    };
    add(0, 4, Float, offsetof(Quad, corners));
    add(1, 4, Float, offsetof(Quad, corners) + 16);
    for (int i = 0; i < 4; i++) add(2 + i, 4, Byte, offsetof(Quad, colors) + 4 * i);
    add(6, 4, Float, offsetof(Quad, inside));
    // Four floats from a vec2 take in the fields that follow it, and the shorts from `kind` do
    // likewise, so the order of the fields in Quad matters.
    add(7, 4, Float, offsetof(Quad, half));
    inputs.AddWhole(quadBuffer, {8, 4, Short, sizeof(Quad), start + offsetof(Quad, kind), false, true});
    inputs.SetIndices(indexBuffer);
    // Six indices make the two triangles of a quad, with one copy for each quad of the run.
    Gpu::DrawCopies(6, int(to - run.from));
    drawCalls++;
}
