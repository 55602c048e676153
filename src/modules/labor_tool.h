#pragma once
#include "modules/interaction_facility.h"

class PatientController;

// Equipment that patients work at in their work hours, one at each of its places. Somebody takes hold of it once and
// then makes one piece after the other.
class LaborToolFacility : public InteractionFacilityBehaviour {
public:
    int Places() const { return int(interactionInfos.size()); }
    virtual bool IsAvailableForWork() const { return true; }  // else everybody leaves after his piece
    Ref<IStackState> WayToWork(PatientController& worker, int place);
    Ref<Booking> BeginWork(PatientController& worker, int place);  // until it is given back, it moves along with him
    Ref<IStackState> Interact(IAgent& worker, float seconds = -1, int place = -1) override;  // one piece
    virtual float Productivity() const { return 0; }  // of one worker, an hour; for what is made while nobody looks

    void OnStarted(IAgent& worker, InteractionInfo& spot) override;
    void OnCompleted(IAgent& worker, InteractionInfo&) override { OnPieceDone(worker); }

protected:
    virtual float PieceTime() const { return CurrentTierInfo().time; }  // seconds
    float PerHour(float made) const { return PieceTime() > 0 ? made * 3600 / PieceTime() : 0; }
    virtual void OnPieceDone(IAgent& worker) = 0;
    virtual void TakePlace(IAgent& worker, InteractionInfo& spot);
    virtual void LeavePlace(IAgent&) {}
    void OnPostLoadedTier() override;

private:
    void EndWork(PatientController& worker, InteractionInfo& spot);
};

// Fetches energy or water from below, for good.
class ResourceToolFacility : public LaborToolFacility {
public:
    float Productivity() const override;

protected:
    void OnPieceDone(IAgent& worker) override;
};

// Six walk in a circle and turn it, each behind a bar. The more they are, the faster it goes.
class BigWaterDrillFacility : public ResourceToolFacility {
public:
    Weak<SceneObject> rotationRoot;  // turns with the "Rotor" of the model; its children are the places behind the bars
    std::vector<float> rotationSpeed;  // degrees a second, by the number of workers from 1 up
    MORE_FIELDS(ResourceToolFacility, rotationRoot, rotationSpeed);

    void OnStarted(IAgent& worker, InteractionInfo& spot) override;

private:
    void TakePlace(IAgent& worker, InteractionInfo& spot) override;
    void LeavePlace(IAgent& worker) override;
    void OnPostLoadedTier() override;
    void OnUpdate(float seconds) override;
    void ShowRotation();
    int WorkersActive() const;
    Weak<SceneObject> rotor, agentsParent;
};
