#pragma once
#include "core/ecs/entity_manager.h"

class EntityBindings;

// A named world of entities that is loaded, saved and emptied without touching the others.
class Dimension : public IBinarySerializable {
public:
    explicit Dimension(::DimensionName name = {});
    TYPE_ALIAS(Dimension);
    void SaveBinary(BinaryWriter& writer) const override { writer.Write(dimensionName, entityManager); }
    void LoadBinary(BinaryReader& reader) override;

    // Where entities go that are made without naming a dimension.
    static Ref<Dimension> Current();
    static void SetCurrent(Weak<Dimension> dimension);

    ::DimensionName DimensionName() const { return dimensionName; }
    const Ref<EntityBindings>& Bindings() const { return bindings; }
    std::string ToString() const;

    Ref<Entity> CreateEntity(int32_t blueprintId);
    Ref<Entity> CreateEntity(IEntityCreator& creator);
    void AddEntity(const Ref<Entity>& entity);  // gives it its number
    void DestroyEntity(Entity& entity) { entityManager.DestroyEntity(entity); }
    void Purge();  // the next entity is 10000 again

    // A game of an older release goes on as today's. Before anything in it wakes, its entities become what their
    // blueprints say now: the class of their main controller, the controllers beside it (see MainController), and
    // components that came later. What they have they keep.
    void FollowBlueprints();
    // The entity of this blueprint that has no main controller yet, also from before the blueprint was renamed, or else
    // a new one: what a save lacks, the load makes.
    Ref<Entity> ClaimEntity(int32_t blueprintId);

    const std::vector<Ref<Entity>>& GetEntitiesByType(::TypeAlias type) const {
        return entityManager.GetEntitiesByType(type);
    }
    std::vector<Ref<Entity>> GetAllEntities() const { return entityManager.GetAllEntities(); }
    Ref<Entity> GetEntityById(int32_t number) const { return entityManager.GetEntityById(number); }
    Ref<Entity> GetEntityByBlueprint(int32_t blueprintId) const;  // the first; 0 finds one without a blueprint

private:
    ::DimensionName dimensionName;
    EntityManager entityManager;
    Ref<EntityBindings> bindings;
};
