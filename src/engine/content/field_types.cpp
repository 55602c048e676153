/*
 * Reads JSON values into fields reached by untyped pointers, and writes them back as text. Readers
 * check the kind of a value before they assign it, and a wrong one throws an error that names its
 * place. Asset names are checked while reading, but wires between objects are queued in the
 * context and resolved once the objects are built. Parts go through ReadPart, which creates an
 * object of the right class and has ReadFields fill it.
 */
#include "engine/content/field_types.h"

#include <algorithm>
#include <numeric>
#include "engine/content/shared_part.h"

#include "engine/content/palette.h"

namespace detail {

void BoolType::Read(const Json& json, void* field, ReadContext&) const {
    json.Expect(JsonKind::Bool);
    *static_cast<bool*>(field) = json.number != 0;
}
void BoolType::Write(const void* field, std::string& json) const {
    json += *static_cast<const bool*>(field) ? "true" : "false";
}

void TextType::Read(const Json& json, void* field, ReadContext&) const {
    json.Expect(JsonKind::Text);
    *static_cast<std::string*>(field) = json.text;
}
void TextType::Write(const void* field, std::string& json) const {
    WriteText(*static_cast<const std::string*>(field), json);
}

void NameIdType::Read(const Json& json, void* field, ReadContext&) const {
    json.Expect(JsonKind::Text);
    ExpectAsset<Asset>(json);
    // Only the hash is kept; an empty text names nothing and becomes 0.
    static_cast<NameId*>(field)->value = json.text.empty() ? 0 : NameHash(json.text);
}
void NameIdType::Write(const void* field, std::string& json) const {
    WriteText(Content::NameOf(static_cast<const NameId*>(field)->value), json);
}

namespace {
// False for a missing palette as well as for an unknown name, so the caller has one message for
// both.
bool ReadNamedColor(std::string_view name, Color& color) {
    if (!Content::Has("Palette")) return false;
    Ref<Palette> palette = Content::Get<Palette>("Palette");
    auto found = palette->colors.find(std::string(name));
    if (found == palette->colors.end()) return false;
    color = found->second;
    return true;
}
}  // namespace

void VectorType::Read(const Json& json, void* field, ReadContext&) const {
    float* values = static_cast<float*>(field);
    if (size == 4 && json.kind == JsonKind::Text) {
        Color& color = *static_cast<Color*>(field);
        if (json.text.starts_with('#') ? !ReadColor(json.text, color) : !ReadNamedColor(json.text, color))
            json.Fail(
                fmt::format("'{}' is no colour; write \"#RRGGBB\", \"#RRGGBBAA\" or a name of the Palette", json.text));
        return;
    }
    // The field has room for `size` floats only, so a longer list would be written past its end.
    if (json.kind != JsonKind::List || int(json.items.size()) != size)
        json.Fail(fmt::format("expected a list of {} numbers", size));
    for (int i = 0; i < size; i++) {
        json.items[i].Expect(JsonKind::Number);
        values[i] = float(json.items[i].number);
    }
}
void VectorType::Write(const void* field, std::string& json) const {
    const float* values = static_cast<const float*>(field);
    json += '[';
    for (int i = 0; i < size; i++) fmt::format_to(std::back_inserter(json), "{}{}", i ? "," : "", values[i]);
    json += ']';
}

void TurnType::Read(const Json& json, void* field, ReadContext& context) const {
    vec3 degrees;
    // Goes through a temporary, so the rotation keeps its old value if one of the three numbers is
    // refused.
    VectorType(3).Read(json, &degrees, context);
    *static_cast<quat*>(field) = Turn(degrees);
}
void TurnType::Write(const void* field, std::string& json) const {
    vec3 degrees = Degrees(*static_cast<const quat*>(field));
    VectorType(3).Write(&degrees, json);
}

int64_t EnumType::Member(const Json& json) const {
    json.Expect(JsonKind::Text);
    std::string names;
    for (const EnumMember& member : members) {
        if (member.name == json.text) return member.value;
        names += names.empty() ? "" : ", ";
        names += member.name;
    }
    json.Fail(fmt::format("'{}' is none of: {}", json.text, names));
}

void EnumType::Read(const Json& json, void* field, ReadContext&) const {
    int64_t value = 0;
    // Flags are joined by OR: members worth 1 and 4 give 5, and an empty list gives 0. A single
    // name without a list is accepted too.
    if (flags && json.kind == JsonKind::List)
        for (const Json& item : json.items) value |= Member(item);
    else value = Member(json);
    std::copy_n(reinterpret_cast<const char*>(&value), bytes, static_cast<char*>(field));  // little-endian
}

void EnumType::Write(const void* field, std::string& json) const {
    int64_t value = 0;
    std::copy_n(static_cast<const char*>(field), bytes, reinterpret_cast<char*>(&value));
    if (flags) json += '[';
    bool first = true;
    for (const EnumMember& member : members) {
        // A flag is written when all its bits are set: 5 yields the members worth 1 and 4. Members
        // worth 0 would match any value and are passed over. Without flags the first equal member
        // wins; comparing 32 bits lets a negative four-byte value match although the upper half of
        // `value` is zero.
        if (flags ? (member.value & value) != member.value || !member.value : int32_t(member.value) != int32_t(value))
            continue;
        if (!std::exchange(first, false)) json += ',';
        WriteText(member.name, json);
        if (!flags) return;
    }
    if (flags) json += ']';
    else fmt::format_to(std::back_inserter(json), "{}", value);
}

// ---- references

namespace {
// How many letters must be changed, added or left out to make one word of the other.
size_t Distance(std::string_view a, std::string_view b) {
    // One row of the table is enough: before round i, row[k] is the distance between the first i
    // letters of `a` and the first k of `b`. For "at" and "cat" it goes from 0 1 2 3 over 1 1 1 2
    // to 2 2 2 1, so the answer is 1.
    std::vector<size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 0; i < a.size(); i++) {
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t k = 0; k < b.size(); k++) {
            size_t changed = diagonal + (std::tolower(a[i]) != std::tolower(b[k]));
            // The old row[k + 1] must be saved before it is overwritten: it serves this column as
            // the cost from above and the next one as its diagonal.
            diagonal = row[k + 1];
            row[k + 1] = std::min({changed, diagonal + 1, row[k] + 1});
        }
    }
    return row.back();
}
}  // namespace

void FailUnknown(const Json& json, std::string_view what) {
    std::string nearest;
    // A name is suggested only if it takes fewer changes than the text has letters.
    size_t least = json.text.size();
    for (std::string& name : Content::Names())
        if (size_t distance = Distance(json.text, name); distance < least) least = distance, nearest = std::move(name);
    if (nearest == json.text) json.Fail(fmt::format("'{}' lies in a part of `catalog/` that is closed", json.text));
    json.Fail(fmt::format("there is no {} '{}'{}", what, json.text,
                          nearest.empty() ? "" : fmt::format("; the nearest name is '{}'", nearest)));
}

void ExpectAsset(const Json& json, std::string_view wanted, bool (*fits)(const Object&)) {
    if (json.text.empty()) return;
    size_t slash = json.text.find('/');
    if (!Content::Has(json.text)) FailUnknown(json, wanted);
    // For "icons/sword" the asset "icons" is asked for its part "sword". This branch does not
    // compare the class with `wanted`.
    if (slash != json.text.npos) {
        Ref<Asset> sheet = Content::Find(json.text.substr(0, slash));  // none while it is still to be downloaded
        if (sheet && !sheet->Part(json.text.substr(slash + 1))) json.Fail(fmt::format("there is no '{}'", json.text));
        return;
    }
    // A fresh sample of the class answers the question without the asset itself; an unknown class
    // gives no sample and passes.
    Ref<Object> sample = ContentStore::SampleOf(json.text);
    if (sample && !fits(*sample)) json.Fail(fmt::format("'{}' is no {}", json.text, wanted));
}

void FailClass(const Json& json, const std::type_info& wanted) {
    json.Fail(fmt::format("expected a {}, found something else", TypeName(wanted)));
}

Ref<Object> ReadPart(const Json& json, const std::type_info& wanted, ReadContext& context) {
    if (json.kind == JsonKind::Text) {
        Ref<Asset> asset = Content::Find(json.text);
        if (!asset) FailUnknown(json, TypeName(wanted));
        // A SharedPart is only the holder; the field gets the very object inside it.
        if (auto shared = As<SharedPart>(asset)) return shared->part;
        return asset;
    }
    json.Expect(JsonKind::Object);
    const Json* is = json.Find("is");
    // Find returns an address inside `members`, so comparing it with the front value tells whether
    // "is" is the first key.
    if (is && is != &json.members.front().value) is->Fail("\"is\" comes first");
    const ClassInfo* info = is ? FindClass(is->text) : FindClass(wanted);
    if (!info || !info->create)
        json.Fail(is ? fmt::format("there is no class {}", is->text)
                     : fmt::format("expected \"is\" with the class of this {}", TypeName(wanted)));
    Ref<Object> part = info->create();
    auto skip = [](std::string_view key) { return key == "is" || key == "name"; };
    ReadFields(json, info->fields, part.Get(), info->name, context, skip);
    // onRead must see the fields filled in, and an asset gets its name and OnLoaded after that.
    if (info->onRead) Checked(json, [&] { info->onRead(*part); });
    if (auto* asset = dynamic_cast<Asset*>(part.Get())) ContentStore::Finish(*asset, json);
    return part;
}

void WritePart(const Object* part, std::string& json) {
    const ClassInfo* info = part ? FindClass(typeid(*part)) : nullptr;
    if (!info) json += "null";
    else WriteFields(info->fields, part, json);
}

SceneObject& ObjectAt(const Json& json, SceneObject& from) {
    // "/Arm/Hand" is looked up as "Arm/Hand", starting at `from`.
    SceneObject* found = json.text.starts_with('/') ? from.Find(json.text.substr(1)) : nullptr;
    if (!found)
        json.Fail(fmt::format("there is no object '{}' below '{}'; a path starts with '/'", json.text, from.Name()));
    return *found;
}

void WiredEventType::Read(const Json& json, void* field, ReadContext& context) const {
    json.Expect(JsonKind::List);
    if (!context.at || !context.whenBuilt) json.Fail("only objects of a template can be wired");
    auto& event = *static_cast<WiredEvent*>(field);
    event.wires.clear();
    // The targets may not exist yet, so the work waits in `whenBuilt`. The starting object is held
    // by a Ref, but the event is captured by reference and must stay at its address until then.
    context.whenBuilt->push_back(
        {context.InList(field).list, [json, &event, at = Ref(context.at)] {
             for (const Json& item : json.items) {
                 const Json *on = item.Find("on"), *call = item.Find("call"), *with = item.Find("with");
                 if (!on || !call) item.Fail("a wire needs \"on\" and \"call\"");
                 WiredEvent::Wire wire{ObjectAt(*on, *at), std::string(call->text), {}};
                 // SetActive is known here and takes a Bool. Any other call is looked up in the
                 // behaviours of the target, where the first one that has it decides what it
                 // takes.
                 CallKind takes = CallKind::Bool;
                 if (call->text != "SetActive") {
                     const CallInfo* found = nullptr;
                     for (const Ref<Behaviour>& behaviour : wire.on->Behaviours())
                         if (!found) found = behaviour->Class()->Call(call->text);
                     if (!found) call->Fail(fmt::format("nothing on '{}' can be told to {}", on->text, call->text));
                     takes = found->takes;
                 }
                 JsonKind given = with ? with->kind : JsonKind::Null;
                 // Indexed by CallKind, so the order here must match that enumeration. A missing
                 // "with" counts as null.
                 constexpr JsonKind wanted[] = {JsonKind::Null, JsonKind::Bool, JsonKind::Number, JsonKind::Text};
                 if (given != wanted[int(takes)])
                     call->Fail(fmt::format("{} takes {}, found {}", call->text, takes, given));
                 if (given == JsonKind::Text) wire.with = with->text;
                 if (given == JsonKind::Bool) wire.with = with->number ? "true" : "false";
                 if (given == JsonKind::Number) wire.with = fmt::format("{}", with->number);
                 event.wires.push_back(std::move(wire));
             }
         }});
}

void WiredEventType::Copy(const void* from, void* to) const {
    auto& wires = static_cast<WiredEvent*>(to)->wires;
    wires = static_cast<const WiredEvent*>(from)->wires;
    // The copied wires still point at the originals. While a tree is copied, TwinOf leads each to
    // the copy of its target; a target that is not being copied stays as it is.
    for (WiredEvent::Wire& wire : wires)
        if (SceneObject* on = wire.on.Get()) wire.on = static_cast<SceneObject*>(TwinOf(on));
}

}  // namespace detail
