#pragma once
#include "agents/task.h"
#include "engine/content/asset_name.h"
#include "modules/facilities_module.h"
#include "modules/facility_behaviour.h"
#include "world/navigation_check.h"

class InteractionInfo;

// What the vehicle of a room does. Saved as one byte.
ENUM_OF(TransportStatus, uint8_t, Preparing, ReadyForTrip = 10, InTheTrip = 20, Returning = 25, ReadyForClaim = 30);

class TransportStatusComponent : public Component {
public:
    TransportStatus status{};
    DateTime tripFinish;
};

// The vehicle itself. Its clips "OnTheWay" and "Returning" move what hangs below its root, the driver with it; the
// second calls `AnimationEvent` when it stands again.
class TransportFacility : public FacilityBehaviour, public INavigationSource {
public:
    Weak<SceneObject> transportRoot;
    Weak<InteractionInfo> driverInfo;   // his seat
    Weak<SceneObject> driverExitPoint;  // where he gets in and out
    AssetName<Template> indicator;      // hangs over it
    MORE_FIELDS(FacilityBehaviour, transportRoot, driverInfo, driverExitPoint, indicator);

    void Leave(std::function<void()> whenGone);  // out of sight
    void StayAway();                             // it has left before the player came
    void ComeBack(std::function<void()> whenBack);
    virtual void ShowStatus() {}  // after every change in its room, and on every new model

    // Its clips say when it comes out of its hall, and into it: what is outdoors is dark by night.
    void GoOutdoors() { SetOutdoors(true); }
    void GoIndoors() { SetOutdoors(false); }
    CALLS(GoOutdoors, GoIndoors);

    bool IsOutdoors() const { return isOutdoors; }

    bool IsUpgradeForbidden() const override;
    void Disable() override;
    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

protected:
    SceneObject& TiersRoot() const override { return *transportRoot; }
    void OnPostLoadedTier() override;

private:
    void Move(int32_t clip, std::function<void()> then);
    void SetOutdoors(bool to);
    bool isOutdoors = false;
    Subscriptions moving;
};

// Somebody drives a vehicle, until this is cancelled.
class OrderlyTransportTask : public StackTask {
public:
    explicit OrderlyTransportTask(TransportFacility& vehicle) : vehicle(vehicle) {}
    int Priority() const override { return 1000; }
    bool IsAway() const override { return true; }

private:
    SequenceSSM::States States() override;
    void OnCancel() override;
    Weak<TransportFacility> vehicle;
    Weak<SceneObject> startParent;
};

// A room with a vehicle. An orderly drives it away, and after its time it is back, also when nobody plays or looks.
// Each kind decides what makes it ready, what a trip pays, and how things stand when it is back.
class TransportModule : public FacilitiesModuleController {
public:
    void SetEntity(const Ref<::Entity>& to) override;
    int Number() const override { return number; }
    std::string ModuleInvariant() const override;

    TransportStatus Status() const { return status->status; }
    bool IsInTheRoom() const {
        return Status() < TransportStatus::InTheTrip || Status() == TransportStatus::ReadyForClaim;
    }
    virtual int Filled() const = 0;                  // how far it is with what makes it ready,
    virtual int Capacity() const = 0;                // and how far it can get
    virtual int Reward() const = 0;                  // gems
    Observable<>& OnChanged() { return onChanged; }  // any of these

    bool IsOrderlyReady() const;   // it can leave now
    bool SendToTrip();             // false: nobody can drive, and nothing has changed
    virtual void ClaimReward() {}  // what it has brought, if it didn't pay before
    TimeSpan TripTimeLeft() const;

protected:
    virtual Ref<TransportStatusComponent> StatusOf(::Entity& entity) = 0;
    void PrimeInitialization() override;
    void PrepareModule() override;
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override;
    void DisableSendMessages() override;

    virtual void OnSent(int minutes) = 0;  // it is on its way
    virtual TransportStatus OnBack() = 0;  // how it is from now on

    const TransportFacility& Vehicle() const { return *vehicle; }
    void SetStatus(TransportStatus to);
    void Changed();

private:
    float TripSeconds() const;
    void ShowSign();  // but not where it would hide how the vehicle leaves and comes back
    void HideSign();
    void AwaitReturn();
    void Return();
    void Arrive();

    int number = 0;
    Ref<TransportStatusComponent> status;
    Weak<TransportFacility> vehicle;
    Shown<WorldSpaceEffect> sign;
    Ref<SequenceSSM> trip;
    Weak<AgentTask> driver;
    Subject<> onChanged;
};
