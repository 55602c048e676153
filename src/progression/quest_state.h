#pragma once
#include "engine/base/enum.h"

namespace Quests {
// `None`: does not run, or waits for its condition. `RewardTaken` is for ever.
ENUM(QuestState, None, Active, AwaitingForClaim, RewardTaken);
}  // namespace Quests
