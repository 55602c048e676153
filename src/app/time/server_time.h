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

    // With each save and each load. A machine's clock may be wrong for one start, or turned: alone it only tells how
    // long the game was closed, and no time twice. So the game's clock never goes behind the save.
    struct Reading {
        DateTime game;             // without what developers added
        DateTime machine, latest;  // the second: that it ever showed since there was a better clock
    };
    Reading Read(const Reading& last) const;
    void GoOnFrom(const Reading& saved);
    struct Span {
        DateTime from, to;
    };
    const Span& Unproven() const { return unproven; }  // as long as the machine alone says that the game was closed
    TimeSpan SetBack() const { return setBack; }       // so far ahead was the clock of the save, as a better one says

    // For developers: moves the clock. Each game brings its own shift.
    void AddCheatTimeShift(TimeSpan by) { cheatTotalShift += by; }
    void ResetCheatTimeShift() { cheatTotalShift = {}; }

private:
    friend class UpdateServerTimeIfRequired;
    friend class UpdateServerTimestamp;
    Task<> Update();
    DateTime loginTimestamp;              // as received,
    DateTime machineThen;                 // what the machine's clock showed,
    double loginTimestampUpdateTime = 0;  // and when, in real seconds since the start
    TimeSpan cheatTotalShift{};
    int serverTimeTotalRequests = 0;
    bool lastUpdateSuccess = false;
    TimeSyncSource source{};
    Span unproven;
    TimeSpan setBack{};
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

// Holds the sequence while this machine has no network at all: then there is nobody to ask for a time.
class EnsureNetworkConnectionExists : public InstantState {
public:
    void Enter(SequenceSSM& machine) override;
};

// Holds the sequence until there is a time. The player may try again as often as needed.
class EnsureServerTimeReceived : public InstantState {
public:
    void Enter(SequenceSSM& machine) override;
};
