#pragma once
#include <map>

#include "core/ecs/component.h"
#include "core/ecs/entity.h"

// What an entity is to another one.
ENUM(RefContext, None = 0, InteractionPositions = 1,  //
     Center = 100, Energy = 101, Water = 102, Admissions = 103, OrderliesRoom = 104, Kitchen = 105,
     MaintenanceRoom = 106, Laboratory = 107, Infirmary = 108, Psychotherapy = 109, Sector = 110, Sector1 = 111,
     Sector2 = 112, Sector3 = 113, BuildersRoom = 114, Workshop = 115, Garage = 116, Headquarters = 117, Sector4 = 118,
     GeneticsLab = 119, Biomaterials = 120, Injection = 121, ShuttleStop = 122,  //
     IntensiveTherapy = 200, DiningHall = 201, Yard = 202, Block = 203, Block1 = 204, Block2 = 205, Block3 = 206,
     Block4 = 207,  //
     Cell = 300, MedOffice = 301, Facility = 500, Task = 800, OtherTask = 801, Enemy = 900, Agent = 1000,
     Context = 2000);

// References to entities, saved by number; they give none once the entity is gone.

void AddRef(Entity& entity, const Ref<Entity>& referenced, RefContext context);  // replaces the one in that context
Ref<Entity> GetRef(const Entity& entity, RefContext context);

void AddMultiRefs(Entity& entity, const std::vector<Ref<Entity>>& referenced, RefContext context);
std::vector<EntityId>& GetContextReferences(Entity& entity, RefContext context);  // the list itself, to be changed

// References to objects, never saved. The steps of a sequence pass each other their facility, task and agent on the
// sequence's entity.

void AddObjectReference(Entity& entity, Weak<Object> object, RefContext context);
Weak<Object> GetObjectReference(const Entity& entity, RefContext context);

template <class T>
void AddObjectRef(Entity& entity, T& object, RefContext context) {
    AddObjectReference(entity, const_cast<Object*>(detail::ObjectBehind(&object)), context);
}
template <class T>
Weak<T> GetObjectRef(const Entity& entity, RefContext context) {
    Weak<Object> object = GetObjectReference(entity, context);
    return object ? CastTo<T>(Ref(object.Get())) : nullptr;
}

// ---- the components behind them

struct EntityReference {
    RefContext context{};
    EntityId entityId;
    TYPE_ALIAS(EntityReference);
    SAVED(context, entityId);
};

class ReferencesComponent : public Component {
public:
    TYPE_ALIAS(ReferencesComponent);
    SAVED(ByteLength(references));
    std::vector<EntityReference> references;
};

class MultiReferencesComponent : public Component {
public:
    TYPE_ALIAS(MultiReferencesComponent);
    SAVED(references);
    std::map<RefContext, std::vector<EntityId>> references;
};

class ObjectReferences : public Component {
public:
    TYPE_ALIAS(ObjectReferences);
    SAVED();
    std::map<RefContext, Weak<Object>> refs;
};
