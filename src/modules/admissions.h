#pragma once
#include "agents/job_dispatcher.h"
#include "modules/facilities_module.h"
#include "modules/interaction_facility.h"
#include "modules/queue.h"
#include "patients/patient.h"

// Scans new patients: an orderly works at its first spot, the patient stands on the second.
class GatewayFacility : public InteractionFacilityBehaviour {
public:
    Weak<SceneObject> exitGatewayPoint;  // where he steps out
    MORE_FIELDS(InteractionFacilityBehaviour, exitGatewayPoint);

    InteractionInfo& OrderlySpot() const { return *interactionInfos.at(0); }
    InteractionInfo& PatientSpot() const { return *interactionInfos.at(1); }
    float ScanningTime() const;  // seconds
    void OnStarted(IAgent& agent, InteractionInfo& spot) override;
};

class AdmissionsBehaviour : public EntityBehaviour, public INavigationSource {
public:
    TYPE_ALIAS(AdmissionsBehaviour);
    std::vector<Weak<SceneObject>> exitWaypoints;  // the way of those who are cured,
    Weak<SceneObject> goAwayPoint;                 // and where they are gone
    FIELDS(exitWaypoints, goAwayPoint);

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;
};

ENUM(OnboardingState, None, AwaitingGateway, WaitingInGateway, MovingOutOfGateway, WaitingForEscort, BeingEscorted);

// The way of a new patient from the truck to his cell.
class PatientOnboardingTask : public AgentTask, public IJob {
public:
    int Priority() const override { return 1000; }
    OnboardingState State() const { return state; }
    PatientController& Patient() const { return static_cast<PatientController&>(Agent()); }
    GatewayFacility& Gateway() const { return *gateway; }

    bool IsOpen() const override { return !IsOver() && state < OnboardingState::BeingEscorted; }
    vec3 Place() const override { return Patient().Transform().World().position; }
    int Rank() const override;
    Ref<JobTask> CreateTask() override;

    Ref<IStackState> MoveIntoGateway(GatewayFacility& to, Ref<Booking> place);  // free again when he leaves it
    void OnDesinfectionFinished();
    void MoveToCell();  // his orderly is with him

private:
    void OnStart() override;
    void OnArrivedAtGateway();
    void WalkHome();
    OnboardingState state{};
    Weak<GatewayFacility> gateway;
    Ref<Booking> place;
};

// The orderly's half.
class OrderlyOnboardingTask : public JobTask {
public:
    explicit OrderlyOnboardingTask(PatientOnboardingTask& onboarding) : JobTask(onboarding), onboarding(&onboarding) {}
    const Ref<PatientOnboardingTask> onboarding;
    void ForbidEscorting() { isEscortingForbidden = true; }  // he waits beside his patient,
    void AllowEscortingPatient() { isEscortingForbidden = false; }

private:
    SequenceSSM::States States() override;
    Ref<IStackState> Lead();
    bool isEscortingForbidden = false;
};

// Where patients come in, one to each gateway, and where they leave. Whoever has yet to get to his cell finds his task
// here.
class AdmissionsController : public FacilitiesModuleController, public ITaskSource {
public:
    TYPE_ALIAS(AdmissionsController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Admissions; }
    void OnPreCenterUnload() override;

    Ref<IStackState> AccomodatePatient(PatientOnboardingTask& patient);  // into a free gateway, or into the line
    bool HasSpaceForPatient() const;
    std::vector<vec3> ExitWaypoints() const;
    vec3 AwayPoint() const;

    TaskInfo NextTaskInfo(IAgent& patient) override;
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override { return Make<PatientOnboardingTask>(); }

private:
    void PrepareModule() override { directToGateways = true; }
    void InnerOnFacilityUpgrade(IFacility& facility, int, const FacilityTier&, const FacilityTier&) override;
    Ref<IStackState> Enter(GatewayFacility& gateway, PatientOnboardingTask& patient);
    void OnGatewayFree(GatewayFacility& gateway);
    const AdmissionsBehaviour& Scene() const { return *WorldObject()->Get<AdmissionsBehaviour>(); }
    QueueController& Queue() const;
    bool directToGateways = false;  // until the player leaves
};
