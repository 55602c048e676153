/*
 * Keeps a map of numbers and texts in memory and mirrors it in "preferences.json" in the data
 * folder. Lookups go through `Find` and read memory only; a change goes through `Set` or
 * `RemovePreference` and writes the whole file again. When that write fails the values stay in
 * memory and `isOnDisk` remembers it, so that the next change writes again.
 */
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

// A missing file gives an empty map. Members that are neither number nor text are left out, and of
// two equal keys the first counts.
Values Read(const fs::path& path) {
    Values values;
    try {
        if (!fs::exists(path)) return values;
        JsonFile file(path.string(), ReadFile(path));
        file.Root().Expect(JsonKind::Object);
        for (const JsonMember& member : file.Root().members) {
            const Json& json = member.value;
            if (json.kind == JsonKind::Number) values.emplace(member.key, json.number);
            if (json.kind == JsonKind::Text) values.emplace(member.key, std::string(json.text));
        }
    } catch (const std::exception& error) {
        // Damaged from outside, or a folder that can't be read. The next write must not destroy what a person could
        // still rescue.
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
    bool isOnDisk = true;
};

// The file is read at the first use and again whenever `DataFolder` has changed, as between tests.
// Values of the former folder are dropped from memory then.
Store& Current() {
    static Store store;
    fs::path file = DataFolder() / "preferences.json";
    if (store.file != file) store = {file, Read(file)};
    return store;
}

bool Write(Store& store) {
    std::string json = "{";
    for (const auto& [key, value] : store.values) {
        // Only the opening brace is there before the first member, so a longer text needs a comma.
        json += json.size() > 1 ? ",\n  " : "\n  ";
        WriteText(key, json);
        json += ": ";
        // Without a precision this gives the shortest digits that read back as the same double.
        if (const double* number = std::get_if<double>(&value)) json += fmt::format("{}", *number);
        else WriteText(std::get<std::string>(value), json);
    }
    try {
        WriteFile(store.file, json + "\n}\n");
        store.isOnDisk = true;
    } catch (const Error& error) {
        // Warns at the first failure only; a later success arms the warning again.
        if (std::exchange(store.isOnDisk, false))
            Log::Warning("The preferences last until the game ends. {}", error.what());
    }
    return store.isOnDisk;
}

bool Set(std::string_view key, Value value) {
    Store& store = Current();
    auto found = store.values.find(key);
    // An unchanged value costs no write, unless the last write failed: then even setting the same
    // value tries the disk again. Number 1 and text "1" differ.
    if (store.isOnDisk && found != store.values.end() && found->second == value) return true;
    store.values.insert_or_assign(std::string(key), std::move(value));
    return Write(store);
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
    // Numbers are stored as doubles, so a whole one is told by its value: 2.0 gives 2, while 2.5
    // gives none.
    return number && *number == ToInt(*number) ? std::optional(ToInt(*number)) : std::nullopt;
}

template <>
std::optional<std::string> Preference(std::string_view key) {
    const Value* value = Find(key);
    const std::string* text = value ? std::get_if<std::string>(value) : nullptr;
    return text ? std::optional(*text) : std::nullopt;
}

bool SetPreference(std::string_view key, int value) { return Set(key, double(value)); }
bool SetPreference(std::string_view key, float value) {
    // JSON has no way to write infinity or NaN.
    if (!std::isfinite(value)) throw Error("Preference '{}' can't be {}. Store a number.", key, value);
    // Widening loses nothing: 0.1f is stored as 0.10000000149011612 and narrows to the same float
    // again.
    return Set(key, double(value));
}
bool SetPreference(std::string_view key, std::string_view value) { return Set(key, std::string(value)); }

bool RemovePreference(std::string_view key) {
    Store& store = Current();
    auto found = store.values.find(key);
    // Nothing to remove and nothing to write; the result still tells whether the last write
    // reached the disk.
    if (found == store.values.end()) return store.isOnDisk;
    store.values.erase(found);
    return Write(store);
}
