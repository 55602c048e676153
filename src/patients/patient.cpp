/*
 * Ties a patient's saved status to his needs, his home and what may happen to him. SetEntity
 * fetches the status first, then PrimeInitialization builds the needs on top of it, and
 * FinishInitialization shows him accordingly. Home, sector settings and modifiers are looked up
 * through the cell id in the status, so that id must be valid before he is initialized.
 */
#include "patients/patient.h"

#include "agents/brain.h"
#include "app/game.h"
#include "app/time/timer.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/sector.h"
#include "patients/hysteria.h"
#include "patients/patients_community.h"
#include "world/center_controller.h"

void PatientController::SetEntity(const Ref<::Entity>& to) {
    BaseAgentController::SetEntity(to);
    status = to->GetOrAddComponent<PatientStatusComponent>();
    // A status that has fewer values gets zeros for the rest, so each need finds its place in the
    // list.
    status->stats.resize(needStats.size());
    special = to->GetComponent<::SpecialPatientComponent>();
}

void PatientController::PrimeInitialization() {
    BaseAgentController::PrimeInitialization();
    auto settings = Entity().GetComponent<PatientSettingsComponent>();
    if (!settings) throw Error("{} needs PatientSettingsComponent in its blueprint.", Entity().ToString());
    // Filled in the order of needStats, which is also the order Rates hands out.
    for (Stat stat : needStats)
        needs.emplace_back(stat, settings->Of(stat), Community().SectorModifiers().Of(stat), status);
    look = WorldObject()->Get<PatientLook>();
}

void PatientController::FinishInitialization() {
    bool isHome = status->cellStatus == PatientCellStatus::SettledDown;
    Look().Show(isHome ? PatientState::Ill : PatientState::Dirty);
    // Somebody who isn't settled yet shows the arriving indicators, even if he is marked as
    // punished.
    if (!isHome) SetIndicatorsMode(IndicatorMode::Arriving);
    else SetIndicatorsMode(status->isPunished ? IndicatorMode::Off : IndicatorMode::Default);
}

void PatientController::DisableSendMessages() {
    SetCuredTimer(nullptr);
    BaseAgentController::DisableSendMessages();
}

void PatientController::SetAsSpecial(::CardId card) { throw Error("No card makes patients, not even {}.", card); }

void PatientController::SetCuredTimer(Ref<ITimer> timer) {
    // The new timer is in place before the old one is cancelled. Passing nullptr just cancels, as
    // DisableSendMessages does.
    if (Ref<ITimer> before = std::exchange(cureTimer, std::move(timer))) before->Cancel();
}

// ---- where he lives

SectorController& PatientController::Sector() const { return *Game::CurrentCenter->Sectors().at(status->id.sector); }
// Each step goes through the one above it: cell by block, block by sector. An id still at 99 leads
// nowhere.
BlockController& PatientController::Block() const { return *Sector().Blocks().at(status->id.block); }
CellController& PatientController::Cell() const { return *Block().Cells().at(status->id.cell); }
PatientsCommunity& PatientController::Community() const { return *Sector().PatientsCommunity(); }

float PatientController::MaxHp() const {
    // Regular patients share the base value of their community. For a special one the card scales
    // his own: 200 hp with a factor of 1.1 make 220.
    if (!special) return Community().Settings().hpBase;
    return float(special->hp) * Game::Cards->GetCard<ValueCard>(CardId::Equality)->Factor();
}

float PatientController::HitDamage() const {
    if (!special) return Community().Settings().damageBase;
    return float(Game::Cards->GetCard<XavierScientistCard>(CardId::Xavier)->ModifiedDamage(special->damage));
}

// ---- what may happen to him

bool PatientController::IsCapableOfHysteria() const {
    // The last condition keeps a second meltdown from being offered during the first.
    return IsCapableOfVisits() && !Brain()->ForbidStartingTasks && !Brain()->CurrentTask<HysteriaTask>();
}

bool PatientController::IsCapableOfOutbreak() const {
    // 499 is also the priority at which a meltdown is offered, so a task of that rank or higher,
    // such as a running HysteriaTask, rules out an outbreak.
    return IsCapableOfVisits() && !Brain()->ForbidStartingTasks && Brain()->CurrentTaskPriority() < 499;
}

void PatientController::ScheduleHysteria(TimeSpan timeOfDay, const Ref<HysteriaSettingsComponent>& settings) {
    // The source is made once and used again; the settings of the first call stay with it. Later
    // calls only add it to the brain and set a new time.
    if (!hysteria) hysteria = Make<HysteriaTaskSource>(*this, settings);
    Brain()->AddTaskSource(hysteria);
    hysteria->Schedule(timeOfDay);
}

// ---- how he feels

NeedController& PatientController::Need(Stat stat) {
    auto found = std::ranges::find(needs, stat, &NeedController::StatType);
    if (found == needs.end()) throw Error("'{}' is no need of patients.", stat);
    return *found;
}

NeedRates PatientController::Rates() const {
    NeedRates rates;
    // Expects the needs to be built already, one for each place of the array.
    std::ranges::transform(needs, rates.begin(), &NeedController::Rate);
    return rates;
}

float PatientController::NeedsSum() const {
    float sum = 0;
    for (const NeedController& need : needs) sum += need.Current();
    return sum;
}

void PatientController::ResetStats() {
    for (NeedController& need : needs) need.ResetCurrent();
}

void PatientController::TickNeeds(float hours) {
    // Needs stand still in these states, but ApplyNeedsEffect and ResetStats still change them.
    if (status->isCured || status->isPunished || IsBeingEscorted) return;
    for (NeedController& need : needs) need.Tick(hours);
}

void PatientController::ApplyNeedsEffect(const std::vector<NeedInfo>& deltas) {
    // Need throws for a stat that isn't a need; entries before it have then been applied already.
    for (const NeedInfo& info : deltas) Need(info.stat).Apply(info.delta);
}

void PatientController::FillNeedInfos(std::vector<NeedInfo>& infos) {
    for (NeedInfo& info : infos) {
        info.current = Need(info.stat).Current();
        info.max = Need(info.stat).Max();
    }
}
