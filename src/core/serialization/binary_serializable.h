#pragma once
#include "core/serialization/encoding.h"
#include "engine/base/type_name.h"

// An object that writes its own fields, and reads them in the same order: by SAVED, or by hand.
// `LoadBinary` sets every field: what the constructor put there must not show in a loaded object.
class IBinarySerializable : public Object {
public:
    virtual ::TypeAlias TypeAlias() const = 0;
    virtual void SaveBinary(BinaryWriter& writer) const = 0;
    virtual void LoadBinary(BinaryReader& reader) = 0;
};

// Refuses an object of a class that is not registered: it could not be read back.
void WriteObject(BinaryWriter& writer, const IBinarySerializable& object);

// `fits` is asked before the new object reads anything; `wanted` is what the message calls for.
Ref<IBinarySerializable> ReadObject(BinaryReader& reader, std::string_view wanted, bool (*fits)(const Object&));

template <class T>
    requires std::derived_from<T, IBinarySerializable>
struct Encoding<Ref<T>> {
    static void Write(BinaryWriter& writer, const Ref<T>& object) { WriteObject(writer, *object); }
    static void Read(BinaryReader& reader, Ref<T>& object) {
        auto fits = [](const Object& made) { return dynamic_cast<const T*>(&made) != nullptr; };
        constexpr std::string_view wanted = TypeName<T>();
        object = Ref<T>(static_cast<T*>(ReadObject(reader, wanted, fits).Get()));
    }
};
