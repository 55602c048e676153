#pragma once
#include <vector>

#include "core/ecs/entity_builder.h"
#include "core/library/object_database_reference.h"
#include "modules/module_type.h"

class ModuleController;
class SceneObject;
enum class RefContext : int;

// A room of a center or of another room, and how it is when that is new.
struct ModuleInfo {
    Utilities::ObjectDatabaseReference<EntityBuilder> config;
    ModuleState state{};
    FIELDS(config, state);
};

// A room with rooms inside: a sector, a block. They are there before anybody wakes.
class IModuleContainer {
public:
    virtual void LoadInnerModules() = 0;  // those of the save; it makes what the save lacks
    virtual std::vector<Ref<ModuleController>> InnerModules() const = 0;  // each followed by its own

protected:
    ~IModuleContainer() = default;

    // The one that `parent` has in this context, at its place in the scene.
    static Ref<ModuleController> LoadModule(ModuleController& parent, RefContext context, const ModuleInfo& info,
                                            SceneObject& place);
    static void Place(ModuleController& module, ModuleController& parent, const ModuleInfo& info, SceneObject& place);
};
