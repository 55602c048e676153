/*
 * These types tie a cook to the kitchen where he cooks and to the hall where he serves. The
 * kitchen fetches its guild once, when it is initialized, and takes from the guild's settings what
 * every meal gives, and from each cook how long he needs. A schedule entry holds the trolley and
 * makes the serving phase out of it.
 */
#pragma once
#include "agents/portion_phases.h"
#include "agents/room_guild.h"

class DiningHallController;

class CooksSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(CooksSettings);
    FIELDS(staffInfo, basicFood, basicHealth);
    StaffInfo staffInfo;
    int basicFood = 0, basicHealth = 0;  // in every meal, whatever it was cooked on
    FacilityTier BasicFoodEffect() const { return {.food = basicFood, .health = basicHealth}; }
};

class CookController : public BaseAgentController {
public:
    TYPE_ALIAS(CookController);
    ::AgentType AgentType() const override { return ::AgentType::Cook; }
    float CookingTimeFactor() const;

    // The hall where he serves today, or none
    const Weak<DiningHallController>& DiningHall() const { return diningHall; }
    // Null takes him out of his hall. Ask DiningHall afterwards, since the hall may have refused
    // him.
    void AssignDiningHall(DiningHallController* hall);
    void ClearDiningHall() { AssignDiningHall(nullptr); }
    void OnArrivedAtDiningHall();  // he stands behind the desk
    bool ArrivedAtDiningHall() const { return arrived; }

private:
    // Weak, so a cook does not keep a hall alive.
    Weak<DiningHallController> diningHall;
    // Belongs to the current assignment: each call of AssignDiningHall resets it, even for the
    // same hall.
    bool arrived = false;
};

class CooksGuild : public RoomGuildOf<AgentType::Cook, CookController, CooksSettings> {
public:
    TYPE_ALIAS(CooksGuild);
};

class KitchenController : public ProductionRoomController {
public:
    TYPE_ALIAS(KitchenController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Kitchen; }
    Stat CraftedStat() const override { return Stat::CraftedFood; }

private:
    float TimeFactor(const BaseAgentController& cook) const override {
        return dynamic_cast<const CookController&>(cook).CookingTimeFactor();
    }
    // Sets guild, which BasicEffect dereferences without a check, so it has to run before effects
    // are asked for.
    void PrimeInitialization() override;
    FacilityTier BasicEffect() const override { return guild->Numbers().BasicFoodEffect(); }
    Ref<CooksGuild> guild;
};

// They push their trolleys to the dining halls and serve there until it ends.
class DeliveringTheFoodsPhaseCreator : public SchedulePhaseCreator {
public:
    Ref<WorldObjectSource> trolley;
    MORE_FIELDS(SchedulePhaseCreator, trolley);
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* kitchen, const SchedulePhaseInfo& info) const override;
};
