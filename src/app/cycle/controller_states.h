#pragma once
#include "core/ecs/dimension.h"
#include "core/ecs/main_controller.h"
#include "core/state_machines/states.h"

// Steps that bring controllers up and take them down.

// Initializes them side by side. One that fails is reported, disabled, and sleeps on in the save: it keeps nobody else
// from waking.
Task<> Wake(std::vector<Ref<MainController>> controllers);

// All main controllers of entities of these types, side by side. Without a dimension: in the current one.
class InitMainControllersForEntityTypes : public InterruptibleState {
public:
    enum Strictness { Lenient, Strict };  // strict: fails when a type has no entity that wakes
    InitMainControllersForEntityTypes(Strictness strictness, std::vector<::TypeAlias> types,
                                      Ref<Dimension> dimension = {})
        : strictness(strictness), types(std::move(types)), dimension(std::move(dimension)) {}

private:
    void PerformState() override;
    Task<> WakeEntities(std::vector<Ref<Entity>> entities);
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
