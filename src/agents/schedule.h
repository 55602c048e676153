#pragma once
#include "agents/agent.h"
#include "agents/task.h"
#include "app/time/time_values.h"
#include "core/ecs/entity_controller.h"
#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/flow/observable.h"
#include "ui/sprite_loader.h"

class ModuleController;
class SchedulePhase;
struct SchedulePhaseInfo;

using Agents = std::vector<Weak<IAgent>>;

// The kind of a phase, for whoever treats some of them alike.
ENUM(PhaseContext, Default = 0, PatientsSleep = 10, PatientsConfinement, PatientsProcedures, PatientsEat, PatientsRest,
     Scientists1 = 30, Scientists2, Cook1 = 50, Cook2);

// What a group does for some hours, and how screens show it.
class SchedulePhaseCreator : public Asset {
public:
    LocalizableText phaseName, description;
    SpriteSource picture, smallPicture;
    Color plate = White;  // behind the picture
    FIELDS(phaseName, description, picture, smallPicture, plate);
    // For the group of this room, or of none.
    virtual Ref<SchedulePhase> CreateSchedulePhase(ModuleController* module, const SchedulePhaseInfo& info) const = 0;
};

// Only shown: what those do who have no timetable.
class FakePhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo&) const override {
        return nullptr;
    }
};

// A line of a timetable.
struct SchedulePhaseInfo {
    IntradayTime startTime, finishTime;
    Ref<SchedulePhaseCreator> schedulePhaseCreator;
    PhaseContext context{};
    FIELDS(startTime, finishTime, schedulePhaseCreator, context);

    IntradayTime AlarmTime() const { return finishTime - IntradayTime{0, 1}; }  // a minute of rest before the next one
    bool IsActiveAt(IntradayTime time) const { return startTime <= time && time < AlarmTime(); }
    float Progress(TimeSpan timeOfDay) const;  // 0 to 1
    bool operator==(const SchedulePhaseInfo&) const = default;
};

class ScheduleSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ScheduleSettings);
    FIELDS(phases, fakePhases);
    std::vector<SchedulePhaseInfo> phases;      // none over midnight: who comes back at night would have none
    std::vector<SchedulePhaseInfo> fakePhases;  // only shown
};

// A phase while it runs. Each day has a new one.
class SchedulePhase : public Object {
public:
    explicit SchedulePhase(const SchedulePhaseInfo& info) : info(info) {}
    const SchedulePhaseInfo& Info() const { return info; }
    ::PhaseContext PhaseContext() const { return info.context; }

    virtual void StartPhase(const Agents& existing) = 0;
    virtual void OperateNewAgent(IAgent& agent) = 0;  // who joined the group meanwhile
    virtual void FinishPhase(const Agents& agents) = 0;
    virtual void OnAgentRemoved(IAgent&) {}

private:
    SchedulePhaseInfo info;
};

// Offers its work to the brains of the group until it ends. What somebody does by then he finishes.
class TaskSourceSchedulePhase : public SchedulePhase, public ITaskSource {
public:
    using SchedulePhase::SchedulePhase;
    void StartPhase(const Agents& existing) override;
    void OperateNewAgent(IAgent& agent) override;
    void FinishPhase(const Agents& agents) override;
};

// Whose schedule it is: a guild, or the patients of a sector.
class IScheduleHandler {
public:
    virtual ::Agents Agents() const = 0;
    virtual ModuleController* Module() const = 0;  // or none

protected:
    ~IScheduleHandler() = default;
};

// Leads a group through its day, by the clock of the center.
class ScheduleController : public EntityController {
public:
    TYPE_ALIAS(ScheduleController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override { timetable.Clear(); }

    // With each visit of the center. The phase of the hour is there at once and starts with `StartActivePhase`, when
    // the brains of the group do.
    void Activate(IScheduleHandler& handler);
    void StartActivePhase();

    const std::vector<SchedulePhaseInfo>& Phases() const { return settings->phases; }
    const std::vector<SchedulePhaseInfo>& FakePhases() const { return settings->fakePhases; }
    const Ref<SchedulePhase>& ActivePhase() const { return activePhase; }                        // or none
    const Reactive<std::optional<SchedulePhaseInfo>>& ActiveInfo() const { return activeInfo; }  // the same

private:
    void Begin(const SchedulePhaseInfo& info);
    void Finish();

    Ref<ScheduleSettings> settings;
    Weak<IScheduleHandler> handler;
    Ref<SchedulePhase> activePhase;
    Reactive<std::optional<SchedulePhaseInfo>> activeInfo;
    Subscriptions timetable;
};
