#include "core/core.h"

#include "core/ecs/core_components.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_builder.h"
#include "core/library/entity.h"
#include "core/register_type.h"

void Core::RegisterTypes() {
    Register<EntityBuilder>();
    RegisterType<Dimension>();
    RegisterType<Entity>();

    RegisterType<TypeComponent>();
    RegisterType<BlueprintComponent>();
    RegisterType<InitializedComponent>();
    RegisterType<InterruptionComponent>();
    RegisterType<LockComponent>();
    RegisterType<DescriptionComponent>();
    RegisterType<PictureComponent>();

    Register<Utilities::EntityBlueprint>();
    RegisterType<Utilities::Entity>(Utilities::ClassID::Entity);
}
