#pragma once
#include "events/genetics_rooms.h"
#include "patients/discharge.h"

class ShuttleStopController;

// What the patients of Dark Mesa do twice a day, until a dose cures one of them and he goes home.

// A visit to one of the two rooms. He lies down, a bioengineer comes, and the bed is free again.
class BasePatientGeneticsTask : public TreatmentTask {
public:
    // A lesson wants this bed, this bioengineer and so many seconds; others take what comes.
    struct Wishes {
        Weak<GeneticsBed> bed;
        Weak<IAgent> bioengineer;
        float seconds = 0;
    };
    BasePatientGeneticsTask(GeneticsRoomController& room, const Wishes& wishes)
        : TreatmentTask(wishes.bed, wishes.seconds), room(room), bioengineer(wishes.bioengineer) {}

    Weak<IAgent> PreferredWorker() const override { return bioengineer; }
    SequenceSSM::States StatesFor(IAgent& staff) override;

protected:
    void OnStart() override;
    void OnTreated() override;
    const Weak<IAgent>& Bioengineer() const { return bioengineer; }

private:
    Ref<IStackState> FindPlace() override;
    void RequestTreatment() override;
    Weak<GeneticsRoomController> room;
    Weak<IAgent> bioengineer;  // who is wanted, and then who comes
};

class PatientBiomaterialsTask : public BasePatientGeneticsTask {
public:
    explicit PatientBiomaterialsTask(BiomaterialsModuleController& room, const Wishes& wishes = {})
        : BasePatientGeneticsTask(room, wishes) {}
    int Rank() const override { return 1; }  // whoever can be cured goes first

private:
    SequenceSSM::States AfterTreatment() override;
    void OnTreated() override;
};

// The dose is spent and he is cured in one step. On the bed he hears it, and from there he goes home.
class PatientCureInjectionTask : public BasePatientGeneticsTask {
public:
    explicit PatientCureInjectionTask(InjectionModuleController& room, const Wishes& wishes = {},
                                      bool instantCure = false)
        : BasePatientGeneticsTask(room, wishes), instantCure(instantCure) {}

private:
    void OnStart() override;
    void OnStarted() override;
    SequenceSSM::States AfterTreatment() override;
    Ref<AgentTask> FollowUp() override;
    void GetUp();
    Ref<Booking> dose;
    bool instantCure;  // he doesn't wait for the player
};

// Out of the injection room, where he pays, to the best shuttle that has a seat for him. Without one he walks.
class PatientShuttleOrLeaveTask : public PatientLeaveCenterTask {
    SequenceSSM::States Way() override;
    Ref<IStackState> EvaluateShuttles();
    Ref<IStackState> TryEnterShuttle(ShuttleStopController& stop);
    Ref<Booking> seat;
};

// Each time every one of them is cured, if there is a dose for him, or else gives a sample.
class PatientGeneticsPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* sector, const SchedulePhaseInfo& info) const override;
};
