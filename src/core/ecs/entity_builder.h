#pragma once
#include "core/ecs/component.h"
#include "core/ecs/entity.h"
#include "engine/content/content.h"

// A blueprint: the authored components of a kind of entity. Its id is the hash of its name.
class EntityBuilder : public Asset, public IEntityCreator {
public:
    FIELDS(ancestor, components);

    // A new entity with copies of all components but the read-only ones. A component replaces the ancestor's.
    Ref<Entity> CreateEntity() override;
    // The authored component itself, from here or from the nearest ancestor that has it.
    Ref<Component> GetComponent(TypeAlias alias) const;

    // For tools that export and patch blueprints: [{"component": "TypeComponent", "value": {...}}]. Only the type of
    // its entities is open to them.
    std::string ToJson() const;
    void FromJson(const std::string& text);

private:
    Ref<EntityBuilder> ancestor;
    std::vector<Ref<Component>> components;
};
