/*
 * Keeps the registry of classes that content knows, and moves field values between JSON and raw
 * memory. `AddClass` fills two maps, by type and by name, which `FindClass` looks into.
 * `ReadFields` and `WriteFields` know nothing of the types: they add a field's offset to the start
 * of the object and leave the value to its `FieldType`.
 */
#include "engine/content/class_info.h"

#include <typeindex>
#include <unordered_map>

#include <fmt/ranges.h>

namespace {
struct Classes {
    std::unordered_map<std::type_index, ClassInfo> byType;
    std::unordered_map<std::string_view, const ClassInfo*> byName;
};
Classes& All() {
    // Built at the first call, so classes may register from static initialisers in whatever order
    // those run.
    static Classes classes;
    return classes;
}
}  // namespace

void AddClass(ClassInfo info) {
    std::type_index type = *info.type;
    auto [added, isNew] = All().byType.try_emplace(type, std::move(info));
    // The same type may be added again; the first one stays.
    if (!isNew) return;
    // The name map points into the type map, whose elements keep their address when it grows.
    auto [named, nameIsNew] = All().byName.try_emplace(added->second.name, &added->second);
    if (!nameIsNew)
        throw Error("Two classes are called {}. Content tells them by name alone: rename one.", added->second.name);
}

const ClassInfo* FindClass(std::string_view name) {
    auto found = All().byName.find(name);
    return found == All().byName.end() ? nullptr : found->second;
}

const ClassInfo* FindClass(const std::type_info& type) {
    auto found = All().byType.find(type);
    return found == All().byType.end() ? nullptr : &found->second;
}

const FieldInfo* ClassInfo::Field(std::string_view field) const {
    for (const FieldInfo& one : fields)
        if (one.name == field) return &one;
    return nullptr;
}

const CallInfo* ClassInfo::Call(std::string_view call) const {
    for (const CallInfo& one : calls)
        if (one.name == call) return &one;
    return nullptr;
}

ReadContext ReadContext::InList(const void* field) const {
    ReadContext inside = *this;
    // In a list within a list the outermost stays the owner, so replacing that one forgets
    // everything that waits below it.
    if (list) return inside;
    inside.list = field;
    if (whenBuilt) std::erase_if(*whenBuilt, [field](const Pending& one) { return one.list == field; });
    return inside;
}

void ReadFields(const Json& json, std::span<const FieldInfo> fields, void* base, std::string_view owner,
                ReadContext& context, const std::function<bool(std::string_view)>& skip) {
    json.Expect(JsonKind::Object);
    for (const JsonMember& member : json.members) {
        auto found = std::find_if(fields.begin(), fields.end(), [&](auto& field) { return field.name == member.key; });
        if (found != fields.end()) {
            found->type->Read(member.value, static_cast<char*>(base) + found->offset, context);
        } else if (!context.outside && !(skip && skip(member.key))) {
            std::vector<std::string_view> names;
            for (const FieldInfo& field : fields) names.push_back(field.name);
            member.value.Fail(fmt::format("{} has no field '{}', but: {}", owner, member.key, fmt::join(names, ", ")));
        }
    }
}

void WriteFields(std::span<const FieldInfo> fields, const void* base, std::string& json) {
    json += '{';
    for (const FieldInfo& field : fields) {
        WriteText(field.name, json);
        json += ':';
        field.type->Write(static_cast<const char*>(base) + field.offset, json);
        json += ',';
    }
    // Without fields the last character is still '{', and the result is '{}'.
    if (json.back() == ',') json.pop_back();
    json += '}';
}

void WriteText(std::string_view text, std::string& json) {
    json += '"';
    for (char c : text) {
        if (c == '"' || c == '\\') json += '\\';
        if (static_cast<unsigned char>(c) < 0x20) fmt::format_to(std::back_inserter(json), "\\u{:04x}", int(c));
        else json += c;
    }
    json += '"';
}
