#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/error.h"

ENUM(JsonKind, Null, Bool, Number, Text, List, Object);

class JsonFile;
struct JsonMember;

// A value of a parsed file. It knows its place, so that whoever dislikes it can say where it stands.
struct Json {
    JsonKind kind{};
    uint32_t offset = 0;  // in the file
    double number = 0;    // also 1 for true
    std::string_view text;
    std::span<const Json> items;
    std::span<const JsonMember> members;
    const JsonFile* file = nullptr;

    const Json* Find(std::string_view key) const;
    std::string Place() const;  // "content/screens/QuitGame.json:4"
    // Throws "place: what".
    [[noreturn]] void Fail(const std::string& what) const;
    void Expect(JsonKind wanted) const;
};

struct JsonMember {
    std::string_view key;
    Json value;
};

// A parsed text with all its values. Comments and trailing commas are allowed.
class JsonFile {
public:
    JsonFile(std::string name, std::string text);  // throws Error with the line of what is wrong
    JsonFile(const JsonFile&) = delete;
    const Json& Root() const { return root; }
    const std::string& Name() const { return name; }
    int LineOf(uint32_t offset) const;
    void RefuseTwins() const;  // throws for a key that stands twice in one object; the second would hide the first

private:
    friend class JsonBuilder;
    std::string name, text;
    std::vector<uint32_t> lineEnds;
    Json root;
    // Lists and objects lie here, in pieces that never move.
    std::vector<std::vector<Json>> lists;
    std::vector<std::vector<JsonMember>> objects;
};
