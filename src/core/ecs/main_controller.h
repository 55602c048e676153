#pragma once
#include "core/ecs/core_components.h"
#include "core/ecs/entity_controller.h"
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

// Runs an entity's life in the game.
//
//   Initialize   makes the further controllers        Disable   DisableSendMessages, with everything still in place
//                gets the scene object                          further controllers, by priority
//                PrimeInitialization                            gives the scene object back
//                further controllers, side by side              unlinks itself
//                OnAfterCreated or OnAfterLoaded of all
//                FinishInitialization
//
// Each runs once. Disabled while it still initializes, it stops there and calls no hooks.
class MainController : public EntityController {
public:
    void SetEntity(const Ref<::Entity>& to) override;
    Task<> Initialize() override;
    void Disable() override;
    void InjectWorldObject(SceneObject& object);  // before `Initialize`: an object that is there, and stays afterwards
    bool FirstTimeInitialization() const { return initializedComponent->firstTimeInitialization; }

protected:
    virtual ::InstantiationInfo InstantiationInfo() const { return {}; }
    virtual void PrimeInitialization() {}
    virtual void FinishInitialization() {}
    virtual void DisableSendMessages();  // call the base, too

    // For the mode `Custom`. What disables the object itself answers true.
    virtual Task<Weak<SceneObject>> CustomWorldObjectInit();
    virtual bool CustomWorldObjectDisabling(SceneObject&) { return false; }

    void DisableWorldObject();

private:
    Task<Weak<SceneObject>> GetWorldObject();
    void TakeWorldObject(SceneObject& object);
    void ProceedWorldObjectDisabling(SceneObject& object);

    Ref<InitializedComponent> initializedComponent;
    bool isDisabling = false;
};
