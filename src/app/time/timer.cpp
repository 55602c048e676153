/*
 * Implements timers that end at a moment of the game's clock; `Game::TimeSystem` keeps them in
 * order and calls `Complete` when the moment comes. `SimpleTimer` has a fixed start and finish,
 * while `ManagedTimer` counts seconds at its own speed and derives its finish from what is left.
 * After a load, a saved span may first be moved by `KeepWhatIsLeft`; the restart then fits it to
 * the present clock and registers it again.
 */
#include "app/time/timer.h"

#include "app/app.h"
#include "app/game.h"
#include "app/time/server_time.h"
#include "app/time/time_scale.h"
#include "app/time/time_system.h"
#include "core/library/services_registry.h"

// Does not take the timer out of the system's list, which skips it when its finish comes because
// it is no longer active.
void ITimer::Cancel() {
    callback = {};
    state = SimpleTimerState::Canceled;
}

void ITimer::Complete(SimpleTimerState as) {
    state = as;
    if (Callback call = callback) call(*this);  // a copy: the call may give us another one
}

SimpleTimer::SimpleTimer(DateTime start, DateTime finish, Callback call, std::string name)
    : name(std::move(name)), startTime(start) {
    finishTime = finish;
    callback = std::move(call);
}

void BeginByNow(DateTime& start, DateTime& finish, std::optional<DateTime> planned) {
    bool isInGame = bool(App::ServerTimeController);
    DateTime now = isInGame ? App::Time() : Utilities::ServicesRegistry::Get<Utilities::ITimeService>()->Now();
    TimeSpan setBack = isInGame ? App::ServerTimeController->SetBack() : TimeSpan(), ahead{};
    // Start and finish move together, so the length stays. With a setback of two hours at 10:00, a
    // span from 11:00 to 14:00 becomes 9:00 to 12:00. One that has begun at 9:00 but was planned
    // for 8:00 goes back by one hour, the smaller of its gain and the setback.
    if (start > now) ahead = std::max(start - now, setBack);
    else if (planned && *planned < start) ahead = std::min(start - *planned, setBack);
    start -= ahead;
    finish -= ahead;
}

void KeepWhatIsLeft(DateTime& start, DateTime& finish, std::optional<DateTime> planned) {
    constexpr TimeSpan doubtful = std::chrono::days(3);  // who plays each day without a network has a right clock
    if (!App::ServerTimeController || start != planned) return;  // there is no game, or it was moved before
    auto [from, to] = App::ServerTimeController->Unproven();
    // Only a span that ended within the closed time is moved. Closed from day 10 to day 15, one
    // from day 8 to day 12 becomes day 13 to day 17: two days are left, as when the game was
    // closed.
    if (to - from < doubtful || finish <= from || finish > to) return;
    start += to - from;
    finish += to - from;
}

void SimpleTimer::KeepWhatIsLeft() {
    // The name is saved with the timer, so this mark outlasts further loads and keeps the timer
    // from being moved twice. It replaces the name the timer had.
    constexpr const char* moved = "moved";
    if (name == moved) return;
    DateTime planned = startTime;
    ::KeepWhatIsLeft(startTime, finishTime, planned);
    if (startTime != planned) name = moved;
}

void SimpleTimer::Restart(Callback call) {
    if (IsExpired()) return;
    BeginByNow(startTime, finishTime);
    // Set before the registration, which completes an overdue timer at once and has to find the
    // new callback.
    callback = std::move(call);
    state = SimpleTimerState::Active;
    Game::TimeSystem->Restart(Ref<ITimer>(this));
}

TimeSpan SimpleTimer::TimeLeft() const {
    if (state != SimpleTimerState::Active) return {};
    return std::max(finishTime - App::Time(), TimeSpan());
}

float SimpleTimer::Progress() const {
    // A span without length counts as done, which also keeps the division below from a zero.
    if (state != SimpleTimerState::Active || finishTime <= startTime) return 1;
    double share = TotalSeconds(App::Time() - startTime) / TotalSeconds(finishTime - startTime);
    return float(std::clamp(share, 0.0, 1.0));
}

ManagedTimer::ManagedTimer(float totalTime, float timeScale, Callback call)
    : timeScale(timeScale), totalTime(totalTime) {
    callback = std::move(call);
}

void ManagedTimer::SaveBinary(BinaryWriter& writer) const {
    // Writes the elapsed time up to now, not the field, because `countsSince` refers to this run's
    // count and is not saved. `LoadBinary` must read in the same order.
    writer.Write(timeScale, ElapsedTime(), totalTime, state, finishTime);
}
void ManagedTimer::LoadBinary(BinaryReader& reader) {
    reader.Read(timeScale, elapsedTime, totalTime, state, finishTime);
}

void ManagedTimer::Start() {
    finishTime = App::Time() + TimeLeft();
    countsSince = ::TimeScale::Passed();
    Game::TimeSystem->Restart(Ref<ITimer>(this));
}

void ManagedTimer::Restart(TimeSpan away, Callback call) {
    if (IsExpired()) return;
    state = SimpleTimerState::Active;
    // Time away counts at both speeds: 60 seconds at a timer speed of 2 and a game speed of 1 add
    // 120.
    elapsedTime += float(TotalSeconds(away)) * timeScale * ::TimeScale::Scale;
    countsSince = ::TimeScale::Passed();
    finishTime = std::min(finishTime, App::Time() + TimeLeft());  // the clock may have been ahead when it was saved
    callback = std::move(call);
    Game::TimeSystem->Restart(Ref<ITimer>(this));
}

void ManagedTimer::SetTimeScale(float to) {
    if (to == timeScale) return;
    // Settles the time passed at the old speed first, or the new speed would apply to it as well.
    // Ten seconds at speed 1 and then five at speed 2 make 20.
    elapsedTime = ElapsedTime();
    if (countsSince) countsSince = ::TimeScale::Passed();
    timeScale = to;
    if (state != SimpleTimerState::Active) return;
    finishTime = App::Time() + TimeLeft();
    Game::TimeSystem->UpdateTimer(*this);
}

void ManagedTimer::Cancel() {
    // Read before `countsSince` is cleared, so the progress stays where the cancel found it.
    elapsedTime = ElapsedTime();
    countsSince.reset();
    ITimer::Cancel();
}

void ManagedTimer::Complete(SimpleTimerState as) {
    // Makes the progress full before the callback sees it, also when the timer was fast-forwarded.
    // The base comes last because its callback may start the timer again.
    elapsedTime = totalTime;
    countsSince.reset();
    ITimer::Complete(as);
}

void ManagedTimer::FastForward() { Game::TimeSystem->FastForward(*this); }

float ManagedTimer::ElapsedTime() const {
    if (!countsSince) return elapsedTime;
    return elapsedTime + float(::TimeScale::Passed() - *countsSince) * timeScale;
}

float ManagedTimer::Progress() const { return totalTime > 0 ? ElapsedTime() / totalTime : 1; }

TimeSpan ManagedTimer::TimeLeftAt(float speed) const {
    float left = ProgressLeft();
    // The progress may pass 1 between frames, and then nothing is left. With half of 100 seconds
    // left, a speed of 2 and a game speed of 1 give 25 seconds.
    return left > 0 ? Seconds(totalTime * left / (speed * ::TimeScale::Scale)) : TimeSpan();
}

TimeSpan ManagedTimer::TimeLeft() const {
    // A speed of zero can't be divided by, so a far finish keeps the timer registered until
    // `SetTimeScale` reckons a new one.
    if (ProgressLeft() > 0 && timeScale <= 0) return std::chrono::days(5555);
    return TimeLeftAt(timeScale);
}

TimeSpan ManagedTimer::EstimatedTimeLeft() const { return TimeLeftAt(timeScale > 0 ? timeScale : 1); }
