/*
 * Keeps agents walking between random points, runs patients back to their cells, and puts new
 * people into the current center. Roaming is offered by one shared task source, which a schedule
 * phase adds to a group's brains and the spawner adds to each new worker. Every roaming task is a
 * single walk: its first state picks the target, then turns into the move. The spawner also
 * supplies the points that the shared source picks from.
 */
#include "agents/roaming.h"

#include "agents/agent.h"
#include "agents/brain.h"
#include "agents/patrol.h"
#include "app/game.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/state_machines/waiting_states.h"
#include "core/util/collections.h"
#include "engine/flow/task.h"
#include "engine/scene/instantiate.h"
#include "modules/admissions.h"
#include "modules/cell.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "world/center_controller.h"

namespace {

class FindWhereToRoamTo : public CheckCompletionState {
public:
    FindWhereToRoamTo(AgentTask& task, MoveMode mode) : CheckCompletionState(task), mode(mode) {}

private:
    void Continue(SequenceSSM& machine) override {
        Weak<SceneObject> point = DraftRoamingTaskSource::Instance()->GetNextPoint(Agent().Transform());
        // With no point far enough away, the wait is pushed on top and this state stays beneath
        // it; the move below takes this state's place instead.
        if (!point) return machine.PushState(Make<WaitState>(5.f));
        machine.ReplaceState(Make<MoveState>(Agent(), point->World().position, MoveState::Options{.mode = mode}));
    }
    MoveMode mode;
};

class DraftRoamTask : public StackTask {
public:
    explicit DraftRoamTask(MoveMode mode) : mode(mode) {}
    // The same 5 that the source announces in NextTaskInfo; change both together.
    int Priority() const override { return 5; }

private:
    SequenceSSM::States States() override { return {Make<FindWhereToRoamTo>(*this, mode)}; }
    MoveMode mode;
};

}  // namespace

Weak<SceneObject> DraftRoamingTaskSource::GetNextPoint(const SceneObject& from) const {
    return RandomElement(roamingPositions, [&](const Weak<SceneObject>& point) {
        // Strictly farther: with the default of 15, a point exactly 15 away is left out. This also
        // rules out the point where the agent stands.
        return glm::distance(point->World().position, from.World().position) > minDistance;
    });
}

Ref<AgentTask> DraftRoamingTaskSource::GetNextTask(IAgent&, const TaskInfo&) {
    // Anything but Walk becomes Run, so no other mode reaches the move.
    return Make<DraftRoamTask>(mode == MoveMode::Walk ? MoveMode::Walk : MoveMode::Run);
}

// ---- a phase

void DraftRoamingSchedulePhase::StartPhase(const Agents& existing) {
    for (const Weak<IAgent>& agent : existing) OperateNewAgent(*agent);
}

void DraftRoamingSchedulePhase::OperateNewAgent(IAgent& agent) {
    agent.Brain()->AddTaskSource(DraftRoamingTaskSource::Instance());
}

void DraftRoamingSchedulePhase::FinishPhase(const Agents& agents) {
    // Takes away only the offer of further walks; nothing here cancels a walk under way.
    for (const Weak<IAgent>& agent : agents) agent->Brain()->RemoveTaskSource(DraftRoamingTaskSource::Instance());
}

// ---- home

SequenceSSM::States DraftMoveTask::States() {
    return {Make<MoveState>(Agent(), target, MoveState::Options{.mode = mode})};
}

Ref<AgentTask> GoBackToCellsSource::GetNextTask(IAgent& patient, const TaskInfo&) {
    // The cast is unchecked, so this phase may only serve groups made up of patients. The cell's
    // spawn point is read now and stays the target even if the patient gets another cell on the
    // way.
    return Make<DraftMoveTask>(1000, MoveMode::Run, static_cast<PatientController&>(patient).Cell().SpawnPoint());
}

// Asks the brain to consider the run at once.
void GoBackToCellsSource::OnAddedToAgent(IAgent& patient) { patient.Brain()->ReviewTaskSource(*this); }
// Removing itself on assignment is what makes the run happen once; otherwise the source would go
// on offering it at priority 1000.
void GoBackToCellsSource::OnTaskAssigned(AgentTask&, IAgent& patient) { patient.Brain()->RemoveTaskSource(*this); }

// ---- somebody new

DraftAgentsSpawner& DraftAgentsSpawner::Here() {
    // Built on first use, then shared by later calls.
    if (Instance()) return *Instance();
    SceneObject& center = *Game::CurrentCenter->WorldObject();
    Weak<SceneObject> people = Instantiate(Content::Get<Template>("DraftPeople")->Root(), {&center});
    DraftAgentsSpawner& spawner = *people->Get<DraftAgentsSpawner>();
    for (const PointInfo& ground : center.Get<PatrolMechanic>()->SamplePoints()) {
        Weak<SceneObject> point = SceneObject::New("Point", &*people);
        point->SetWorld({ground.position});
        spawner.staffPoints.push_back(point);
    }
    // A copy of the list, so it has to follow the loop that fills staffPoints.
    people->Get<DraftRoamingTaskSource>()->roamingPositions = spawner.staffPoints;
    // Without an arrivals stop the patient points stay as the template has them; if that is empty,
    // SpawnPatient does nothing.
    if (const Weak<SceneObject>& stop = center.Get<CenterBehaviour>()->arrivals)
        spawner.patientPoints = stop->Get<PatientGeneratorBehaviour>()->spawnPoints;
    return spawner;
}

void DraftAgentsSpawner::SpawnPatient() {
    auto admissions = Game::CurrentCenter->GetModule<AdmissionsController>();
    if (patientPoints.empty() || !admissions || !admissions->HasSpaceForPatient()) return;
    // No patient may come back, and then nobody gets off. The arrival runs on by itself, and
    // nothing here waits for it.
    if (Ref<PatientController> patient = Game::CurrentCenter->PatientsFellowship()->CreateRandomPatient())
        PatientGeneratorController::GetOff(patient, RandomElement(patientPoints)->World()).Forget();
}

void DraftAgentsSpawner::SpawnStaff() {
    SpawnAsync(Game::CurrentCenter->WorldObject()->Get<CenterBehaviour>()->staff.Get()).Forget();
}

Task<> DraftAgentsSpawner::SpawnAsync(SceneObject* root) {
    Ref<Entity> entity = Dimension::Current()->CreateEntity(RandomElement(staffConfigs).ID());
    Ref<BaseAgentController> agent = MainControllerOf<BaseAgentController>(*entity);
    // The place and parent must be known before Initialize runs.
    agent->SetInstantiationInfo({RandomElement(staffPoints)->World(), root});
    co_await agent->Initialize();
    agent->Brain()->AddTaskSource(DraftRoamingTaskSource::Instance());
    // Started last, so that the brain already has roaming to choose from.
    agent->Brain()->StartBrain();
}
