#pragma once
#include "app/time/time_values.h"
#include "core/ecs/entity_controller.h"

class OfflineSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(OfflineSettingsComponent);
    FIELDS(noPatientsRotationInterval, minPatientsRatio, maxPatientsRatio);
    float noPatientsRotationInterval = 12;               // minutes for which patients wait for the player
    float minPatientsRatio = 0.5f, maxPatientsRatio = 1;  // of the beds that are taken after that
};

// What becomes of a center while the player is away.
class RegularOfflineController : public EntityController {
public:
    TYPE_ALIAS(RegularOfflineController);
    void SetEntity(const Ref<::Entity>& to) override;

    DateTime LastSeen() const { return lastSeen->dateTime; }  // when the player was here
    void SetLastSeen(DateTime to);
    void CalculateAwayInterval();  // on coming back
    TimeSpan AwayInterval() const { return awayInterval; }
    TimeSpan PatientsStay() const { return Seconds(60 * settings->noPatientsRotationInterval); }  // then others are here,
    float RandomPatientsRatio() const;                                                            // in so many of the beds

    int EffectiveOfflineIncome() const;
    int AddIncomeAndCured();  // pays it, once; gives the amount

private:
    Ref<OfflineSettingsComponent> settings;
    Ref<DateTimeComponent> lastSeen;
    TimeSpan awayInterval{};
    bool isPaid = true;
};
