/*
 * Saves an entity's components as capacity, count and then the components; loading reads them in
 * that order.
 */
#include "core/ecs/components_structure.h"

void ComponentsStructure::SaveBinary(BinaryWriter& writer) const {
    // Capacity and count take one byte each, so neither may exceed 255.
    writer.WriteByte(Capacity());
    writer.WriteByte(Size());
    ForEach([&](::TypeAlias, const Ref<Component>& component) { writer.Write(component); });
}

void ComponentsStructure::LoadBinary(BinaryReader& reader) {
    int capacity = reader.Read<uint8_t>(), count = reader.Read<uint8_t>();
    if (count > capacity) throw SerializationError("{} components do not fit into a store for {}.", count, capacity);
    // Replaces the old contents with an empty store, so nothing from before the load remains.
    static_cast<TypeAliasCollection&>(*this) = TypeAliasCollection(capacity);
    while (count-- > 0) {
        auto component = reader.Read<Ref<Component>>();
        // The key is not saved: it comes from the component itself.
        Add(component->TypeAlias(), component);
    }
}
