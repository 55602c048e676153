#pragma once
#include "events/event_offline.h"

// Rusty Wastelands: from Friday to Monday patients mend wrecks there, and raids bring back gems.

class Event_1Controller : public BaseEventController {
public:
    static constexpr ::TypeAlias ClassAlias = ::TypeAlias::Event_1_Controller;
    ::TypeAlias TypeAlias() const override { return ClassAlias; }
    CenterType EventCenterType() const override { return CenterType::Event1; }
    ::ChestType ChestType() const override { return ::ChestType::Event_1_Chest; }

private:
    Span FirstTime() const override { return {Date(2021, 10, 22, 7), Date(2021, 10, 25, 7)}; }
    float CuredWhileAway(float gameHours) const override;
    int Loot() const override;
};

class Event_1OfflineSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(Event_1OfflineSettings);
    FIELDS(laborHours, laborFactor);
    float laborHours = 4, laborFactor = 0.2f;  // of a day, and how much is done in them
    float LaborShare() const { return laborHours / 24 * laborFactor; }
};

// Those who work go on: they fetch water and energy, build rockets and repair cars.
class RustyWastelandsOfflineController : public EventOfflineController {
public:
    TYPE_ALIAS(RustyWastelandsOfflineController);
    void SetEntity(const Ref<::Entity>& to) override;
    void UpdateOfflineValues() override;
    int OfflineWater() const { return offlineWater; }
    int OfflineEnergy() const { return offlineEnergy; }

private:
    float Production() const override;
    void PayMore() override;
    float LaborHours() const { return LimitedOfflineHours() * labor->LaborShare(); }
    Ref<Event_1OfflineSettings> labor;
    int offlineWater = 0, offlineEnergy = 0;
};
