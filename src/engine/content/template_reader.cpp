/*
 * Builds a tree of scene objects from JSON by walking it recursively. MakeObject starts an object,
 * empty or as a copy of another template's tree, and Apply lays the members over it in file order,
 * sorting each key by its first character. Setters that have to wait gather in whenBuilt, and Read
 * runs them once the whole tree stands.
 */
#include "engine/content/template_reader.h"

#include "engine/base/name_hash.h"
#include "engine/content/register.h"

Ref<SceneObject> TemplateReader::Read(const Json& json, const std::string& name, Ref<Template>& base) {
    Ref<SceneObject> root = MakeObject(json, name, base);
    // The file's own "name" wins; otherwise the given name also replaces the one a copied root
    // brought along.
    root->SetName(json.Find("name") ? root->Name() : name);
    for (const ReadContext::Pending& pending : whenBuilt) pending.set();
    return root;
}

Ref<SceneObject> TemplateReader::MakeObject(const Json& json, const std::string& name, Ref<Template>& base) {
    json.Expect(JsonKind::Object);
    Ref<SceneObject> object;
    if (const Json* from = json.Find("from")) {
        from->Expect(JsonKind::Text);
        // Read's caller gets the base of the root this way; the bases of children go to a local
        // variable in ApplyOwn.
        base = Content::Get<Template>(from->text);
        if (!base) detail::FailUnknown(*from, "template");
        object = CopyTree(base->Root());
    } else {
        object = SceneObject::Build(name);
    }
    Apply(json, *object);
    return object;
}

void TemplateReader::Apply(const Json& json, SceneObject& object) {
    json.Expect(JsonKind::Object);
    for (const auto& [key, value] : json.members) {
        if (key.starts_with('/')) {
            SceneObject* changed = object.Find(key.substr(1));
            if (!changed) value.Fail(fmt::format("there is no object '{}' below '{}'", key, object.Name()));
            if (value.Find("from")) value.Fail("an object that is there already can't be made \"from\" another");
            // The same rules hold below, so a change can itself contain behaviours, new children
            // and further "/" keys.
            Apply(value, *changed);
        } else if (!key.empty() && key[0] >= 'A' && key[0] <= 'Z') {
            ApplyBehaviour(key, value, object);
        } else {
            ApplyOwn(key, value, object);
        }
    }
}

void TemplateReader::ApplyOwn(std::string_view key, const Json& value, SceneObject& object) {
    ReadContext context;
    // The argument only gives the type to read; its copy is filled and returned.
    auto read = [&](auto field) {
        TypeOf<decltype(field)>().Read(value, &field, context);
        return field;
    };
    // MakeObject has dealt with it before Apply began.
    if (key == "from") return;
    if (key == "name") return object.SetName(read(std::string()));
    if (key == "active") return object.SetActive(read(bool()));
    if (key == "position") return object.SetPosition(read(vec3()));
    if (key == "rotation") return object.SetRotation(read(quat()));
    // A single number scales all axes alike: 2 becomes (2, 2, 2).
    if (key == "scale") return object.SetScale(value.kind == JsonKind::Number ? vec3(read(float())) : read(vec3()));
    if (key != "children")
        value.Fail(
            fmt::format("an object has no '{}', but: name, active, position, rotation, scale, from, children", key));
    value.Expect(JsonKind::List);
    for (const Json& child : value.items) {
        Ref<Template> base;
        // "Object" names just those children that have no "from"; a "name" key replaces it.
        object.Adopt(MakeObject(child, "Object", base));
    }
}

void TemplateReader::ApplyBehaviour(std::string_view key, const Json& value, SceneObject& object) {
    // "ScaleTransition#press" gives the class ScaleTransition and the hash of "press" as tag.
    // Without '#', find returns npos, the whole key is the name and the tag is 0.
    std::string_view name = key.substr(0, key.find('#'));
    int32_t tag = name.size() < key.size() ? NameHash(key.substr(name.size() + 1)) : 0;
    const ClassInfo* info = FindClass(name);
    if (!info || !info->isBehaviour) value.Fail(fmt::format("there is no behaviour {}", name));
    if (!info->create) value.Fail(fmt::format("{} is abstract: it lacks a method that its base asks for", name));

    // A behaviour of the same class and tag, such as one copied from the base, is changed in
    // place, so fields the JSON leaves out keep their values. Otherwise a new one is attached.
    Behaviour* behaviour = nullptr;
    for (const Ref<Behaviour>& there : object.Behaviours())
        if (there->Class() == info && there->tag == tag) behaviour = there.Get();
    if (!behaviour) {
        behaviour = &object.Attach(As<Behaviour>(info->create()), info);
        behaviour->tag = tag;
    }
    ReadContext context{&object, &whenBuilt};
    if (const Json* enabled = value.Find("enabled")) TypeOf<bool>().Read(*enabled, &behaviour->enabled, context);
    ReadFields(value, info->fields, static_cast<Object*>(behaviour), name, context,
               [](std::string_view field) { return field == "enabled"; });
}
