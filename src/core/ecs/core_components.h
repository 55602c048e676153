#pragma once
#include "core/ecs/component.h"
#include "core/ecs/entity_id.h"
#include "engine/base/fields.h"

// What an entity is. Selects its main controller.
class TypeComponent : public Component {
public:
    TYPE_ALIAS(TypeComponent);
    SAVED(alias);
    FIELDS(alias);
    explicit TypeComponent(::TypeAlias alias = {}) : alias(alias) {}
    ::TypeAlias Alias() const;  // never none

private:
    ::TypeAlias alias;
};

// Which blueprint made the entity, by the hash of its name.
class BlueprintComponent : public Component {
public:
    TYPE_ALIAS(BlueprintComponent);
    SAVED(blueprintHash);
    int32_t blueprintHash = 0;
};

// How an entity gets its scene object. Saved as one byte.
ENUM_OF(WorldObjectInitializationMode, uint8_t, Custom, LinkToExistingSceneObject, Template, Addressable,
        WorldObjectSource = 10, Injected = 20);

// What a main controller needs to set its entity up again after a load.
class InitializedComponent : public Component {
public:
    TYPE_ALIAS(InitializedComponent);
    SAVED(firstTimeInitialization, involveWorldObject, mode, ByteLength(initializedControllers));
    FIELDS(initializedControllers, involveWorldObject, mode);
    bool firstTimeInitialization = true;
    std::vector<::TypeAlias> initializedControllers;
    bool involveWorldObject = false;
    WorldObjectInitializationMode mode{};
};

// Where an interrupted sequence stood.
class InterruptionComponent : public Component {
public:
    TYPE_ALIAS(InterruptionComponent);
    SAVED(interruptionContext);
    explicit InterruptionComponent(std::string context = "") : interruptionContext(std::move(context)) {}
    std::string interruptionContext;
};

class LockComponent : public Component {
public:
    TYPE_ALIAS(LockComponent);
    SAVED(lockSource);
    EntityId lockSource;
};

class DescriptionComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(DescriptionComponent);
    FIELDS(description);
    const std::string& Description() const { return description; }

private:
    std::string description;
};

// Marks an entity that is only a picture.
class PictureComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(PictureComponent);
    FIELDS();
};
