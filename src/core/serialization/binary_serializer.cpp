/*
 * Frames saves with a head of alias, intention and version, which OpenBlob reads back in the order
 * BeginBlob wrote them. The version lands in the reader's context, where Since fields consult it.
 */
#include "core/serialization/binary_serializer.h"

#include "core/shell.h"

BinaryWriter BinarySerializerRuntime::BeginBlob(SerializationIntention intention) {
    BinaryWriter writer({intention, Shell::Version()});
    writer.Write(TypeAlias::SerializationContext, writer.context.serializationIntention, writer.context.version);
    return writer;
}

void BinarySerializerRuntime::SaveToFile(const std::filesystem::path& path, const IBinarySerializable& object) {
    BinaryWriter writer = BeginBlob(SerializationIntention::File);
    WriteObject(writer, object);
    // The file is touched only once the whole object is in memory, so an object that WriteObject
    // refuses leaves it as it was.
    WriteFile(path, writer.bytes);
}

BinaryReader BinarySerializerRuntime::OpenBlob(std::string_view bytes) {
    BinaryReader reader(bytes);
    if (reader.Read<TypeAlias>() != TypeAlias::SerializationContext)
        throw SerializationError("This is no save: it does not begin with a {}.", TypeAlias::SerializationContext);
    reader.Read(reader.context.serializationIntention, reader.context.version);
    return reader;
}
