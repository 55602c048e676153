#pragma once
#include "app/time/network_time.h"
#include "core/library/date_timer.h"
#include "core/state_machines/states.h"
#include "engine/scene/singleton.h"

// The game's clock. The machine's own can't be trusted: the time comes from servers, and real time is added to it.
class ServerTimeController : public SingletonBehaviour<ServerTimeController>, public Utilities::ITimeService {
public:
    DateTime ApproximateServerTime() const;
    DateTime Now() const override { return ApproximateServerTime(); }
    TimeSpan TimeTillMidnight() const;  // in UTC
    bool LastUpdateSuccess() const { return lastUpdateSuccess; }
    bool IsTrusted() const { return source != TimeSyncSource::Local; }  // the player can't turn the clock

    // For developers: moves the clock. Each game brings its own shift.
    void AddCheatTimeShift(TimeSpan by) { cheatTotalShift += by; }
    void ResetCheatTimeShift() { cheatTotalShift = {}; }

private:
    friend class UpdateServerTimeIfRequired;
    friend class UpdateServerTimestamp;
    Task<> Update();
    DateTime loginTimestamp;              // as received,
    double loginTimestampUpdateTime = 0;  // and when, in real seconds since the start
    TimeSpan cheatTotalShift{};
    int serverTimeTotalRequests = 0;
    bool lastUpdateSuccess = false;
    TimeSyncSource source{};
};

// Before each load: first this step, then `EnsureServerTimeReceived`. The first load takes the time of the start-up.
class UpdateServerTimeIfRequired : public InstantState {
public:
    void Enter(SequenceSSM& machine) override;
};

// Completes also when nobody answered.
class UpdateServerTimestamp : public InterruptibleState {
    void PerformState() override;
};

// Holds the sequence until there is a time. The player may try again as often as needed.
class EnsureServerTimeReceived : public InstantState {
public:
    void Enter(SequenceSSM& machine) override;
};
