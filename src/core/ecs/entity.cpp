/*
 * Gives an entity its components from two places: its own store, which is saved, and its
 * blueprint, which is shared and read-only. The alias alone decides where a lookup goes. The
 * blueprint is found through the saved id and cached, so a change of id has to go through
 * SetBlueprint. Additions pass one check that keeps read-only components out of the store.
 */
#include "core/ecs/entity.h"

#include "core/ecs/core_components.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_builder.h"
#include "core/serialization/binary_serializer.h"
#include "core/shell.h"

Ref<::Entity> EntityId::Entity() const {
    Ref<Dimension> dimension = Shell::GetDimension(dimensionName);
    // Null both for a dimension that is not there and for a number it does not know.
    return dimension ? dimension->GetEntityById(guid) : nullptr;
}

std::string EntityId::ToString() const {
    // A default id names no entity, so it is printed without a lookup.
    Ref<::Entity> entity = *this == EntityId() ? nullptr : Entity();
    return entity ? entity->ToString() : fmt::format("{}, {}", dimensionName, guid);
}

::TypeAlias Entity::Type() const {
    // None means that there is no type component. One that holds none makes Alias throw instead.
    Ref<TypeComponent> type = GetInstanceComponent<TypeComponent>();
    return type ? type->Alias() : ::TypeAlias::None;
}

std::string Entity::ToString() const {
    int32_t id = BlueprintId();
    return fmt::format("{} {} {}", id ? Content::NameOf(id) : "NoBlueprint", Type(), dimensionName);
}

int32_t Entity::BlueprintId() const {
    Ref<BlueprintComponent> made = GetInstanceComponent<BlueprintComponent>();
    return made ? made->blueprintHash : 0;
}

Ref<EntityBuilder> Entity::Blueprint() const {
    // The id counts as 0 once a blueprint is cached, which skips the lookup. A lookup that finds
    // nothing leaves the cache empty and is tried again on the next call.
    if (int32_t id = blueprint ? 0 : BlueprintId()) blueprint = Content::Get<EntityBuilder>(Content::NameOf(id));
    return blueprint;
}

void Entity::SetBlueprint(int32_t id) {
    GetOrAddComponent<BlueprintComponent>()->blueprintHash = id;
    // Without this, Blueprint would go on returning the one cached for the old id.
    blueprint = nullptr;
}

void Entity::FollowBlueprint() {
    Ref<EntityBuilder> now = Blueprint();
    if (!now) return;
    // Adds what the entity lacks and leaves its present values alone, so a differing type has to
    // be replaced separately below.
    now->AddMissingComponents(*this);
    Ref<TypeComponent> type = GetStaticComponent<TypeComponent>();
    // A clone, so that the entity does not share the blueprint's own record. If the save says one
    // type and the blueprint now another, the blueprint wins.
    if (type && type->Alias() != Type()) AddOrReplace(type->Clone());
}

Ref<Component> Entity::GetComponent(::TypeAlias alias) const {
    // There is no fallback between the two: an ordinary component that stands only on the
    // blueprint is not found here.
    return Component::IsReadOnly(alias) ? GetStaticComponent(alias) : GetInstanceComponent(alias);
}

Ref<Component> Entity::GetInstanceComponent(::TypeAlias alias) const {
    const Ref<Component>* found = componentStructure.Get(alias);
    return found ? *found : nullptr;
}

Ref<Component> Entity::GetStaticComponent(::TypeAlias alias) const {
    Ref<EntityBuilder> builder = Blueprint();
    return builder ? builder->GetComponent(alias) : nullptr;
}

Ref<Component> Entity::GetOrAddComponent(::TypeAlias alias) {
    Ref<Component> component = GetInstanceComponent(alias);
    // A new component starts with its class defaults, not with the blueprint's values.
    return component ? component : AddInstanceComponent(alias);
}

Ref<Component> Entity::AddInstanceComponent(::TypeAlias alias) {
    Ref<Component> component = CastTo<Component>(TypeUtilities::GetTypeAliasInstance(alias));
    if (!component) throw Error("There is no component behind {}. Register its class.", alias);
    AddInstanceComponent(component);
    return component;
}

// Throws when the component is added, where the cause is still in sight, and not later when the
// game is saved.
static ::TypeAlias SavedAlias(const Component& component) {
    if (Component::IsReadOnly(component.TypeAlias()))
        throw Error("{} belongs to a blueprint: an entity that had it could not be saved.", component.TypeAlias());
    return component.TypeAlias();
}

void Entity::AddInstanceComponent(Ref<Component> component) {
    ::TypeAlias alias = SavedAlias(*component);
    // The alias is read in its own statement above. Within one call the component might be moved
    // away before its alias is read, as the order of arguments is not fixed.
    componentStructure.Add(alias, std::move(component));
}

// For a component that may already be there, as when FollowBlueprint changes the type.
void Entity::AddOrReplace(Ref<Component> component) {
    ::TypeAlias alias = SavedAlias(*component);
    componentStructure.AddOrReplace(alias, std::move(component));
}

// A round trip through the binary format, so what that format leaves out does not reach the copy.
Ref<Entity> Entity::Clone() const { return BinarySerializerRuntime::CreateBinaryClone(*this); }
