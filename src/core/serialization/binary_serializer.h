#pragma once
#include <tuple>

#include "core/serialization/binary_serializable.h"
#include "engine/system/files.h"

// Whole blobs: a head with the context, then the objects one after another. A reader looks at nothing after the last
// object it asks for.
namespace BinarySerializerRuntime {
BinaryWriter BeginBlob(SerializationIntention intention);  // with the head, for the running version
BinaryReader OpenBlob(std::string_view bytes);             // behind the head, which is its context

template <class... Objects>
std::string GetBytes(const Objects&... objects) {
    BinaryWriter writer = BeginBlob(SerializationIntention::Clone);
    (WriteObject(writer, objects), ...);
    return std::move(writer.bytes);
}

// A `Ref`, or a tuple of them for several classes.
template <class T, class... More>
auto LoadFromBytes(std::string_view bytes) {
    BinaryReader reader = OpenBlob(bytes);
    if constexpr (sizeof...(More) == 0) return reader.Read<Ref<T>>();
    else return std::tuple<Ref<T>, Ref<More>...>{reader.Read<Ref<T>>(), reader.Read<Ref<More>>()...};
}

void SaveToFile(const std::filesystem::path& path, const IBinarySerializable& object);
template <class T, class... More>
auto LoadFromFile(const std::filesystem::path& path) {
    return LoadFromBytes<T, More...>(ReadFile(path));
}

// A copy of everything that the object saves.
template <class T>
Ref<T> CreateBinaryClone(const T& object) {
    BinaryWriter writer = BeginBlob(SerializationIntention::Clone);
    WriteObject(writer, object);
    return OpenBlob(writer.bytes).template Read<Ref<T>>();
}
}  // namespace BinarySerializerRuntime
