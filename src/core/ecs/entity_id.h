#pragma once
#include "core/ecs/dimension_name.h"
#include "core/serialization/encoding.h"

class Entity;

// Names an entity across saves. By default it names none.
struct EntityId {
    int32_t guid = 0;
    ::DimensionName dimensionName{};

    TYPE_ALIAS(EntityId);
    SAVED(guid, dimensionName);
    bool operator==(const EntityId&) const = default;
    Ref<::Entity> Entity() const;  // none when it, or its dimension, does not exist at the moment
    std::string ToString() const;
};

template <>
struct std::hash<EntityId> {
    size_t operator()(const EntityId& id) const { return uint32_t(id.guid) + 1'000'000u * uint8_t(id.dimensionName); }
};
