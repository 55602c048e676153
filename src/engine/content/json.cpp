/*
 * Parses JSON text into a tree of Json values that know their place in the file. The RapidJSON
 * reader sends events to JsonBuilder, which stacks up values and keys and, when a list or object
 * ends, moves its share into the JsonFile. Each value points back to that file, which must stay at
 * its address while errors may be reported. Line numbers come from a table of line ends and the
 * offset noted with each value.
 */
#include "engine/content/json.h"

#include <algorithm>

#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

// Takes the events of the reader and puts finished lists and objects into the file's store.
class JsonBuilder {
public:
    JsonBuilder(JsonFile& file, rapidjson::InsituStringStream& stream) : file(file), stream(stream) {}

    bool Null() { return Add(Made(JsonKind::Null)); }
    // A truth value is kept in `number` as 0 or 1.
    bool Bool(bool value) { return AddNumber(JsonKind::Bool, value); }
    bool Int(int value) { return AddNumber(JsonKind::Number, value); }
    bool Uint(unsigned value) { return AddNumber(JsonKind::Number, value); }
    // Numbers are held as double, so whole ones beyond 2^53 may be rounded.
    bool Int64(int64_t value) { return AddNumber(JsonKind::Number, double(value)); }
    bool Uint64(uint64_t value) { return AddNumber(JsonKind::Number, double(value)); }
    bool Double(double value) { return AddNumber(JsonKind::Number, value); }
    bool RawNumber(const char*, unsigned, bool) { return false; }
    bool String(const char* text, unsigned length, bool) {
        Json value = Made(JsonKind::Text);
        value.text = {text, length};
        return Add(value);
    }
    bool Key(const char* text, unsigned length, bool) {
        keys.push_back({text, length});
        return true;
    }
    bool StartArray() { return Open(JsonKind::List); }
    bool StartObject() { return Open(JsonKind::Object); }
    bool EndArray(unsigned count) {
        Json list = Close();
        // The last `count` values belong to this list. For [1,[2,3]] the stack holds 1 2 3 when
        // the inner list ends; 2 and 3 are replaced by that list, and the outer one then takes the
        // two values left.
        list.items = file.lists.emplace_back(values.end() - count, values.end());
        values.resize(values.size() - count);
        return Add(list);
    }
    bool EndObject(unsigned count) {
        Json object = Close();
        std::vector<JsonMember>& members = file.objects.emplace_back();
        members.reserve(count);
        // Inner objects have already removed their keys and values, so the last `count` of both
        // stacks belong together in order.
        for (size_t i = 0; i < count; i++)
            members.push_back({keys[keys.size() - count + i], values[values.size() - count + i]});
        object.members = members;
        keys.resize(keys.size() - count);
        values.resize(values.size() - count);
        return Add(object);
    }
    // Only valid after a successful parse, when the outermost value alone is left.
    const Json& Root() const { return values.back(); }

private:
    Json Made(JsonKind kind) const {
        Json value;
        value.kind = kind;
        value.offset = uint32_t(stream.Tell());
        value.file = &file;
        return value;
    }
    bool Add(const Json& value) {
        values.push_back(value);
        return true;
    }
    bool AddNumber(JsonKind kind, double number) {
        Json value = Made(kind);
        value.number = number;
        return Add(value);
    }
    bool Open(JsonKind kind) {
        open.push_back(Made(kind));
        return true;
    }
    Json Close() {
        Json value = open.back();
        open.pop_back();
        return value;
    }

    JsonFile& file;
    rapidjson::InsituStringStream& stream;
    std::vector<Json> values, open;
    // Views into the file's text, where the reader unescapes them in place.
    std::vector<std::string_view> keys;
};

JsonFile::JsonFile(std::string name, std::string source) : name(std::move(name)), text(std::move(source)) {
    for (uint32_t i = 0; i < text.size(); i++)  // first, since the reader unescapes in place
        if (text[i] == '\n') lineEnds.push_back(i);
    rapidjson::InsituStringStream stream(text.data());
    JsonBuilder builder(*this, stream);
    constexpr unsigned flags = rapidjson::kParseInsituFlag | rapidjson::kParseCommentsFlag |
                               rapidjson::kParseTrailingCommasFlag | rapidjson::kParseFullPrecisionFlag |
                               rapidjson::kParseIterativeFlag;  // deep nesting must not eat the stack
    rapidjson::Reader reader;
    rapidjson::ParseResult result = reader.Parse<flags>(stream, builder);
    // The message uses this->name because the parameter of that name has been moved from.
    if (!result)
        throw Error("{}:{}: {}", this->name, LineOf(uint32_t(result.Offset())),
                    rapidjson::GetParseError_En(result.Code()));
    root = builder.Root();
}

int JsonFile::LineOf(uint32_t offset) const {
    return int(std::lower_bound(lineEnds.begin(), lineEnds.end(), offset) - lineEnds.begin()) + 1;
}

void JsonFile::RefuseTwins() const {
    std::vector<const JsonMember*> byKey;
    for (const std::vector<JsonMember>& members : objects) {
        byKey.clear();
        for (const JsonMember& member : members) byKey.push_back(&member);
        // Sorting brings equal keys together, and a stable sort keeps them in file order, so
        // twin[1] is the later one and the error points there.
        std::ranges::stable_sort(byKey, {}, &JsonMember::key);
        auto twin = std::ranges::adjacent_find(byKey, {}, &JsonMember::key);
        if (twin != byKey.end()) twin[1]->value.Fail(fmt::format("'{}' stands here twice", twin[1]->key));
    }
}

// The first match wins. A key whose value is null still gives a pointer; nullptr means that the
// key is absent.
const Json* Json::Find(std::string_view key) const {
    for (const JsonMember& member : members)
        if (member.key == key) return &member.value;
    return nullptr;
}

// An offset of 0 is kept, as subtracting 1 would wrap around to the end of the file.
std::string Json::Place() const { return fmt::format("{}:{}", file->Name(), file->LineOf(offset ? offset - 1 : 0)); }

// Never returns; callers such as EnumType::Member rely on that and have no return after it.
void Json::Fail(const std::string& what) const { throw Error("{}: {}", Place(), what); }

void Json::Expect(JsonKind wanted) const {
    if (kind != wanted) Fail(fmt::format("expected {}, found {}", wanted, kind));
}
