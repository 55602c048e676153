#pragma once
#include "core/ecs/entity_references.h"

ENUM(PickType, None,
     Context,    // the one that acts
     Reference,  // the one it refers to under `refContext`
     Specific,   // the one made from the blueprint `specific`
     EntityId,   // the one with the number `entityId`
     Strategy);  // authored only: can't be saved

// Which entity an action means.
struct EntityPick {
    PickType pickType{};
    RefContext refContext{};
    std::string specific;
    ::EntityId entityId;

    TYPE_ALIAS(EntityPick);
    void SaveBinary(BinaryWriter& writer) const;
    void LoadBinary(BinaryReader& reader);
};
