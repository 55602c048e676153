#pragma once
#include <optional>

#include "app/time/time_values.h"
#include "core/ecs/component.h"
#include "engine/flow/subscription.h"
#include "modules/module_type.h"

class Entity;
class FacilitiesModuleController;
class LaborToolFacility;
class ModuleController;
class WorkTaskSource;
struct FacilityUpgradeMessage;

// A place at a tool for one worker.
struct Workplace {
    Weak<LaborToolFacility> tool;
    int interactionIndex = 0;
};

// Those who are wanted at one source from now on.
class LaborShift {
public:
    LaborShift(int desired, std::vector<Workplace> workplaces);
    float Priority() const;  // the share of its places that somebody is still missing at; -1 without places
    Workplace Assign();      // the next one, in no order

private:
    std::vector<Workplace> workplaces;
    int desired, assigned = 0;
};

class LaborStatusComponent : public Component {
public:
    TYPE_ALIAS(LaborStatusComponent);
    SAVED(desired, assigned);
    int32_t desired = 0;
    bool assigned = false;  // the player has chosen; until then every place is wanted
};

// Where patients work: the energy room, the water room, all workshops together. It has one place at each tool, or at
// each handle of a large one.
class LaborSource {
public:
    virtual ::ModuleType LaborModuleType() const = 0;  // of its rooms
    int WorkplacesCap() const;
    int WorkplacesDesired() const;
    void SetWorkplacesDesired(int to);  // counts from the next shift on
    LaborShift CreateShift() const;
    float Productivity() const;  // an hour, when the best of its places are taken

    Weak<ModuleController> lastSeenRoom;  // the player was led to it; the next time it is the one after

protected:
    ~LaborSource() = default;
    void FollowLabor(::Entity& entity);  // which keeps what the player wants. New tools are staffed, too
    virtual std::vector<const FacilitiesModuleController*> LaborRooms() const = 0;  // that stand
    virtual bool IsOpenForWork(const FacilitiesModuleController&) const { return true; }

private:
    void StaffNewTool(const FacilityUpgradeMessage& message);
    std::vector<Workplace> Workplaces(bool onlyOpen) const;
    Ref<LaborStatusComponent> laborStatus;
    Subscription newTools;
};

// Hands out the work of a center. Whoever needs most gets some first, and the sources take turns by how many they lack.
class LaborController : public Object {
public:
    explicit LaborController(std::vector<Weak<LaborSource>> sources) : laborSources(std::move(sources)) {}
    const std::vector<Weak<LaborSource>>& LaborSources() const { return laborSources; }
    void OnWorkPhaseStarted(IntradayTime start);  // each sector says so, but it happens once
    void OnWorkPhaseFinished();                   // they finish what they have begun

private:
    std::vector<Weak<LaborSource>> laborSources;
    std::vector<Ref<WorkTaskSource>> workTaskSources;
    std::optional<IntradayTime> lastPick;
};
