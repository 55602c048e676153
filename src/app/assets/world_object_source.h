#pragma once
#include "core/ecs/world_object_source.h"

ENUM(SourceType, NoWorldObject = 0, Project = 2, ExistingObject = 5, Addressable = 10, AssetDatabase = 20);

// Where a designer takes a scene object from. What was got here is given back here, once.
class WorldObjectSource : public IWorldObjectSource {
public:
    SourceType sourceType{};
    Ref<Template> worldObject;   // Project: copied
    Weak<SceneObject> existing;  // ExistingObject: switched on, and off again
    Address<Template> asset;     // Addressable: loaded when first needed, then copied; AssetDatabase: from the pool
    FIELDS(sourceType, worldObject, existing, asset);
    static Ref<WorldObjectSource> Of(const Ref<Object>& part);  // the name of a template says: copies of it

    std::string ModelName() const { return worldObject ? worldObject->Name() : asset.name; }  // none: it stands already
    Task<Weak<SceneObject>> GetWorldObjectAsync(InstantiationInfo at) override;
    void Release(SceneObject& object) override;
};
