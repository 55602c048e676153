/*
 * Hands out a scene object by the way its source type names, and takes it back by the matching
 * way. Copies of templates are destroyed on release, an object already in the scene is switched
 * off, and a pooled one returns to its pool. The source type therefore must not change between
 * getting and releasing.
 */
#include "app/assets/world_object_source.h"

#include "core/scene/asset_pool.h"
#include "engine/base/error.h"
#include "engine/flow/task.h"

Ref<WorldObjectSource> WorldObjectSource::Of(const Ref<Object>& part) {
    Ref<Template> copied = As<Template>(part);
    if (!copied) return nullptr;
    Ref<WorldObjectSource> source = Make<WorldObjectSource>();
    source->sourceType = SourceType::Project;
    source->worldObject = copied;
    return source;
}

Task<Weak<SceneObject>> WorldObjectSource::GetWorldObjectAsync(InstantiationInfo at) {
    switch (sourceType) {
        case SourceType::NoWorldObject: co_return nullptr;
        case SourceType::Project: co_return Instantiate(worldObject->Root(), at);
        // Ignores the requested pose and root: the object appears where it already stands.
        case SourceType::ExistingObject: existing->SetActive(true); co_return existing;
        case SourceType::Addressable: {
            Ref<Loading> loading = Content::Load(asset);
            co_await loading->Wait();
            co_return Instantiate(loading->Result<Template>()->Root(), at);
        }
        case SourceType::AssetDatabase: {
            AssetPool& pool = *AssetPool::Instance();
            Weak<SceneObject> object = pool.GetAsset(asset.name, at.root ? *at.root : pool.Owner());
            // A pooled object may have been used before, so pose and activity are set anew.
            object->SetWorld(at.pose);
            object->SetActive(true);
            co_return object;
        }
    }
    // Reached when the stored number matches none of the cases.
    throw Error("There is no source of the type {}.", sourceType);
}

void WorldObjectSource::Release(SceneObject& object) {
    switch (sourceType) {
        case SourceType::NoWorldObject: break;
        case SourceType::Project:
        case SourceType::Addressable: Destroy(object); break;
        // Acts on the stored reference, whatever object was passed in.
        case SourceType::ExistingObject: existing->SetActive(false); break;
        case SourceType::AssetDatabase: AssetPool::Instance()->Release(object); break;
    }
}
