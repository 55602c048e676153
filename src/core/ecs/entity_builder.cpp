/*
 * Makes entities from blueprints, fills up existing ones, and resolves the former names of
 * blueprints. Creation starts at the farthest ancestor and lets nearer blueprints replace what it
 * gave; lookup and filling start here and go up, where the first one found stays. Both orders give
 * the nearest blueprint precedence. Former names are matched by the same hash that entities keep
 * as their blueprint's id.
 */
#include "core/ecs/entity_builder.h"

#include <set>

#include "core/ecs/core_components.h"
#include "engine/base/log.h"
#include "engine/base/name_hash.h"
#include "engine/content/class_info.h"

Ref<Entity> EntityBuilder::CreateEntity() {
    // If the ancestor has components A and B and this blueprint has its own B, the entity ends
    // with the ancestor's A and a copy of this B.
    Ref<Entity> entity = ancestor ? ancestor->CreateEntity() : Make<Entity>();
    for (const Ref<Component>& component : components)
        if (!Component::IsReadOnly(component->TypeAlias())) entity->AddOrReplace(component->Clone());
    // Comes last because the ancestor's call has already put its own hash there; the entity must
    // name the blueprint it was really asked from.
    entity->GetOrAddComponent<BlueprintComponent>()->blueprintHash = NameHash(Name());
    return entity;
}

Ref<Component> EntityBuilder::GetComponent(TypeAlias alias) const {
    for (const Ref<Component>& component : components)
        if (component->TypeAlias() == alias) return component;
    return ancestor ? ancestor->GetComponent(alias) : nullptr;
}

void EntityBuilder::AddMissingComponents(Entity& entity) const {
    for (const Ref<Component>& component : components) {
        TypeAlias alias = component->TypeAlias();
        // What the entity already has keeps its values. Adding here before the ancestor is asked
        // makes the ancestor's component of the same alias count as present.
        if (!Component::IsReadOnly(alias) && !entity.HasInstanceComponent(alias))
            entity.AddInstanceComponent(component->Clone());
    }
    if (ancestor) ancestor->AddMissingComponents(entity);
}

// The first former name with this hash decides. An empty result means there is no such entry, or
// `OnLoaded` has removed all its new names.
std::vector<RenamedBlueprints::Blueprint> RenamedBlueprints::NamesNow(int32_t formerId) {
    if (Ref<RenamedBlueprints> renamed = Content::Get<RenamedBlueprints>("RenamedBlueprints"))
        for (const auto& [former, now] : renamed->names)
            if (NameHash(former) == formerId) {
                std::vector<Blueprint> blueprints;
                for (const std::string& name : now) blueprints.emplace_back(NameHash(name));
                return blueprints;
            }
    return {};
}

bool RenamedBlueprints::IsGone(int32_t formerId) {
    Ref<RenamedBlueprints> renamed = Content::Get<RenamedBlueprints>("RenamedBlueprints");
    // Without the asset, no blueprint counts as gone.
    return renamed &&
           std::ranges::count(renamed->gone, formerId, [](const std::string& name) { return NameHash(name); });
}

void RenamedBlueprints::OnLoaded() {
    // Kept between loads, so an unknown name is logged once, yet removed on each load.
    static std::set<std::string> told;
    for (auto& [former, now] : names)
        std::erase_if(now, [&](const std::string& one) {
            if (Content::Has(one)) return false;
            if (told.insert(one).second)
                Log::Error("{}: '{}' shall be '{}' now, which is unknown.", Name(), former, one);
            return true;
        });
}

std::string EntityBuilder::ToJson() const {
    std::string json = "[";
    for (const Ref<Component>& component : components) {
        // Other components are left out; a blueprint without a `TypeComponent` of its own gives
        // "[]".
        if (component->TypeAlias() != TypeComponent::ClassAlias) continue;
        json += R"({"component":"TypeComponent","value":)";
        WriteFields(FindClass(typeid(*component))->fields, static_cast<const Object*>(component.Get()), json);
        json += '}';
    }
    return json + ']';
}

void EntityBuilder::FromJson(const std::string& text) {
    JsonFile file(Name(), text);
    file.Root().Expect(JsonKind::List);
    for (const Json& item : file.Root().items) {
        const Json *name = item.Find("component"), *value = item.Find("value");
        // The lines below use both pointers and the alias unchecked, so they rely on `Fail` not
        // returning. A component that is absent or not open to patching is merely logged, and the
        // next item follows.
        if (!name || !value) item.Fail("needs a 'component' and its 'value'");
        std::optional<TypeAlias> alias = FromName<TypeAlias>(name->text);
        if (!alias) name->Fail(fmt::format("{} – не удается десериализовать в TypeAlias", name->text));
        auto found =
            std::ranges::find(components, *alias, [](const auto& component) { return component->TypeAlias(); });
        if (found == components.end()) {
            Log::Error("{} не содержит компонента {}", Name(), *alias);
        } else if (*alias != TypeComponent::ClassAlias) {
            Log::Error("Компонент {} не является json-сериализуемым", *alias);
        } else {
            ReadContext context;
            // Reads into the blueprint's existing component; the object's actual class selects the
            // fields.
            ReadFields(*value, FindClass(typeid(**found))->fields, static_cast<Object*>(found->Get()), name->text,
                       context);
        }
    }
}
