#pragma once
#include "agents/guild_controller.h"
#include "modules/facilities_module.h"

class Booking;
class HysteriaTask;
class OrderlyOnboardingTask;
class PatientOnboardingTask;
class RequesterEscortTask;
class SpecialOrderlyCard;

class OrderliesSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(OrderliesSettings);
    FIELDS(staffInfo, hpBase, damageBase, runSpeedBase, perceptionBase);
    StaffInfo staffInfo;
    float hpBase = 100, damageBase = 100, runSpeedBase = 30, perceptionBase = 100;  // before equipment and cards
};

// Meets new patients at the gateway and walks with them wherever they go.
class OrderlyController : public BaseAgentController {
public:
    TYPE_ALIAS(OrderlyController);
    ::AgentType AgentType() const override { return ::AgentType::Orderly; }
    float RunSpeed() const override;
    float MaxHp() const override;
    float HitDamage() const override;
    float Perception() const;
    Ref<SpecialOrderlyCard> Card() const;  // none for a regular one

    Ref<Booking> Alarm();  // he is called: it hangs above him until it is given back
    void StopAlarm() { SetIndicatorsMode(Indicators().Value() & ~IndicatorMode::Alarm); }

private:
    void FinishInitialization() override;
};

// Sends orderlies to those who wait for them. Whoever is free goes at once; otherwise they wait in line: who rages first,
// then new patients, then the others.
class OrderliesGuild : public GuildOf<AgentType::Orderly, OrderlyController, OrderliesSettings>, public ITaskSource {
public:
    TYPE_ALIAS(OrderliesGuild);
    void RequestOnboarding(Ref<PatientOnboardingTask> patient);  // he stands in his gateway
    void RequestEscorting(Ref<RequesterEscortTask> requester);  // he goes alone when nobody works here
    void RequestHysteriaSuppression(Ref<HysteriaTask> hysteria);

    // An outbreak calls everybody, also those who come meanwhile. Who falls there leaves for good; a special one is
    // back at once.
    void OutbreakStarted(ITaskSource& fight);
    void OutbreakFinished();
    void PayRespect(OrderlyController& fallen);

    TaskInfo NextTaskInfo(IAgent& orderly) override;
    Ref<AgentTask> GetNextTask(IAgent& orderly, const TaskInfo& info) override;
    void OnTaskCanceled(AgentTask& task) override;  // somebody else takes it over

private:
    void InnerActivate() override;
    std::vector<PointInfo> InstantiationPoints() const override;
    void OnWorkerCreated(OrderlyController& orderly) override;
    void OnWorkerFired(OrderlyController&) override;
    void Request(int work, Ref<AgentTask> task, vec3 target);
    bool TryAssignImmediately(int work, const Ref<AgentTask>& task, vec3 target);
    void ForgetWhoHasGone();
    bool LeaveToLesson(const Ref<OrderlyOnboardingTask>& task);

    std::array<std::vector<Ref<AgentTask>>, 3> waiting;  // by their work, the oldest first
    bool isEnabled = false;                              // until the player leaves
    bool isAssigning = false;
    Ref<ITaskSource> outbreak;
    Subscription untilUnload, untilLessonEnds;
    bool tutorialTaskCreated = false;
};

// Houses the orderlies and makes them strong by its equipment.
class OrderliesRoomController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(OrderliesRoomController);
    ::ModuleType ModuleType() const override { return ::ModuleType::OrderliesRoom; }

    // Of everybody without a card of his own
    float HpTotal() const;
    float DamageTotal() const;
    float RunSpeedTotal() const;
    float PerceptionTotal() const;

    float OrderlyHp(const OrderlyController& orderly) const;
    float OrderlyDamage(const OrderlyController& orderly) const;
    float OrderlyRunSpeed(const OrderlyController& orderly) const;
    float OrderlyPerception(const OrderlyController& orderly) const;

private:
    void PrimeInitialization() override;
    void PrepareModule() override { CountBonuses(); }
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override { CountBonuses(); }
    void CountBonuses();
    const OrderliesSettings& Numbers() const { return guild->Numbers(); }

    Ref<OrderliesGuild> guild;
    float hpBonus = 0, damageBonus = 0, speedBonus = 0, perceptionBonus = 0;
};
