#pragma once
#include <functional>
#include <optional>

#include "core/library/date_timer.h"
#include "core/serialization/binary_serializable.h"
#include "core/util/progress.h"

// Saved as one byte. `ExpiredOnRestart`: was over before it was registered again.
ENUM_OF(SimpleTimerState, uint8_t, None, Active, Canceled, Expired, ExpiredOnRestart);

// A moment of the game's clock at which something happens, also when the program is closed until then. Its owner saves
// it, gives it a new callback by `Restart` after a load, and cancels it when it goes itself.
class ITimer : public IBinarySerializable, public Utilities::ITimer, public IProgress {
public:
    using Callback = std::function<void(ITimer&)>;
    SimpleTimerState State() const { return state; }
    bool IsExpired() const { return state == SimpleTimerState::Expired || state == SimpleTimerState::ExpiredOnRestart; }
    DateTime FinishTime() const override { return finishTime; }
    void Cancel() override;
    virtual void Complete(SimpleTimerState as);  // calls back

protected:
    SimpleTimerState state = SimpleTimerState::Active;
    DateTime finishTime;
    Callback callback;
};

// For a span that was saved. If the player's clock was ahead then, it goes on with what was left of it. Once after a
// load, one that was planned for another time gives back what it has won by that clock.
void BeginByNow(DateTime& start, DateTime& finish, std::optional<DateTime> planned = {});

// For a span that was saved and that a player would miss, before `BeginByNow`. What ended while the game was closed for
// days, by no clock but the machine's, goes on with what was left of it; but once, while it begins as planned.
void KeepWhatIsLeft(DateTime& start, DateTime& finish, std::optional<DateTime> planned);

// Runs from one moment to another.
class SimpleTimer : public ITimer {
public:
    TYPE_ALIAS(SimpleTimer);
    SAVED(name, startTime, finishTime, state);
    explicit SimpleTimer(DateTime start = {}, DateTime finish = {}, Callback callback = {}, std::string name = {});
    void Restart(Callback callback);                // unless it has expired
    void KeepWhatIsLeft();                          // before the restart
    void Adjust(TimeSpan by) { finishTime += by; }  // tell `TimeSystem::UpdateTimer` when it runs
    TimeSpan TimeLeft() const override;             // none once it has ended
    float Progress() const override;
    DateTime StartTime() const { return startTime; }
    const std::string& Name() const { return name; }

private:
    std::string name;
    DateTime startTime;
};

// Counts seconds at a speed that may change under way, such as that of the builders of a room.
class ManagedTimer : public ITimer {
public:
    TYPE_ALIAS(ManagedTimer);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    ManagedTimer() = default;
    ManagedTimer(float totalTime, float timeScale, Callback callback = {});
    void Start();
    void Restart(TimeSpan away, Callback callback);  // counts the time without the game, too
    void SetTimeScale(float to);                     // 0: stands still
    void Cancel() override;
    void Complete(SimpleTimerState as) override;
    void FastForward();

    TimeSpan TimeLeft() const override;  // 5555 days while it stands still
    TimeSpan EstimatedTimeLeft() const;  // for display: as if it ran
    float Progress() const override;
    float ProgressLeft() const { return 1 - Progress(); }
    float TimeScale() const { return timeScale; }

private:
    float ElapsedTime() const;
    TimeSpan TimeLeftAt(float speed) const;
    float timeScale = 0, elapsedTime = 0, totalTime = 0;  // seconds; the elapsed ones up to `countsSince`
    std::optional<double> countsSince;                    // by `TimeScale::Passed`; none while it does not run
};
