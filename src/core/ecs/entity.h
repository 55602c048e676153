#pragma once
#include "core/ecs/components_structure.h"
#include "core/ecs/entity_id.h"
#include "core/serialization/type_utilities.h"

class EntityBuilder;

// What an entity may have of its own. Read-only components belong to its blueprint, and would break every save.
template <class T>
concept SavedComponent = HasTypeAlias<T> && !std::derived_from<T, ReadOnlyComponent>;

// Makes entities that no dimension holds yet: a blueprint, a scene entry, or an entity that copies itself.
class IEntityCreator {
public:
    virtual Ref<Entity> CreateEntity() = 0;

protected:
    ~IEntityCreator() = default;
};

// A numbered bag of components: its own, which it saves, and the read-only ones of its blueprint.
class Entity final : public IBinarySerializable, public IEntityCreator {
public:
    TYPE_ALIAS(Entity);
    SAVED(guid, dimensionName, isUnique, componentStructure);

    int32_t Guid() const { return guid; }  // 0 until a dimension holds it
    void SetGuid(int32_t value) { guid = value; }
    ::DimensionName DimensionName() const { return dimensionName; }
    void SetDimension(::DimensionName name) { dimensionName = name; }
    ::EntityId EntityId() const { return {guid, dimensionName}; }
    ::TypeAlias Type() const;  // selects its main controller; `None` without a `TypeComponent`
    std::string ToString() const;

    int32_t BlueprintId() const;           // the hash of its name, 0 for none
    Ref<EntityBuilder> Blueprint() const;  // none also while its asset is missing
    void SetBlueprint(int32_t id);
    void FollowBlueprint();  // see Dimension

    // Components by class. They give none when there is none.
    template <class T>
    Ref<T> GetComponent() const {  // the blueprint's for a read-only class, else its own
        if constexpr (std::derived_from<T, ReadOnlyComponent>) return GetStaticComponent<T>();
        else return GetInstanceComponent<T>();
    }
    template <SavedComponent T>
    Ref<T> GetInstanceComponent() const {
        const Ref<Component>* found = componentStructure.Get(T::ClassAlias);
        return found ? Ref<T>(static_cast<T*>(found->Get())) : nullptr;  // the number stands for the class
    }
    template <HasTypeAlias T>
    Ref<T> GetStaticComponent() const {
        return CastTo<T>(GetStaticComponent(T::ClassAlias));
    }
    template <SavedComponent T>
    Ref<T> AddInstanceComponent() {
        Ref<T> component = Make<T>();
        AddInstanceComponent(component);
        return component;
    }
    template <SavedComponent T>
    Ref<T> GetOrAddComponent() {
        Ref<T> component = GetInstanceComponent<T>();
        return component ? component : AddInstanceComponent<T>();
    }

    // Components by alias.
    Ref<Component> GetComponent(::TypeAlias alias) const;
    Ref<Component> GetInstanceComponent(::TypeAlias alias) const;
    Ref<Component> GetStaticComponent(::TypeAlias alias) const;
    Ref<Component> GetOrAddComponent(::TypeAlias alias);
    bool HasComponent(::TypeAlias alias) const { return bool(GetComponent(alias)); }
    bool HasInstanceComponent(::TypeAlias alias) const { return componentStructure.HasElement(alias); }
    Ref<Component> AddInstanceComponent(::TypeAlias alias);
    void AddInstanceComponent(Ref<Component> component);  // throws when there is one already
    void AddOrReplace(Ref<Component> component);
    template <std::derived_from<ReadOnlyComponent> T>
    void AddInstanceComponent(Ref<T>) = delete;
    template <std::derived_from<ReadOnlyComponent> T>
    void AddOrReplace(Ref<T>) = delete;
    template <class Action>
    void ForEachComponent(Action&& action) const {  // in the order of their aliases
        componentStructure.ForEach([&](::TypeAlias, const Ref<Component>& component) { action(component); });
    }

    Ref<Entity> Clone() const;  // has the same number until a dimension gives it a new one
    Ref<Entity> CreateEntity() override { return Clone(); }
    void Disable();                         // takes it out of play, with its controllers
    bool InPlay() const { return inPlay; }  // false from `Disable` to its next main controller
    void SetInPlay(bool to) { inPlay = to; }

private:
    int32_t guid = 0;
    ::DimensionName dimensionName{};
    bool isUnique = false;
    bool inPlay = true;
    ComponentsStructure componentStructure;
    mutable Ref<EntityBuilder> blueprint;  // found again after a load
};
