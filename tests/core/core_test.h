#pragma once
#include "core/core.h"
#include "core/ecs/dimension.h"
#include "core/shell.h"
#include "engine/content/content.h"
#include "stage/engine_test.h"

// "14 00" for the bytes 0x14 and 0x00.
std::string Hex(std::string_view bytes);
std::string Bytes(std::string_view hex);

// What the object or record writes after its own alias.
template <class T>
std::string Saved(const T& object) {
    BinaryWriter writer;
    object.SaveBinary(writer);
    return Hex(writer.bytes);
}

// All classes of core, and a shell with one dimension, `General`.
class CoreTest : public EngineTest {
protected:
    CoreTest();
    ~CoreTest() override;

    Ref<Dimension> general = Make<Dimension>(DimensionName::General);
};
