/*
 * Turns the Shapes below each Renderer into one model and a table of rows, colours first and then
 * a matrix for each part. Changes only raise flags: `stale` when shapes, colours or the tree
 * change, `moved` when a part moves. The work waits for Refresh, which collects the parts anew if
 * stale and then compares their places with the rows it has.
 */
#include "engine/world/renderer.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/world/model.h"

namespace {

std::vector<Ref<Renderer>> running;
std::vector<Bounds> gone;

// Calls `visit` with the Shapes that a Renderer on `root` draws.
template <class Visit>
void EachBody(const SceneObject& object, bool below, const Visit& visit) {
    // The root is entered even if it is inactive and in spite of its own Renderer; both end the
    // walk only further down.
    if (below && (!object.Active() || object.Get<Renderer>())) return;
    for (const Ref<Behaviour>& behaviour : object.Behaviours())
        if (auto* shapes = dynamic_cast<Shapes*>(behaviour.Get()); shapes && shapes->Enabled()) visit(*shapes);
    for (const Ref<SceneObject>& child : object.Children()) EachBody(*child, true, visit);
}

// The box around a box that was turned by a matrix.
void Grow(vec3& low, vec3& high, const mat4& matrix, const Bounds& box) {
    vec3 center = matrix * vec4(box.center, 1), half = box.size * 0.5f;
    // The absolute values of the columns add up to the reach: a box of 4 x 2 x 1 turned a quarter
    // about y reaches 0.5, 1 and 2 from its center.
    vec3 reach =
        glm::abs(vec3(matrix[0])) * half.x + glm::abs(vec3(matrix[1])) * half.y + glm::abs(vec3(matrix[2])) * half.z;
    low = glm::min(low, center - reach);
    high = glm::max(high, center + reach);
}

// A stage belongs to the interface, whose rectangles move without a word: so this asks everybody up to it.
// Whoever stands on it looks at the viewer, and right remains right.
mat4 PlaceOn(const SceneObject& stage, const SceneObject& part) {
    mat4 place(1);
    for (const SceneObject* at = &part; at && at != &stage; at = at->Parent().Get()) {
        mat4 local = at->LocalMatrix();
        if (at->Parent().Get() == &stage) local[3] *= vec4(-1, 1, -1, 1);
        place = local * place;
    }
    return place;
}

}  // namespace

void Shapes::TellRenderer() {
    // After a move in the tree these can be two: the one that still holds the shapes and the one
    // that is to draw them now.
    if (drawnBy) drawnBy->stale = true;
    if (Weak<Renderer> above = Owner().Above<Renderer>()) above->stale = true;
}

std::span<const Ref<Renderer>> Renderer::All() { return running; }
std::vector<Bounds> Renderer::TakeGone() { return std::exchange(gone, {}); }

void Renderer::OnEnable() {
    if (SceneObject* parent = Owner().Parent().Get())  // whoever drew this until now
        if (Weak<Renderer> above = parent->Above<Renderer>()) above->stale = true;
    stale = true;
    rest = {};
    place = running.size();
    running.emplace_back(this);
}

void Renderer::OnDisable() {
    if (rest.still) gone.push_back(bounds);
    // The last one takes over the free place, so nothing else shifts; its `place` has to be set
    // while it is still at the back. The order of the list changes with this.
    running.back()->place = place;
    std::swap(running[place], running.back());
    running.pop_back();
    Release();
}

void Renderer::ForgetParts() {
    for (const Ref<SceneObject>& part : parts)
        if (part->NotesMovesIn() == &moved) part->NoteMovesIn(nullptr);  // or it is another one's by now
    parts.clear();
}

void Renderer::Release() {
    ForgetParts();
    stage = nullptr;
    model = nullptr;
}

void Renderer::Paint(std::map<std::string, Color> with) {
    colors = std::move(with);
    stale = true;
}

bool Renderer::Refresh() {
    bool changed = stale;
    if (stale) Collect();
    if (!model) return changed;
    if (lastMaterial != material) {
        lastMaterial = material;
        changed = true;
    }
    // PlaceParts stands before `changed`, since the || would otherwise skip it and leave the rows
    // unfilled after Collect.
    return ((moved || stage) && PlaceParts()) || changed;
}

void Renderer::Collect() {
    ForgetParts();
    stale = false;
    moved = true;
    stage = nullptr;
    for (SceneObject* above = &Owner(); above && !stage; above = above->Parent().Get())
        if (above->Get<IStage>()) stage = Ref(above);
    std::vector<const std::vector<Shape>*> bodies;
    EachBody(Owner(), false, [&](Shapes& shapes) {
        if (shapes.shapes.empty()) return;
        shapes.drawnBy = this;
        // `parts` and `bodies` grow in step, because PlaceParts takes the bounds of part i from
        // the model by the same number.
        parts.emplace_back(shapes.Owner());
        shapes.Owner().NoteMovesIn(&moved);
        bodies.push_back(&shapes.shapes);
    });
    model = bodies.empty() ? nullptr : Model::Of(bodies);
    if (!model) return;
    rows.clear();
    for (const std::string& name : model->ColorNames()) {
        auto color = colors.find(name);
        rows.push_back(color != colors.end() ? color->second : White);
        if (color == colors.end())
            Log::Error("The Renderer on '{}' has no colour '{}', which a shape below it asks for.", Owner().Name(),
                       name);
    }
    // Room for the matrices: 2 colours and 3 parts make 2 + 9 = 11 rows.
    rows.resize(rows.size() + parts.size() * 3, White);
}

bool Renderer::PlaceParts() {
    moved = false;
    bool changed = false;
    vec3 low(1e9f), high(-1e9f);
    vec4* row = rows.data() + model->ColorNames().size();
    for (size_t i = 0; i < parts.size(); i++) {
        const mat4 place = stage ? PlaceOn(*stage, *parts[i]) : parts[i]->WorldMatrix();
        for (int axis = 0; axis < 3; axis++, row++) {
            vec4 now{place[0][axis], place[1][axis], place[2][axis], place[3][axis]};
            changed |= now != *row;
            *row = now;
        }
        Grow(low, high, place, model->PartBounds(i));
    }
    // On a stage the box is not measured in the world, so `bounds` keeps its old value.
    if (changed && !stage) bounds = Bounds::Between(low, high);
    return changed;
}

float Renderer::Scale() const {
    if (!model) return 1;
    const vec4* row = &rows[model->ColorNames().size()];
    return glm::length(vec3(row[0].y, row[1].y, row[2].y));
}

Bounds Renderer::WorldBounds() const {
    vec3 low(1e9f), high(-1e9f);
    EachBody(Owner(), false, [&](const Shapes& shapes) {
        if (!shapes.shapes.empty()) Grow(low, high, shapes.Owner().WorldMatrix(), BoundsOf(shapes.shapes));
    });
    // `low` is still above `high` if no shape was found; the answer is then an empty box at the
    // object's own position.
    return low.x > high.x ? Bounds{vec3(Owner().WorldMatrix()[3]), vec3(0)} : Bounds::Between(low, high);
}
