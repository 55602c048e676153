#pragma once
#include <filesystem>

#include "core/core.h"
#include "core/ecs/dimension.h"
#include "core/shell.h"
#include "stage/engine_test.h"

// "14 00" for the bytes 0x14 and 0x00, and back.
std::string Hex(std::string_view bytes);
std::string Bytes(std::string_view hex);

// What the object or record writes behind its own alias.
template <class T>
std::string Saved(const T& object) {
    BinaryWriter writer;
    object.SaveBinary(writer);
    return Hex(writer.bytes);
}

// A new object that has read these bytes.
template <class T>
Ref<T> Loaded(std::string_view hex) {
    Ref<T> object = Make<T>();
    std::string bytes = Bytes(hex);
    BinaryReader reader(bytes);
    object->LoadBinary(reader);
    return object;
}

// All classes of core, content of its own, and a shell with one dimension, `General`.
class CoreTest : public EngineTest {
protected:
    CoreTest();
    ~CoreTest() override;
    void Author(const std::string& name, const std::string& json);
    void ForgetContent();

    Ref<Dimension> general = Make<Dimension>(DimensionName::General);

private:
    std::filesystem::path content;
};
