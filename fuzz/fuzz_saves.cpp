#include "core/library/entity.h"
#include "core/serialization/binary_serializable.h"
#include "start/all_types.h"

// tools/build test fuzz_saves
// build/test/fuzz_saves -max_total_time=50 -malloc_limit_mb=16

static const SerializationContext Today{.version = INT32_MAX};

// What can be read at all, as an old game's or as today's, must be written and read back the same.
template <class T>
void ReadDamaged(std::string_view bytes, const SerializationContext& written) {
    try {
        Ref<T> object = BinaryReader(bytes, written).Read<Ref<T>>();
        BinaryWriter once, twice;
        once.Write(object);
        twice.Write(BinaryReader(once.bytes, Today).Read<Ref<T>>());
        if (once.bytes != twice.bytes) __builtin_trap();
    } catch (const Error&) {
    }
}

// Reads damaged bytes as each class that saves know.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const std::vector<TypeAlias> aliases = [] {
        RegisterAllTypes();
        std::vector<TypeAlias> all;
        for (const auto& [alias, known] : TypeUtilities::Classes()) all.push_back(alias);
        std::sort(all.begin(), all.end());
        return all;
    }();
    if (!size) return 0;

    BinaryWriter damaged;
    if (size_t which = data[0] % (aliases.size() + 1); which < aliases.size()) damaged.Write(aliases[which]);
    else damaged.Write(Utilities::ClassID::Entity);
    damaged.WriteBytes(data + 1, size - 1);
    for (const SerializationContext& written : {SerializationContext(), Today}) {
        ReadDamaged<IBinarySerializable>(damaged.bytes, written);
        ReadDamaged<Utilities::Entity>(damaged.bytes, written);
    }
    return 0;
}
