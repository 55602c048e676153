/*
 * Files a dimension's entities by number and by type. New and loaded entities both enter through
 * `Index`, and the two indexes must change together. An entity's type may change only through
 * `FollowBlueprint`, since removal searches the list of its current type. The lists by type stay
 * sorted by number, as numbers rise and saves are written in that order.
 */
#include "core/ecs/entity_manager.h"

void EntityManager::AddEntity(const Ref<Entity>& entity) {
    // The number must be set before `Index` files by it: the first entity gets 10000, the next
    // 10001.
    entity->SetGuid(entityIdCounter);
    Index(entity);
    entityIdCounter++;
}

void EntityManager::Index(const Ref<Entity>& entity) {
    std::vector<Ref<Entity>>& sameType = entitiesByType[entity->Type()];
    // Tested before the entity enters the list by type, so a duplicate never gets in there.
    if (!entitiesByInts.try_emplace(entity->Guid(), entity).second)
        throw SerializationError("There are two entities with the number {}.", entity->Guid());
    sameType.push_back(entity);
}

// The old type is read first, as afterwards nothing tells which list the entity is in.
void EntityManager::FollowBlueprint(const Ref<Entity>& entity) {
    ::TypeAlias before = entity->Type();
    entity->FollowBlueprint();
    if (entity->Type() == before) return;
    std::erase(entitiesByType[before], entity);
    std::vector<Ref<Entity>>& sameType = entitiesByType[entity->Type()];
    // Keeps the order by number: 10003 goes between 10001 and 10004.
    sameType.insert(std::ranges::upper_bound(sameType, entity->Guid(), {}, &Entity::Guid), entity);
}

void EntityManager::DestroyEntity(Entity& entity) {
    Ref<Entity> alive(entity);
    // A clone with the same number must not remove the original.
    if (GetEntityById(entity.Guid()) != alive) return;
    entitiesByInts.erase(entity.Guid());
    std::erase(entitiesByType[entity.Type()], alive);
}

Ref<Entity> EntityManager::GetEntityById(int32_t number) const {
    auto found = entitiesByInts.find(number);
    return found == entitiesByInts.end() ? nullptr : found->second;
}

const std::vector<Ref<Entity>>& EntityManager::GetEntitiesByType(::TypeAlias type) const {
    // Lets an unknown type return a reference without adding a list for it.
    static const std::vector<Ref<Entity>> none;
    auto found = entitiesByType.find(type);
    return found == entitiesByType.end() ? none : found->second;
}

std::vector<Ref<Entity>> EntityManager::GetAllEntities() const {
    std::vector<Ref<Entity>> all;
    all.reserve(entitiesByInts.size());
    for (const auto& [number, entity] : entitiesByInts) all.push_back(entity);
    std::sort(all.begin(), all.end(), [](const auto& a, const auto& b) { return a->Guid() < b->Guid(); });
    return all;
}

void EntityManager::SaveBinary(BinaryWriter& writer) const {
    std::vector<Ref<Entity>> entities = GetAllEntities();
    if (writer.context.serializationIntention == SerializationIntention::Custom) {
        const auto& filters = writer.context.additionalContext;
        auto filter = filters.find(ExceptTypes);
        bool leaveOut = filter != filters.end();
        // `ExceptTypes` wins when both keys are given.
        if (!leaveOut) filter = filters.find(StripToTypes);
        if (filter != filters.end())
            std::erase_if(entities, [&](const Ref<Entity>& entity) {
                // For a listed type the comparison is true == `leaveOut`: it is erased under
                // `ExceptTypes` and kept under `StripToTypes`. Unlisted types fare the opposite
                // way.
                return (std::ranges::count(filter->second, entity->Type()) > 0) == leaveOut;
            });
    }
    // The counter is saved even when entities are left out, so their numbers are not given again.
    writer.Write(entityIdCounter, int32_t(entities.size()));
    for (const Ref<Entity>& entity : entities) entity->SaveBinary(writer);
}

void EntityManager::LoadBinary(BinaryReader& reader) {
    *this = {};
    reader.Read(entityIdCounter);
    for (int count = reader.ReadCount(); count > 0; count--) {
        Ref<Entity> entity = Make<Entity>();
        entity->LoadBinary(reader);
        // The counter is the next number to give: at 10003, entity 10002 is accepted and 10003
        // refused.
        if (entity->Guid() >= entityIdCounter)
            throw SerializationError("Entity {} has a number that was not given yet.", entity->Guid());
        Index(entity);
    }
}
