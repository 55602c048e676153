#pragma once
#include "engine/content/asset_name.h"
#include "modules/facilities_module.h"
#include "modules/stat.h"
#include "ui/world_space_effect.h"
#include "world/navigation_check.h"

class BaseAgentController;
class IStackState;
class InteractionFacilityBehaviour;
class Label;
class Tween;

// The meals and the medicine of a day: one room makes a portion for every patient of the center, others hand them out.
//
//   kitchen     ->  dining halls       5 cooks make soup, push it there and stand behind the desk
//   laboratory  ->  medical offices    scientists brew medicine, push it there and give injections

// Whoever has something to hand out. Signs and props follow it.
class IRemainedSource {
public:
    virtual const Reactive<int>& Remained() const = 0;
    virtual const Reactive<int>* Wanted() const { return nullptr; }  // of it; none: nobody counts

protected:
    ~IRemainedSource() = default;
};

// Where a room keeps its portions, and where their number hangs from the first delivery of the day to the last.
class StorageBehaviour : public Behaviour, public INavigationSource {
public:
    Weak<SceneObject> storagePoint, indicatorPoint;
    AssetName<Template> indicator;
    FIELDS(storagePoint, indicatorPoint, indicator);
    vec3 Point() const { return storagePoint->World().position; }
    void ShowIndicator(const Ref<ModuleController>& room);
    void HideIndicator();

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

private:
    void OnDisable() override { HideIndicator(); }
    Shown<WorldSpaceEffect> shown;
};

// A room with portions in it.
class PortionsRoomController : public FacilitiesModuleController, public IRemainedSource {
public:
    const Reactive<int>& Remained() const override { return stock; }
    StorageBehaviour& Storage() const { return *WorldObject()->Get<StorageBehaviour>(); }

protected:
    Reactive<int> stock;
};

// Where a group makes one piece after the other, as long as that phase of its day lasts.
class ICraftRoom {
public:
    virtual void OnCraftPhaseStarted() {}
    virtual void OnCraftPhaseFinished() {}
    virtual bool EnoughCrafted() const { return false; }
    virtual Ref<IStackState> CraftOne(IAgent& worker) = 0;  // none: he can't now, and passes the time

protected:
    ~ICraftRoom() = default;
};

// The machines of such a room: whatever stands there and is used.
std::vector<Weak<InteractionFacilityBehaviour>> CraftFacilities(const FacilitiesModuleController& room);
Weak<InteractionFacilityBehaviour> FreeCraftFacility(
    const FacilitiesModuleController& room);  // any; none: all are taken

// The kitchen, the laboratory. What its equipment is worth goes into every portion.
class ProductionRoomController : public PortionsRoomController, public ICraftRoom {
public:
    const Reactive<int>* Wanted() const override;
    virtual Stat CraftedStat() const = 0;
    bool EnoughCrafted() const override { return stock.Value() >= Wanted()->Value(); }
    Ref<IStackState> CraftOne(IAgent& worker) override;
    int Craft();               // one more; 0: there are enough
    int Withdraw(int wanted);  // so many, or what there is
    void PutBack(int amount) { stock = stock.Value() + amount; }

    const Reactive<FacilityTier>& Effect() const { return effect; }      // of a portion that is made now,
    const FacilityTier& CraftedEffect() const { return craftedEffect; }  // and of those of today
    void CalculateEffect();

    void OnCraftPhaseStarted() override;
    void OnCraftPhaseFinished() override;
    void OnDeliveringPhaseFinished() { Storage().HideIndicator(); }

protected:
    virtual FacilityTier BasicEffect() const = 0;
    virtual float TimeFactor(const BaseAgentController& worker) const = 0;  // of his work
    void PrepareModule() override;
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override {
        CalculateEffect();
    }

private:
    Reactive<FacilityTier> effect;
    FacilityTier craftedEffect;
};

// A dining hall, a medical office.
class ServingRoomController : public PortionsRoomController {
public:
    virtual int PatientsAmount() const = 0;  // who get their portion here
    int Required() const { return std::max(PatientsAmount() - onTheWay, 0); }
    int LeftToCap() const { return std::max(cap - onTheWay, 0); }  // that may still be fetched for it
    void SetCap(int to) { cap = to; }

    void OnWithdrawn(int amount) { onTheWay += amount; }
    void Receive(int amount);
    void Spend();

    void OnDeliveringPhaseStarted();
    void ThrowAway();  // what is left at the end

private:
    int cap = 0, onTheWay = 0;
    int received = 0, spent = 0;  // today
};

// Promises each room a first share of what it needs, then tops them all up; the last one comes first.
std::vector<int> ShareOut(int portions, const std::vector<int>& required, float firstShare);

// ---- what one sees of it

// A number with a picture: how many there are, and of how many.
class RemainedIndicator : public WorldSpaceEffect {
public:
    Weak<Label> text;
    Weak<SceneObject> face;   // beats with every change
    Color madeColor = White;  // of the first number where there are two
    MORE_FIELDS(WorldSpaceEffect, text, face, madeColor);

private:
    void OnPlay(const UiContext& context) override;
    void OnStop() override { changes.Clear(); }
    void Write(const IRemainedSource& source);
    Subscriptions changes;
    Ref<Tween> beat;
};

// Things in the scene of such a room, or in a model there, that are only seen while something is left.
class StuffToggleBehaviour : public Behaviour {
public:
    std::vector<Weak<SceneObject>> stuff;
    FIELDS(stuff);

private:
    void OnEnable() override;
};

// On a trolley: how much is on it.
class TrolleyIndicatorRequester : public Behaviour {
public:
    Weak<SceneObject> indicatorPoint;
    AssetName<Template> indicator;
    FIELDS(indicatorPoint, indicator);

private:
    void OnEnable() override;
    void OnDisable() override;
    Shown<WorldSpaceEffect> shown;
};
