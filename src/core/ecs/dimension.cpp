/*
 * Holds one world of entities together with the bindings of their controllers, and brings entities
 * from older saves in line with today's blueprints. Entities enter through AddEntity, whether made
 * from a blueprint or by another creator. After a load, FollowBlueprints has to run before
 * controllers wake; ClaimEntity then hands out entities that still lack a main controller, or
 * makes them.
 */
#include "core/ecs/dimension.h"

#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_builder.h"
#include "engine/base/log.h"

namespace {
// Weak, so being current does not keep a dimension alive. Current gives null once it is gone.
Weak<Dimension> current;
}

Ref<Dimension> Dimension::Current() { return Ref<Dimension>(current.Get()); }
void Dimension::SetCurrent(Weak<Dimension> dimension) { current = std::move(dimension); }

Dimension::Dimension(::DimensionName name) : dimensionName(name), bindings(Make<EntityBindings>()) {}

void Dimension::LoadBinary(BinaryReader& reader) {
    reader.Read(dimensionName, entityManager);
    // Bindings are not part of the save, so the loaded entities start without controllers.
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
    // The entity learns its dimension before the manager takes it in and numbers it.
    entity->SetDimension(dimensionName);
    entityManager.AddEntity(entity);
}

void Dimension::Purge() {
    entityManager = {};
    // Bindings are looked up by entity number and the numbers start over, so old bindings would
    // attach themselves to new entities.
    bindings = Make<EntityBindings>();
}

void Dimension::FollowBlueprints() {
    // The list is a copy, so destroying an entity inside the loop does not disturb it.
    for (const Ref<Entity>& entity : GetAllEntities())  // a broken blueprint must not keep the others
        Guard("an entity's way to today's blueprint", std::source_location::current(), [&] {
            if (RenamedBlueprints::IsGone(entity->BlueprintId())) return DestroyEntity(*entity);
            auto names = RenamedBlueprints::NamesNow(entity->BlueprintId());
            if (names.size() == 1)
                entity->SetBlueprint(names.front().ID());  // of several one is chosen by `ClaimEntity`
            // Runs also for an entity whose blueprint kept its name, because the blueprint may
            // have gained components.
            entityManager.FollowBlueprint(entity);
        });
}

Ref<Entity> Dimension::ClaimEntity(int32_t blueprintId) {
    Ref<Entity> former;
    for (const Ref<Entity>& entity : GetAllEntities()) {
        auto presenters = bindings->presenters.find(entity->Guid());
        // An entity with a main controller is already taken. Skipping it lets repeated calls for
        // one blueprint hand out different entities, provided each gets its controller in between.
        if (presenters != bindings->presenters.end() && presenters->second.mainController) continue;
        if (entity->BlueprintId() == blueprintId) return entity;
        // Remembers the first renamed candidate but searches on, since an exact match wins. If the
        // first entity has blueprint 7, now renamed to 9, and the second has 9, a claim for 9
        // returns the second.
        if (!former && std::ranges::count(RenamedBlueprints::NamesNow(entity->BlueprintId()), blueprintId,
                                          &RenamedBlueprints::Blueprint::ID))
            former = entity;
    }
    if (!former) return CreateEntity(blueprintId);
    // The new id goes in first, because following reads the blueprint through it.
    former->SetBlueprint(blueprintId);
    entityManager.FollowBlueprint(former);
    return former;
}

Ref<Entity> Dimension::GetEntityByBlueprint(int32_t blueprintId) const {
    for (const Ref<Entity>& entity : GetAllEntities())
        if (entity->BlueprintId() == blueprintId) return entity;
    return nullptr;
}
