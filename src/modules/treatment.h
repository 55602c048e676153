#pragma once
#include "agents/job_dispatcher.h"
#include "modules/facilities_module.h"
#include "modules/interaction_facility.h"

class PatientController;
class TreatmentFacility;

// A patient has himself treated: an injection, radiation, a talk. He goes to a place, waits for somebody of the staff,
// is treated, and does what `FollowUp` says. The place is his until that is over, too.
class TreatmentTask : public AgentTask, public IJob {
public:
    // At this place, or any that is free; for so long, or as long as it takes there.
    explicit TreatmentTask(Weak<TreatmentFacility> chosen = {}, float seconds = 0)
        : place(std::move(chosen)), seconds(seconds) {}
    int Priority() const override { return 500; }
    PatientController& Patient() const;
    void OnTreatmentStarted(float staffSeconds);  // by the place

    SequenceSSM::States StatesFor(IAgent& staff) override;
    bool IsOpen() const override { return !isStarted && !IsOver(); }
    vec3 Place() const override;

protected:
    friend class TreatmentFacility;
    friend class TreatmentLine;
    void OnStart() override;
    virtual Ref<IStackState> FindPlace() = 0;  // the way there, through the line or not
    virtual void RequestTreatment() = 0;       // he is there
    virtual void OnStarted() {}
    virtual SequenceSSM::States AfterTreatment() { return {}; }  // he still has his place
    virtual void OnTreated() {}
    Weak<TreatmentFacility> place;

private:
    const float seconds;
    bool isStarted = false;
};

// A bed or a seat for a patient, its first place, and beside it one for whoever treats him.
class TreatmentFacility : public InteractionFacilityBehaviour {
public:
    bool topPriority = false;  // taken before the others
    MORE_FIELDS(InteractionFacilityBehaviour, topPriority);

    bool IsFree() const { return IsInteractionAvailable(0); }
    Ref<Booking> Occupy(std::function<void()> whenFree = {}) { return interactionInfos.at(0)->Occupy(whenFree); }
    Ref<IStackState> PatientOccupyState(TreatmentTask& task);       // who has occupied it goes there, and stays
    Ref<IStackState> StaffState(IAgent& staff, float seconds = 0);  // 0: as long as it takes him
    virtual SequenceSSM::States PatientTreatmentStates(PatientController& patient, float staffSeconds);
    vec3 ApproachPoint(int place) const { return interactionInfos.at(place)->ApproachPoint(); }

protected:
    virtual float VisitTime(IAgent&) const { return CurrentTierInfo().time; }  // of the staff
    Ref<IStackState> Treated(PatientController& patient, float seconds);
    void OnStarted(IAgent& agent, InteractionInfo& spot) override;

private:
    Weak<TreatmentTask> patientsTask;
};

// All such places of a room, and the line before them.
class TreatmentLine {
public:
    explicit TreatmentLine(const FacilitiesModuleController& room) : room(room) {}
    Ref<IStackState> AccomodatePatient(TreatmentTask& task);
    void LetIn();                     // as many as there are places for
    void Close() { isOpen = false; }  // nobody comes in from the line
    void Open();
    int Places() const { return int(AllPlaces().size()); }  // taken or not

private:
    std::vector<Weak<TreatmentFacility>> AllPlaces() const;
    Weak<TreatmentFacility> FreePlace() const;
    Ref<IStackState> Occupy(TreatmentTask& task, TreatmentFacility& place);
    const FacilitiesModuleController& room;
    bool isOpen = false;
};
