#pragma once
#include <array>

#include "agents/task.h"
#include "modules/interaction_facility.h"
#include "modules/portions.h"

class CookController;
class DiningHallController;
class QueueController;
class SectorController;

// What a patient does at lunch. The hall decides what he gets, and the place where he eats it applies it.
class DinnerTask : public StackTask {
public:
    explicit DinnerTask(Weak<DiningHallController> hall) : hall(std::move(hall)) {}
    int Priority() const override { return 500; }
    FacilityTier Dinner;
    bool IsInProgress = false;  // his turn has come: he may finish whatever the clock says

private:
    SequenceSSM::States States() override;
    Weak<DiningHallController> hall;
};

// How something is carried to a seat and had there.
struct MealManner {
    ItemSources walkingItems, tableItems;
    std::string walking = "Walk", eating = "Eat";
    FIELDS(walkingItems, tableItems, walking, eating);
};

class DiningTable : public InteractionFacilityBehaviour {
public:
    // At a free seat, which the task holds from now on.
    SequenceSSM::States Eat(DinnerTask& task, const MealManner& manner, std::function<void()> whenFree);

private:
    FacilityTier EffectOn(IAgent& patient) const override;  // his dinner's
};

// One only takes something here, and has it at a table.
class DiningCooler : public InteractionFacilityBehaviour {
    FacilityTier EffectOn(IAgent&) const override { return {}; }
};

// Patients stand before it and cooks behind it, face to face.
class DiningDesk : public DiningCooler {
public:
    std::vector<Weak<InteractionInfo>> cooksInfos;
    MORE_FIELDS(InteractionFacilityBehaviour, cooksInfos);
    NavigationDestinations Destination() const override;
};

class DiningHallBehaviour : public Behaviour, public INavigationSource {
public:
    Weak<SceneObject> entrancePoint;
    MealManner soup, water;  // from the desk, from the cooler
    FIELDS(entrancePoint, soup, water);
    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override {
        return {NavigationExtensions::PointDestination(*entrancePoint)};
    }
};

// Where the patients of a sector eat. They stand in line until there is a free seat for them, and either a cook with a
// meal or, while there is none, the cooler.
class DiningHallController : public ServingRoomController {
public:
    TYPE_ALIAS(DiningHallController);
    static constexpr int MaxCooks = 4;
    ::ModuleType ModuleType() const override { return ::ModuleType::DiningHall; }
    int Number() const override;
    SectorController& Sector() const;
    int PatientsAmount() const override;

    // Its cooks
    bool AssignCook(CookController& cook);  // false: there is no place left behind the desk
    void RemoveCook(CookController& cook);
    float CooksRatio() const;  // for each patient; 100 where no other cook is of use
    Ref<IStackState> StandAtDesk(CookController& cook);

    // Its patients
    vec3 EntrancePoint() const { return Scene().entrancePoint->World().position; }
    Ref<IStackState> AccomodatePatient(DinnerTask& task);  // he eats, sooner or later
    void TryHandleNextPatient();
    void OnPreCenterUnload() override;

private:
    const DiningHallBehaviour& Scene() const { return *WorldObject()->Get<DiningHallBehaviour>(); }
    float FacilityCostFactor() const override;
    void PrimeInitialization() override;
    void PrepareModule() override { directToFacilities = true; }
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override {
        TryHandleNextPatient();
    }
    template <class T>
    Weak<T> Bought(bool withPlace) const;  // the first one, or none
    bool FoodMode() const;
    int PlaceAtDesk() const;  // with a cook behind it; -1: none
    bool CanServe() const;
    Ref<IStackState> Serve(DinnerTask& task);

    Ref<QueueController> queue;
    std::array<Weak<CookController>, MaxCooks> cooks;  // by their place
    bool directToFacilities = false;
};
