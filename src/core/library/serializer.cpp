/*
 * Writes and makes objects by their registered class id.
 */
#include "core/library/serializer.h"

namespace Utilities {

ClassTable<ClassID>& Serializer::Classes() {
    // Built at first use, so classes can register during static initialization in any order.
    static ClassTable<ClassID> classes;
    return classes;
}

void Serializer::Serialize(const ISerializable& object, BinaryWriter& writer) {
    // Compares the exact class: an unregistered subclass throws instead of being written as its
    // base.
    for (const auto& [id, known] : Classes())
        if (*known.type == typeid(object)) {
            // The id goes first, as Deserialize needs it to make the object before loading its
            // fields.
            writer.Write(id);
            return object.SaveBinary(writer);
        }
    throw SerializationError("Couldn't find ClassID for Type {}! Make sure to add a ClassIDAttribute to the type!",
                             TypeName(typeid(object)));
}

Ref<Object> Serializer::CreateInstance(ClassID id, std::string_view wanted) {
    if (Ref<Object> made = Classes().Create(id)) return made;
    throw SerializationError("Couldn't find Type {} by ClassID {}! Make sure to add a ClassIDAttribute to the type!",
                             wanted, id);
}

}  // namespace Utilities
