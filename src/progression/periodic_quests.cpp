/*
 * Keeps a list of quests and a ladder of rewards in step with one repeating window of time.
 * Activate compares the saved window with the clock, draws both anew if it is over, then starts
 * the quests and the timer. The end is only published: the next window begins when Activate is
 * called again.
 */
#include "progression/periodic_quests.h"

#include "core/library/services_registry.h"

namespace Utilities {

static DateTime Now() { return ServicesRegistry::Get<ITimeService>()->Now(); }

void PeriodicQuestsController::OnCreate() {
    settings = Entity()->GetBlueprintComponent<PeriodicQuestsSettings>();
    if (!settings) throw Error("'{}' needs PeriodicQuestsSettings.", Entity()->Blueprint().Config()->Name());
    status = Entity()->GetOrAddComponent<PeriodicQuestsStatus>();
    if (!status->quests) {
        status->quests = settings->quests.Config()->Generate<QuestsController>();
        status->quests->Reset();
    }
    if (!status->battlepass) status->battlepass = settings->battlepass.Config()->Generate<BattlePassController>();
}

Observable<> PeriodicQuestsController::OnClaimableChanged() const {
    return Merge<Unit>({BattlePass().ReadyToClaimAmount().Map([](int) { return Unit(); }), Quests().OnQuestsUpdated()});
}

void PeriodicQuestsController::Activate() {
    bool hasEnd = settings->interval.TotalSeconds() > 0;
    if (Timer()->StartTime() > Now()) SetWindow();  // the clock was ahead; what was done and claimed stays so
    else if (hasEnd && Timer()->TimeLeft() <= TimeSpan()) Reset();
    Quests().Activate();
    if (hasEnd) Timer()->Start([this] { onWindowEnded.Publish(); });
    else Log::Warning("'{}' has no interval: its quests never end.", Entity()->Blueprint().Config()->Name());
}

void PeriodicQuestsController::Deactivate() {
    Timer()->Cancel();
    Quests().Deactivate();
}

void PeriodicQuestsController::Reset() {
    // Ends what the old quests listen to before the list lets go of them.
    Quests().Deactivate();
    Quests().Reset();
    BattlePass().Reset();
    SetWindow();
}

void PeriodicQuestsController::SetWindow() {
    int64_t interval = settings->interval.TotalSeconds();
    DateTime start = settings->startDate.DateTime();
    // Before the first start this is 0, which gives the first window.
    int64_t passed = std::max(Now() - start, TimeSpan()) / std::chrono::seconds(1);
    // Whole windows only: with 7 days each and 17 passed, 17 / 7 * 7 puts the start at day 14.
    start += std::chrono::seconds(interval > 0 ? passed / interval * interval : 0);
    Timer()->SetStartTime(start);
    Timer()->SetFinishTime(start + std::chrono::seconds(interval));
}

}  // namespace Utilities
