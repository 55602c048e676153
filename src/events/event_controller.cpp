/*
 * Runs a weekly event through its life: planned, open, active, waiting for the player to finish
 * it, and cleared for the next week. ResolveStatus corrects a saved status by the clock, while
 * ApplyStatus enters one and sets the timer that leads to the next. Travel makes the event active,
 * and OnUserCompletedEvent pays out and ends it. Times, gem counts and claimed goals live in
 * `instance`, which is purged between events, while `statistics` carries over from one to the
 * next.
 */
#include "events/event_controller.h"

#include "agents/outbreak.h"
#include "app/app.h"
#include "app/cycle/controller_states.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/time/time_system.h"
#include "collection/card_collection.h"
#include "collection/skins.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/ecs/entity_streams.h"
#include "core/ecs/listed_controller.h"
#include "core/shell.h"
#include "economy/chain_of_offers.h"
#include "economy/interstitial_message.h"
#include "economy/money.h"
#include "engine/flow/task.h"
#include "events/event_helper.h"
#include "events/event_screen_data.h"
#include "modules/cell.h"
#include "modules/module_components.h"
#include "modules/sector.h"
#include "patients/patient.h"
#include "patients/patients_community.h"
#include "progression/tutorial.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"
#include "world/center_controller.h"
#include "world/center_offline.h"
#include "world/center_time.h"

using enum EventStatus;

static constexpr TimeSpan week = std::chrono::days(7);

// Resets the whole component but for the status, which ApplyStatus sets itself. Start and finish
// are lost too, so they have to be planned again afterwards.
void EventInstanceComponent::Purge() {
    EventInstanceComponent next;
    next.eventStatus = eventStatus.Value();
    *this = next;
}

EventScreenData::EventScreenData(BaseEventController& event, ItemSourceID source)
    : eventCenterType(event.EventCenterType()),
      eventController(event),
      card(Game::Cards->GetCard(event.RewardCard())),
      source(source) {}

void BaseEventController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    settings = to->GetComponent<Event_1SettingsComponent>();
    // Settings must come with the blueprint; the three components below are added if the entity
    // has none yet.
    if (!settings) throw Error("{} needs Event_1SettingsComponent in its blueprint.", to->ToString());
    instance = to->GetOrAddComponent<EventInstanceComponent>();
    statistics = to->GetOrAddComponent<EventStatisticsComponent>();
    skins = to->GetOrAddComponent<UnlockedSkinsComponent>();
    // Kept rather than worked out on demand, so whatever changes the wheel or the skins has to
    // renew it, as PurgeEntireEvent and WeGotTheWheel do.
    totalIncomeFactor = IncomeFactor();
}

void BaseEventController::PrimeInitialization() {
    chains = ListedController<::ChainOfOffersController>(Entity());
    untilUnload = Game::OnCenterUnload.Subscribe([this] { PurgeTimer(); });
    if (Status().Value() != Active) return;
    // The start by the timetable, as opposed to the saved one, which BeginNow may have moved:
    // index 3 lies three weeks after the first.
    DateTime planned = FirstTime().start + statistics->eventAbsoluteIndex * week;
    KeepWhatIsLeft(instance->startTime, instance->finishTime, planned);
    BeginByNow(instance->startTime, instance->finishTime, planned);
}

void BaseEventController::Disable() {
    // The timer and the subscriptions call back into this object, so they end before the base
    // class is disabled.
    untilUnload.End();
    PurgeTimer();
    MainController::Disable();
}

std::string BaseEventController::Name() const {
    // Read from the center's blueprint, so the name is there before the center is loaded.
    return CastTo<CenterSettings>(settings->centerConfig.Config()->GetComponent(CenterSettings::ClassAlias))
        ->title.Localize();
}

Dimension& BaseEventController::EventDimension() const {
    return *Shell::GetDimension(::DimensionName(EventCenterType()));
}
Weak<CenterController> BaseEventController::EventCenter() const { return Game::GetCenter(EventCenterType()); }

bool BaseEventController::IsPlayerThere() const {
    return Game::CurrentCenter && Game::CurrentCenter->CenterType() == EventCenterType();
}

// ---- the timetable

bool BaseEventController::IsActive() const { return Status().Value() == ReadyToStart || Status().Value() == Active; }
bool BaseEventController::IsOver() const { return Status().Value() == WaitingForComplete; }

std::pair<BaseEventController::Span, int> BaseEventController::NextTime() const {
    Span first = FirstTime();
    // Finds the first span that has not finished; it may be under way already. Nine days after the
    // first finish, 9 / 7 gives 1, plus 1 makes index 2. At the very moment of a finish the next
    // span counts.
    int index = App::Time() < first.finish ? 0 : int((App::Time() - first.finish) / week) + 1;
    return {{first.start + index * week, first.finish + index * week}, index};
}

void BaseEventController::ResolveStatus() {
    // Changes just the saved status and the current center. No timer is started and nothing is
    // purged here; that is left to ApplyStatus.
    EventInstanceComponent& saved = *instance;
    if (Status().Value() == Active) {
        if (saved.finishTime < App::Time()) saved.eventStatus = WaitingForComplete;
    } else if (Status().Value() == Scheduled || Status().Value() == ReadyToStart) {
        // What nobody has visited is planned anew: it may be over, or the clock was ahead when it was planned.
        if (saved.finishTime != NextTime().first.finish) saved.eventStatus = Finished;
        else saved.eventStatus = saved.startTime < App::Time() ? ReadyToStart : Scheduled;
    } else if (NameOf(Status().Value()).empty()) {
        saved.eventStatus = Finished;  // by a damaged save
    }
    // The player may stay in the event's center only while it is active and loaded. Otherwise the
    // game's current center falls back to a regular one, also when the event waits for completion.
    bool isOpen = Status().Value() == Active && EventCenter();
    GameInstanceController& game = *Game::GameInstanceController;
    if (!isOpen && game.CurrentCenterType() == EventCenterType())
        game.SetCurrentCenterType(game.MaxRegularCenterType());
}

void BaseEventController::ApplyStatus(EventStatus to) {
    // First of all, so that no timer of the former status can fire into the new one, and gems are
    // not counted by two subscriptions.
    PurgeTimer();
    if (to == None || to == Finished) {
        // Finished is a passage, not a resting place: the old event is cleared, the next one
        // planned, and the status applied again as Scheduled or ReadyToStart. The purge comes
        // before the planning, since it wipes the times.
        PurgeEntireEvent();
        instance->eventStatus = to;
        auto [time, index] = NextTime();
        instance->startTime = time.start;
        instance->finishTime = time.finish;
        statistics->eventAbsoluteIndex = index;
        return ApplyStatus(App::Time() < time.start ? Scheduled : ReadyToStart);
    }
    // Depends on the start time and the index, so both must be set by now.
    instance->rewardCard = RewardCard();
    switch (to) {
        case Scheduled: RunUntil(instance->startTime, ReadyToStart); break;
        // An event that nobody entered goes straight to Finished, without a last screen or
        // rewards.
        case ReadyToStart: RunUntil(instance->finishTime, Finished); break;
        case Active:
            ObserveGems();
            RunUntil(instance->finishTime, WaitingForComplete);
            break;
        case WaitingForComplete:
            ObserveGems();
            // Those cured at the end are counted in one of two ways: reckoned for an absent
            // player, or taken from the cells before his eyes. Without sectors there is no
            // community to add them to.
            if (!IsPlayerThere()) SimulateLastCured();
            else if (!EventCenter()->Sectors().empty())
                EventCenter()->Sectors().front()->PatientsCommunity()->AddCured(WhoIsWell());
            AskForLastScreen();
            break;
        default: throw Error("No event has the status {}.", int(to));
    }
    // Written last, so the error for an unknown status leaves the former one in place.
    instance->eventStatus = to;
}

void BaseEventController::AskForLastScreen() {
    lastScreen.Ask([this] {
        return UiCommand::FromInfo(settings->eventOverElement, EventScreenData(*this))->PerformCondition([] {
            return GameStatusBuilder::Default().BuildAsResult();
        });
    });
}

void BaseEventController::RunUntil(DateTime finish, EventStatus next) {
    // Overwrites `timer` without cancelling it, which is why ApplyStatus purges first. The
    // callback holds a bare `this`, so the timer must not outlive the controller's Disable.
    timer = Game::TimeSystem->AddTimer(finish, [this, next](ITimer&) { ApplyStatus(next); });
}

void BaseEventController::ObserveGems() {
    gems = App::MessageBroker.Receive<GemsBalanceMessage>().Subscribe([this](const GemsBalanceMessage& message) {
        // A message that takes gems goes to the spent ones whatever its accrual type; of those
        // that add, bought ones go to the purchased and the rest to the earned.
        int32_t& sum = !message.isAdded                                     ? instance->gemsSpent
                       : message.accrualType == CurrencyAccrualType::Bought ? instance->gemsPurchased
                                                                            : instance->gemsEarned;
        sum += message.delta;
    });
}

void BaseEventController::PurgeTimer() {
    gems.End();
    lastScreen.Cancel();
    // The member is emptied before the cancelling, so it no longer points to a timer that is being
    // ended.
    if (Ref<SimpleTimer> last = std::exchange(timer, nullptr)) last->Cancel();
}

void BaseEventController::PurgeEntireEvent() {
    instance->Purge();
    skins->unlockedSkins.clear();
    totalIncomeFactor = IncomeFactor();
    // Controllers are disabled while their entities still exist; only then is the dimension
    // emptied.
    for (const Ref<MainController>& controller : EventDimension().Bindings()->GetAllMainControllers())
        EntityDisableUtility::DisableMain(*controller);
    EventDimension().Purge();
}

void BaseEventController::BeginNow() {
    if (Status().Value() == Active) return;
    // Clears the old event and plans the next, whose length is then moved to start now: a span of
    // three days ends three days from this moment. The second ApplyStatus replaces the timer that
    // was set for the planned times.
    ApplyStatus(Finished);
    TimeSpan length = instance->finishTime - instance->startTime;
    instance->startTime = App::Time();
    instance->finishTime = App::Time() + length;
    ApplyStatus(ReadyToStart);
}

// ---- there and back

bool BaseEventController::AvailableForTravel() const {
    // An event that waits for completion cannot be entered any more, and an active one only from
    // elsewhere.
    return Status().Value() == ReadyToStart || (Status().Value() == Active && !IsPlayerThere());
}

void BaseEventController::TravelToEventCenter(bool force) {
    // While a first trip still waits for the center to wake, `isTravelling` keeps a second from
    // starting.
    if (!isTravelling && AvailableForTravel() && App::GameCycleController->CanSwitchToCenter(force))
        Travel(force).Forget();
}

Task<> BaseEventController::Travel(bool force) {
    // The coroutine goes on after a wait, so it holds its own reference to the controller.
    Ref<BaseEventController> alive(this);
    if (!EventCenter()) {
        Ref<::Entity> center = EventDimension().ClaimEntity(settings->centerConfig.ID());
        CreateLessons();
        isTravelling = true;
        co_await Wake({MainControllerOf(*center)});  // it tells what fails
        isTravelling = false;
        // Asked again, since time has passed: the center may have failed to load, the event may
        // have ended, or the game may no longer allow the switch.
        if (!EventCenter() || !AvailableForTravel() || !App::GameCycleController->CanSwitchToCenter(force)) co_return;
    }
    EventCenter()->SetStatus(CenterStatus::NotActive);
    statistics->everLoaded = true;
    // Also on a return to an event that is already active: its timer and gem count are then set up
    // afresh, and the saved sums go on.
    ApplyStatus(Active);
    App::GameCycleController->SwitchToCenter(EventCenterType(), force);
}

void BaseEventController::CreateLessons() const {
    std::vector<Event_1SettingsComponent::Blueprint> lessons = settings->oneShotTutorials;
    // Judged by completed events, not visits: whoever left the first one unfinished gets the
    // welcome again instead of the repeated lessons.
    if (statistics->eventsCompleted == 0) lessons.push_back(settings->welcomeTutorial);
    else lessons.insert(lessons.end(), settings->repeatedTutorials.begin(), settings->repeatedTutorials.end());
    // Skips empty ids and lessons already in the dimension, so another attempt to travel makes no
    // doubles.
    for (const auto& lesson : lessons)
        if (lesson.ID() && !EventDimension().GetEntityByBlueprint(lesson.ID()))
            Tutorial::Instance->CreateScenarioEntity(EventDimension(), lesson.ID());
}

void BaseEventController::OnUserReadyToCompleteEvent() {
    if (!IsOver()) return;
    // The player asked for the screen himself, so the pending request is dropped.
    lastScreen.Cancel();
    UiCommand::FromInfo(settings->eventOverElement, EventScreenData(*this))->EnqueueCommand();
}

void BaseEventController::OnUserLeftLastScreen() {
    if (IsOver() && IsPlayerThere()) GoHome();
}

void BaseEventController::GoHome() {
    App::GameCycleController->SwitchToCenter(Game::GameInstanceController->MaxRegularCenterType(), true);
}

// A kill on the way changes nothing: whoever finds a `Finished` one clears it away.
void BaseEventController::OnUserCompletedEvent() {
    // The status leaves WaitingForComplete further down, so a second call pays nothing.
    if (!IsOver()) return;
    OneAct end;
    while (IsRewardAvailable()) ClaimNextReward(true);
    // Counted from the event's entities, so it has to come before ApplyStatus purges them.
    if (int loot = Loot()) Game::GemsController->AddGems(loot, CurrencyAccrualType::Earned);
    statistics->eventsCompleted++;
    statistics->lastCured = EventCenter() ? EventCenter()->Cured().Value() : 0;
    statistics->maxCured = std::max(statistics->maxCured, statistics->lastCured);
    // Logged while `instance` still holds the sums; the purge resets them.
    QelAnalytics::Log(
        GameEvent("event_center_finished", {{"event_number", CenterExtensions::OrdinalNumber(EventCenterType())},
                                            {"last_cured", statistics->lastCured},
                                            {"max_cured", statistics->maxCured},
                                            {"gems_earned", instance->gemsEarned},
                                            {"gems_purchased", instance->gemsPurchased},
                                            {"gems_spent", instance->gemsSpent},
                                            {"has_wheel", HasWheel() ? "yes" : "no"},
                                            {"production_comparison", int(instance->productionComparison)},
                                            {"production_deficit", int(instance->productionDeficit)},
                                            {"production_surplus", int(instance->productionSurplus)}}));
    PurgeTimer();
    instance->eventStatus = Finished;
    // An absent player's event is cleared and planned anew at once. If he is there, just the
    // status is set, since the purge would empty the dimension around him, and he is sent home
    // first.
    if (!IsPlayerThere()) return ApplyStatus(Finished);
    end.End();
    GoHome();
}

// Though they have yet to go home: later nobody counts any more.
int BaseEventController::WhoIsWell() const {
    auto isWell = [](const Ref<::Entity>& patient) {
        auto status = patient->GetComponent<PatientStatusComponent>();
        return status && status->isCured && status->cellStatus == PatientCellStatus::SettledDown;
    };
    return int(std::ranges::count_if(EventDimension().GetEntitiesByType(PatientController::ClassAlias), isWell));
}

// While the player was elsewhere in the last hours. If he saw the end, those who were well then are counted.
void BaseEventController::SimulateLastCured() {
    // The mark is kept in `instance`, so entering WaitingForComplete again for the same event adds
    // nothing twice.
    if (std::exchange(instance->lastCuredSimulated, true) || !EventCenter()) return;
    const BaseOfflineController& offline = *EventCenter()->OfflineController();
    float hours = offline.EarningHours(instance->finishTime);
    int cured = ToInt(std::rint(CuredWhileAway(CenterTimeController::GameHours(hours))));
    if (offline.LastSeen() < instance->finishTime) cured += WhoIsWell();
    // Patients become points here: 3 cured at a factor of 2 add 6.
    EventCenter()->AddCuredPoints(cured * CuredFactor());
}

int BaseEventController::Beds() const {
    constexpr int patientsInCell = 2;
    auto isBuilt = [](const Ref<::Entity>& cell) {
        auto state = cell->GetComponent<ModuleStateComponent>();
        return state && state->moduleState.Value() == ModuleState::Built;
    };
    // Cells without a state, or not yet built, do not count: 5 built ones give 10 beds.
    return patientsInCell *
           int(std::ranges::count_if(EventDimension().GetEntitiesByType(CellController::ClassAlias), isBuilt));
}

float BaseEventController::FactorOfPatients() const {
    float factor = 1;
    const std::vector<Ref<::Entity>>& sectors = EventDimension().GetEntitiesByType(SectorController::ClassAlias);
    // The first sector speaks for the whole center. A curedFactor of 1.5 and an aggression of 0.2
    // give 1.5 * 0.8 = 1.2; a missing component leaves the factor as it is, and no sector at all
    // gives 1.
    if (sectors.empty()) return factor;
    if (auto patients = sectors.front()->GetComponent<PatientsComponent>()) factor *= patients->curedFactor;
    if (auto temper = sectors.front()->GetComponent<OutbreakSectorStatus>()) factor *= 1 - temper->aggression;
    return factor;
}

// ---- the road

CardId BaseEventController::RewardCard() const {
    return settings->GetRewardCard(instance->startTime, statistics->eventAbsoluteIndex);
}

bool BaseEventController::IsSkinUnlockedInCurrentInstance(StaffSkin skin) const { return skins->IsUnlocked(skin); }

const EventGoal* BaseEventController::NextGoal() const {
    // Goals are claimed in order, so the next follows the last claimed: after index 2 comes
    // `goals[3]`, and after the final one null.
    size_t next = size_t(LastClaimedRewardIndex() + 1);
    return next < settings->goals.size() ? &settings->goals[next] : nullptr;
}

bool BaseEventController::IsRewardAvailable() const {
    // Without a loaded center there is no count of cured to compare, so nothing can be claimed,
    // which also ends the loop in OnUserCompletedEvent.
    return EventCenter() && NextGoal() && EventCenter()->Cured().Value() >= NextGoal()->cured;
}

void BaseEventController::ClaimNextReward(bool silent) {
    if (!IsRewardAvailable()) return;
    OneAct claim;
    int index = ++instance->lastClaimedRewardIndex;  // first: what saves the reward saves that it was taken
    settings->goals[size_t(index)].reward.Claim(*this, silent);
    // The step is ten times the goal's number counted from one: index 0 logs 10, index 4 logs 50.
    QelAnalytics::Log(
        GameEvent("roadmap_event_taken", {{"step", index * 10 + 10},
                                          {"event_number", EventHelper::EventOrdinalNumber(EventCenterType())},
                                          {"context", IsActive() ? "during_event" : "after_event"}}));
    Game::MessageBroker.Publish(RewardWasClaimed{index});
    Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::EventRewardClaimed});
}

// ---- the wheel

void BaseEventController::WeGotTheWheel(int chestsOpenedBeforeWheel) {
    instance->hasWheel = true;
    PublishChanged(instance, Entity());
    // After `hasWheel` is set and before the message goes out, so its receivers find the new
    // factor.
    totalIncomeFactor = IncomeFactor();
    Game::MessageBroker.Publish(WeGotTheWheelMessage());
    // A wheel that took no chests is still given and announced, but left out of the statistics.
    if (chestsOpenedBeforeWheel <= 0) return;
    DevToDevManager::IncrementUserProperty(
        fmt::format("event_{}_wheels_acquired", EventHelper::EventOrdinalNumber(EventCenterType())), 1);
    QelAnalytics::Log(GameEvent("got_wheel", {{"event_number", CenterExtensions::OrdinalNumber(EventCenterType())},
                                              {"attempts", chestsOpenedBeforeWheel}}));
}
