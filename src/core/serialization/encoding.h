#pragma once
#include <cstring>
#include <optional>
#include <tuple>

#include "core/serialization/binary.h"
#include "engine/base/date.h"
#include "engine/base/object.h"

// Inside a class or record: names the saved fields once, for writing and for reading.
//   SAVED(name, ByteLength(cards), IfExists(timer), Since(20000, gemsEarned));
#define SAVED(...)                                                             \
    void SaveBinary(BinaryWriter& writer) const { writer.Write(__VA_ARGS__); } \
    void LoadBinary(BinaryReader& reader) { reader.Read(__VA_ARGS__); }

// The save format: fields one after another, little-endian, without names or lengths.
//
//   bool, number, enum       in its own width
//   date, time span          int64, in 100 ns; dates count from the year 1
//   text                     its length in groups of 7 bits, then UTF-8
//   record                   an object without a base class: uint16 alias, then its own fields
//   Ref<T>                   any object: the same
//   std::optional<T>         bool, then T when there is one
//   std::vector<T>           int32 count, then each; texts in lists are optional
//   std::map<K, T>           int32 count, then each key and value; objects in maps are optional
//
// and where a field wants it otherwise:
//
//   IfExists(field)          bool, then the field unless it is an empty `Ref`
//   ByteLength(list)         a count of one byte
//   TwoDigits(floats)        the same, and 0 to 255.99 in two bytes each
//   Since(20000, a, b)       fields that older versions do not have: they read as zero

template <class T>
struct IfExists {
    explicit IfExists(T& field) : field(field) {}
    T& field;
};
template <class T>
struct ByteLength {
    explicit ByteLength(T& list) : list(list) {}
    T& list;
};
template <class T>
struct TwoDigits {
    explicit TwoDigits(T& list) : list(list) {}
    T& list;
};
template <class... T>
struct Since {
    explicit Since(int version, T&... fields) : version(version), fields(fields...) {}
    int version;
    std::tuple<T&...> fields;
};

static_assert(std::endian::native == std::endian::little, "saves hold numbers as this machine does");

template <class T>
    requires std::is_arithmetic_v<T> || std::is_enum_v<T>
struct Encoding<T> {
    static void Write(BinaryWriter& writer, T value) { writer.WriteBytes(&value, sizeof value); }
    static void Read(BinaryReader& reader, T& value) {
        std::memcpy(&value, reader.ReadBytes(sizeof value).data(), sizeof value);
    }
};

template <>
struct Encoding<bool> {
    static void Write(BinaryWriter& writer, bool value) { writer.Write(uint8_t(value)); }
    static void Read(BinaryReader& reader, bool& value) { value = reader.Read<uint8_t>() != 0; }
};

template <>
struct Encoding<std::string> {
    static void Write(BinaryWriter& writer, const std::string& text);
    static void Read(BinaryReader& reader, std::string& text);
};

template <>
struct Encoding<TimeSpan> {
    static void Write(BinaryWriter& writer, TimeSpan span) { writer.Write(span.count()); }
    static void Read(BinaryReader& reader, TimeSpan& span) { span = TimeSpan(reader.Read<int64_t>()); }
};

template <>
struct Encoding<DateTime> {
    static void Write(BinaryWriter& writer, DateTime date) { writer.Write(date.time_since_epoch()); }
    static void Read(BinaryReader& reader, DateTime& date);
};

// A record is an object without a base class: it is written by value, and only its own alias is accepted.
template <class T>
concept Record = HasTypeAlias<T> && !std::derived_from<T, Object>;
template <Record T>
struct Encoding<T> {
    static void Write(BinaryWriter& writer, const T& record) {
        writer.Write(T::ClassAlias);
        record.SaveBinary(writer);
    }
    static void Read(BinaryReader& reader, T& record) {
        if (TypeAlias found = reader.Read<TypeAlias>(); found != T::ClassAlias)
            throw SerializationError("Expected {} here, found {}.", T::ClassAlias, found);
        reader.Load(record);
    }
};

template <class T>
struct Encoding<std::optional<T>> {
    static void Write(BinaryWriter& writer, const std::optional<T>& field) {
        writer.Write(field.has_value());
        if (field) writer.Write(*field);
    }
    static void Read(BinaryReader& reader, std::optional<T>& field) {
        field.reset();
        if (reader.Read<bool>()) reader.Read(field.emplace());
    }
};

template <class T>
struct Encoding<IfExists<T>> {
    static void Write(BinaryWriter& writer, IfExists<T> optional) {
        bool exists = true;
        if constexpr (requires { optional.field == nullptr; }) exists = bool(optional.field);
        writer.Write(exists);
        if (exists) writer.Write(optional.field);
    }
    static void Read(BinaryReader& reader, IfExists<T> optional) {
        optional.field = {};
        if (reader.Read<bool>()) reader.Read(optional.field);
    }
};

void WriteTwoDigits(BinaryWriter& writer, const std::vector<float>& list);
void ReadTwoDigits(BinaryReader& reader, std::vector<float>& list, int count);

// What a list holds after its count.
template <class T>
struct Items {
    static void Write(BinaryWriter& writer, const std::vector<T>& list) {
        if constexpr (std::is_same_v<T, float>)
            if (!list.empty()) writer.Write(false);  // not two digits
        for (const T& item : list) {
            if constexpr (std::is_same_v<T, std::string>) writer.Write(IfExists(item));
            else writer.Write(item);
        }
    }
    static void Read(BinaryReader& reader, std::vector<T>& list, int count) {
        list.clear();
        if constexpr (std::is_same_v<T, float>)
            if (count && reader.Read<bool>()) return ReadTwoDigits(reader, list, count);
        while (count-- > 0) {
            T& item = list.emplace_back();
            if constexpr (std::is_same_v<T, std::string>) reader.Read(IfExists(item));
            else reader.Read(item);
        }
    }
};

template <class T>
struct Encoding<std::vector<T>> {
    static void Write(BinaryWriter& writer, const std::vector<T>& list) {
        writer.Write(int32_t(list.size()));
        Items<T>::Write(writer, list);
    }
    static void Read(BinaryReader& reader, std::vector<T>& list) { Items<T>::Read(reader, list, reader.ReadCount()); }
};

template <class List>
struct Encoding<ByteLength<List>> {
    using ItemsOf = Items<typename List::value_type>;
    static void Write(BinaryWriter& writer, ByteLength<List> field) {
        writer.WriteByte(field.list.size());
        ItemsOf::Write(writer, field.list);
    }
    static void Read(BinaryReader& reader, ByteLength<List> field) {
        ItemsOf::Read(reader, field.list, reader.Read<uint8_t>());
    }
};

template <class List>
struct Encoding<TwoDigits<List>> {
    static void Write(BinaryWriter& writer, TwoDigits<List> field) {
        writer.WriteByte(field.list.size());
        WriteTwoDigits(writer, field.list);
    }
    static void Read(BinaryReader& reader, TwoDigits<List> field) { reader.Read(ByteLength(field.list)); }
};

template <class Key, class T>
struct Encoding<std::map<Key, T>> {
    static constexpr bool optional = HasTypeAlias<T> || requires(T value) { value == nullptr; };
    static void Write(BinaryWriter& writer, const std::map<Key, T>& map) {
        writer.Write(int32_t(map.size()));
        for (const auto& [key, value] : map) {
            writer.Write(key);
            if constexpr (optional) writer.Write(IfExists(value));
            else writer.Write(value);
        }
    }
    static void Read(BinaryReader& reader, std::map<Key, T>& map) {
        map.clear();
        for (int count = reader.ReadCount(); count > 0; count--) {
            auto [at, isNew] = map.try_emplace(reader.Read<Key>());
            if (!isNew) throw SerializationError("A key stands twice in one map.");
            if constexpr (optional) reader.Read(IfExists(at->second));
            else reader.Read(at->second);
        }
    }
};

template <class... T>
struct Encoding<Since<T...>> {
    static void Write(BinaryWriter& writer, const Since<T...>& since) {
        writer.ExpectReadable(since.version);
        std::apply([&](const T&... fields) { writer.Write(fields...); }, since.fields);
    }
    static void Read(BinaryReader& reader, const Since<T...>& since) {
        std::apply(
            [&](T&... fields) {
                if (reader.context.version >= since.version) reader.Read(fields...);
                else ((fields = T{}), ...);
            },
            since.fields);
    }
};
