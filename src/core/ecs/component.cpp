/*
 * Copies components through their binary form and keeps blueprint settings out of saves.
 */
#include "core/ecs/component.h"

#include "core/serialization/binary_serializer.h"
#include "core/serialization/type_utilities.h"

Ref<Component> Component::Clone() const { return BinarySerializerRuntime::CreateBinaryClone(*this); }

// Built on the first call, so registration during static initialization finds it ready.
std::unordered_set<::TypeAlias>& Component::ReadOnlyAliases() {
    static std::unordered_set<::TypeAlias> aliases;
    return aliases;
}

// Clone fails here too for such a component, because it writes the save format.
void ReadOnlyComponent::SaveBinary(BinaryWriter&) const {
    throw SerializationError("{} belongs to a blueprint and is never saved.", TypeAlias());
}

void ReadOnlyComponent::LoadBinary(BinaryReader&) {
    throw SerializationError("{} belongs to a blueprint and is never saved.", TypeAlias());
}
