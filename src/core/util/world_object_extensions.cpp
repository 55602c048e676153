/*
 * Shows and hides canvas groups, and searches the tree below an object by name. The search never
 * compares the parent itself.
 */
#include "core/util/world_object_extensions.h"

#include "engine/canvas/canvas.h"

namespace {
void Set(CanvasGroup& group, bool visible) {
    group.alpha = visible;
    group.interactable = group.blocksPointer = visible;
}
}  // namespace

void WorldObjectExtensions::Show(CanvasGroup& group) { Set(group, true); }
void WorldObjectExtensions::Hide(CanvasGroup& group) { Set(group, false); }

Weak<SceneObject> WorldObjectExtensions::FindGrandChild(const SceneObject& parent, std::string_view name) {
    for (const Ref<SceneObject>& child : parent.Children())
        if (child->Name() == name) return child;
    // Only after all direct children have failed. Each branch is searched to its bottom before the
    // next, and the first hit ends the search.
    for (const Ref<SceneObject>& child : parent.Children())
        if (Weak<SceneObject> found = FindGrandChild(*child, name)) return found;
    return nullptr;
}
