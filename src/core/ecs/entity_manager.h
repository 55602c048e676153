#pragma once
#include <unordered_map>

#include "core/ecs/entity.h"

// The entities of one dimension, by number and by type. Numbers start at 10000 and are never given twice.
class EntityManager {
public:
    // Keys of the context's `additionalContext`: with the intention `Custom` a dimension writes only entities of these
    // types, or only the others.
    static constexpr std::string_view ExceptTypes = "ExceptTypes", StripToTypes = "StripToTypes";

    TYPE_ALIAS(EntityManager);
    void SaveBinary(BinaryWriter& writer) const;
    void LoadBinary(BinaryReader& reader);

    void AddEntity(const Ref<Entity>& entity);
    void DestroyEntity(Entity& entity);
    void FollowBlueprint(const Ref<Entity>& entity);  // and finds it by its new type
    Ref<Entity> GetEntityById(int32_t number) const;
    // The manager's own list: copy it before a walk that adds or destroys entities.
    const std::vector<Ref<Entity>>& GetEntitiesByType(::TypeAlias type) const;
    std::vector<Ref<Entity>> GetAllEntities() const;  // by number
    int EntitiesCount() const { return int(entitiesByInts.size()); }

private:
    void Index(const Ref<Entity>& entity);
    int32_t entityIdCounter = 10000;
    std::unordered_map<int32_t, Ref<Entity>> entitiesByInts;
    std::unordered_map<::TypeAlias, std::vector<Ref<Entity>>> entitiesByType;
};
