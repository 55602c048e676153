#pragma once
#include "core/ecs/component.h"
#include "engine/content/content.h"

// Where an entity's scene object is made.
struct InstantiationInfo {
    Pose pose;
    Weak<SceneObject> root;  // its parent, or none
    operator Place() const { return {root.Get(), pose}; }
};

// Gives scene objects and takes each back once.
class IWorldObjectSource : public Object {
public:
    virtual Task<Weak<SceneObject>> GetWorldObjectAsync(InstantiationInfo at) = 0;
    virtual void Release(SceneObject& object) = 0;
};

// Where the object comes from, by the mode in the entity's `InitializedComponent`.
class TemplateComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(TemplateComponent);
    FIELDS(worldObject);
    Ref<Template> worldObject;
};
class AddressableAssetComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(AddressableAssetComponent);
    FIELDS(asset);
    Address<Template> asset;
};
class WorldObjectSourceComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(WorldObjectSourceComponent);
    FIELDS(worldObjectSource);
    Ref<IWorldObjectSource> worldObjectSource;
};
