#pragma once
#include "core/ecs/dimension.h"
#include "core/state_machines/states.h"

// Steps that bring controllers up and take them down.

// All main controllers of entities of these types, side by side. Without a dimension: in the current one.
// An entity that fails to wake sleeps on in the save, and keeps nobody else from waking.
class InitMainControllersForEntityTypes : public InterruptibleState {
public:
    enum Strictness {
        Lenient,
        Strict,   // fails when a type has no entity that wakes
        Claimed,  // only those for whom somebody has made the controller, as a center does for its rooms
    };
    InitMainControllersForEntityTypes(Strictness strictness, std::vector<::TypeAlias> types,
                                      Ref<Dimension> dimension = {})
        : strictness(strictness), types(std::move(types)), dimension(std::move(dimension)) {}

private:
    void PerformState() override;
    Task<> Wake(std::vector<Ref<Entity>> entities);
    Strictness strictness;
    std::vector<::TypeAlias> types;
    Ref<Dimension> dimension;
};

// That of the first entity of the type in the current dimension, which is made when there is none.
class InitOrCreate : public InterruptibleState {
public:
    explicit InitOrCreate(::TypeAlias type) : type(type) {}

private:
    void PerformState() override;
    ::TypeAlias type;
};

class DisableAllControllersInDimension : public InstantState {
public:
    explicit DisableAllControllersInDimension(DimensionName dimensionName) : dimensionName(dimensionName) {}
    void Enter(SequenceSSM& machine) override;

private:
    DimensionName dimensionName;
};

// The last made is the first to go.
class DisableMainControllersForEntityTypes : public InstantState {
public:
    DisableMainControllersForEntityTypes(Ref<Dimension> dimension, bool destroyEntities, std::vector<::TypeAlias> types)
        : dimension(std::move(dimension)), destroyEntities(destroyEntities), types(std::move(types)) {}
    void Enter(SequenceSSM& machine) override;

private:
    Ref<Dimension> dimension;
    bool destroyEntities;
    std::vector<::TypeAlias> types;
};
