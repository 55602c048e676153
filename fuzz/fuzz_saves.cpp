#include "core/core.h"
#include "core/serialization/binary_serializable.h"
#include "core/serialization/type_utilities.h"

// Reads damaged bytes as one class after another. What can be read at all must be written and read back the same.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const std::vector<TypeAlias> aliases = [] {
        Core::RegisterTypes();
        std::vector<TypeAlias> all;
        for (const auto& [alias, known] : TypeUtilities::Classes()) all.push_back(alias);
        std::sort(all.begin(), all.end());
        return all;
    }();
    if (!size) return 0;

    BinaryWriter damaged;
    damaged.Write(aliases[data[0] % aliases.size()]);
    damaged.WriteBytes(data + 1, size - 1);
    try {
        auto object = BinaryReader(damaged.bytes).Read<Ref<IBinarySerializable>>();
        BinaryWriter once, twice;
        once.Write(object);
        twice.Write(BinaryReader(once.bytes).Read<Ref<IBinarySerializable>>());
        if (once.bytes != twice.bytes) __builtin_trap();
    } catch (const Error&) {
    }
    return 0;
}
