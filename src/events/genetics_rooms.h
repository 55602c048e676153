#pragma once
#include "events/genetics_lab.h"
#include "modules/treatment.h"
#include "world/camera_controller.h"

// A couch for a patient, and a place beside it for a bioengineer.
class GeneticsBed : public TreatmentFacility {};

// Named places of such a room. Lessons put people where they need them, and show them there.
class GeneticsModuleBehaviour : public Behaviour, public INavigationSource, public ICameraFocus {
public:
    Weak<SceneObject> GetTarget() const override { return patientTutorialPoint; }
    Weak<SceneObject> entrance, patientTutorialPoint, bioengineerTutorialPoint;
    FIELDS(entrance, patientTutorialPoint, bioengineerTutorialPoint);
    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override { return {NavigationExtensions::PointDestination(*entrance)}; }
};

// A room where patients lie down and bioengineers come to them: one takes samples, one gives doses.
class GeneticsRoomController : public FacilitiesModuleController {
public:
    const GeneticsModuleBehaviour& Places() const { return *WorldObject()->Get<GeneticsModuleBehaviour>(); }
    std::vector<Weak<GeneticsBed>> Beds() const;  // that stand

    // From the moment somebody sets out until he is done
    bool HasSpace() const;  // for one more, on a bed or in the line
    Ref<Booking> BookVisit();
    Ref<IStackState> AccomodatePatient(TreatmentTask& task);

    void OnGeneticsPhaseStarted() { line.Open(); }
    void OnGeneticsPhaseFinished() { line.Close(); }
    void OnPreCenterUnload() override;

protected:
    // What it could do by itself is saved: while the player is away nobody is here to be asked.
    virtual void SnapshotStatus() = 0;

private:
    void PrepareModule() override { SnapshotStatus(); }
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override;
    TreatmentLine line{*this};
    int visitors = 0;
};

// ---- samples

class BiomaterialsStatusComponent : public Component {
public:
    TYPE_ALIAS(BiomaterialsStatusComponent);
    SAVED(bedsAmount, biomaterialsSphericalProductionForUnlimitedScientists, biomaterialsAverageFroProcedure);
    int32_t bedsAmount = 0;
    float biomaterialsSphericalProductionForUnlimitedScientists = 0;  // a second, with somebody at each bed
    float biomaterialsAverageFroProcedure = 0;
};

class BiomaterialsModuleBehaviour : public GeneticsModuleBehaviour {
public:
    Weak<SceneObject> bioengineerTutorialGeneticsPoint;
    MORE_FIELDS(GeneticsModuleBehaviour, bioengineerTutorialGeneticsPoint);
};

class BiomaterialsModuleController : public GeneticsRoomController {
public:
    TYPE_ALIAS(BiomaterialsModuleController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::ModuleType ModuleType() const override { return ::ModuleType::Biomaterials; }
    int BiomaterialsProductionDisplayed() const;  // from one patient on each bed

private:
    void SnapshotStatus() override;
    Ref<BiomaterialsStatusComponent> status;
};

// ---- doses

class InjectionModuleStatus : public Component {
public:
    TYPE_ALIAS(InjectionModuleStatus);
    SAVED(beds, curedSphericalProductionForUnlimitedScientists);
    int32_t beds = 0;
    float curedSphericalProductionForUnlimitedScientists = 0;  // a second, with somebody at each bed
};

class InjectionModuleBehaviour : public GeneticsModuleBehaviour {
public:
    Weak<SceneObject> exit;  // the way of the cured
    MORE_FIELDS(GeneticsModuleBehaviour, exit);
    NavigationDestinations Destination() const override;
};

class InjectionModuleController : public GeneticsRoomController, public IRemainedSource {
public:
    TYPE_ALIAS(InjectionModuleController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::ModuleType ModuleType() const override { return ::ModuleType::Injection; }
    vec3 Exit() const { return WorldObject()->Get<InjectionModuleBehaviour>()->exit->World().position; }
    bool IsAvailableForCuring() const;               // there is a dose for one more
    const Reactive<int>& Remained() const override;  // doses

private:
    void SnapshotStatus() override;
    Ref<InjectionModuleStatus> status;
};

BiomaterialsModuleController& BiomaterialsRoom();  // both where the player is
InjectionModuleController& InjectionRoom();
