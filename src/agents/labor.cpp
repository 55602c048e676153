/*
 * Staffs tools with patients when a work phase starts and calls them off when it ends. The
 * controller asks its sources for shifts, gives the places to the neediest patients and puts a
 * task source for one place into the brain of each. The task made from it walks him to the tool,
 * then works piece after piece until the tool can't be used or the task is marked to end.
 * FollowLabor has to run before the wanted places are asked for, as it sets laborStatus.
 */
#include "agents/labor.h"

#include <algorithm>
#include <numeric>

#include "agents/brain.h"
#include "app/game.h"
#include "core/util/collections.h"
#include "modules/labor_tool.h"
#include "patients/patients_fellowship.h"
#include "world/center_controller.h"

// ---- a worker

namespace {

// Goes to his place and works there, piece after piece.
class WorkTask : public StackTask {
public:
    explicit WorkTask(Workplace workplace) : workplace(std::move(workplace)) {}
    int Priority() const override { return 500; }
    bool IsPossible() const {
        return workplace.tool && workplace.tool->IsAvailableForWork() &&
               (isStarted || workplace.tool->IsInteractionAvailable(workplace.interactionIndex));
    }
    Ref<IStackState> NextPiece() {
        // BeginWork runs before the first piece alone. Until then isStarted is false, and he
        // counts as still on his way.
        if (!std::exchange(isStarted, true)) Hold(workplace.tool->BeginWork(Patient(), workplace.interactionIndex));
        return workplace.tool->Interact(Patient(), -1, workplace.interactionIndex);
    }
    // On his way he is called off at once; a piece that was begun is finished first.
    void CancelOrMarkForCompletion() { isStarted ? MarkForCompletion() : Cancel(); }

private:
    PatientController& Patient() const { return static_cast<PatientController&>(Agent()); }
    SequenceSSM::States States() override;
    Workplace workplace;
    bool isStarted = false;
};

class WorkDecision : public CheckCompletionState {
public:
    explicit WorkDecision(WorkTask& task) : CheckCompletionState(task), task(task) {}

private:
    bool AdditionalCompletionConditions() override { return !task->IsPossible(); }
    void Continue(SequenceSSM& machine) override { machine.PushState(task->NextPiece()); }
    Weak<WorkTask> task;
};

SequenceSSM::States WorkTask::States() {
    return {workplace.tool->WayToWork(Patient(), workplace.interactionIndex), Make<WorkDecision>(*this)};
}

}  // namespace

// Offers a place to one patient, once.
class WorkTaskSource : public Object, public ITaskSource {
public:
    WorkTaskSource(PatientController& patient, Workplace workplace)
        : patient(patient), workplace(std::move(workplace)) {}
    TaskInfo NextTaskInfo(IAgent&) override { return {workplace.tool && patient->IsCapableOfVisits() ? 500 : -1}; }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo& info) override {
        return info.priority < 0 ? nullptr : Make<WorkTask>(workplace);
    }
    // Offered once: the source leaves the brain when its task is taken. The controller's list
    // still holds it for StopWorking.
    void OnTaskAssigned(AgentTask&, IAgent& agent) override { agent.Brain()->RemoveTaskSource(*this); }
    void StopWorking() {
        if (!patient) return;
        patient->Brain()->RemoveTaskSource(*this);
        if (auto task = patient->Brain()->CurrentTask<WorkTask>()) task->CancelOrMarkForCompletion();
    }

private:
    Weak<PatientController> patient;
    Workplace workplace;
};

// ---- a shift

LaborShift::LaborShift(int desired, std::vector<Workplace> places)
    : workplaces(std::move(places)), desired(std::min(desired, int(workplaces.size()))) {
    // Shuffled, so that it isn't the same tools that stay empty when fewer workers are wanted than
    // there are places.
    Shuffle(workplaces);
}

// With 4 places, 3 wanted and 1 assigned it is 2 / 4 = 0.5. Above 0 there is a place left for
// Assign.
float LaborShift::Priority() const {
    return workplaces.empty() ? -1 : float(desired - assigned) / float(workplaces.size());
}

Workplace LaborShift::Assign() { return workplaces.at(assigned++); }

// ---- a source

void LaborSource::FollowLabor(::Entity& entity) {
    laborStatus = entity.GetOrAddComponent<LaborStatusComponent>();
    newTools = Game::MessageBroker.Receive<FacilityUpgradeMessage>().Subscribe(
        [this](const FacilityUpgradeMessage& message) { StaffNewTool(message); });
}

std::vector<Workplace> LaborSource::Workplaces(bool onlyOpen) const {
    std::vector<Workplace> all;
    for (const FacilitiesModuleController* room : LaborRooms()) {
        if (onlyOpen && !IsOpenForWork(*room)) continue;
        for (const Weak<IFacility>& facility : room->Facilities())
            if (auto* tool = dynamic_cast<LaborToolFacility*>(facility.Get()); tool && tool->IsBuilt())
                for (int place = 0; place < tool->Places(); place++) all.push_back({*tool, place});
    }
    return all;
}

// Closed rooms count here, but not in CreateShift: with 5 desired and 3 open places the shift
// wants 3, and the choice of 5 is kept.
int LaborSource::WorkplacesCap() const { return int(Workplaces(false).size()); }

int LaborSource::WorkplacesDesired() const {
    int cap = WorkplacesCap();
    return laborStatus->assigned ? std::clamp(laborStatus->desired, 0, cap) : cap;
}

void LaborSource::SetWorkplacesDesired(int to) {
    laborStatus->desired = std::clamp(to, 0, WorkplacesCap());
    laborStatus->assigned = true;
}

LaborShift LaborSource::CreateShift() const { return {WorkplacesDesired(), Workplaces(true)}; }

float LaborSource::Productivity() const {
    std::vector<float> each;
    for (const Workplace& place : Workplaces(false)) each.push_back(place.tool->Productivity());
    std::ranges::sort(each, std::greater());
    // Places that make 1, 3 and 2, with 2 desired, give 3 + 2 = 5. The end stays in range, as
    // WorkplacesDesired is cut to the count of these same places.
    return std::accumulate(each.begin(), each.begin() + WorkplacesDesired(), 0.f);
}

void LaborSource::StaffNewTool(const FacilityUpgradeMessage& message) {
    auto* tool = dynamic_cast<LaborToolFacility*>(message.facility.Get());
    if (!tool || tool->CurrentTier() != 1 || message.module->ModuleType() != LaborModuleType()) return;
    // The cap is taken to count the new tool already. If its 2 places lift the cap from 4 to 6, a
    // wish of 3 becomes 5. Without a choice the cap itself is wanted.
    if (laborStatus->assigned)
        SetWorkplacesDesired(std::min(laborStatus->desired, WorkplacesCap() - tool->Places()) + tool->Places());
}

// ---- all of them

void LaborController::OnWorkPhaseStarted(IntradayTime start) {
    // Empty before the first call, which goes on; another one with the same start ends here, so
    // nobody is given two places.
    if (std::exchange(lastPick, start) == start) return;
    std::vector<LaborShift> shifts;
    for (const Weak<LaborSource>& source : laborSources)
        if (source) shifts.push_back(source->CreateShift());

    std::vector<Ref<PatientController>> patients = Game::CurrentCenter->PatientsFellowship()->AllPatients();
    std::ranges::stable_sort(patients, {}, &PatientController::NeedsSum);
    for (const Ref<PatientController>& patient : patients) {
        if (!patient->IsCapableOfVisits()) continue;
        // Compared anew for each patient. If A wants 4 of 4 and B 2 of 2, they get workers in the
        // order A, B, A, A, B, A: of equals the first wins.
        auto next = std::ranges::max_element(shifts, {}, &LaborShift::Priority);
        if (next == shifts.end() || next->Priority() <= 0) return;
        workTaskSources.push_back(Make<WorkTaskSource>(*patient, next->Assign()));
        patient->Brain()->AddTaskSource(*workTaskSources.back());
    }
}

void LaborController::OnWorkPhaseFinished() {
    // Otherwise a next phase with the same start would be taken for a repeated call.
    lastPick.reset();
    for (const Ref<WorkTaskSource>& source : std::exchange(workTaskSources, {})) source->StopWorking();
}
