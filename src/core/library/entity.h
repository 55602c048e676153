#pragma once
#include "core/library/object_database_reference.h"
#include "core/library/serializer.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/flow/observable.h"

// The library's small entities: quests, passes, reward items. Each is made from a blueprint, saves its components, and
// is kept by whoever keeps its controller.
namespace Utilities {

class Entity;

// A record that designers write on a blueprint, shared by all its entities.
class Component : public Object {};

// State of one entity, saved with it. A blueprint may hold the first state.
class EntityComponent : public Component, public ISerializable {};

class EntityController : public Object {
public:
    const Ref<Utilities::Entity>& Entity() const { return entity; }
    virtual void OnCreate() {}  // the entity stands, with its saved components

private:
    friend class Utilities::Entity;
    Ref<Utilities::Entity> entity;
};

template <class T, class Base>
Ref<T> FirstOf(const std::vector<Ref<Base>>& components) {  // of exactly this class
    for (const Ref<Base>& component : components)
        if (Base& one = *component; typeid(one) == typeid(T)) return As<T>(component);
    return nullptr;
}

// A kind of entity. Saves know it by the hash of its name.
class EntityBlueprint : public Asset {
public:
    FIELDS(controller, components);
    void OnLoaded() override;

    // The controller of a new entity; none when it is no T.
    template <class T = EntityController>
    Ref<T> Generate() {
        return As<T>(GenerateController());
    }
    template <class T>
    Ref<T> GetComponent() const {
        return FirstOf<T>(components);
    }

private:
    friend class Entity;
    Ref<EntityController> GenerateController();
    ClassID controller{};
    std::vector<Ref<Component>> components;
};

using Blueprint = ObjectDatabaseReference<EntityBlueprint>;

class Entity : public Object, public ISerializable {
public:
    explicit Entity(Utilities::Blueprint blueprint = Utilities::Blueprint()) : blueprint(std::move(blueprint)) {}
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;

    const Utilities::Blueprint& Blueprint() const { return blueprint; }
    // Makes the controller that the blueprint names; none when the game no longer has the blueprint.
    Ref<EntityController> SetupController();

    template <class T>
    Ref<T> AddComponent(Ref<T> component = Make<T>()) {
        components.push_back(component);
        return component;
    }
    template <class T>
    Ref<T> GetComponent() const {  // the first of exactly this class
        return FirstOf<T>(components);
    }
    template <class T>
    Ref<T> GetOrAddComponent() {
        Ref<T> component = GetComponent<T>();
        return component ? component : AddComponent<T>();
    }
    // A shared record of the blueprint, never state.
    template <class T>
        requires(!std::derived_from<T, EntityComponent>)
    Ref<T> GetBlueprintComponent() const {
        return blueprint.Config() ? blueprint.Config()->template GetComponent<T>() : nullptr;
    }

private:
    Utilities::Blueprint blueprint;
    std::vector<Ref<EntityComponent>> components;
};

}  // namespace Utilities

// State that tells of its changes is saved as its value.
template <class T>
struct Encoding<Reactive<T>> {
    static void Write(BinaryWriter& writer, const Reactive<T>& field) { writer.Write(field.Value()); }
    static void Read(BinaryReader& reader, Reactive<T>& field) { field = reader.Read<T>(); }
};

// A controller is saved as its entity, and made anew from the blueprint. None when that is gone, broken or of another
// class: one thing that a designer took away must not cost the whole game.
template <std::derived_from<Utilities::EntityController> T>
struct Encoding<Ref<T>> {
    static void Write(BinaryWriter& writer, const Ref<T>& controller) {
        writer.Write(controller ? controller->Entity() : Make<Utilities::Entity>());
    }
    static void Read(BinaryReader& reader, Ref<T>& controller) {
        auto entity = reader.Read<Ref<Utilities::Entity>>();
        controller = nullptr;
        Guard("waking what was saved", std::source_location::current(),
              [&] { controller = As<T>(entity->SetupController()); });
    }
};
