#pragma once
#include <set>

#include "agents/agent.h"
#include "app/assets/world_object_source.h"
#include "core/ecs/entity_controller.h"
#include "core/state_machines/states.h"

class EquipmentController;

ENUM(SlotType, None, RightHand = 1, LeftHand = 2, LowerChest = 10, Pivot = 20);  // Pivot: goes with him, on the ground

// Something that people carry: a tray, a tool, a trolley. On the root of its template.
class Item : public Behaviour {
public:
    vec3 offset{0};  // in the slot
    quat rotation{1, 0, 0, 0};
    SlotType slotType = SlotType::RightHand;
    FIELDS(offset, rotation, slotType);
    virtual void OnRelease() {}  // puts itself in order before it is given back

    void OnDisarm() { Owner().SetParent(nullptr, Keep::World); }
    void Release();  // to where it came from

private:
    friend class EquipmentController;
    Ref<WorldObjectSource> source;
};

// What somebody holds. It gives all of it back when he is gone.
class EquipmentController : public EntityBehaviour {
public:
    TYPE_ALIAS(EquipmentController);
    void Bind() { Bind(Owner()); }
    void Bind(SceneObject& armature);  // whose hands these are: in other clothes he goes on holding what he held
    void Equip(const Ref<WorldObjectSource>& source);
    // What he took last into this slot, or none. It hangs nowhere then, and whoever asked releases it one day.
    Weak<Item> Disarm(SlotType slot);
    void DisarmAndReleaseAll();
    void PutToolsAside();  // those that belong to his look, until he gives back what he holds
    const std::vector<Weak<Item>>& EquippedItems() const { return equipped; }

    void Disable() override { DisarmAndReleaseAll(); }

protected:
    void OnAwake() override { Bind(); }

private:
    Task<> Take(Ref<WorldObjectSource> source);
    SceneObject* BoneOf(SlotType slot) const;
    void Hang(Item& item, SceneObject& bone);
    void PutToolAside(SlotType hand);

    Weak<SceneObject> rightHand, leftHand, lowerChest;
    std::vector<Weak<Item>> equipped;
    std::vector<Weak<SceneObject>> putAside;  // his own tools, meanwhile
    std::set<SlotType> busyHands;             // which are without them
    int changes = 0;                          // what arrives after `DisarmAndReleaseAll` is too late
};

using ItemSources = std::vector<Ref<WorldObjectSource>>;

class EquipState : public InstantState {
public:
    EquipState(IAgent& agent, ItemSources sources) : agent(agent), sources(std::move(sources)) {}
    void Enter(SequenceSSM& machine) override;

private:
    Weak<IAgent> agent;
    ItemSources sources;
};

class DisarmAllState : public InstantState {
public:
    explicit DisarmAllState(IAgent& agent) : agent(agent) {}
    void Enter(SequenceSSM& machine) override;

private:
    Weak<IAgent> agent;
};
