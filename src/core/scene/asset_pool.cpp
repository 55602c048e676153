/*
 * Lends out scene objects by template name and takes them back for reuse, making a new one only
 * when none is free. The object's name decides which list Release puts it in, so it must not be
 * renamed while in use.
 */
#include "core/scene/asset_pool.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/canvas/rect.h"
#include "engine/content/content.h"
#include "engine/flow/loop.h"

Weak<SceneObject> AssetPool::GetAsset(const std::string& name, SceneObject& parent) {
    std::vector<Weak<SceneObject>>& free = pooledAssets[name];
    while (!free.empty()) {
        Weak<SceneObject> object = free.back();
        free.pop_back();
        if (!object) continue;  // destroyed with the scene in which it was
        object->SetParent(&parent, Keep::Local);
        return object;
    }
    Ref<Template> made = Content::Get<Template>(name);
    if (!made) throw Error("There is no template '{}' to take from the pool.", name);
    Weak<SceneObject> object = Instantiate(made->Root(), {.parent = &parent, .asleep = true});
    object->SetName(name);
    return object;
}

void AssetPool::Release(SceneObject& object) {
    std::vector<Weak<SceneObject>>& free = pooledAssets[object.Name()];
    // Listed twice, the object would be handed to two takers at once.
    if (std::ranges::find(free, Weak(object)) != free.end()) return;
    object.SetActive(false);
    object.SetParent(&Owner(), Keep::Local);
    // Clears what the last user did to the local transform, since GetAsset keeps local values when
    // it sets the new parent.
    object.SetLocal({});
    if (Rect* rect = Rect::Of(object)) rect->position = {};  // the next parent may have another size
    free.push_back(object);
}

void AutoReleaseToDatabase::OnEnable() {
    untilDisabled += After(delay, [this] { AssetPool::Instance()->Release(Owner()); });
}
