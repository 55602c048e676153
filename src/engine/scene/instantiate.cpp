/*
 * Copies object trees: `Instantiate` also enters the copy into the scene, `CopyTree` leaves it
 * outside. While a copy is made, each original points to its counterpart through `twin`; `Build`
 * sets these pointers, `Fill` and `TwinOf` read them, `Forget` clears them. They sit in the
 * originals themselves, so a tree can serve only one copy at a time.
 */
#include "engine/scene/instantiate.h"

#include "engine/base/error.h"
#include "engine/base/type_name.h"
#include "engine/content/class_info.h"
#include "engine/content/register.h"

// Copies a tree in two passes: first all objects and behaviours, then their fields, so that references find their
// counterpart whichever way they point.
class Copier {
public:
    static Ref<SceneObject> Copy(const SceneObject& original) {
        struct Forgetting {  // also when a class can't be copied
            ~Forgetting() { Forget(original); }
            const SceneObject& original;
        } later{original};
        Ref<SceneObject> copy = Build(original);
        Fill(original);
        return copy;
    }
    static Object* TwinOf(const Object* original) {
        if (auto* object = dynamic_cast<const SceneObject*>(original))
            return object->twin ? object->twin : const_cast<SceneObject*>(object);
        if (auto* behaviour = dynamic_cast<const Behaviour*>(original))
            return behaviour->twin ? behaviour->twin : const_cast<Behaviour*>(behaviour);
        return const_cast<Object*>(original);
    }

private:
    static Ref<SceneObject> Build(const SceneObject& original) {
        Ref<SceneObject> copy = SceneObject::Build(original.name);
        original.twin = copy.Get();
        copy->active = original.active;
        // `Local()` asks the placement, if there is one, so the copy starts from where the
        // original really stands and not from the position written last.
        copy->local = original.Local();
        copy->scale = original.scale;
        for (const Ref<Behaviour>& behaviour : original.behaviours) {
            if (!behaviour->info || !behaviour->info->create)
                throw Error("{} on '{}' can't be copied: its class is not registered.", TypeName(typeid(*behaviour)),
                            original.name);
            Ref<Object> made = behaviour->info->create();
            auto& twin = static_cast<Behaviour&>(*made);
            behaviour->twin = &twin;
            // Attaching gives the copy an age of its own, so it is called after the original, and
            // makes it the placement if it is one.
            copy->Attach(Ref(twin), behaviour->info);
            twin.enabled = behaviour->enabled;
            twin.tag = behaviour->tag;
        }
        for (const Ref<SceneObject>& child : original.children) copy->Adopt(Build(*child));
        return copy;
    }
    static void Fill(const SceneObject& original) {
        for (const Ref<Behaviour>& behaviour : original.behaviours) {
            // Offsets count from the `Object` part. Both pointers go through that type before they
            // become bytes, because a class with several bases may keep its parts at different
            // addresses.
            auto* from = reinterpret_cast<const char*>(static_cast<const Object*>(behaviour.Get()));
            auto* to = reinterpret_cast<char*>(static_cast<Object*>(behaviour->twin));
            for (const FieldInfo& field : behaviour->info->fields)
                field.type->Copy(from + field.offset, to + field.offset);
        }
        for (const Ref<SceneObject>& child : original.children) Fill(*child);
    }
    static void Forget(const SceneObject& original) {
        original.twin = nullptr;
        for (const Ref<Behaviour>& behaviour : original.behaviours) behaviour->twin = nullptr;
        for (const Ref<SceneObject>& child : original.children) Forget(*child);
    }
};

Object* detail::TwinOf(const Object* original) { return Copier::TwinOf(original); }

Ref<SceneObject> CopyTree(const SceneObject& original) { return Copier::Copy(original); }

Weak<SceneObject> Instantiate(const SceneObject& original, const Place& place) {
    Ref<SceneObject> copy = Copier::Copy(original);
    // Must come before `Enter`, whose `Refresh` would otherwise wake the copy. Asleep, it gets
    // `OnAwake` only when it is first switched on.
    if (place.asleep) copy->SetActive(false);
    SceneObject::Enter(copy, place.parent, place.world ? &*place.world : nullptr);
    return copy;
}
