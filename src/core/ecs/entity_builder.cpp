#include "core/ecs/entity_builder.h"

#include "core/ecs/core_components.h"
#include "engine/base/name_hash.h"

Ref<Entity> EntityBuilder::CreateEntity() {
    Ref<Entity> entity = ancestor ? ancestor->CreateEntity() : Make<Entity>();
    for (const Ref<Component>& component : components)
        if (!Component::IsReadOnly(component->TypeAlias())) entity->AddOrReplace(component->Clone());
    entity->GetOrAddComponent<BlueprintComponent>()->blueprintHash = NameHash(Name());
    return entity;
}

Ref<Component> EntityBuilder::GetComponent(TypeAlias alias) const {
    for (const Ref<Component>& component : components)
        if (component->TypeAlias() == alias) return component;
    return ancestor ? ancestor->GetComponent(alias) : nullptr;
}
