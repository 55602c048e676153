#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/serialization/type_alias.h"
#include "engine/base/error.h"

// Why a blob is written.
ENUM(SerializationIntention, Default, Clone, File, Custom, Prefs, TextAsset);

// The head of every blob, at hand wherever an object is written or read.
struct SerializationContext {
    SerializationIntention serializationIntention{};
    int32_t version = 0;  // of the program that wrote it: major * 10000 + minor * 100 + build
    // Not saved: with `Custom`, which entities a dimension writes, see EntityManager.
    std::map<std::string_view, std::vector<TypeAlias>> additionalContext{};
};

// A file that can't be read, or an object that can't be written.
class SerializationError : public Error {
    using Error::Error;
};

// How a T looks in a file: `Write(BinaryWriter&, const T&)` and `Read(BinaryReader&, T&)`, see encoding.h.
template <class T>
struct Encoding;

class BinaryWriter {
public:
    explicit BinaryWriter(SerializationContext context = {}) : context(std::move(context)) {}
    template <class... Fields>
    void Write(const Fields&... fields) {
        (Encoding<Fields>::Write(*this, fields), ...);
    }
    void WriteBytes(const void* data, size_t size) { bytes.append(static_cast<const char*>(data), size); }
    void WriteByte(int64_t value);             // refuses what does not fit
    void ExpectReadable(int32_t since) const;  // refuses what the running release would not look for

    const SerializationContext context;
    std::string bytes;
};

// Throws `SerializationError` for whatever can't be what a writer wrote.
class BinaryReader {
public:
    explicit BinaryReader(std::string_view bytes, SerializationContext context = {})
        : context(std::move(context)), rest(bytes) {}
    template <class... Fields>
    void Read(Fields&&... fields) {
        (Encoding<std::remove_cvref_t<Fields>>::Read(*this, fields), ...);
    }
    template <class T>
    T Read() {
        T value{};
        Read(value);
        return value;
    }
    std::string_view ReadBytes(size_t size) {
        if (size > rest.size()) FailEnd(size);
        std::string_view bytes = rest.substr(0, size);
        rest.remove_prefix(size);
        return bytes;
    }
    // Objects may hold objects of their own kind: a damaged file must not lead deeper and deeper.
    template <class T>
    void Load(T& object) {
        if (++depth > 64) throw SerializationError("Objects lie too deep inside each other.");
        object.LoadBinary(*this);
        depth--;
    }
    // The number of things that follow, of a byte at least each: a damaged file can't ask for more than it holds.
    int32_t ReadCount();
    size_t Left() const { return rest.size(); }

    SerializationContext context;

private:
    [[noreturn]] void FailEnd(size_t wanted) const;
    std::string_view rest;
    int depth = 0;
};
