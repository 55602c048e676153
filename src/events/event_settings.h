#pragma once
#include "collection/card_id.h"
#include "collection/chest_config.h"
#include "collection/staff_skin.h"
#include "core/library/date_timer.h"
#include "ui/ui_manager.h"

class BaseEventController;

ENUM(EventRewardType, Gems = 10, Chest = 20, Shards = 30, Skin = 40);

struct EventReward {
    EventRewardType rewardType = EventRewardType::Gems;
    int gems = 0;  // for a look, too: in its place, if the player has it
    ::ChestType chestType{};
    int shards = 0;  // of the event's card, without what the wheel adds
    StaffSkin skinId{};
    FIELDS(rewardType, gems, chestType, shards, skinId);
    EventRewardType TypeIn(const BaseEventController& event) const;  // gems for who had the look before this event
    void Claim(BaseEventController& from, bool silent) const;
};

// One tile of the road.
struct EventGoal {
    int cured = 0;  // points in the event's hospital
    EventReward reward;
    FIELDS(cured, reward);
};

// What designers decide about an event, whichever it is.
class Event_1SettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(Event_1SettingsComponent);
    FIELDS(centerConfig, eventOverElement, chestPreviewElement, alarmBeforeInterval, goals, cards, christmasCards,
           startDay, finishDay, welcomeTutorial, oneShotTutorials, repeatedTutorials, wheelCuredFactor,
           wheelIncomeFactor, wheelShardsFactor, wheelOfflineHoursLimit);
    using Blueprint = Utilities::ObjectDatabaseReference<EntityBuilder>;
    Blueprint centerConfig;                               // its hospital
    UiElementInfo eventOverElement, chestPreviewElement;  // screens
    Utilities::TimeInterval alarmBeforeInterval;          // countdowns alarm from then on
    std::vector<EventGoal> goals;                         // by the points that they ask for

    // Another card each time; in winter, from a day in December to one in January, those of the second list.
    std::vector<CardId> cards, christmasCards{CardId::Snowman, CardId::Trevane, CardId::Elf};
    int startDay = 19, finishDay = 7;
    CardId GetRewardCard(DateTime startTime, int era) const;

    // Lessons: of the first visit ever, of each event until they are known, and for who has been here before
    Blueprint welcomeTutorial;
    std::vector<Blueprint> oneShotTutorials, repeatedTutorials;

    // What the wheel brings
    int wheelCuredFactor = 2;
    float wheelIncomeFactor = 1.5f, wheelShardsFactor = 1.1f;
    int wheelOfflineHoursLimit = 12;
};
