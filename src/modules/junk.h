#pragma once
#include "agents/job_dispatcher.h"
#include "app/assets/world_object_source.h"
#include "modules/facilities_module.h"
#include "modules/model_slot.h"
#include "world/interaction.h"
#include "world/navigation_check.h"

class ITimer;

// How rooms get dirty, and what it takes to clean them.
class JunkSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(JunkSettings);
    FIELDS(minCooldownSeconds, maxCooldownSeconds, hygieneEffect, effectIntervalMinutes, baseCleaningTime);
    float minCooldownSeconds = 300, maxCooldownSeconds = 500;  // from one piece to the next at the same spot
    float hygieneEffect = -10;                                 // on every patient in the room,
    float effectIntervalMinutes = 60;                          // whenever so much time of the center has passed
    float baseCleaningTime = 12;                               // seconds, before equipment and cards
};

// A spot of a room where junk appears again and again, until somebody cleans it away.
class JunkBehavior : public Behaviour, public IJob, public IInteractionHandler, public INavigationSource {
public:
    Weak<InteractionInfo> info;  // where the janitor stands
    ItemSources sources;         // any of them
    FIELDS(info, sources);
    ~JunkBehavior() override { StopWaiting(); }

    void OnBuilt(ModuleController& room);
    void OnPreDisable();

    SequenceSSM::States StatesFor(IAgent& janitor) override;
    bool IsOpen() const override { return bool(junk.Model()); }
    vec3 Place() const override { return Owner().World().position; }
    void OnStarted(IAgent& janitor, InteractionInfo& spot) override;

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override {
        return {NavigationExtensions::PointDestination(info->Owner())};
    }

private:
    void WaitForNext(float seconds);
    void StopWaiting();  // the timer knows nothing of the scene
    Task<> Spawn();
    void ScheduleEffect();
    void OnCleaningCompleted();

    Weak<ModuleController> module;
    ModelSlot junk;
    Ref<ITimer> spawnTimer;
    Subscription effectTimer;
};

// The junk of a room, from the day when it is built.
class JunkController : public EntityBehaviour {
public:
    TYPE_ALIAS(JunkController);
    std::vector<Weak<JunkBehavior>> junks;
    FIELDS(junks);
    Task<> Initialize() override;
    void Disable() override;

private:
    Subscription untilBuilt;
};

// On the game's broker.
struct JunkCleanedMessage {};
