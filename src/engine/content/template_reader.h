#pragma once
#include "engine/content/class_info.h"
#include "engine/content/content.h"

// Builds the tree of a template from its JSON:
//   lower case  the object's own: name, active, position, rotation, scale, from, children
//   Capital     a behaviour and its fields; "ScaleTransition#press" is a second one of its class
//   /Slash      a change to an object that `from` brought in
class TemplateReader {
public:
    Ref<SceneObject> Read(const Json& json, const std::string& name, Ref<Template>& base);

private:
    Ref<SceneObject> MakeObject(const Json& json, const std::string& name, Ref<Template>& base);
    void Apply(const Json& json, SceneObject& object);
    void ApplyOwn(std::string_view key, const Json& value, SceneObject& object);
    void ApplyBehaviour(std::string_view key, const Json& value, SceneObject& object);
    std::vector<ReadContext::Pending> whenBuilt;
};
