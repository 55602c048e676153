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
