#pragma once
#include "core/ecs/component.h"
#include "core/ecs/entity.h"
#include "core/library/object_database_reference.h"
#include "engine/content/content.h"

// A blueprint: the authored components of a kind of entity. Its id is the hash of its name.
class EntityBuilder : public Asset, public IEntityCreator {
public:
    FIELDS(ancestor, components);

    // A new entity with copies of all components but the read-only ones. A component replaces the ancestor's.
    Ref<Entity> CreateEntity() override;
    // The authored component itself, from here or from the nearest ancestor that has it.
    Ref<Component> GetComponent(TypeAlias alias) const;
    void AddMissingComponents(Entity& entity) const;

    // For tools that export and patch blueprints: [{"component": "TypeComponent", "value": {...}}]. Only the type of
    // its entities is open to them.
    std::string ToJson() const;
    void FromJson(const std::string& text);

private:
    Ref<EntityBuilder> ancestor;
    std::vector<Ref<Component>> components;
};

// What blueprints were called before, so that saved entities find theirs. Whoever renames one adds a line.
// Entities of those that are gone for good leave the game.
class RenamedBlueprints : public Asset {
public:
    using Blueprint = Utilities::ObjectDatabaseReference<EntityBuilder>;
    std::map<std::string, std::vector<std::string>> names;  // by the old one; several, where one was split up
    std::vector<std::string> gone;
    FIELDS(names, gone);
    void OnLoaded() override;  // one that no longer exists is told and left out
    static std::vector<Blueprint> NamesNow(int32_t formerId);
    static bool IsGone(int32_t formerId);
};
