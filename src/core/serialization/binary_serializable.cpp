/*
 * Writes and reads objects through the class table: an alias first, then the fields that the
 * object itself saves. WriteObject demands the object's exact class under that alias, so a derived
 * class that merely inherits one is refused. ReadObject checks alias, class and `fits` before it
 * loads.
 */
#include "core/serialization/binary_serializable.h"

#include "core/serialization/type_utilities.h"

void WriteObject(BinaryWriter& writer, const IBinarySerializable& object) {
    auto* known = TypeUtilities::Classes().Find(object.TypeAlias());
    if (!known || *known->type != typeid(object))
        throw SerializationError("{} can't be saved as {}: give it a number of its own and register it.",
                                 TypeName(typeid(object)), object.TypeAlias());
    writer.Write(object.TypeAlias());
    object.SaveBinary(writer);
}

Ref<IBinarySerializable> ReadObject(BinaryReader& reader, std::string_view wanted, bool (*fits)(const Object&)) {
    TypeAlias alias = reader.Read<TypeAlias>();
    if (alias == TypeAlias::None) throw SerializationError("Expected {} here, found nothing.", wanted);
    Ref<Object> made = TypeUtilities::GetTypeAliasInstance(alias);
    if (!made) throw SerializationError("There is no class behind {}.", alias);
    if (!fits(*made)) throw SerializationError("Expected {} here, found {}.", wanted, alias);
    // An unchecked cast: it rests on `fits` accepting only classes derived from
    // IBinarySerializable.
    Ref<IBinarySerializable> object(static_cast<IBinarySerializable*>(made.Get()));
    reader.Load(*object);
    return object;
}
