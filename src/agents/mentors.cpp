/*
 * Spreads mentors over the built workshops and lets patients work where a mentor is. A new mentor
 * goes to the emptiest workshop, a newly built one makes the guild deal them all out again, and
 * firing takes from the fullest. All mentors share one task source, which looks up the workshop of
 * whoever asks, so a move needs no new source. The workshops together form one labor source.
 */
#include "agents/mentors.h"

#include <algorithm>
#include <ranges>

#include "agents/brain.h"
#include "agents/hang_around.h"
#include "app/game.h"
#include "core/util/collections.h"
#include "modules/workshop.h"
#include "world/center_controller.h"
#include "world/center_time.h"

// Read anew from the current center at each call, so nothing here has to be kept up to date when
// workshops come or go.
static std::vector<Ref<WorkshopController>> BuiltWorkshops() {
    std::vector<Ref<WorkshopController>> workshops;
    for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(ModuleType::Workshop))
        workshops.push_back(As<WorkshopController>(room));
    return workshops;
}

// ---- a mentor

namespace {

// Each walks from tool to tool in his own workshop.
class MentorTaskSource : public Object, public ITaskSource {
public:
    TaskInfo NextTaskInfo(IAgent& mentor) override { return {Workshop(mentor) ? priority : -1}; }
    Ref<AgentTask> GetNextTask(IAgent& mentor, const TaskInfo&) override {
        // Asked again, because the workshop is held weakly and may have gone since the priority
        // was given.
        if (!Workshop(mentor)) return nullptr;
        return Make<HangAroundTask>(*Workshop(mentor)->WorldObject()->Get<HangAroundBehaviour>(), 5, priority);
    }

private:
    static const Weak<WorkshopController>& Workshop(IAgent& agent) {
        return static_cast<MentorController&>(agent).Workshop();
    }
    static constexpr int priority = 10;
};

}  // namespace

void MentorController::AssignTo(WorkshopController& to) {
    if (workshop.Get() == &to) return;
    workshop = to;
    // He ends his present stroll in the old workshop first; the next task is made for the new one.
    // Who stays where he is isn't disturbed.
    if (auto task = Brain()->CurrentTask<HangAroundTask>()) task->MarkForCompletion();
}

// ---- all of them

int MentorsGuild::MentorsIn(const WorkshopController& workshop) const {
    return int(
        std::ranges::count_if(Workers(), [&](MentorController& one) { return one.Workshop().Get() == &workshop; }));
}

Ref<WorkshopController> MentorsGuild::Emptiest() const {
    return SelectMin(BuiltWorkshops(), [this](const auto& one) { return float(MentorsIn(*one)); });
}

bool MentorsGuild::HasRoom() const { return !BuiltWorkshops().empty(); }

void MentorsGuild::InnerActivate() {
    teaching = Make<MentorTaskSource>();
    newWorkshops = Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([this](const auto& message) {
        if (message.module->ModuleType() == ModuleType::Workshop) ShareOut();
    });
}

void MentorsGuild::ShareOut() {
    std::vector<Ref<WorkshopController>> workshops = BuiltWorkshops();
    size_t next = 0;
    // In turns: 5 mentors and 2 workshops make 3 and 2. There must be a workshop, or the remainder
    // divides by zero; the call comes after one was built.
    for (MentorController& mentor : Workers()) mentor.AssignTo(*workshops[next++ % workshops.size()]);
}

static std::vector<PointInfo> PointsIn(const WorkshopController& workshop) {
    return workshop.WorldObject()->Get<SpawnPoints>()->Points();
}
std::vector<PointInfo> MentorsGuild::InstantiationPoints() const { return PointsIn(*Emptiest()); }

void MentorsGuild::OnWorkerCreated(MentorController& mentor) {
    Ref<WorkshopController> workshop = Emptiest();
    // Once assigned he is counted by MentorsIn, so the next newcomer finds another workshop the
    // emptiest. The task source comes last, since it has nothing for a mentor without a workshop.
    mentor.AssignTo(*workshop);
    mentor.MovementBehaviour().WarpTo(RandomElement(PointsIn(*workshop)).position);  // of several who come at once
    mentor.Brain()->AddTaskSource(teaching);
}

// The last one of the workshop with the most.
GuildController::Worker MentorsGuild::WorkerToFire() const {
    // The count is negated, so that the smallest value belongs to the fullest.
    Ref<WorkshopController> fullest =
        SelectMin(BuiltWorkshops(), [this](const auto& one) { return -float(MentorsIn(*one)); });
    for (const Worker& worker : Staff() | std::views::reverse)
        if (static_cast<MentorController&>(*worker).Workshop().Get() == fullest.Get()) return worker;
    return nullptr;
}

// ---- all workshops

void WorkshopsMechanicController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    FollowLabor(*to);
}

std::vector<const FacilitiesModuleController*> WorkshopsMechanicController::LaborRooms() const {
    std::vector<const FacilitiesModuleController*> rooms;
    for (const Ref<WorkshopController>& workshop : BuiltWorkshops()) rooms.push_back(workshop.Get());
    return rooms;
}

// Without a mentor its places are offered to nobody, yet they still count for the cap of the
// source.
bool WorkshopsMechanicController::IsOpenForWork(const FacilitiesModuleController& workshop) const {
    return static_cast<const WorkshopController&>(workshop).MentorsAmount() > 0;
}

float WorkshopsMechanicController::OfflineProduction() const {
    float sum = 0;
    for (const Ref<WorkshopController>& workshop : BuiltWorkshops()) sum += workshop->Production();
    // With a sum of 2, GameHours(1) at 60 and a factor of 0.1 this gives 2 * 3600 / 60 * 0.1 = 12.
    return sum * 3600 / CenterTimeController::GameHours(1) *
           Entity().GetComponent<MentorsSettings>()->productionOfflineFactor;
}
