/*
 * Brings new patients by truck and can also place patients straight into cells. A timer starts the
 * truck, and the scene's animation reports its arrival and departure back to the controller, which
 * moves from Ready to Arrive to Generating and back. While the truck stands, a loop spawns
 * patients one by one; its last round sends the truck off, and the departure schedules the next. A
 * truck asked for in the meantime is remembered and starts as soon as the present one is away.
 */
#include "patients/patient_generator.h"

#include <cmath>

#include "agents/brain.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/time/time_scale.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/ecs/entity_bindings.h"
#include "core/util/collections.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/world/animator.h"
#include "modules/admissions.h"
#include "patients/patients_fellowship.h"
#include "progression/tutorial.h"
#include "ui/audio.h"
#include "world/center_controller.h"
#include "world/center_time.h"
#include "world/doors.h"

using std::chrono::minutes;

// ---- the truck

void TruckBehaviour::OnStarted() {
    // Built only once, so the target height is taken from the carcase's place before any bouncing.
    // Later trucks restart the same tween.
    if (!bounce) {
        vec3 up = carcase->Local().position + vec3(0, upDistance, 0);
        bounce = TweenPosition(*carcase, up, upTime)->SetLoops(-1, true);
    }
    bounce->Restart();
}
void TruckBehaviour::OnAway() {
    if (bounce) bounce->Rewind();
}

void PatientGeneratorBehaviour::Arrive() {
    // The animator may still stand at speed 0 from the last stop; without this the arrival
    // wouldn't move.
    Away();
    Owner().Get<Animator>()->Play(NameHash("Arrive"));
    if (vehicle) vehicle->OnStarted();
}
void PatientGeneratorBehaviour::Away() { Owner().Get<Animator>()->speed = 1; }
void PatientGeneratorBehaviour::OnTrackArrived() {
    // Freezes the animation at the stop. It goes on when the controller calls Away, and only then
    // can OnTrackAway be reached.
    Owner().Get<Animator>()->speed = 0;
    MainControllerOf<PatientGeneratorController>(Entity())->OnTruckArrived();
}
void PatientGeneratorBehaviour::OnTrackAway() {
    Owner().Get<Animator>()->Play(NameHash("Idle"));
    if (vehicle) vehicle->OnAway();
    // Comes last, because the controller may start a waiting truck at once. Idle and the end of
    // the bouncing would otherwise undo that new arrival.
    MainControllerOf<PatientGeneratorController>(Entity())->OnTruckAway();
}

// ---- when

Task<Weak<SceneObject>> PatientGeneratorController::CustomWorldObjectInit() {
    co_return *Game::CurrentCenter->WorldObject()->Get<CenterBehaviour>()->arrivals;
}

void PatientGeneratorController::PrimeInitialization() {
    settings = Entity().GetComponent<PatientsGenerationSettings>();
    isFirstVisit = FirstTimeInitialization();
    state = GenerationState::Ready;
}

void PatientGeneratorController::Activate() {
    if (Tutorial::TutorialMode.Value()) return;  // the first lesson sends the first truck
    // On the first visit the truck comes after a short wait that no card changes. Later visits may
    // draw anything from 1 up to the usual maximum.
    if (isFirstVisit) ScheduleNextTruck(1, 5, true);
    else ScheduleNextTruck(1, settings->maxInterval, false);
}

void PatientGeneratorController::Deactivate() {
    // Patients still on the truck are dropped along with both timers, so none of these callbacks
    // runs after the center is closed.
    spawning.End();
    for (const Ref<IntradayTimestamp>& timer : {truckTimer, notificationTimer})
        if (timer) timer->Cancel();
}

void PatientGeneratorController::Disable() {
    Deactivate();
    MainController::Disable();
}

static int FreeBeds() {
    // Counts places, not cells: two cells with 2 and 1 free give 3.
    int free = 0;
    for (const CellInfo& cell : Game::CurrentCenter->PatientsFellowship()->AvailableCells()) free += cell.freeSpace;
    return free;
}

void PatientGeneratorController::ScheduleNextTruck(int minInterval, int maxInterval, bool ignoreCard) {
    int wait = Chance().Int(minInterval, maxInterval);
    if (!ignoreCard)
        wait = int(std::nearbyint(Game::Cards->GetCard<ValueCard>(CardId::SearchParty)->Factor() * float(wait)));
    wait = std::max(wait, 1);  // the present minute would be that of tomorrow
    CenterTimeController& clock = *Game::CurrentCenter->CenterTimeController();
    truckTimer = clock.ScheduleOnceAfterTime(minutes(wait), [this](IntradayTimestamp&) { TryStartArrive(); });

    TimeSpan announced =
        (truckTimer->timeSpan + minutes(settings->addToArriveTimer)) % TimeSpan(std::chrono::hours(24));
    auto announce = [announced] { Game::MessageBroker.Publish(TruckMessage{announced}); };
    // With a wait of 30 and a notice of 10 minutes the message goes out after 20. If the wait is
    // no longer than the notice, it goes out right now.
    int lead = wait - settings->truckNotificationBefore;
    if (lead <= 0) return announce();
    if (notificationTimer) notificationTimer->Cancel();
    notificationTimer = clock.ScheduleOnceAfterTime(minutes(lead), [announce](IntradayTimestamp&) { announce(); });
}

void PatientGeneratorController::TryStartArrive() {
    // Only one truck can be under way. Further requests merge into a single flag, which
    // OnTruckAway looks at.
    if (state.Value() == GenerationState::Ready) StartArrive();
    else isWaitingForStartingArrive = true;
}

void PatientGeneratorController::ForceStartTruck(int patients) {
    // Kept until a truck arrives, which uses it up.
    tutorialPatientsAmount = patients;
    TryStartArrive();
}

void PatientGeneratorController::StartArrive() {
    isWaitingForStartingArrive = false;
    state = GenerationState::Arrive;
    Scene().Arrive();
    if (Audio::Instance()) Audio::Instance()->PlaySound(SoundType::TruckHorn);
}

void PatientGeneratorController::OnTruckAway() {
    // A remembered request goes first and skips Ready and the timer; the next truck is scheduled
    // when that one has left.
    if (isWaitingForStartingArrive) return StartArrive();
    state = GenerationState::Ready;
    ScheduleNextTruck(settings->minInterval, settings->maxInterval, false);
}

// ---- who

int PatientGeneratorController::BatchSize() const {
    int free = FreeBeds();
    // With a factor of 0.5 and 7 free beds at least 4 come, if the cap is higher. With 30 free
    // beds and a cap of 10 the least would be 15, so the cap itself is taken. The result never
    // exceeds the free beds, and is 0 when there are none.
    int least = int(std::ceil(settings->freeBedsFactor * float(free))), most = settings->cap;
    if (least < most) most = Chance().Int(least, most + 1);
    return std::min(free, most);
}

void PatientGeneratorController::OnTruckArrived() {
    state = GenerationState::Generating;
    // Reset while reading, so the amount asked for holds for one truck only. Zero or less means
    // the usual batch.
    int asked = std::exchange(tutorialPatientsAmount, 0), amount = asked > 0 ? asked : BatchSize();
    // The loop below spawns before it compares, so an empty batch has to leave here.
    if (amount == 0) return Scene().Away();
    // The lambda keeps its own count between rounds. With an amount of 3 it spawns numbers 0, 1
    // and 2, and the third round also sends the truck away. Forget means that no round waits for a
    // patient to finish loading.
    spawning = Every(settings->spawnInterval / TimeScale::Scale, [this, amount, number = 0]() mutable {
        SpawnPatient(number++).Forget();
        if (number < amount) return;
        Scene().Away();
        spawning.End();
    });
}

Task<> PatientGeneratorController::SpawnPatient(int number) {
    PatientsFellowship& patients = *Game::CurrentCenter->PatientsFellowship();
    // Asked anew for each patient, since those before him have taken beds.
    std::vector<CellInfo> cells = patients.AvailableCells();
    bool isShown = Tutorial::TutorialMode.Value() && number == 0 && cells.size() > 1;  // his way is always the same
    CellInfo cell = isShown ? cells[1] : RandomElement(cells);
    // Beds can run out between choosing the batch and this patient; then nobody is created.
    if (cell.freeSpace == 0) co_return;
    Ref<PatientController> patient = patients.CreatePatient(cell);
    const auto& points = Scene().spawnPoints;
    // Patients take the spawn points in turn: with 3 points, number 4 gets the one at index 1.
    co_await GetOff(patient, points[number % points.size()]->World());
}

Task<> PatientGeneratorController::GetOff(Ref<PatientController> patient, Pose at) {
    // Place and parent must be known before Initialize, which creates him in the scene.
    patient->SetInstantiationInfo({at, Game::CurrentCenter->WorldObject()->Get<CenterBehaviour>()->patients});
    co_await patient->Initialize();
    if (ExistingMainController(patient->Entity()) != patient) co_return;  // the player has left
    patient->Transform().Get<BaseOutdoorsHandler>()->SetOutdoors(true);
    // Added before the brain starts, so admissions is already among his choices when he first
    // looks for something to do.
    patient->Brain()->AddTaskSource(*Game::CurrentCenter->GetModule<AdmissionsController>());
    patient->Brain()->StartBrain();
}

// ---- who is there already

Task<Ref<PatientController>> PatientGeneratorController::SpawnSettledDownPatient(Gender gender, int32_t config) {
    PatientsFellowship& patients = *Game::CurrentCenter->PatientsFellowship();
    CellInfo cell =
        RandomElement(patients.AvailableCells(), [gender](const CellInfo& one) { return one.Takes(gender); });
    // No cell with room for this gender: the caller gets a finished task that holds nullptr.
    if (cell.freeSpace == 0) return SettledDownPatient(nullptr);
    return SettledDownPatient(patients.CreatePatient(config, cell.id));
}

Task<Ref<PatientController>> PatientGeneratorController::SpawnSettledDownPatient(bool isSpecial) {
    PatientsFellowship& patients = *Game::CurrentCenter->PatientsFellowship();
    CellInfo cell = RandomElement(patients.AvailableCells());
    if (cell.freeSpace == 0) return SettledDownPatient(nullptr);
    return SettledDownPatient(isSpecial ? patients.CreateSpecialPatientDebug(cell) : patients.CreatePatient(cell));
}

Task<Ref<PatientController>> PatientGeneratorController::SettledDownPatient(Ref<PatientController> patient) {
    if (!patient) co_return nullptr;
    // Settled before Initialize, because FinishInitialization picks his look and indicators by the
    // cell status.
    patient->Community().Settle(*patient);
    co_await patient->Initialize();
    if (ExistingMainController(patient->Entity()) != patient) co_return nullptr;  // the player has left
    patient->Brain()->StartBrain();
    // Waits until he is initialized and his brain runs, unlike Settle above, which needs only his
    // data.
    patient->Community().SettleDownPatientOnline(*patient);
    co_return patient;
}
