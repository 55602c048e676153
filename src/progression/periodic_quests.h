#pragma once
#include "core/library/date_timer.h"
#include "progression/battle_pass.h"
#include "progression/quests.h"

// Quests that are drawn anew each day and each week, with a ladder of rewards that begins anew with them.
namespace Utilities {

class PeriodicQuestsSettings : public Component {
public:
    Date startDate;  // of the first window
    TimeInterval interval;
    Blueprint quests, battlepass;  // the list and the ladder
    FIELDS(startDate, interval, quests, battlepass);
};

class PeriodicQuestsStatus : public EntityComponent {
public:
    SAVED(quests, battlepass, *timer);
    Ref<QuestsController> quests;
    Ref<BattlePassController> battlepass;
    Ref<DateTimer> timer = Make<DateTimer>();  // the window; long over until the first one begins
};

// What isn't claimed goes with its window.
class PeriodicQuestsController : public EntityController {
public:
    void OnCreate() override;

    QuestsController& Quests() const { return *status->quests; }
    BattlePassController& BattlePass() const { return *status->battlepass; }
    const Ref<DateTimer>& Timer() const { return status->timer; }  // the same one in the next window

    // Quests and rewards that wait for the player.
    int ClaimableAmount() const { return Quests().ClaimableAmount() + BattlePass().ReadyToClaim(); }
    Observable<> OnClaimableChanged() const;  // at once, and whenever that may have changed

    // Starts the quests of the present window, new ones if the last is over. May be called again at any time.
    void Activate();
    void Deactivate();
    const Observable<>& OnWindowEnded() const { return onWindowEnded; }  // while it is active: activate it again

private:
    void Reset();
    void SetWindow();
    Ref<PeriodicQuestsSettings> settings;
    Ref<PeriodicQuestsStatus> status;
    Subject<> onWindowEnded;
};

}  // namespace Utilities
