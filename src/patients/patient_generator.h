#pragma once
#include "core/ecs/component.h"
#include "core/ecs/main_controller.h"
#include "engine/flow/observable.h"
#include "engine/tween/tween.h"
#include "world/center_life.h"

class IntradayTimestamp;
class PatientController;
enum class Gender : int;

ENUM(PatientsCure, Regular, Genetics);  // see CureStrategy

// When trucks bring new patients, how many, and how they are cured. Minutes are those of the center's clock, unless
// said otherwise.
class PatientsGenerationSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(PatientsGenerationSettings);
    FIELDS(minInterval, maxInterval, freeBedsFactor, cap, spawnInterval, minMinutesToCure, maxMinutesToCure,
           truckNotificationBefore, addToArriveTimer, cure);
    int minInterval = 300, maxInterval = 500;                  // from one truck to the next, without the end
    float freeBedsFactor = 0.5f;                               // as many as this part of the free beds come at least,
    int cap = 12;                                              // and never more than this
    float spawnInterval = 0.6f;                                // seconds until the next one gets off
    float minMinutesToCure = 24.5f, maxMinutesToCure = 26.5f;  // real ones, from the arrival in the cell
    int truckNotificationBefore = 60;                          // a truck is announced so early,
    int addToArriveTimer = 10;                                 // for so much later than it drives in
    PatientsCure cure{};
};

ENUM(GenerationState, None, Ready, Arrive, Generating);  // `Ready`: no truck is here

// A vehicle whose body bounces while it is here: its engine runs.
class TruckBehaviour : public Behaviour {
public:
    Weak<SceneObject> carcase;
    float upDistance = 0.5f, upTime = 0.2f;  // units, seconds
    FIELDS(carcase, upDistance, upTime);
    void OnStarted();
    void OnAway();

private:
    Ref<Tween> bounce;
};

// The stop of the truck. Its animator plays the visit and calls at the stop and at the end.
class PatientGeneratorBehaviour : public EntityBehaviour {
public:
    TYPE_ALIAS(PatientGeneratorBehaviour);
    Weak<TruckBehaviour> vehicle;                // none: one that does not bounce
    std::vector<Weak<SceneObject>> spawnPoints;  // where patients get off
    FIELDS(vehicle, spawnPoints);
    void Arrive();
    void Away();
    void OnTrackArrived();
    void OnTrackAway();
    CALLS(OnTrackArrived, OnTrackAway);
};

// Brings new patients by truck, as many as there are beds for.
class PatientGeneratorController : public MainController, public ICenterLife {
public:
    TYPE_ALIAS(PatientGeneratorController);
    void Disable() override;
    void Activate() override;  // the first truck of all comes soon
    void Deactivate() override;
    const Reactive<GenerationState>& State() const { return state; }

    void TryStartArrive();               // now, or when the one before has left
    void ForceStartTruck(int patients);  // the same, with so many
    void OnTruckArrived();
    void OnTruckAway();

    // Somebody new appears there and finds his way through admissions.
    static Task<> GetOff(Ref<PatientController> patient, Pose at);

    // Somebody who is at home at once. None without a bed for him.
    Task<Ref<PatientController>> SpawnSettledDownPatient(Gender gender, int32_t config);
    Task<Ref<PatientController>> SpawnSettledDownPatient(bool isSpecial);

private:
    Task<Ref<PatientController>> SettledDownPatient(Ref<PatientController> patient);
    Task<Weak<SceneObject>> CustomWorldObjectInit() override;
    void PrimeInitialization() override;
    void StartArrive();
    void ScheduleNextTruck(int minInterval, int maxInterval, bool ignoreCard);
    int BatchSize() const;
    Task<> SpawnPatient(int number);
    PatientGeneratorBehaviour& Scene() const { return *WorldObject()->Get<PatientGeneratorBehaviour>(); }

    Ref<PatientsGenerationSettings> settings;
    Reactive<GenerationState> state;
    int tutorialPatientsAmount = 0;  // of the next truck; 0: as many as there are beds for
    bool isFirstVisit = false, isWaitingForStartingArrive = false;
    Ref<IntradayTimestamp> truckTimer, notificationTimer;
    Subscription spawning;
};
