#pragma once
#include "services/advertising.h"

// Mobile analytics, and the one entry for crash reports.
namespace FirebaseManager {
void Start();             // a new process, as it were
Task<bool> Initialize();  // whether the service is there
// Reports a caught exception that does not end the game. Lost before the service has started.
void HandleException(std::exception_ptr exception, std::string_view message = {});
void ReportErrors();  // from now on whatever the log calls an error, such as a mistake that the loop has caught
IAdvertisingEventsHandler& AdvertisingEventsHandler();
Answering& Service();
}  // namespace FirebaseManager
