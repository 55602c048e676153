/*
 * Loads the state of the application from one file, or makes a new one, and writes it back. Both
 * steps complete even after a failure, so a file that can't be read or written doesn't hold up the
 * sequence.
 */
#include "app/saves/application_state.h"

#include "app/app.h"
#include "core/serialization/binary_serializer.h"
#include "engine/base/log.h"
#include "engine/system/files.h"
#include "services/firebase.h"

static std::filesystem::path AppStatePath() { return DataFolder() / "userData.dat"; }

void LoadOrCreateAppState::Enter(SequenceSSM& machine) {
    // Cleared first, so that the check below finds null after a missing file and after a failed
    // read alike.
    App::ApplicationState = nullptr;
    if (std::filesystem::exists(AppStatePath())) try {
            App::ApplicationState = BinarySerializerRuntime::LoadFromFile<ApplicationState>(AppStatePath());
        } catch (const std::exception&) {
            FirebaseManager::HandleException(
                std::current_exception(),
                "Не удается загрузить ApplicationState, скорее всего сейв был произведен в устаревшей версии игры");
            // Without this the next save would overwrite the file that could not be read.
            SetAside(AppStatePath());
        }
    if (!App::ApplicationState) App::ApplicationState = Make<ApplicationState>();
    machine.StateCompleted(*this);
}

void SaveApplicationState::Enter(SequenceSSM& machine) {
    try {
        BinarySerializerRuntime::SaveToFile(AppStatePath(), *App::ApplicationState);
    } catch (const std::exception& error) {
        Log::Warning("The state of the application is not on disk: {}", error.what());
    }
    machine.StateCompleted(*this);
}
