#include "app/saves/game_saver.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/saves/all_saves_controller.h"
#include "engine/base/log.h"
#include "screens/technical_message.h"
#include "services/firebase.h"
#include "ui/ui_manager.h"

void GameSaver::EnablePeriodicalSaves() {
    sub = Every(15.37f, [this] {
        if (Game::GameInstanceController && Game::GameInstanceController->IsInGame()) TryCreateAutoSave(true);
    });
}

bool GameSaver::ShouldSave() const {
    bool isForbidden = isSaveForbidden || (untilEndOf && !untilEndOf->IsFinished());
    return App::GameCycleController->State() == GameCycleState::SessionActive && !isForbidden;
}

bool GameSaver::TryCreateAutoSave(bool createCloudSave, bool showFailure) {
    if (!Game::GameState || !ShouldSave()) return true;
    try {
        Game::MessageBroker.Publish(BeforeSaveMessage{App::Time()});
        App::AllSavesController->CreateAutoSave(createCloudSave);
        hasFailed = false;
    } catch (const std::exception& error) {
        if (std::exchange(hasFailed, true)) return false;
        Log::Warning("The game was not saved: {}", error.what());
        FirebaseManager::HandleException(std::current_exception(), "The game was not saved");
        TechMessageContext message{TechScreenMode::NotSaved};
        if (showFailure) UiCommand::FromType(UiElementType::TechMessageScreen, message)->Persistent()->EnqueueCommand();
    }
    return !hasFailed;
}

void ForbidSave::Enter(SequenceSSM& machine) {
    App::GameCycleController->GameSaver().ForbidSave();
    machine.StateCompleted(*this);
}

void AllowSave::Enter(SequenceSSM& machine) {
    App::GameCycleController->GameSaver().AllowSave();
    machine.StateCompleted(*this);
}

void ForbidSaveStep::Enter(SequenceSSM& machine) {
    App::GameCycleController->GameSaver().ForbidSaveDuring(machine);
    machine.StateCompleted(*this);
}

void AllowSaveStep::Enter(SequenceSSM& machine) {
    App::GameCycleController->GameSaver().ForbidSaveDuring(nullptr);
    machine.StateCompleted(*this);
}

void SaveGameHideHandler::OnHide(UIElement&, TransitionMode) {
    // Outlives the element, which may be freed at once.
    auto save = [](bool toCloud) -> Task<> {
        co_await Frames(10);
        if (App::GameCycleController) App::GameCycleController->GameSaver().TryCreateAutoSave(toCloud);
    };
    save(saveToCloud).Forget();
}
