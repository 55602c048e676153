#pragma once
#include "core/ecs/entity.h"
#include "engine/flow/fwd.h"
#include "engine/scene/scene_object.h"

// Gives an entity behaviour in the running game. Never saved: the entity's `InitializedComponent` tells which further
// controllers its main controller makes again.
class IEntityController {
public:
    virtual ~IEntityController() = default;
    virtual ::TypeAlias TypeAlias() const = 0;
    ::Entity& Entity() const { return *entity; }
    bool HasEntity() const { return bool(entity); }
    virtual Weak<SceneObject> WorldObject() const = 0;  // the entity's, or none

    // In this order:
    virtual void SetEntity(const Ref<::Entity>& to) { entity = to; }
    virtual Task<> Initialize();      // side by side with the entity's other controllers
    virtual void OnAfterCreated() {}  // the entity is new,
    virtual void OnAfterLoaded() {}   // or it comes from a save
    virtual void Disable() {}
    virtual int DisablePriority() const = 0;  // the highest is disabled first

private:
    Ref<::Entity> entity;
};

class EntityController : public Object, public IEntityController {
public:
    Weak<SceneObject> WorldObject() const override;
    int DisablePriority() const override { return 50; }
};

// A controller that sits on the entity's scene object; the main controller finds it there.
class EntityBehaviour : public Behaviour, public IEntityController {
public:
    Weak<SceneObject> WorldObject() const override { return Owner(); }
    int DisablePriority() const override { return 98; }
};
