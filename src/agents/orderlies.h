#pragma once
#include "agents/guild_controller.h"
#include "agents/job_dispatcher.h"
#include "modules/facilities_module.h"

class Booking;
class PatientOnboardingTask;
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
    bool IsCapableOfOutbreak() const;      // else he is on a trip, or carries cash

    Ref<Booking> Alarm();  // he is called: it hangs above him until it is given back
    void StopAlarm() { SetIndicatorsMode(Indicators().Value() & ~IndicatorMode::Alarm); }

private:
    void FinishInitialization() override;
};

// Sends orderlies to those who wait for them, and on patrol.
class OrderliesGuild : public GuildOf<AgentType::Orderly, OrderlyController, OrderliesSettings> {
public:
    TYPE_ALIAS(OrderliesGuild);
    enum JobRank { Meltdown, Newcomer, Escort };  // what comes first
    void Request(IJob& job) { jobs->Request(job); }
    void RequestOnboarding(PatientOnboardingTask& patient);  // he stands in his gateway

    // Somebody drives away, whatever he did, and can't be fired until it is over. Special ones stay here. False: nobody
    // could.
    bool TrySendToTrip(const Ref<AgentTask>& trip);
    bool IsAnyoneReadyForRaid() const;

    // An outbreak calls everybody, also those who come meanwhile. Who falls there leaves for good; a special one is
    // back at once.
    void OutbreakStarted(ITaskSource& fight);
    void OutbreakFinished();
    void PayRespect(OrderlyController& fallen);

private:
    void InnerActivate() override;
    std::vector<PointInfo> InstantiationPoints() const override;
    void OnWorkerCreated(OrderlyController& orderly) override;
    bool ForbidFiring(const AgentTask& task) const override;
    bool LeaveToLesson(PatientOnboardingTask& patient);

    Ref<JobDispatcher> jobs = Make<JobDispatcher>([this] { return Agents(); });
    Ref<ITaskSource> patrol, outbreak;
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
