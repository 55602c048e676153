/*
 * Implements the tree of scene objects and the life of their behaviours. Refs point downwards,
 * from the roots and from parents to children, while `parent` and `owner` are bare pointers. A
 * change of flag or parent ends in `Refresh`, which shows or hides a branch and wakes, enables or
 * disables its behaviours. Moves go through `MarkMoved`, which only marks matrices as stale;
 * `WorldMatrix` makes them anew when asked. Callbacks may change the tree under way, so behaviours
 * set their flags before calling out and loops hold Refs or copies.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/log.h"
#include "engine/base/type_name.h"
#include "engine/scene/scene_loop.h"

namespace {
std::vector<Ref<SceneObject>> roots;
uint64_t born = 0;

// An exception ends here in a report, so one failing callback doesn't keep the others from theirs
// or leave a tree half awake.
void Call(const Behaviour& behaviour, const char* what, auto&& call) {
    try {
        call();
    } catch (...) {
        ReportException(TypeName(typeid(behaviour)) + "::" + what + " on '" + behaviour.Owner().Name() + "'");
    }
}

mat4 Matrix(const Pose& pose, vec3 scale) {
    mat4 matrix = glm::mat4_cast(pose.rotation);
    // Scaling the columns equals rotation times scale: the object is stretched along its own axes
    // first and turned afterwards.
    for (int axis = 0; axis < 3; axis++) matrix[axis] *= scale[axis];
    matrix[3] = vec4(pose.position, 1);
    return matrix;
}
}  // namespace

// ---- making and taking apart

Weak<SceneObject> SceneObject::New(std::string name, SceneObject* parent) {
    Ref<SceneObject> made = Build(std::move(name));
    Enter(made, parent);
    return made;
}

Ref<SceneObject> SceneObject::Build(std::string name) { return Make<SceneObject>(std::move(name)); }

SceneObject::~SceneObject() {
    // A child may outlive its parent through a Ref held elsewhere, and its bare pointer must not.
    for (const Ref<SceneObject>& child : children) child->parent = nullptr;
    for (const Ref<Behaviour>& behaviour : behaviours) behaviour->End();
}

void SceneObject::Enter(Ref<SceneObject> built, SceneObject* parent, const Pose* world) {
    // Set for roots only. Below a parent, `Refresh` goes by the parent's `shown` instead.
    built->inScene = !parent;
    built->parent = parent;
    built->Siblings().push_back(built);
    built->floating = parent && (parent->floating || parent->placement);
    built->MarkMoved();
    if (world) built->SetWorld(*world);  // before it wakes, so that `OnAwake` already sees where it stands
    built->Refresh();
}

void SceneObject::Adopt(Ref<SceneObject> child) {
    child->parent = this;
    children.push_back(std::move(child));
}

Behaviour& SceneObject::Attach(Ref<Behaviour> behaviour, const ClassInfo* info) {
    behaviour->owner = this;
    behaviour->info = info;
    behaviour->age = ++born;
    if (auto* places = dynamic_cast<IPlacement*>(behaviour.Get())) SetPlacement(places);
    behaviours.push_back(behaviour);
    return *behaviour;
}

// Callbacks may destroy, move and make what they like: whoever is below stays to the end, whoever comes late goes too.
void Destroy(SceneObject& object) {
    if (object.dying) return;
    object.dying = true;
    std::vector<Ref<SceneObject>> tree{Ref(object)};  // parents before children, like waking
    // Walks by index because the list grows under it. Setting `dying` while asking for it lets
    // each object in once, and the result tells whether a callback has added any since the last
    // look.
    auto collect = [&] {
        size_t known = tree.size();
        for (size_t i = 0; i < tree.size(); i++)
            for (const Ref<SceneObject>& child : tree[i]->children)
                if (!std::exchange(child->dying, true)) tree.push_back(child);
        return tree.size() > known;
    };
    auto each = [&](auto call) {
        // Indices again, as callbacks may attach more behaviours, and the Ref holds the one being
        // called. Repeated rounds are harmless: `SwitchOff` and `End` return at once for those
        // already done.
        for (size_t i = 0; i < tree.size(); i++)
            for (size_t k = 0; k < tree[i]->behaviours.size(); k++) call(*Ref(tree[i]->behaviours[k]));
    };
    collect();
    do each([](Behaviour& behaviour) { behaviour.SwitchOff(); });
    while (collect());
    // Only after the `OnDisable` round; from here on nothing on these objects can wake or be
    // switched on.
    for (const Ref<SceneObject>& one : tree) one->shown = false;
    do each([](Behaviour& behaviour) { behaviour.End(); });
    while (collect());
    for (const Ref<SceneObject>& one : tree) {
        one->EndLife();
        one->placement = nullptr;
        // The object lets go of its behaviours as they take hold of it, so no ring of Refs keeps
        // both alive.
        for (const Ref<Behaviour>& behaviour : std::exchange(one->behaviours, {})) behaviour->lastOwner = one;
    }
    object.LeaveParent();
}

void Destroy(Behaviour& behaviour) {
    if (behaviour.ended) return;
    Ref<Behaviour> alive(behaviour);
    Ref<SceneObject> owner(behaviour.Owner());
    behaviour.End();
    // `Destroy` of the object may be walking this very list by index, so nothing is erased from it
    // here.
    if (owner->dying) return;  // it lets go of all together
    if (owner->placement == dynamic_cast<IPlacement*>(&behaviour)) owner->SetPlacement(nullptr);
    behaviour.lastOwner = owner;
    std::erase(owner->behaviours, alive);
}

// ---- waking and sleeping

void Behaviour::SetEnabled(bool to) {
    if (enabled == to) return;
    enabled = to;
    // One that isn't awake yet just keeps the flag: whoever wakes it calls `SwitchOn` afterwards.
    if (!to) SwitchOff();
    else if (awake && owner->ActiveInHierarchy()) SwitchOn();
}

void Behaviour::Wake() {
    // `enabled` isn't asked, so disabled behaviours get their `OnAwake` too.
    if (awake || ended || !owner->ActiveInHierarchy()) return;
    awake = true;
    Call(*this, "OnAwake", [&] { OnAwake(); });
}

void Behaviour::SwitchOn() {
    if (on || ended || !awake || !enabled || !owner->ActiveInHierarchy()) return;
    // Set before the callback, so that an `OnEnable` which disables its own behaviour gets a
    // proper `OnDisable`.
    on = true;
    if (!started) SceneLoop::AwaitStart(*this);
    Call(*this, "OnEnable", [&] { OnEnable(); });
}

void Behaviour::SwitchOff() {
    if (!on) return;
    on = false;
    Call(*this, "OnDisable", [&] { OnDisable(); });
    untilDisabled.Clear();
}

void Behaviour::End() {
    // Set first: `SwitchOn` refuses ended behaviours, so the `OnDisable` below can't bring this
    // one back. `OnDestroy` goes only to those that had an `OnAwake`.
    if (std::exchange(ended, true)) return;
    SwitchOff();  // from now on for good
    if (awake) Call(*this, "OnDestroy", [&] { OnDestroy(); });
    untilDisabled.Close();
    untilDestroyed.Close();
    EndLife();
}

void SceneObject::SetActive(bool to) {
    if (active == to) return;
    active = to;
    Refresh();
}

void SceneObject::Refresh() {
    // A root needs `inScene`; a tree still being built has neither that nor a parent and stays
    // hidden.
    bool show = active && !dying && (parent ? parent->shown : inScene);
    if (show == shown) return;
    std::vector<Ref<Behaviour>> changed;
    if (show) {
        CollectShown(changed);
        // Two rounds, so that in the whole branch `OnAwake` comes before the first `OnEnable`,
        // unless a callback itself switches one on. Both methods check the state again, as an
        // earlier callback may have hidden or ended the next in line.
        for (const Ref<Behaviour>& behaviour : changed) behaviour->Wake();
        for (const Ref<Behaviour>& behaviour : changed) behaviour->SwitchOn();
    } else {
        CollectHidden(changed);
        for (const Ref<Behaviour>& behaviour : changed)
            if (!behaviour->owner->shown) behaviour->SwitchOff();
    }
}

void SceneObject::CollectShown(std::vector<Ref<Behaviour>>& woken) {
    // An inactive child keeps its whole branch hidden; its own `Refresh` collects it once it is
    // switched on.
    if (!active) return;
    shown = true;
    woken.insert(woken.end(), behaviours.begin(), behaviours.end());
    for (const Ref<SceneObject>& child : children) child->CollectShown(woken);
}

void SceneObject::CollectHidden(std::vector<Ref<Behaviour>>& hidden) {
    if (!shown) return;
    shown = false;
    hidden.insert(hidden.end(), behaviours.begin(), behaviours.end());
    for (const Ref<SceneObject>& child : children) child->CollectHidden(hidden);
}

// ---- tree

std::span<const Ref<SceneObject>> SceneObject::Roots() { return roots; }

std::vector<Ref<SceneObject>>& SceneObject::Siblings() const { return parent ? parent->children : roots; }

void SceneObject::LeaveParent() {
    // An object outside the scene is in no list, and `Siblings()` would wrongly name the roots.
    if (!parent && !inScene) return;
    std::erase(Siblings(), Ref(this));
    parent = nullptr;
    inScene = false;
}

void SceneObject::SetParent(SceneObject* to, Keep keep) {
    if (to == parent || dying) return;
    for (SceneObject* above = to; above; above = above->parent)
        if (above == this) throw Error("'{}' can't move below itself, into '{}'.", name, to->name);

    // The list left below may hold the last Ref.
    Ref<SceneObject> alive(this);
    // Pose and size must be read before the parent changes, since both follow from it.
    Pose before = World();
    vec3 size = keep == Keep::World ? vec3(glm::length(vec3(WorldMatrix()[0])), glm::length(vec3(WorldMatrix()[1])),
                                           glm::length(vec3(WorldMatrix()[2])))
                                    : scale;
    LeaveParent();
    parent = to;
    inScene = !to;
    Siblings().push_back(alive);
    floating = to && (to->floating || to->placement);
    MarkMoved();
    if (keep == Keep::World) {
        if (to) {
            const mat4& above = to->WorldMatrix();
            // Turns the world's size into one below the new parent: 6 under an axis of length 2
            // becomes 3. An axis of length 0 is left out, as nothing can be divided by it.
            for (int axis = 0; axis < 3; axis++)
                if (float length = glm::length(vec3(above[axis])); length > 0) size[axis] /= length;
        }
        SetScale(size);
        SetWorld(before);
    }
    bool stays = shown;
    Refresh();
    // Only for those shown before and after; a move that shows or hides the branch is told by
    // `OnEnable` or `OnDisable`.
    if (stays && shown) TellNewParent();
}

void SceneObject::TellNewParent() {
    for (const Ref<Behaviour>& told : std::vector(behaviours))
        if (told->on) Call(*told, "OnNewParent", [&] { told->OnNewParent(); });
    for (const Ref<SceneObject>& child : std::vector(children)) child->TellNewParent();
}

int SceneObject::SiblingIndex() const {
    auto& siblings = Siblings();
    return int(std::find(siblings.begin(), siblings.end(), Ref(const_cast<SceneObject*>(this))) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!parent && !inScene) return;  // alone
    auto& siblings = Siblings();
    Ref<SceneObject> self(this);
    std::erase(siblings, self);
    // Counts without the object itself: A moved to 1 in A, B, C gives B, A, C. Negative or too
    // large means last.
    size_t at = index < 0 ? siblings.size() : std::min(size_t(index), siblings.size());
    siblings.insert(siblings.begin() + at, self);
}

bool SceneObject::IsWithin(const SceneObject& other) const {
    const SceneObject* at = this;
    while (at && at != &other) at = at->parent;
    return at;
}

SceneObject* SceneObject::Find(std::string_view path) {
    SceneObject* at = this;
    while (at && !path.empty()) {
        std::string_view step = path.substr(0, path.find('/'));
        // Takes the slash along, and the minimum covers the last step, which has none:
        // "Panel/Title" leaves "Title", then nothing. Empty steps are skipped, so a leading slash
        // still starts at this object.
        path.remove_prefix(std::min(path.size(), step.size() + 1));
        if (step.empty()) continue;
        if (step == "..") {
            at = at->parent;
            continue;
        }
        auto named = [&](const Ref<SceneObject>& child) { return child->name == step; };
        auto found = std::find_if(at->children.begin(), at->children.end(), named);
        at = found == at->children.end() ? nullptr : found->Get();
    }
    return at;
}

// ---- place

void SceneObject::SetPlacement(IPlacement* by) {
    placement = by;
    // The children are told directly: their `floating` depends on `placement`, and `MarkMoved` on
    // this object stops early if it is already stale.
    for (const Ref<SceneObject>& child : children) child->MarkMoved();
    MarkMoved();
}

void SceneObject::SetLocal(const Pose& pose) {
    if (placement) placement->PlaceAt(pose.position);
    local = pose;
    MarkMoved();
}

void SceneObject::SetScale(vec3 to) {
    scale = to;
    MarkMoved();
}

void SceneObject::MarkMoved() {
    floating = parent && (parent->floating || parent->placement);
    if (stale && !floating) return;  // then everything below is marked too
    stale = true;
    // Two moves without a call of `WorldMatrix` between them count once, unless the object is
    // floating.
    version++;
    if (moves) *moves = true;
    for (const Ref<SceneObject>& child : children) child->MarkMoved();
}

mat4 SceneObject::LocalMatrix() const { return Matrix(Local(), scale); }

const mat4& SceneObject::WorldMatrix() const {
    // With a placement here or above, the kept matrix can't be relied on and is made anew with
    // each call.
    if (!stale && !floating && !placement) return world;
    // Asking the parent first refreshes everything above, so no fresh object is left below a stale
    // one; the early return in `MarkMoved` rests on that.
    world = parent ? parent->WorldMatrix() * LocalMatrix() : LocalMatrix();
    stale = false;
    return world;
}

Pose SceneObject::World() const {
    quat rotation = local.rotation;
    // Multiplied up from the rotations, since the matrix has the scales mixed in.
    for (const SceneObject* above = parent; above; above = above->parent) rotation = above->local.rotation * rotation;
    return {vec3(WorldMatrix()[3]), rotation};
}

void SceneObject::SetWorld(const Pose& pose) {
    if (!parent || parent->WorldMatrix() == mat4(1)) return SetLocal(pose);  // as below the root of all people
    // Undoes the parent: below one at x = 10 without turn or scale, a world x of 12 becomes a
    // local 2.
    SetLocal({vec3(glm::inverse(parent->WorldMatrix()) * vec4(pose.position, 1)),
              glm::inverse(parent->World().rotation) * pose.rotation});
}
