#pragma once
#include <optional>

#include "core/localization/localizable_text.h"

class ModuleController;

// What a built room still lacks before it serves anybody: a kitchen its stove, a medical office its couch.
struct RoomLack {
    int piece = 0;           // the first that would do, by its place among the room's equipment
    LocalizableText needed;  // "Needs a stove"
};
std::optional<RoomLack> LackOf(const ModuleController& room);
