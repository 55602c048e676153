#include "core/ecs/dimension.h"

#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_builder.h"

namespace {
Weak<Dimension> current;
}

Ref<Dimension> Dimension::Current() { return Ref<Dimension>(current.Get()); }
void Dimension::SetCurrent(Weak<Dimension> dimension) { current = std::move(dimension); }

Dimension::Dimension(::DimensionName name) : dimensionName(name), bindings(Make<EntityBindings>()) {}

void Dimension::LoadBinary(BinaryReader& reader) {
    reader.Read(dimensionName, entityManager);
    bindings = Make<EntityBindings>();
}

std::string Dimension::ToString() const {
    return fmt::format("{}, {} Entities", dimensionName, entityManager.EntitiesCount());
}

Ref<Entity> Dimension::CreateEntity(int32_t blueprintId) {
    Ref<EntityBuilder> blueprint = Content::Get<EntityBuilder>(Content::NameOf(blueprintId));
    if (!blueprint) throw Error("No blueprint has the number {}. Was it renamed or removed?", blueprintId);
    return CreateEntity(*blueprint);
}

Ref<Entity> Dimension::CreateEntity(IEntityCreator& creator) {
    Ref<Entity> entity = creator.CreateEntity();
    AddEntity(entity);
    return entity;
}

void Dimension::AddEntity(const Ref<Entity>& entity) {
    entity->SetDimension(dimensionName);
    entityManager.AddEntity(entity);
}

void Dimension::Purge() {
    entityManager = {};
    bindings = Make<EntityBindings>();
}

Ref<Entity> Dimension::GetEntityByBlueprint(int32_t blueprintId) const {
    for (const Ref<Entity>& entity : GetAllEntities())
        if (entity->BlueprintId() == blueprintId) return entity;
    return nullptr;
}
