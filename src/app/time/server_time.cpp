/*
 * Keeps the game's clock as a received timestamp plus the real seconds since then plus the
 * developers' shift. `Update` asks the sources and stores the answer next to what the machine's
 * clock showed at that moment. `Read` and `GoOnFrom` carry the clock across a save and a load;
 * they build on what `Update` stored, so the update has to come first. The states at the end run
 * this within a sequence, and those that hold it replace themselves with steps that check again.
 */
#include "app/time/server_time.h"

#include <algorithm>

#include "app/app.h"
#include "core/library/services_registry.h"
#include "core/state_machines/waiting_states.h"
#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/system/desktop.h"
#include "ui/technical_message.h"

DateTime ServerTimeController::ApproximateServerTime() const {
    double elapsed = Loop::RealTime() - loginTimestampUpdateTime;
    if (elapsed < 0) {
        Log::Error("Time: unscaled: {}, LoginUpdate: {}", Loop::RealTime(), loginTimestampUpdateTime);
        elapsed = 0;
    }
    return loginTimestamp + Seconds(elapsed) + cheatTotalShift;
}

TimeSpan ServerTimeController::TimeTillMidnight() const {
    DateTime now = ApproximateServerTime();
    // At 22:30 this gives 1:30, and at midnight itself a whole day, never zero.
    return std::chrono::floor<std::chrono::days>(now) + std::chrono::days(1) - now;
}

ServerTimeController::Reading ServerTimeController::Read(const Reading& last) const {
    // Reckoned from the reading taken at the last update, so turning the machine's clock while the
    // game runs changes nothing here.
    DateTime machine = machineThen + Seconds(Loop::RealTime() - loginTimestampUpdateTime);
    return {Now() - cheatTotalShift, machine, IsTrusted() ? machine : std::max(last.latest, machine)};
}

void ServerTimeController::GoOnFrom(const Reading& saved) {
    unproven = {};
    setBack = {};
    if (saved.game == DateTime{}) return;
    DateTime then = saved.game + cheatTotalShift;
    if (IsTrusted()) {
        // A better clock is not moved to fit the save; only the lead is noted. A save from 12:00
        // loaded at 10:00 gives two hours, and one from the past gives zero.
        setBack = std::max(then - Now(), TimeSpan());
        return;
    }
    DateTime machine = Read(saved).machine;
    // Up to an hour behind counts as an ordinary correction. If the save has 18:00 as latest and
    // 10:00 as machine, a clock now at 12:00 was turned back, and two hours count from 10:00. At
    // 17:30 it would count from 18:00, which gives no time at all.
    bool wasTurnedBack = machine < saved.latest - std::chrono::hours(1);
    DateTime since = wasTurnedBack ? saved.machine : saved.latest;
    unproven = {then, then + std::max(machine - since, TimeSpan())};
    // Adds just the difference, so that `Now()` equals the end of the unproven span, whether it
    // was ahead of it or behind.
    loginTimestamp += unproven.to - Now();
}

namespace {

struct Answer {
    DateTime time;
    TimeSyncSource source{};
};

Task<> AskServers(Ref<ServerTimeSettings> settings, Promise<Answer> answer) {
    DateTime time;
    for (TimeSyncSource source : settings->sources) {
        switch (source) {
            case TimeSyncSource::HTTP: time = co_await HTTPTime::GetNetworkTime(settings->webSites); break;
            case TimeSyncSource::NTP: time = co_await NTPTime::GetNetworkTime(settings->timeServers); break;
            case TimeSyncSource::Local: time = MachineTime(); break;
        }
        if (time != DateTime{}) co_return answer.Set({time, source});
    }
    answer.Set({});
}

}  // namespace

Task<> ServerTimeController::Update() {
    lastUpdateSuccess = false;
    Ref<ServerTimeSettings> settings = Utilities::ServicesRegistry::Get<ServerTimeSettings>();
    Promise<Answer> answer;
    // Not awaited, so that the timer below can fill the same promise while the servers are still
    // silent.
    AskServers(settings, answer).Forget();
    Subscription patience;
    if (std::ranges::count(settings->sources, TimeSyncSource::Local))
        patience = After(settings->patience, [answer]() mutable {
            answer.Set({MachineTime(), TimeSyncSource::Local});
        });
    Answer got = co_await answer.Wait();
    // Without an answer the former timestamp and source stay in use, and only `lastUpdateSuccess`
    // tells of the failure.
    if (got.time == DateTime{}) co_return;
    Log::Info("Time from {}", got.source);
    // Nothing is awaited from here on, so the timestamp, the machine's reading and the real time
    // belong to one moment. Both clocks are later counted on from it.
    loginTimestamp = got.time;
    machineThen = MachineTime();
    source = got.source;
    loginTimestampUpdateTime = Loop::RealTime();
    lastUpdateSuccess = true;
}

void UpdateServerTimeIfRequired::Enter(SequenceSSM& machine) {
    // The counter is compared before it grows: the first request sees 0 and updates, the second
    // sees 1 and reuses a successful result, and later ones update again.
    bool isSecond = App::ServerTimeController->serverTimeTotalRequests++ == 1;
    if (isSecond && App::ServerTimeController->LastUpdateSuccess()) machine.StateCompleted(*this);
    else machine.ReplaceState(Make<UpdateServerTimestamp>());
}

void UpdateServerTimestamp::PerformState() { Await(App::ServerTimeController->Update()); }

void EnsureServerTimeReceived::Enter(SequenceSSM& machine) {
    if (App::ServerTimeController->LastUpdateSuccess()) return machine.StateCompleted(*this);
    // The sequence may be gone when the player responds, hence the weak reference. The new steps
    // end with this same check, which repeats the question until an update succeeds.
    TechMessageScreen::Ask(TechScreenMode::NoInternet, [waiting = Weak<SequenceSSM>(machine)] {
        if (waiting)
            waiting->ReplaceState({Make<EnsureNetworkConnectionExists>(), Make<UpdateServerTimestamp>(),
                                   Make<EnsureServerTimeReceived>()});
    });
}

void EnsureNetworkConnectionExists::Enter(SequenceSSM& machine) {
    if (AnyNetwork()) return machine.StateCompleted(*this);
    TechMessageScreen::Ask(TechScreenMode::NoInternet, [waiting = Weak<SequenceSSM>(machine)] {
        if (waiting) waiting->ReplaceState({Make<WaitState>(1.f), Make<EnsureNetworkConnectionExists>()});
    });
}
