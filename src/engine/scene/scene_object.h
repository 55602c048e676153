#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/fields.h"
#include "engine/base/math.h"
#include "engine/base/object.h"
#include "engine/flow/subscription.h"

struct ClassInfo;
class Behaviour;

ENUM(Keep, World, Local);

// Where an object stands may be decided by one of its behaviours, as a rectangle of the interface does.
struct IPlacement {
    virtual vec3 PlacedAt(vec3 own) const = 0;  // in the parent; `own` was written last
    virtual void PlaceAt(vec3 position) = 0;
};

// A thing in the scene: a name, a place, behaviours and children in order.
//
// Its life: `OnAwake` of the whole tree, once, when first active; `OnEnable`; `OnStart` with the next frame; then
// `OnUpdate` and `OnLateUpdate` each frame. Switched off: `OnDisable`. Destroyed: `OnDisable` of the tree,
// then `OnDestroy`, at once; every `Weak` to it then reads as none.
class SceneObject final : public Object {
public:
    static Weak<SceneObject> New(std::string name, SceneObject* parent = nullptr);
    ~SceneObject() override;

    const std::string& Name() const { return name; }
    void SetName(std::string to) { name = std::move(to); }

    bool Active() const { return active; }  // its own flag
    bool ActiveInHierarchy() const { return shown; }
    void SetActive(bool to);

    // Tree
    Weak<SceneObject> Parent() const { return parent; }
    void SetParent(SceneObject* to, Keep keep);
    std::span<const Ref<SceneObject>> Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                   // -1: last
    SceneObject* Find(std::string_view path);          // "Panel/Title", ".."; null when there is none
    bool IsWithin(const SceneObject& other) const;     // is it, or lies anywhere below it
    static std::span<const Ref<SceneObject>> Roots();  // the living scenes

    // Place. World values follow all parents.
    Pose Local() const { return {placement ? placement->PlacedAt(local.position) : local.position, local.rotation}; }
    void SetLocal(const Pose& pose);
    void SetPosition(vec3 position) { SetLocal({position, local.rotation}); }
    void SetRotation(quat rotation) { SetLocal({Local().position, rotation}); }
    Pose World() const;
    void SetWorld(const Pose& pose);
    quat Rotation() const { return local.rotation; }
    vec3 Scale() const { return scale; }
    void SetScale(vec3 to);
    mat4 LocalMatrix() const;
    const mat4& WorldMatrix() const;
    uint32_t WorldVersion() const { return version; }  // changes whenever the world matrix does
    void NoteMovesIn(bool* note) { moves = note; }  // set with each change of the world matrix, but below a placement
    const bool* NotesMovesIn() const { return moves; }
    IPlacement* Placement() const { return placement; }
    void SetPlacement(IPlacement* by);

    // Behaviours. T may be a class, a base of it, or an interface.
    template <class T>
    Weak<T> Add();
    template <class T>
    Weak<T> Get() const;  // the first in attach order
    template <class T>
    std::vector<Weak<T>> All() const;
    template <class T>
    Weak<T> Above() const;  // the nearest, this object included
    template <class T>
    std::vector<Weak<T>> Below(bool inactiveToo) const;  // depth first, this object included
    std::span<const Ref<Behaviour>> Behaviours() const { return behaviours; }

    // For the loader and for copies: attaches without waking; wakes the finished tree.
    Behaviour& Attach(Ref<Behaviour> behaviour, const ClassInfo* info);
    static Ref<SceneObject> Build(std::string name);  // outside the scene until `Enter`
    void Adopt(Ref<SceneObject> child);
    static void Enter(Ref<SceneObject> built, SceneObject* parent, const Pose* world = nullptr);

private:
    friend void Destroy(SceneObject&);
    friend void Destroy(Behaviour&);
    friend class Copier;
    explicit SceneObject(std::string name) : name(std::move(name)) {}
    template <class U, class... Args>
    friend Ref<U> Make(Args&&...);
    template <class T, class Visit>
    void Walk(bool inactiveToo, Visit& visit) const;

    void Refresh();  // after a change of parent or flag: wakes or puts to sleep
    void CollectShown(std::vector<Ref<Behaviour>>& woken);
    void CollectHidden(std::vector<Ref<Behaviour>>& hidden);
    void LeaveParent();
    void MarkMoved();
    void TellNewParent();
    std::vector<Ref<SceneObject>>& Siblings() const;

    std::string name;
    SceneObject* parent = nullptr;  // cleared when the parent dies
    std::vector<Ref<SceneObject>> children;
    std::vector<Ref<Behaviour>> behaviours;
    IPlacement* placement = nullptr;      // one of `behaviours`
    mutable SceneObject* twin = nullptr;  // its copy, while one is made
    bool* moves = nullptr;
    Pose local;
    vec3 scale{1};
    mutable mat4 world{1};
    mutable uint32_t version = 0;
    mutable bool stale = true;  // `world` must be made anew
    bool floating = false;      // below a placement, whose fields change without a word
    bool active = true, shown = false, inScene = false, dying = false;
};

// Gives a scene object something to do. Members that are in `FIELDS` are copied with it, all others start fresh.
class Behaviour : public Object {
public:
    SceneObject& Owner() const { return *owner; }
    bool Enabled() const { return enabled; }
    void SetEnabled(bool to);
    bool Running() const { return on; }  // enabled, on an object that is active in the hierarchy
    const ClassInfo* Class() const { return info; }

    template <class Visitor>
    void VisitFields(Visitor&) {}
    template <class Visitor>
    void VisitCalls(Visitor&) {}

protected:
    virtual void OnAwake() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnUpdate(float) { wantsUpdate = false; }  // never overridden: not called again
    virtual void OnLateUpdate(float) { wantsLateUpdate = false; }
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnNewParent() {}  // this object, or one above, hangs on another one now; only while running
    Subscriptions untilDisabled, untilDestroyed;

private:
    friend class SceneObject;
    friend class SceneLoop;
    friend class Copier;
    friend class TemplateReader;
    friend void Destroy(SceneObject&);
    friend void Destroy(Behaviour&);
    void Wake();
    void SwitchOn();
    void SwitchOff();
    void End();

    SceneObject* owner = nullptr;
    Ref<SceneObject> lastOwner;  // once ended: whoever still runs here may still look at it
    const ClassInfo* info = nullptr;
    mutable Behaviour* twin = nullptr;
    uint64_t age = 0;  // the oldest is called first
    int32_t tag = 0;   // the "press" of "ScaleTransition#press", hashed
    bool enabled = true, awake = false, on = false, started = false, ended = false;
    bool wantsUpdate = true, wantsLateUpdate = true;
};

void Destroy(SceneObject& object);
void Destroy(Behaviour& behaviour);

// The first active one anywhere in the scene.
template <class T>
Weak<T> FindFirst();

// ---- details

const ClassInfo* FindClass(const std::type_info& type);

template <class T>
Weak<T> SceneObject::Add() {
    Ref<T> made = Make<T>();
    Attach(made, FindClass(typeid(T)));
    if (shown) {
        made->Behaviour::Wake();
        made->Behaviour::SwitchOn();
    }
    return made;
}

template <class T>
Weak<T> SceneObject::Get() const {
    for (const Ref<Behaviour>& behaviour : behaviours)
        if (T* found = dynamic_cast<T*>(behaviour.Get())) return found;
    return nullptr;
}

template <class T>
std::vector<Weak<T>> SceneObject::All() const {
    std::vector<Weak<T>> all;
    for (const Ref<Behaviour>& behaviour : behaviours)
        if (T* found = dynamic_cast<T*>(behaviour.Get())) all.push_back(found);
    return all;
}

template <class T>
Weak<T> SceneObject::Above() const {
    for (const SceneObject* at = this; at; at = at->parent)
        if (Weak<T> found = at->Get<T>()) return found;
    return nullptr;
}

template <class T, class Visit>
void SceneObject::Walk(bool inactiveToo, Visit& visit) const {
    if (!inactiveToo && !active) return;
    for (const Ref<Behaviour>& behaviour : behaviours)
        if (T* found = dynamic_cast<T*>(behaviour.Get())) visit(*found);
    for (const Ref<SceneObject>& child : children) child->Walk<T>(inactiveToo, visit);
}

template <class T>
std::vector<Weak<T>> SceneObject::Below(bool inactiveToo) const {
    std::vector<Weak<T>> all;
    auto add = [&](T& found) { all.push_back(found); };
    Walk<T>(inactiveToo, add);
    return all;
}

template <class T>
Weak<T> FindFirst() {
    for (const Ref<SceneObject>& root : SceneObject::Roots())
        if (auto found = root->Below<T>(false); !found.empty()) return found.front();
    return nullptr;
}
