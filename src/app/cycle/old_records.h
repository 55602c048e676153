#pragma once
#include "app/saves/versions.h"

// What only older games hold. Nobody makes these any more.

// Whether somebody had rated, before `InAppReviewStatus` knew it.
class RateAppStatusComponent : public Component {
public:
    TYPE_ALIAS(RateAppStatusComponent);
    void SaveBinary(BinaryWriter& writer) const override { writer.Write(alreadyRated); }
    void LoadBinary(BinaryReader& reader) override {
        reader.Read(alreadyRated);
        if (reader.context.version >= ProjectVersion::DailyWeekly) return;
        reader.Read<bool>();
        reader.Read<int32_t>();
    }
    bool alreadyRated = false;
};

// How often the player was reminded of copies in the cloud. It is written back as it came.
class CloudReminderComponent : public Component {
public:
    TYPE_ALIAS(CloudReminderComponent);
    SAVED(lastShownSessionCount, timesShowed);
    int32_t lastShownSessionCount = 0, timesShowed = 0;
};
