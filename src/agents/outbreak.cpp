/*
 * Starts a fight between the patients of a sector and the orderlies, decides who has won and deals
 * with the fallen. The controller checks the conditions, draws by the sector's aggression and
 * makes one instance. Patients get their fight task straight from it, orderlies through the guild,
 * for which the instance is a task source. The tasks report who joins and who falls, while a timer
 * looks whether a side has nobody left fighting. Then the instance parts with both sides and calls
 * the controller back, which announces the result.
 */
#include "agents/outbreak.h"

#include <algorithm>
#include <numeric>

#include "agents/brain.h"
#include "agents/fighting.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/time/time_scale.h"
#include "app/time/timer.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/state_machines/waiting_states.h"
#include "modules/block.h"
#include "modules/intensive_therapy.h"
#include "modules/sector.h"
#include "patients/discharge.h"
#include "patients/patients_community.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "services/advertising.h"
#include "ui/audio.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {

// StopSounds goes through the same list, so what is added here is also stopped.
constexpr SoundType sounds[] = {SoundType::OutbreakAlarm, SoundType::OutbreakMorlows, SoundType::OutbreakMusic};

// None once he has gone.
Weak<FightingController> FighterOf(const auto& agent) {
    return agent && agent->WorldObject() ? agent->WorldObject()->template Get<FightingController>() : nullptr;
}

// He fights until he falls. Then he lies there, until the outbreak is over.
class OutbreakTask : public AgentTask {
public:
    OutbreakTask(OutbreakInstance& outbreak, int priority, vec3 gathering)
        : outbreak(outbreak), priority(priority), gathering(gathering) {}
    int Priority() const override { return priority; }

private:
    void OnStart() override {
        static_cast<BaseAgentController&>(Agent()).SetIndicatorsMode(IndicatorMode::Off);
        fighter = Agent().Transform().Get<FightingController>();
        fighter->Prepare(Agent());
        outbreak->OnJoined(Agent());
        fall = fighter->State().Subscribe([this](FightState state) {
            if (state != FightState::Fallen) return;
            outbreak->OnFallen(Agent());
            // Takes the place of the fighting states. It waits to be cancelled, so the task stays
            // his current one while he lies there.
            Run({Make<WaitForCancellationState>()}, [] {});
        });
        Run({Make<FightingBrainState>(Agent(), *outbreak, gathering)}, [this] { Cancel(); });
    }
    void OnCancel() override {
        // Ended first, so that no change of state on leaving the fight comes back to this task.
        fall.End();
        if (fighter) fighter->ExitFightMode();
        // A patient gets his indicators back only if he is settled in a cell and not punished;
        // otherwise they stay off.
        auto* patient = dynamic_cast<PatientController*>(&Agent());
        if (!patient) static_cast<BaseAgentController&>(Agent()).SetIndicatorsMode(IndicatorMode::Orderly);
        else if (patient->PatientStatus().cellStatus == PatientCellStatus::SettledDown &&
                 !patient->PatientStatus().isPunished)
            patient->SetIndicatorsMode(IndicatorMode::Default);
    }

    Weak<OutbreakInstance> outbreak;
    int priority;
    vec3 gathering;
    Weak<FightingController> fighter;
    Subscription fall;
};

}  // namespace

// ---- of a sector

int OutbreakSectorSettings::IndexOf(float aggression) const {
    // The limit itself belongs to the next entry: with limits 10, 20 and 30, an aggression of 10
    // gives index 1, and 35 falls back to the last, 2. The entries must rise and not be empty.
    auto found = std::ranges::find_if(entries, [&](const auto& one) { return one.maxAggression > aggression; });
    return int(std::min<size_t>(found - entries.begin(), entries.size() - 1));
}

vec3 OutbreakBehaviour::Next(const std::vector<Weak<SceneObject>>& places) {
    // In turns, from the first again after the last. There must be at least one place.
    return places.at(index++ % places.size())->World().position;
}

NavigationDestinations OutbreakBehaviour::Destination() const {
    NavigationDestinations all;
    for (const auto* places : {&orderlyDestinations, &patientDestinations})
        for (const Weak<SceneObject>& place : *places) all.push_back(NavigationExtensions::PointDestination(*place));
    return all;
}

// ---- one outbreak

OutbreakInstance::OutbreakInstance(SectorController& sector, Ref<OrderliesGuild> guild, bool isTutorial)
    : sector(sector), guild(guild), isTutorial(isTutorial) {}

void OutbreakInstance::Activate(std::function<void()> call) {
    whenOver = std::move(call);
    // Set before the guild is told: its orderlies review this source as soon as they get it, and
    // GetNextTask has nothing for them in another state.
    state = OutbreakState::InProgress;
    guild->OutbreakStarted(*this);
    OutbreakBehaviour& places = sector->OutbreakPlaces();
    // Their priority of 501 is just above the 500 of work at a tool. The list is copied, as it may
    // change while tasks start.
    for (const Ref<PatientController>& patient : std::vector(sector->PatientsCommunity()->Patients()))
        if (patient->IsCapableOfOutbreak())
            patient->Brain()->ReviewTask(Make<OutbreakTask>(*this, 501, places.PatientDestination()));

    // A side that nobody has joined yet would count as lost, so they get time to begin. At a time
    // scale of 2 the first look comes after 2.5 seconds.
    constexpr float secondsUntilFirstLook = 5;
    evaluation = After(secondsUntilFirstLook / TimeScale::Scale, [this] {
        evaluation = Every(1 / TimeScale::Scale, [this] { EvaluateOutbreakState(); });
        EvaluateOutbreakState();
    });
}

void OutbreakInstance::OnJoined(IAgent& agent) {
    if (agent.IsPatient()) return patients.push_back(static_cast<PatientController&>(agent));
    auto& orderly = static_cast<OrderlyController&>(agent);
    // An orderly may be given a second task in the same outbreak, but must be listed once.
    if (std::ranges::find(orderlies, Weak(orderly)) != orderlies.end()) return;
    // Asked before he is added, or he would find himself. In the lesson special orderlies and one
    // regular can't be hurt, so that side can't lose them.
    bool isFirstRegular =
        orderly.IsRegular() && std::ranges::none_of(orderlies, [](const auto& one) { return one && one->IsRegular(); });
    if (isTutorial && (orderly.IsSpecial() || isFirstRegular)) FighterOf(Weak(orderly))->IsInvincible = true;
    orderlies.push_back(orderly);
}

void OutbreakInstance::OnFallen(const IAgent& agent) {
    (agent.IsPatient() ? patientsCasualties : orderliesCasualties)++;
}

// The fallen are among them too, as long as they have a fighter; who wants an opponent has to look
// at the state.
std::vector<Weak<FightingController>> OutbreakInstance::EnemiesOf(const IAgent& agent) const {
    std::vector<Weak<FightingController>> enemies;
    auto add = [&](const auto& side) {
        for (const auto& one : side)
            if (Weak<FightingController> fighter = FighterOf(one)) enemies.push_back(fighter);
    };
    agent.IsPatient() ? add(orderlies) : add(patients);
    return enemies;
}

std::optional<vec3> OutbreakInstance::TryFindEpicenter() const {
    std::map<int, std::vector<vec3>> places;  // by block
    for (const Weak<PatientController>& patient : patients)
        if (Weak<FightingController> fighter = FighterOf(patient); fighter && fighter->IsFighting())
            places[patient->CellId().block].push_back(fighter->Owner().World().position);
    if (places.empty()) return {};
    // Of blocks with equally many the lowest number is taken.
    const std::vector<vec3>& most =
        std::ranges::max_element(places, {}, [](const auto& block) { return block.second.size(); })->second;
    // They may fight in several places, and between these there is nothing to see.
    std::vector<vec3> crowd;
    // Tries each fighter as the middle of a group and keeps the largest. At 0, 5, 10 and 40 along
    // a line the group is the first three and its center 5, while the mean of all would be 13.75,
    // where nobody is. Each place is near itself, so the group is never empty.
    for (vec3 place : most) {
        std::vector<vec3> here;
        std::ranges::copy_if(most, std::back_inserter(here), [&](vec3 one) { return glm::distance(one, place) < 12; });
        if (here.size() > crowd.size()) crowd = std::move(here);
    }
    return std::accumulate(crowd.begin(), crowd.end(), vec3(0)) / float(crowd.size());
}

Ref<AgentTask> OutbreakInstance::GetNextTask(IAgent&, const TaskInfo&) {
    // Brains may still hold this source while the outbreak is being wound up; they get nothing
    // from it then.
    if (state != OutbreakState::InProgress) return nullptr;
    return Make<OutbreakTask>(*this, 1000, sector->OutbreakPlaces().OrderlyDestination());
}

void OutbreakInstance::OnAddedToAgent(IAgent& orderly) { orderly.Brain()->ReviewTaskSource(*this); }

void OutbreakInstance::OnRemovedFromAgent(IAgent& orderly) {
    // The guild takes the source away when the outbreak is over, and this is what ends the fight
    // of those who still stand.
    if (auto task = orderly.Brain()->CurrentTask<OutbreakTask>()) task->Cancel();
}

// Whoever was taken away or sent home meanwhile fights for nobody.
void OutbreakInstance::EvaluateOutbreakState() {
    // An empty side is lost as well. Patients are looked at first, so if nobody is left on either
    // side the orderlies win.
    auto isLost = [](const auto& side) {
        return std::ranges::none_of(side, [](const auto& one) {
            Weak<FightingController> fighter = FighterOf(one);
            return fighter && fighter->IsFighting();
        });
    };
    if (isLost(patients)) Finish(OutbreakState::OrderliesWon);
    else if (isLost(orderlies)) Finish(OutbreakState::PatientsWon);
}

void OutbreakInstance::Finish(OutbreakState result) {
    // The guild and the callback may let go of the instance on the way, and it is still needed
    // until the end.
    Ref<OutbreakInstance> alive(this);
    Deactivate();
    // Set before the parting: it stops new fight tasks, and PartWithPatients reads who has won.
    state = result;
    PartWithOrderlies();
    PartWithPatients();
    whenOver();
}

// Who has fallen leaves for good.
void OutbreakInstance::PartWithOrderlies() {
    // Picked out before OutbreakFinished, which cancels the tasks and so takes the orderlies out
    // of fight mode; afterwards the fallen might not be told from the others.
    std::vector<Weak<OrderlyController>> fallen;
    for (const Weak<OrderlyController>& orderly : orderlies)
        if (Weak<FightingController> fighter = FighterOf(orderly); fighter && fighter->IsFallen())
            fallen.push_back(orderly);
    for (const Weak<OrderlyController>& orderly : fallen) guild->PayRespect(*orderly);
    guild->OutbreakFinished();
}

// Who has fallen wakes up in intensive therapy. Winners run away, but not from an open door: who is well by now goes
// home like others.
void OutbreakInstance::PartWithPatients() {
    for (const Weak<PatientController>& one : patients) {
        Weak<FightingController> fighter = FighterOf(one);
        if (!fighter) continue;
        // Keeps him alive while he is punished or escapes.
        Ref<PatientController> patient(one.Get());
        auto task = patient->Brain()->CurrentTask<OutbreakTask>();
        bool wantsOut = state == OutbreakState::PatientsWon && !patient->PatientStatus().isCured;
        // The fallen come first, whoever has won. Of those who still have their task, the uncured
        // run away after a victory, and the others just stop fighting.
        if (fighter->IsFallen()) sector->IntensiveTherapy().Punish(*patient);
        else if (task && wantsOut) Escape(*patient);
        else if (task) task->Cancel();
    }
}

// ---- of a center

void OutbreakController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    settings = to->GetComponent<OutbreakGlobalSettings>();
    if (!settings) throw Error("{} needs OutbreakGlobalSettings in its blueprint.", to->ToString());
    status = to->GetOrAddComponent<OutbreakGlobalStatus>();
    // Whatever was stored, there is no instance yet, so no outbreak goes on from before.
    status->isOutbreakActive = false;
    DateTime next = status->lastOutbreakAt + settings->cooldown.TimeSpan();
    BeginByNow(status->lastOutbreakAt, next);
    untilUnload = Game::OnFirstUnload().Subscribe([this] { Disable(); });
}

void OutbreakGlobalSettings::OnRead() const {
    if (aggressionStatsAmount < 1 || aggressionStatsAmount > int(needStats.size()))
        throw Error("{} needs can't make patients angry: they have {}.", aggressionStatsAmount, needStats.size());
}

void OutbreakController::Disable() {
    if (instance) instance->Deactivate();
    result.Cancel();
    status->isOutbreakActive = false;
    TurnOff();
}

bool OutbreakController::IsOutbreakHere() {
    auto outbreaks = Game::CurrentCenter ? Game::CurrentCenter->GetMechanic<OutbreakController>() : nullptr;
    return outbreaks && outbreaks->IsOutbreakActive();
}

void OutbreakController::TurnOff() {
    isActivated = false;
    StopSounds();
}

void OutbreakController::StopSounds() {
    if (!Audio::Instance()) return;
    for (SoundType sound : sounds) Audio::Instance()->StopSound(sound);
}

void OutbreakController::ScheduleOutbreakCheck(IntradayTime start, IntradayTime alarm, SectorController& sector) {
    // A phase from 8:00 to an alarm at 10:00 leaves 8:20 to 9:50. One of 30 minutes or less leaves
    // nothing, and no check is made.
    int opens = start.TotalSeconds() + 1200, closes = alarm.TotalSeconds() - 600;  // of the center's clock
    if (opens >= closes) return;
    TimeSpan at = std::chrono::seconds(Chance().Int(opens, closes));
    CenterTimeController& clock = *Game::CurrentCenter->CenterTimeController();
    // The moment drawn has already passed today, for example if the phase was joined late; then
    // this phase has no check.
    if (at < clock.CenterTimeOfDay()) return;
    clock.Schedule(at, false, [this, sector = Weak(sector)](IntradayTimestamp&) { TryStartOutbreak(*sector); });
}

bool OutbreakController::IsItsTime() const {
    bool isLesson = Tutorial::Instance && Tutorial::Instance->IsAnyScenarioActive();
    return isActivated && TutorialHelper::IsOutbreakUnlocked() && !isLesson &&
           App::Time() - status->lastOutbreakAt > settings->cooldown.TimeSpan();
}

bool OutbreakController::TryStartOutbreak(SectorController& sector, bool forceStart, bool isTutorial) {
    // Force skips the waiting time and the draw, but none of the checks that follow.
    if (!forceStart && !IsItsTime()) return false;
    if (Game::GameInstanceController->SessionState().Value() != SessionState::InGame) return false;
    // One outbreak at a time: a finished instance also blocks the next one as long as it is kept.
    if (instance || UiManager::Instance()->IsShowing(UiElementType::Store)) return false;
    if (!isTutorial && (UiManager::Instance()->IsAsking() || AppLovinManager::IsShowing())) return false;
    bool isPossible = std::ranges::any_of(sector.PatientsCommunity()->Patients(),
                                          [](const auto& one) { return one->IsCapableOfOutbreak(); });
    auto orderlies = Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>();
    // The draw comes last, because it changes the bag: an outbreak that can't begin must not use
    // one up.
    if (!isPossible || !orderlies || (!forceStart && !RollOutbreak(sector))) return false;

    // The cooldown runs from the beginning of an outbreak, not from its end.
    status->lastOutbreakAt = App::Time();
    status->isOutbreakActive = true;
    status->activeOutbreakSectorId = sector.Id();
    instance = Make<::OutbreakInstance>(sector, orderlies, isTutorial);
    instance->Activate([this] { OutbreakFinished(); });
    outbreakActive = true;
    Game::MessageBroker.Publish(OutbreakStartedMessage{});
    for (SoundType sound : sounds)
        if (Audio::Instance()) Audio::Instance()->PlaySound(sound);
    return true;
}

bool OutbreakController::RollOutbreak(SectorController& sector) const {
    auto settings = sector.Entity().GetComponent<OutbreakSectorSettings>();
    if (!settings || settings->entries.empty()) return false;
    const PatientsCommunity& community = *sector.PatientsCommunity();
    auto status = sector.Entity().GetOrAddComponent<OutbreakSectorStatus>();
    // A community's aggression of 40 with a card factor of 0.5 gives 20. With limits 20 and 50
    // that is already the second entry.
    status->aggression =
        community.Aggression() * Game::Cards->OutbreakCard(community.Settings().securityLevel)->Factor();
    int index = settings->IndexOf(status->aggression);
    const OutbreakEntry& entry = settings->entries[index];
    // Each level of aggression has a bag of its own, so draws at one don't change the chances at
    // another.
    return status->statuses[index].bag.Draw(entry.notAnOutbreak, entry.outbreak);
}

void OutbreakController::OutbreakFinished() {
    // Cleared before the message goes out, so that whoever hears it and asks finds the outbreak
    // over.
    status->isOutbreakActive = false;
    status->activeOutbreakSectorId = -1;
    outbreakActive = false;
    Game::MessageBroker.Publish(OutbreakFinishedMessage{instance->State()});
    StopSounds();
    // In a lesson no result is shown, and it goes on at once. Otherwise the result waits until no
    // lesson runs and the player reads nothing else.
    if (Tutorial::Instance && Tutorial::Instance->IsAnyScenarioActive()) return ProceedFinishedOutbreak();
    result.Ask([this] {
        return UiCommand::FromType(UiElementType::OutbreakResult, Ref(this))->PerformCondition([] {
            bool isLesson = Tutorial::Instance && Tutorial::Instance->IsAnyScenarioActive();
            return !isLesson && UiManager::Instance()->IsNothingRead();
        });
    });
}

void ActivateOutbreakMechanic::Enter(SequenceSSM& machine) {
    // A center without outbreaks completes the step as well, so the sequence goes on.
    if (auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>()) outbreaks->Activate();
    machine.StateCompleted(*this);
}
