#pragma once
#include "app/saves/versions.h"
#include "app/time/timer.h"
#include "core/ecs/main_controller.h"
#include "core/library/entity.h"
#include "events/event_settings.h"
#include "ui/screen_request.h"

class CenterController;
class ChainOfOffersController;
class Dimension;
class UnlockedSkinsComponent;

// Scheduled: the next one is known. ReadyToStart: it runs, and the player has yet to go there. Active: he has been
// there. WaitingForComplete: it is over, and its last screen waits for him. Finished: it is to be cleared away.
ENUM_OF(EventStatus, uint8_t, None = 0, Scheduled = 10, ReadyToStart = 20, Active = 30, WaitingForComplete = 40,
        Finished = 50);

// One time that the event runs.
class EventInstanceComponent : public Component {
public:
    TYPE_ALIAS(EventInstanceComponent);
    SAVED(eventStatus, startTime, finishTime, rewardCard, lastClaimedRewardIndex, hasWheel, lastCuredSimulated,
          isCardPreviewShown,
          Since(ProjectVersion::Event2, gemsEarned, gemsPurchased, gemsSpent, productionComparison, productionDeficit,
                productionSurplus));
    Reactive<EventStatus> eventStatus;
    DateTime startTime, finishTime;
    CardId rewardCard{};
    int32_t lastClaimedRewardIndex = -1;
    bool hasWheel = false;
    bool lastCuredSimulated = false;  // who was cured between the player's last visit and the end is counted
    bool isCardPreviewShown = false;
    int32_t gemsEarned = 0, gemsPurchased = 0, gemsSpent = 0;
    // How often Dark Mesa was looked at, and had too few or too many biomaterials for its doses.
    uint16_t productionComparison = 0, productionDeficit = 0, productionSurplus = 0;
    void Purge();  // for the next one; the status stays
};

class EventStatisticsComponent : public Component {
public:
    TYPE_ALIAS(EventStatisticsComponent);
    SAVED(everLoaded, eventAbsoluteIndex, eventsCompleted, lastCured, maxCured);
    bool everLoaded = false;         // the player has travelled there
    int32_t eventAbsoluteIndex = 0;  // in weeks since the very first
    int32_t eventsCompleted = 0;
    int32_t lastCured = 0, maxCured = 0;  // points of the last one that was completed, and of the best
};

// An event that comes every week for some days: its timetable, its hospital, which is there only from the first visit
// to the end, the road of rewards and the wheel. It lives as long as the game.
//
//     None -> Scheduled -> ReadyToStart -> Active -> WaitingForComplete -> Finished -> Scheduled ...
//
// One that nobody visits goes from ReadyToStart to the next Scheduled. A new event derives from this class, gets its
// line in `EventHelper::Events`, and is found there.
class BaseEventController : public MainController {
public:
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;

    // ---- which one
    virtual CenterType EventCenterType() const = 0;
    virtual ::ChestType ChestType() const = 0;  // in which the wheel is found
    std::string Name() const;                   // of its hospital
    const Event_1SettingsComponent& Settings() const { return *settings; }
    const EventStatisticsComponent& Statistics() const { return *statistics; }
    const Ref<EventInstanceComponent>& InstanceStatus() const { return instance; }
    const Ref<::ChainOfOffersController>& ChainOfOffersController() const { return chains; }

    // ---- when
    const Reactive<EventStatus>& Status() const { return instance->eventStatus; }
    bool IsActive() const;                                   // it runs
    bool IsOver() const;                                     // its last screen waits for the player
    const Ref<SimpleTimer>& Timer() const { return timer; }  // to the next change; none while it waits for the player
    TimeSpan TimeLeft() const { return timer ? timer->TimeLeft() : TimeSpan(); }
    void ResolveStatus();              // before a center is chosen: what has become of it while nobody looked
    void ApplyStatus(EventStatus to);  // lives on from there; also after each load and each journey
    void BeginNow();                   // for developers: whatever day it is

    // ---- there and back
    Weak<CenterController> EventCenter() const;  // none before the first visit and after the end
    bool AvailableForTravel() const;
    void TravelToEventCenter(bool force = false);  // unless the player can't leave where he is; forced: he can
    void OnUserReadyToCompleteEvent();             // shows the last screen at once,
    void OnUserCompletedEvent();  // whose button ends it: gives what is left, and begins to wait for the next
    void OnUserLeftLastScreen();  // without that button: it goes on waiting, but nobody plays on in a closed hospital
    virtual int Loot() const { return 0; }  // gems that lie there when it ends: they are paid then

    // ---- the road
    CardId RewardCard() const;
    // -1: none yet
    int LastClaimedRewardIndex() const { return instance->lastClaimedRewardIndex; }
    const EventGoal* NextGoal() const;  // none after the last
    bool IsRewardAvailable() const;     // the next one has been reached
    void ClaimNextReward(bool silent);  // silent: no chest is seen to open
    const Ref<UnlockedSkinsComponent>& UnlockedSkinsInInstance() const { return skins; }
    bool IsSkinUnlockedInCurrentInstance(StaffSkin skin) const;
    void SetCardPreviewShown() { instance->isCardPreviewShown = true; }

    // ---- the wheel
    bool HasWheel() const { return instance->hasWheel; }
    bool MayRollKey() const { return !HasWheel() && IsActive(); }  // its chests may hold one
    void WeGotTheWheel(int chestsOpenedBeforeWheel);
    int CuredFactor() const { return HasWheel() ? settings->wheelCuredFactor : 1; }
    float ShardsFactor() const { return HasWheel() ? settings->wheelShardsFactor : 1; }
    const Reactive<float>& TotalIncomeFactor() const { return totalIncomeFactor; }

protected:
    struct Span {
        DateTime start, finish;
    };
    virtual Span FirstTime() const = 0;  // all others follow by the week

    // Its hospital as it is saved: nobody is awake there.
    virtual float CuredWhileAway(float gameHours) const = 0;
    Dimension& EventDimension() const;
    int Beds() const;
    float FactorOfPatients() const;  // on how many are cured: less when they are angry

private:
    void PrimeInitialization() override;
    bool IsPlayerThere() const;
    float IncomeFactor() const { return HasWheel() ? settings->wheelIncomeFactor : 1; }
    std::pair<Span, int> NextTime() const;  // the one that runs or comes next, and its index
    void AskForLastScreen();
    void RunUntil(DateTime finish, EventStatus next);
    void ObserveGems();
    void PurgeTimer();
    void PurgeEntireEvent();
    int WhoIsWell() const;
    void SimulateLastCured();
    Task<> Travel(bool force);
    void GoHome();
    void CreateLessons() const;

    Ref<Event_1SettingsComponent> settings;
    Ref<EventInstanceComponent> instance;
    Ref<EventStatisticsComponent> statistics;
    Ref<UnlockedSkinsComponent> skins;
    Ref<::ChainOfOffersController> chains;
    Ref<SimpleTimer> timer;
    ScreenRequest lastScreen;
    Subscription gems, untilUnload;
    Reactive<float> totalIncomeFactor{1};
    bool isTravelling = false;
};

// On the game's broker.
struct RewardWasClaimed {
    int rewardIndex;
};
struct WeGotTheWheelMessage {};
