#pragma once
#include <unordered_set>

#include "core/serialization/binary_serializable.h"

// One plain record of an entity, which holds at most one for each type alias.
class Component : public IBinarySerializable {
public:
    Ref<Component> Clone() const;  // through the save format: what is not saved is not copied

    // Of the classes derived from `ReadOnlyComponent`.
    static std::unordered_set<::TypeAlias>& ReadOnlyAliases();
    static bool IsReadOnly(::TypeAlias alias) { return ReadOnlyAliases().contains(alias); }
};

// Designers' settings. They stay on the blueprint, shared by all its entities, and are never saved.
class ReadOnlyComponent : public Component {
public:
    void SaveBinary(BinaryWriter& writer) const final;
    void LoadBinary(BinaryReader& reader) final;
};
