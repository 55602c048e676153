#pragma once
#include "engine/scene/scene_object.h"

class CanvasGroup;

namespace WorldObjectExtensions {

// The descendant of that name. On each level the direct children come first, then what lies below the first of them.
Weak<SceneObject> FindGrandChild(const SceneObject& parent, std::string_view name);

template <class T>
Weak<T> GetOrAddComponent(SceneObject& object) {
    Weak<T> found = object.Get<T>();
    return found ? found : object.Add<T>();
}

void Show(CanvasGroup& group);  // opaque, and open to the pointer
void Hide(CanvasGroup& group);  // neither

class NothingBlocks : public Behaviour {};

// All behaviours of a class, depth first, without the branches whose top carries a `Blocking`. The root always counts.
template <class T, class Blocking = NothingBlocks>
std::vector<Weak<T>> GetComponentsInHierarchyBelow(const SceneObject& root) {
    std::vector<Weak<T>> all = root.All<T>();
    for (const Ref<SceneObject>& child : root.Children()) {
        if (child->Get<Blocking>()) continue;
        std::vector<Weak<T>> below = GetComponentsInHierarchyBelow<T, Blocking>(*child);
        all.insert(all.end(), below.begin(), below.end());
    }
    return all;
}

}  // namespace WorldObjectExtensions
