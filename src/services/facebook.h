#pragma once
#include "services/stand_in.h"

ENUM(InitializationStatus, Failure, Success, AlreadyInitialized);

// App events of the social service: activations, and that the tutorial was finished.
namespace FacebookManager {
void Start();         // a new process, as it were
Task<> Initialize();  // ends when the service has answered, whatever it said
void TutorialFinished();
Answering& Service();
}  // namespace FacebookManager
