#pragma once
#include "app/time/time_values.h"
#include "core/ecs/entity_controller.h"

// What becomes of a center while the player is away.
class RegularOfflineController : public EntityController {
public:
    TYPE_ALIAS(RegularOfflineController);
    void SetEntity(const Ref<::Entity>& to) override;

    DateTime LastSeen() const { return lastSeen->dateTime; }  // when the player was here
    void SetLastSeen(DateTime to);
    void CalculateAwayInterval();  // on coming back
    TimeSpan AwayInterval() const { return awayInterval; }

    int EffectiveOfflineIncome() const;
    int AddIncomeAndCured();  // pays it, once; gives the amount

private:
    Ref<DateTimeComponent> lastSeen;
    TimeSpan awayInterval{};
    bool isPaid = true;
};
