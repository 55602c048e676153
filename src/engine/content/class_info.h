#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/object.h"
#include "engine/content/json.h"

class SceneObject;

// Where a value is being read: what paths start from, and what must wait until the whole tree stands.
struct ReadContext {
    struct Pending {
        const void* list;
        std::function<void()> set;
    };
    // For what a list holds. Lists are replaced whole, so what an earlier one left to be set is forgotten.
    ReadContext InList(const void* field) const;

    SceneObject* at = nullptr;
    std::vector<Pending>* whenBuilt = nullptr;
    const void* list = nullptr;  // the outermost one that is being read
    bool outside = false;        // data of others: unknown fields are skipped instead of refused
};

// What the engine must know of the C++ type of a field. One for each type, made by `TypeOf` in register.h.
struct FieldType {
    virtual ~FieldType() = default;
    virtual void Read(const Json& json, void* field, ReadContext& context) const = 0;
    virtual void Copy(const void* from, void* to) const = 0;
    virtual void Write(const void* field, std::string& json) const = 0;
};

struct FieldInfo {
    std::string_view name;
    size_t offset;  // from the `Object` inside, or from the start of a plain struct
    const FieldType* type;
};

ENUM(CallKind, Nothing, Bool, Number, Text);
struct CallInfo {
    std::string_view name;
    CallKind takes;
    std::function<void(Object&, std::string_view with)> call;
};

// What content and copies know of a class that derives from `Object`.
struct ClassInfo {
    std::string_view name;
    const std::type_info* type = nullptr;
    Ref<Object> (*create)() = nullptr;  // null for a class that content can't make
    bool isBehaviour = false;
    std::vector<FieldInfo> fields;
    void (*onRead)(const Object&) = nullptr;  // see `Checked`
    std::vector<CallInfo> calls;

    const FieldInfo* Field(std::string_view field) const;
    const CallInfo* Call(std::string_view call) const;
};

const ClassInfo* FindClass(std::string_view name);  // null when nobody registered it
const ClassInfo* FindClass(const std::type_info& type);
void AddClass(ClassInfo info);

// A struct or class may have an `OnRead() const`, which throws an Error for values that can't be meant; it gets their
// place.
template <class F>
void Checked(const Json& json, F onRead) {
    try {
        onRead();
    } catch (const Error& error) {
        json.Fail(error.what());
    }
}

// Reads the members of `json` into the fields of an object or struct that starts at `base`.
// `skip` tells the keys that are not fields.
void ReadFields(const Json& json, std::span<const FieldInfo> fields, void* base, std::string_view owner,
                ReadContext& context, const std::function<bool(std::string_view key)>& skip = {});
void WriteFields(std::span<const FieldInfo> fields, const void* base, std::string& json);
void WriteText(std::string_view text, std::string& json);
