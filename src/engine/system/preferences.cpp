#include "engine/system/preferences.h"

#include <cmath>
#include <map>
#include <variant>

#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/content/class_info.h"
#include "engine/content/json.h"
#include "engine/system/files.h"

namespace fs = std::filesystem;

namespace {

using Value = std::variant<double, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

Values Read(const fs::path& path) {
    Values values;
    if (!fs::exists(path)) return values;
    try {
        JsonFile file(path.string(), ReadFile(path));
        file.Root().Expect(JsonKind::Object);
        for (const JsonMember& member : file.Root().members) {
            const Json& json = member.value;
            if (json.kind == JsonKind::Number) values.emplace(member.key, json.number);
            if (json.kind == JsonKind::Text) values.emplace(member.key, std::string(json.text));
        }
    } catch (const Error& error) {
        // Damaged from outside. The next write must not destroy what a person could still rescue.
        fs::path aside = path.string() + ".broken";
        std::error_code failure;
        fs::rename(path, aside, failure);
        Log::Error("The preferences begin anew, the old ones are kept as {}: {}", aside.string(), error.what());
        values.clear();
    }
    return values;
}

struct Store {
    fs::path file;
    Values values;
};

Store& Current() {
    static Store store;
    fs::path file = DataFolder() / "preferences.json";
    if (store.file != file) store = {file, Read(file)};
    return store;
}

void Write(Store& store, Values changed) {
    std::string json = "{";
    for (const auto& [key, value] : changed) {
        json += json.size() > 1 ? ",\n  " : "\n  ";
        WriteText(key, json);
        json += ": ";
        if (const double* number = std::get_if<double>(&value)) json += fmt::format("{}", *number);
        else WriteText(std::get<std::string>(value), json);
    }
    WriteFile(store.file, json + "\n}\n");
    store.values = std::move(changed);
}

void Set(std::string_view key, Value value) {
    Store& store = Current();
    auto found = store.values.find(key);
    if (found != store.values.end() && found->second == value) return;
    Values changed = store.values;
    changed.insert_or_assign(std::string(key), std::move(value));
    Write(store, std::move(changed));
}

const Value* Find(std::string_view key) {
    const Values& values = Current().values;
    auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
}

}  // namespace

template <>
std::optional<float> Preference(std::string_view key) {
    const Value* value = Find(key);
    const double* number = value ? std::get_if<double>(value) : nullptr;
    return number ? std::optional(float(*number)) : std::nullopt;
}

template <>
std::optional<int> Preference(std::string_view key) {
    const Value* value = Find(key);
    const double* number = value ? std::get_if<double>(value) : nullptr;
    return number && *number == ToInt(*number) ? std::optional(ToInt(*number)) : std::nullopt;
}

template <>
std::optional<std::string> Preference(std::string_view key) {
    const Value* value = Find(key);
    const std::string* text = value ? std::get_if<std::string>(value) : nullptr;
    return text ? std::optional(*text) : std::nullopt;
}

void SetPreference(std::string_view key, int value) { Set(key, double(value)); }
void SetPreference(std::string_view key, float value) {
    if (!std::isfinite(value)) throw Error("Preference '{}' can't be {}. Store a number.", key, value);
    Set(key, double(value));
}
void SetPreference(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void RemovePreference(std::string_view key) {
    if (!Find(key)) return;
    Values changed = Current().values;
    changed.erase(changed.find(key));
    Write(Current(), std::move(changed));
}
