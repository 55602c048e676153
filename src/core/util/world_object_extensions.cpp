#include "core/util/world_object_extensions.h"

Weak<SceneObject> WorldObjectExtensions::FindGrandChild(const SceneObject& parent, std::string_view name) {
    for (const Ref<SceneObject>& child : parent.Children())
        if (child->Name() == name) return child;
    for (const Ref<SceneObject>& child : parent.Children())
        if (Weak<SceneObject> found = FindGrandChild(*child, name)) return found;
    return nullptr;
}
