#pragma once
#include "core/ecs/component.h"
#include "engine/flow/observable.h"
#include "world/center_type.h"

// Locked: not to be reached yet. Active: the player is there.
ENUM(CenterStatus, None, Locked, Active, NotActive);

class CenterStatusComponent : public Component {
public:
    TYPE_ALIAS(CenterStatusComponent);
    void SaveBinary(BinaryWriter& writer) const override {
        writer.Write(centerStatus, everLoaded, int32_t(curedPoints.Value()));
    }
    void LoadBinary(BinaryReader& reader) override {
        reader.Read(centerStatus, everLoaded);
        curedPoints = reader.Read<int32_t>();
    }
    CenterStatus centerStatus{};
    bool everLoaded = false;  // its rooms exist
    Reactive<int> curedPoints;
};
