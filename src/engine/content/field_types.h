/*
 * Maps each C++ type that a field may have to one FieldType object that can read, copy and write
 * it through untyped pointers. TypeOf<T>() asks Chooser<T>, whose specializations cover the known
 * types and wrappers, while the general version handles enumerations, numbers and structs with
 * their own fields. Containers and structs call TypeOf again for what is inside them, so nested
 * types work without further code. References between objects cannot be filled in while reading;
 * they are queued in the ReadContext and set later, at the address of the field.
 */
#pragma once
// The types that fields may have: how each is read from content, copied and written. Heavy: comes with register.h.
#include <map>
#include <optional>

#include "engine/base/fields.h"
#include "engine/base/name_hash.h"
#include "engine/base/type_name.h"
#include "engine/content/asset_name.h"
#include "engine/content/class_info.h"
#include "engine/content/content.h"
#include "engine/content/content_store.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/wired_event.h"

// Declared ahead of its definition because the templates below call it for their elements. The
// reference is to a function's static object, so a pointer to it may be kept, as FieldCollector
// does.
template <class T>
const FieldType& TypeOf();

namespace detail {

struct FieldCollector {
    const void* base;
    std::vector<FieldInfo>& fields;
    template <class T>
    void operator()(std::string_view name, T& field) {
        // The offset is the distance of the field from `base`, so `base` must be the start of the
        // very object that is visited. For a struct of two floats the offsets are 0 and 4.
        fields.push_back(
            {name, size_t(reinterpret_cast<const char*>(&field) - static_cast<const char*>(base)), &TypeOf<T>()});
    }
};

template <class T>
concept HasFields = requires(T& value, FieldCollector& collector) { value.VisitFields(collector); };

// For types whose own assignment is a right copy. Types that may hold a Weak or a WiredEvent
// inside derive from FieldType directly, since their copies must be led to the twins.
template <class T>
struct PlainType : FieldType {
    void Copy(const void* from, void* to) const override { *static_cast<T*>(to) = *static_cast<const T*>(from); }
};

template <class T>
struct NumberType final : PlainType<T> {
    void Read(const Json& json, void* field, ReadContext&) const override {
        json.Expect(JsonKind::Number);
        if (std::is_integral_v<T> && json.number != std::floor(json.number)) json.Fail("expected a whole number");
        // Compares as double before the cast, because casting a number out of range is undefined.
        // An unsigned byte takes 255 but refuses 256, -1 and 2.5. `lowest` is needed since `min`
        // of a floating-point type is its smallest positive value.
        if (json.number < double(std::numeric_limits<T>::lowest()) ||
            json.number > double(std::numeric_limits<T>::max()))
            json.Fail(fmt::format("{} does not fit here", json.number));
        *static_cast<T*>(field) = T(json.number);
    }
    void Write(const void* field, std::string& json) const override {
        fmt::format_to(std::back_inserter(json), "{}", *static_cast<const T*>(field));
    }
};

struct BoolType final : PlainType<bool> {
    void Read(const Json& json, void* field, ReadContext&) const override;
    void Write(const void* field, std::string& json) const override;
};

struct TextType final : PlainType<std::string> {
    void Read(const Json& json, void* field, ReadContext&) const override;
    void Write(const void* field, std::string& json) const override;
};

struct NameIdType : PlainType<NameId> {
    void Read(const Json& json, void* field, ReadContext&) const override;
    void Write(const void* field, std::string& json) const override;
};

// Lists of numbers; a colour may be "#RRGGBB" or "#RRGGBBAA" as well.
struct VectorType final : FieldType {
    // The field must be `size` floats lying side by side, for Read, Copy and Write walk it as an
    // array.
    explicit VectorType(int size) : size(size) {}
    void Read(const Json& json, void* field, ReadContext&) const override;
    void Copy(const void* from, void* to) const override { std::copy_n((const float*)from, size, (float*)to); }
    void Write(const void* field, std::string& json) const override;
    int size;
};

struct TurnType final : PlainType<quat> {  // degrees about x, y, z
    void Read(const Json& json, void* field, ReadContext&) const override;
    void Write(const void* field, std::string& json) const override;
};

struct EnumType : FieldType {
    EnumType(std::span<const EnumMember> members, int bytes, bool flags)
        : members(members), bytes(bytes), flags(flags) {}
    void Read(const Json& json, void* field, ReadContext&) const override;
    void Copy(const void* from, void* to) const override { std::copy_n((const char*)from, bytes, (char*)to); }
    void Write(const void* field, std::string& json) const override;
    int64_t Member(const Json& json) const;
    std::span<const EnumMember> members;
    // The size of the enumeration itself; at most 8, since the values pass through an int64_t.
    int bytes;
    bool flags;
};

template <class T>
concept HasOnRead = requires(const T& read) { read.OnRead(); };

template <class T>
struct StructType final : FieldType {
    // Visits a sample once to learn names, offsets and types; the offsets then hold for every T.
    // This runs inside the first TypeOf<T>(), so the field types must not ask for TypeOf<T>()
    // while they are constructed. ListType asks only when it is used, which lets a struct contain
    // a list of itself.
    StructType() {
        T sample{};
        FieldCollector collector{&sample, fields};
        sample.VisitFields(collector);
    }
    void Read(const Json& json, void* field, ReadContext& context) const override {
        ReadFields(json, fields, field, TypeName<T>(), context);
        // Runs after the fields are in place, so OnRead can check them against each other.
        if constexpr (HasOnRead<T>) Checked(json, [field] { static_cast<const T*>(field)->OnRead(); });
    }
    // Goes field by field instead of assigning the struct, so that each field's own Copy is used.
    // Members that VisitFields does not name are left alone in the target.
    void Copy(const void* from, void* to) const override {
        for (const FieldInfo& one : fields)
            one.type->Copy(static_cast<const char*>(from) + one.offset, static_cast<char*>(to) + one.offset);
    }
    void Write(const void* field, std::string& json) const override { WriteFields(fields, field, json); }
    std::vector<FieldInfo> fields;
};

template <class T>
struct OptionalType final : FieldType {
    void Read(const Json& json, void* field, ReadContext& context) const override {
        auto& optional = *static_cast<std::optional<T>*>(field);
        if (json.kind == JsonKind::Null) return optional.reset();
        // A value that is already there is kept and read over; only an empty optional starts from
        // a default one.
        if (!optional) optional.emplace();
        TypeOf<T>().Read(json, &*optional, context);
    }
    void Copy(const void* from, void* to) const override {
        auto& source = *static_cast<const std::optional<T>*>(from);
        auto& target = *static_cast<std::optional<T>*>(to);
        if (!source) return target.reset();
        // emplace drops the old value first, so nothing of it can remain in fields that Copy
        // leaves alone.
        TypeOf<T>().Copy(&*source, &target.emplace());
    }
    void Write(const void* field, std::string& json) const override {
        auto& optional = *static_cast<const std::optional<T>*>(field);
        if (optional) TypeOf<T>().Write(&*optional, json);
        else json += "null";
    }
};

template <class T>
struct ListType final : FieldType {  // replaced whole
    void Read(const Json& json, void* field, ReadContext& context) const override {
        json.Expect(JsonKind::List);
        auto& list = *static_cast<std::vector<T>*>(field);
        // References queued by the elements carry this list in their entry, through the context
        // they are given.
        ReadContext inside = context.InList(field);
        list = std::vector<T>(json.items.size());  // first: a reference inside is filled in later, at its address
        for (size_t i = 0; i < list.size(); i++) TypeOf<T>().Read(json.items[i], &list[i], inside);
    }
    void Copy(const void* from, void* to) const override {
        auto& source = *static_cast<const std::vector<T>*>(from);
        auto& target = *static_cast<std::vector<T>*>(to);
        target.clear();
        // After the clear, all elements are new default ones, so each Copy starts from a fresh
        // target.
        target.resize(source.size());
        for (size_t i = 0; i < source.size(); i++) TypeOf<T>().Copy(&source[i], &target[i]);
    }
    void Write(const void* field, std::string& json) const override {
        json += '[';
        for (const T& item : *static_cast<const std::vector<T>*>(field)) {
            TypeOf<T>().Write(&item, json);
            json += ',';
        }
        // Every item leaves a comma behind, and the last one is taken off here: "[1,2," becomes
        // "[1,2" before the bracket. For an empty list the last character is '[' and stays.
        if (json.back() == ',') json.pop_back();
        json += ']';
    }
};

template <class K, class T>
struct MapType final : FieldType {  // merged key by key; those of an enumeration are the names of its members
    using Map = std::map<K, T>;
    void Read(const Json& json, void* field, ReadContext& context) const override {
        json.Expect(JsonKind::Object);
        // operator[] makes a missing entry and finds an existing one, so reading b and c over a
        // and b leaves a as it was, reads over b and adds c. Map nodes do not move, so references
        // queued for a value keep a valid address while later keys are added.
        for (const JsonMember& member : json.members)
            TypeOf<T>().Read(member.value, &(*static_cast<Map*>(field))[KeyOf(member)], context);
    }
    void Copy(const void* from, void* to) const override {
        auto& target = *static_cast<Map*>(to);
        // Unlike Read, a copy replaces the whole map.
        target.clear();
        for (const auto& [key, value] : *static_cast<const Map*>(from)) TypeOf<T>().Copy(&value, &target[key]);
    }
    void Write(const void* field, std::string& json) const override {
        json += '{';
        for (const auto& [key, value] : *static_cast<const Map*>(field)) {
            WriteText(fmt::format("{}", key), json);
            json += ':';
            TypeOf<T>().Write(&value, json);
            json += ',';
        }
        if (json.back() == ',') json.pop_back();
        json += '}';
    }

private:
    // An enumeration key must be the name of a member, and the error points at the value beside
    // it. Other key types must be constructible from the text.
    static K KeyOf(const JsonMember& member) {
        if constexpr (NamedEnum<K>) {
            std::optional<K> key = FromName<K>(member.key);
            if (!key) member.value.Fail(fmt::format("there is no {} '{}'", TypeName<K>(), member.key));
            return *key;
        } else {
            return K(member.key);
        }
    }
};

template <class A, class B>
struct PairType final : FieldType {
    using Pair = std::pair<A, B>;
    void Read(const Json& json, void* field, ReadContext& context) const override {
        json.Expect(JsonKind::List);
        // Checked before the items are indexed; a shorter list has no second one.
        if (json.items.size() != 2) json.Fail("expected a list of two");
        TypeOf<A>().Read(json.items[0], &static_cast<Pair*>(field)->first, context);
        TypeOf<B>().Read(json.items[1], &static_cast<Pair*>(field)->second, context);
    }
    void Copy(const void* from, void* to) const override {
        TypeOf<A>().Copy(&static_cast<const Pair*>(from)->first, &static_cast<Pair*>(to)->first);
        TypeOf<B>().Copy(&static_cast<const Pair*>(from)->second, &static_cast<Pair*>(to)->second);
    }
    void Write(const void* field, std::string& json) const override {
        json += '[';
        TypeOf<A>().Write(&static_cast<const Pair*>(field)->first, json);
        json += ',';
        TypeOf<B>().Write(&static_cast<const Pair*>(field)->second, json);
        json += ']';
    }
};

[[noreturn]] void FailUnknown(const Json& json, std::string_view what);  // tells the nearest name that there is
// Fails unless the text is the name of an asset that fits, though it may come later; an empty one names none.
void ExpectAsset(const Json& json, std::string_view wanted, bool (*fits)(const Object&));
template <class T>
void ExpectAsset(const Json& json) {
    // Wraps the cast to T in a plain function pointer, so the checking itself need not be a
    // template. A class derived from T fits too.
    ExpectAsset(json, TypeName<T>(), [](const Object& one) { return dynamic_cast<const T*>(&one) != nullptr; });
}

// The name of an asset, or a part written in place with "is".
Ref<Object> ReadPart(const Json& json, const std::type_info& wanted, ReadContext& context);
void WritePart(const Object* part, std::string& json);
[[noreturn]] void FailClass(const Json& json, const std::type_info& wanted);

template <class T>
struct RefType final : PlainType<Ref<T>> {
    void Read(const Json& json, void* field, ReadContext& context) const override {
        Ref<T>& ref = *static_cast<Ref<T>*>(field);
        if (json.kind == JsonKind::Null) {
            ref = nullptr;
            return;
        }
        // The part comes back as a plain Object and is cast only now, because a named asset may be
        // of any class.
        Ref<Object> part = ReadPart(json, typeid(T), context);
        ref = As<T>(part);
        if constexpr (requires { T::Of(part); })
            if (!ref) ref = T::Of(part);  // an asset of another class may stand for one
        if (!ref) FailClass(json, typeid(T));
    }
    void Write(const void* field, std::string& json) const override {
        // ObjectBehind leads from T to the Object, whose actual class WritePart looks up.
        WritePart(detail::ObjectBehind(static_cast<const Ref<T>*>(field)->Get()), json);
    }
};

// A path to an object or behaviour of the same template.
SceneObject& ObjectAt(const Json& json, SceneObject& from);
Object* TwinOf(const Object* original);  // its copy while a tree is copied, else itself

template <class T>
struct WeakType final : FieldType {
    void Read(const Json& json, void* field, ReadContext& context) const override {
        json.Expect(JsonKind::Text);
        if (!context.at || !context.whenBuilt)
            json.Fail("a path needs an object to start from; only templates have them");
        // The object named by the path may not have been built yet, so only the path is
        // remembered. `field` is a bare address: whatever holds it must not move before the entry
        // runs. ListType therefore sizes its vector before it reads the elements.
        context.whenBuilt->push_back({context.list, [json, field, at = Ref(context.at)] {
                                          SceneObject& found = ObjectAt(json, *at);
                                          Weak<T>& weak = *static_cast<Weak<T>*>(field);
                                          // A path always leads to an object; for any other T the
                                          // behaviour or interface of that type is taken from it.
                                          if constexpr (std::is_same_v<T, SceneObject>) weak = found;
                                          else if (weak = found.Get<T>(); !weak)
                                              json.Fail(fmt::format("'{}' has no {}", json.text, TypeName<T>()));
                                      }});
    }
    void Copy(const void* from, void* to) const override {
        const Weak<T>& weak = *static_cast<const Weak<T>*>(from);
        // A plain assignment would leave the copy pointing into the original tree. TwinOf gives
        // the copied target, or the target itself when it is not part of the copying. The way back
        // to T needs dynamic_cast, as TwinOf returns an Object.
        if (T* original = weak.Get()) *static_cast<Weak<T>*>(to) = dynamic_cast<T*>(TwinOf(ObjectBehind(original)));
        else *static_cast<Weak<T>*>(to) = nullptr;
    }
    // The field holds a pointer and not the path it was read from, so there is no text to give
    // back.
    void Write(const void*, std::string& json) const override { json += "null"; }
};

template <class T>
struct TemplateOfType final : PlainType<TemplateOf<T>> {
    void Read(const Json& json, void* field, ReadContext&) const override {
        json.Expect(JsonKind::Text);
        Ref<Template> made = Content::Get<Template>(json.text);
        if (!made) FailUnknown(json, "template");
        TemplateOf<T>& target = *static_cast<TemplateOf<T>*>(field);
        target = TemplateOf<T>(made);
        // The template exists here but yields no T, which is a different mistake from an unknown
        // name and gets its own message.
        if (!target) json.Fail(fmt::format("the template '{}' has no {}", json.text, TypeName<T>()));
    }
    void Write(const void* field, std::string& json) const override {
        WriteText(static_cast<const TemplateOf<T>*>(field)->Name(), json);
    }
};

template <class T>
struct AddressType final : PlainType<Address<T>> {
    void Read(const Json& json, void* field, ReadContext&) const override {
        json.Expect(JsonKind::Text);
        ExpectAsset<T>(json);
        // Only the name is stored, after the check that it fits T; an empty one passes and stays
        // empty.
        static_cast<Address<T>*>(field)->name = json.text;
    }
    void Write(const void* field, std::string& json) const override {
        WriteText(static_cast<const Address<T>*>(field)->name, json);
    }
};

template <class T>
struct AssetNameType final : PlainType<AssetName<T>> {
    void Read(const Json& json, void* field, ReadContext&) const override {
        json.Expect(JsonKind::Text);
        ExpectAsset<T>(json);
        static_cast<AssetName<T>*>(field)->assign(json.text);
    }
    void Write(const void* field, std::string& json) const override {
        WriteText(*static_cast<const AssetName<T>*>(field), json);
    }
};

// For a struct that is written as its only member.
template <class T>
struct WrapperType final : FieldType {
    // Read, Copy and Write hand the address of the T straight to this type, which works because
    // the struct is nothing but that one member. Chooser asserts that the sizes agree.
    const FieldType& inner = TypeOf<typename T::AuthoredAs>();
    void Read(const Json& json, void* field, ReadContext& context) const override {
        inner.Read(json, field, context);
        Checked(json, [field] { static_cast<const T*>(field)->OnRead(); });
    }
    void Copy(const void* from, void* to) const override { inner.Copy(from, to); }
    void Write(const void* field, std::string& json) const override { inner.Write(field, json); }
};

struct WiredEventType final : FieldType {
    void Read(const Json& json, void* field, ReadContext& context) const override;
    void Copy(const void* from, void* to) const override;
    void Write(const void*, std::string& json) const override { json += "null"; }
};

// Covers what no specialization below names. The order of the branches matters: AuthoredAs is
// asked first, so a struct written as its only member is not treated as one with fields. Each
// branch keeps its type object as a local static, made at the first request and shared afterwards.
template <class T>
struct Chooser {
    static const FieldType& Get() {
        if constexpr (requires { typename T::AuthoredAs; }) {  // its only member
            static_assert(sizeof(T) == sizeof(typename T::AuthoredAs));
            if constexpr (HasOnRead<T>) {
                static const WrapperType<T> type;
                return type;
            } else {
                return TypeOf<typename T::AuthoredAs>();
            }
        } else if constexpr (NamedEnum<T>) {
            // T{} only selects the overload of MembersOf; its value is not a member to be read.
            static const EnumType type(MembersOf(T{}), sizeof(T), NamedFlags<T>);
            return type;
        } else if constexpr (std::is_arithmetic_v<T>) {
            static const NumberType<T> type;
            return type;
        } else {
            static_assert(HasFields<T>, "A field's type must be known to register.h or name its own FIELDS");
            static const StructType<T> type;
            return type;
        }
    }
};
// The second argument is a whole declaration, so that a type can bring its constructor arguments,
// as `VectorType type{3}` does. It must name the variable `type`, which the macro returns.
#define FIELD_TYPE(T, ...)              \
    template <>                         \
    struct Chooser<T> {                 \
        static const FieldType& Get() { \
            static const __VA_ARGS__;   \
            return type;                \
        }                               \
    };
// bool needs its own entry, for it is arithmetic too and would otherwise be read as a number.
FIELD_TYPE(bool, BoolType type)
FIELD_TYPE(std::string, TextType type)
FIELD_TYPE(NameId, NameIdType type)
FIELD_TYPE(vec2, VectorType type{2})
FIELD_TYPE(vec3, VectorType type{3})
FIELD_TYPE(vec4, VectorType type{4})
FIELD_TYPE(quat, TurnType type)
FIELD_TYPE(WiredEvent, WiredEventType type)
#undef FIELD_TYPE
#define FIELD_TYPE(Wrapper, Type)       \
    template <class T>                  \
    struct Chooser<Wrapper> {           \
        static const FieldType& Get() { \
            static const Type<T> type;  \
            return type;                \
        }                               \
    };
FIELD_TYPE(std::optional<T>, OptionalType)
FIELD_TYPE(std::vector<T>, ListType)
FIELD_TYPE(Ref<T>, RefType)
FIELD_TYPE(Weak<T>, WeakType)
FIELD_TYPE(TemplateOf<T>, TemplateOfType)
FIELD_TYPE(Address<T>, AddressType)
FIELD_TYPE(AssetName<T>, AssetNameType)
#undef FIELD_TYPE
template <class K, class T>
struct Chooser<std::map<K, T>> {
    static const FieldType& Get() {
        static const MapType<K, T> type;
        return type;
    }
};
// Written out by hand like the map: the comma between two type arguments would split the macro's
// argument, and the macro declares only one parameter.
template <class A, class B>
struct Chooser<std::pair<A, B>> {
    static const FieldType& Get() {
        static const PairType<A, B> type;
        return type;
    }
};

}  // namespace detail

template <class T>
const FieldType& TypeOf() {
    return detail::Chooser<T>::Get();
}
