#pragma once
#include "core/ecs/core_components.h"
#include "core/ecs/entity_controller.h"
#include "core/ecs/world_object_source.h"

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
//
// The blueprint's `InitializedComponent` decides about the further controllers and the scene object, also for an entity
// of an older save. A controller that is new to it gets `OnAfterCreated`, while the others are loaded.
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

    Ref<InitializedComponent> authored;  // by the blueprint, if it says anything
    Ref<InitializedComponent> initializedComponent;
    bool isDisabling = false;
};
