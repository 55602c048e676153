#pragma once
#include "services/stand_in.h"

// Asks the platform's store for a newer version. True when there was one and the player took it.
namespace UpdateManager {
Task<bool> RequestUpdate();
Answering& Service();
}  // namespace UpdateManager

// The platform's own form for a review. True when the player has seen it.
namespace ReviewManager {
Task<bool> RequestReview();
Answering& Service();
}  // namespace ReviewManager

// The online services that purchases need. False when they did not start.
namespace OnlineServicesManager {
Task<bool> Initialize();
Answering& Service();
}  // namespace OnlineServicesManager
