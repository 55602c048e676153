#pragma once
#include "core/ecs/component.h"
#include "core/serialization/type_alias_collection.h"

// An entity's own components, each under its own alias.
class ComponentsStructure : public TypeAliasCollection<Ref<Component>> {
public:
    TYPE_ALIAS(ComponentsStructure);
    ComponentsStructure() : TypeAliasCollection(20) {}
    void SaveBinary(BinaryWriter& writer) const;
    void LoadBinary(BinaryReader& reader);
};
