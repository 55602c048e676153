#pragma once
#include "app/time/time_values.h"
#include "core/ecs/entity_controller.h"
#include "engine/flow/observable.h"

class CenterController;
class SectorController;

struct TimeRange {  // both ends belong to it
    IntradayTime startTime, finishTime;
    FIELDS(startTime, finishTime);
};

class OfflineSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(OfflineSettingsComponent);
    FIELDS(cellsFactor, outbreakDamageFactor, allowedRanges, noPatientsRotationInterval, minPatientsRatio,
           maxPatientsRatio, adsFactor, gemsFactor);
    float cellsFactor = 0.86f;                            // how many of the beds are taken while nobody looks
    float outbreakDamageFactor = 4;                       // what damage counts against hit points in a fight
    std::vector<TimeRange> allowedRanges;                 // when a returning player may find the center; none: whenever
    float noPatientsRotationInterval = 12;                // minutes for which patients wait for the player
    float minPatientsRatio = 0.5f, maxPatientsRatio = 1;  // of the beds that are taken after that
    int adsFactor = 2, gemsFactor = 3;                    // "Double" and "Triple"
};

// What becomes of a center while the player is away: what time it is there when he comes back, and what it has earned
// and cured. That is paid once, by the welcome-back screen; until then it is saved how much time is owed.
//
// A center's blueprint lists its kind among `initializedControllers`. A new one derives from this class, and may count
// labour and cures in its own way.
class BaseOfflineController : public EntityController {
public:
    void SetEntity(const Ref<::Entity>& to) override;
    virtual const Reactive<float>& TotalFactor() const = 0;                // of whatever the center earns, also by day
    virtual float LastingFactor() const { return TotalFactor().Value(); }  // once a guest of honour has left

    DateTime LastSeen() const { return lastSeen->dateTime; }  // when the player was here
    void SetLastSeen(DateTime to);
    void CalculateAwayInterval();  // on coming back, before the rooms are there
    TimeSpan AwayInterval() const { return awayInterval; }
    void CalculateOfflineProgress();  // once rooms, staff and patients are

    // After so much time others live here, in so many of the beds.
    TimeSpan PatientsStay() const { return Seconds(60 * settings->noPatientsRotationInterval); }
    float RandomPatientsRatio() const;

    // What the player is owed
    TimeSpan EarningInterval() const { return earningInterval; }  // with earlier times away that nobody was paid for
    virtual float OfflineHoursLimit() const = 0;                  // more is not paid
    float EarningHours(DateTime until) const;  // that will be paid to who comes back then; the center may sleep
    std::string DisplayedOfflineLimit() const;
    virtual void UpdateOfflineValues();     // asks anew; what was paid stays as it is
    double EffectiveOfflineIncome() const;  // cash; a loss is negative
    int CuredTotalPoints() const { return curedTotalPoints; }

    // One bonus can be added. It is paid at once, so that nothing that was given for it can be lost.
    int X3IncomeCost() const;
    double IncomeForGems() const;  // instead of the effective one
    bool CanIncrease() const { return !isPaid && baseOfflineIncome != 0; }
    void IncreaseForAds();
    bool IncreaseForGems();
    double AddIncomeAndCured();  // pays, unless it is paid; gives the cash

    // What the store sells: so much more time, as if the player had been away
    double CalculateTimeSkipCashInHours(int hours);
    int CalculateTimeSkipCuredInHours(int hours);  // points; the communities keep whom they will add

protected:
    // What each kind decides
    virtual float OfflineFactor() const = 0;  // of income, on an average of the time away
    virtual float OfflineDays(float gameHours) const { return gameHours / 36; }
    virtual float Production() const;         // by labour, in cash an hour
    virtual std::vector<float> DailyCured();  // by sector; asked once a visit
    virtual void PayMore() {}  // besides cash and cures, once; the communities still know whom they are about to add

    // What it can ask
    bool IsPaid() const { return isPaid; }
    struct Pace {
        float income = 0, wages = 0;  // cash an hour of its clock, before the factor
        std::vector<float> cured;     // a day, by sector
    };
    const OfflineSettingsComponent& Settings() const { return *settings; }
    CenterController& Center() const;
    float SectorDailyCured(const SectorController& sector) const;
    float LimitedOfflineHours() const;  // that are paid this time
    DateTime OfflineStart() const { return returnTime - earningInterval; }

private:
    TimeSpan AdjustToAllowed(TimeSpan timeOfDay) const;
    float PurchaseCuredFactor() const;
    float DaysOfCures(float hours) const;
    Pace Count(std::vector<float> cured) const;
    double CashOf(float hours, const Pace& pace) const;
    double IncomeWith(int factor) const;

    Ref<OfflineSettingsComponent> settings;
    Ref<DateTimeComponent> lastSeen;
    Ref<TimeSpanComponent> unpaid;
    DateTime returnTime;
    TimeSpan awayInterval{}, earningInterval{};

    float offlineFactorCache = 1;
    Pace pace;
    double baseOfflineIncome = 0;  // a rich night is more than an int holds
    int curedTotalPoints = 0, bonus = 1;
    bool isPaid = true;
};

class RegularOfflineController : public BaseOfflineController {
public:
    TYPE_ALIAS(RegularOfflineController);
    const Reactive<float>& TotalFactor() const override;  // the guest's
    float LastingFactor() const override;
    float OfflineHoursLimit() const override;

private:
    float OfflineFactor() const override;
    float OfflineDays(float gameHours) const override;
};
