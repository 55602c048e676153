#pragma once
#include <optional>

#include "core/library/date_timer.h"
#include "progression/battle_pass.h"

// How the pass of a month looks. `None`: there is none now.
ENUM(SkinableBattlePassType, None, Marathon, NewYear);

namespace Utilities {

// One kind of cycle.
class SkinableBattlePassConfig : public Asset {
public:
    SkinableBattlePassType Type{};
    int StartPoints = 0;
    Blueprint simpleBattlepass, vipBattlepass;
    Date startDate;
    int eventDurationInDays = 30;
    int cooldownBetweenOfferInHours = 8;
    bool repeatable = false;  // each month
    FIELDS(Type, StartPoints, simpleBattlepass, vipBattlepass, startDate, eventDurationInDays,
           cooldownBetweenOfferInHours, repeatable);

    // When the cycle that runs at a moment began; none between two of them.
    std::optional<DateTime> StartOfCycleAt(DateTime moment) const;
    TimeSpan Duration() const { return std::chrono::days(eventDurationInDays); }
};

class SkinableBattlePassController;

// Turns what happens in the game into points. Each pass that runs has its own copy.
class BattlePassPointIncreaseTracker : public Object {
public:
    FIELDS();
    virtual void Setup(SkinableBattlePassController& pass) = 0;  // counts into it from now on

protected:
    Subscription sub;
};

class SkinableBattlePassSettings : public Component {
public:
    std::vector<Ref<SkinableBattlePassConfig>> skinableBattlePassList;  // the first that covers a day counts
    Ref<BattlePassPointIncreaseTracker> battlePassPointIncreaseTracker;
    FIELDS(skinableBattlePassList, battlePassPointIncreaseTracker);
    Ref<SkinableBattlePassConfig> GetConfig(DateTime at) const;  // none: there is no pass then
};

class SkinableBattlePassStatus : public EntityComponent {
public:
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    Reactive<SkinableBattlePassType> currentEventType;  // nothing else is saved while there is none
    Ref<BattlePassController> simpleBattlepass, vipBattlepass;
    Ref<DateTimer> timer = Make<DateTimer>();  // of the cycle
    DateTime begun;                            // tells it from others: the timer's dates may move
    Reactive<bool> hasPremium;
    DateTime lastSeen;  // when premium was last offered
};

// On the pass's own stream: points were added. The progression is the step of the free track.
struct SkinableBattlePassProgressMessage {
    int currentPoints, currentProgression, previousPoints, previousProgression;
};

// A pass that begins anew each month, with a track for all and one for those who bought it. What isn't claimed goes
// with its cycle.
class SkinableBattlePassController : public EntityController {
public:
    void OnCreate() override;

    // Goes on with the cycle that runs, or begins one that is due. May be called again at any time.
    void Activate();
    virtual void Deactivate();

    bool IsActive() const { return CurrentEventType().Value() != SkinableBattlePassType::None; }
    const Reactive<SkinableBattlePassType>& CurrentEventType() const { return status->currentEventType; }
    // The rest only while it is active.
    const Ref<BattlePassController>& Simple() const { return status->simpleBattlepass; }
    const Ref<BattlePassController>& Vip() const { return status->vipBattlepass; }
    const Reactive<int>& Points() const { return Simple()->Points(); }
    const Reactive<bool>& HasPremium() const { return status->hasPremium; }
    const Ref<DateTimer>& Timer() const { return status->timer; }
    DateTime Begun() const { return status->begun; }  // no two cycles have the same
    bool IsFull() const { return Points().Value() >= Simple()->LastThreshold(); }

    void AddPoints(int points, bool silent = false);
    const Observable<SkinableBattlePassProgressMessage>& OnProgressChanged() const { return progressChanged; }
    void UnlockPremium();                                        // bought: gives at once what was reached so far
    bool GiveReached(SkinableBattlePassType cycle, int points);  // the same of one that is over; false: nothing

protected:
    virtual void ShowOffer();  // of premium; asked for when a reward was claimed, once in a while

private:
    void StartNewEvent();
    void ReplaceLostTracks();
    void WatchClaims();
    TimeSpan CooldownBetweenOffers() const;
    Ref<SkinableBattlePassConfig> ConfigOf(SkinableBattlePassType cycle) const;  // its dates may have changed; or none
    Ref<SkinableBattlePassConfig> RunningConfig() const { return ConfigOf(CurrentEventType().Value()); }

    Ref<SkinableBattlePassSettings> settings;
    Ref<SkinableBattlePassStatus> status;
    Subject<SkinableBattlePassProgressMessage> progressChanged;
    Ref<BattlePassPointIncreaseTracker> tracker;
    Subscription sub;         // to the claims
    bool isOutOfSave = true;  // until the first activation
};

}  // namespace Utilities
