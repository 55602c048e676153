/*
 * Decides whether the running game may be written now, and writes it. The timer, the end of the
 * outermost `OneAct` and a closed element all come through `TryCreateAutoSave`, which refuses
 * while an act is open or a ban holds. The steps at the end set and lift two separate bans, and
 * lifting one leaves the other.
 */
#include "app/saves/game_saver.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/saves/all_saves_controller.h"
#include "engine/base/log.h"
#include "services/firebase.h"
#include "ui/technical_message.h"
#include "ui/ui_manager.h"

SaveResult OneAct::End() {
    // The order counts: a second `End`, such as the destructor's, stops before it lowers the count
    // again. With two nested acts the inner one takes `open` from 2 to 1 and writes nothing, the
    // outer one takes it to 0 and writes.
    if (std::exchange(hasEnded, true) || --open > 0 || !App::GameCycleController) return SaveResult::NotNow;
    SaveResult result = SaveResult::Failed;
    Guard("The save after an act", std::source_location::current(),
          [&] { result = App::GameCycleController->GameSaver().TryCreateAutoSave(true); });
    return result;
}

void OneAct::Drop() {
    if (!std::exchange(hasEnded, true)) open--;
}

void GameSaver::EnablePeriodicalSaves() {
    sub = Every(15.37f, [this] {
        // Without this, an act left open would only turn each save into `NotNow`, and nobody would
        // notice.
        if (OneAct::IsOpen()) throw Error("A OneAct outlives its frame: nothing is saved until it ends.");
        if (Game::GameInstanceController && Game::GameInstanceController->IsInGame()) TryCreateAutoSave(true);
    });
}

bool GameSaver::ShouldSave() const {
    bool isForbidden = isSaveForbidden || (untilEndOf && !untilEndOf->IsFinished());
    return App::GameCycleController->State() == GameCycleState::SessionActive && !isForbidden;
}

SaveResult GameSaver::TryCreateAutoSave(bool createCloudSave, bool isLeaving) {
    if (OneAct::IsOpen() || !Game::GameState || !ShouldSave()) return SaveResult::NotNow;
    try {
        // Listeners can still change the game here and have it in this save. If one throws, the
        // save counts as failed.
        Game::MessageBroker.Publish(BeforeSaveMessage{App::Time()});
        App::AllSavesController->CreateAutoSave(createCloudSave);
        if (isLeaving) App::AllSavesController->Flush();
        hasFailed = isFailureKnown = false;
        return SaveResult::Written;
    } catch (const std::exception& error) {
        // Only the first failure in a row is logged, or the timer would repeat it. A success
        // clears the flag.
        if (!std::exchange(hasFailed, true)) {
            Log::Warning("The game was not saved: {}", error.what());
            FirebaseManager::HandleException(std::current_exception(), "The game was not saved");
        }
        if (!isLeaving) TellOfFailure();
    }
    return SaveResult::Failed;
}

// Again each time: a load or a journey closes a message that nobody has answered.
void GameSaver::TellOfFailure() {
    if (isFailureKnown || UiManager::Instance()->IsShowing(UiElementType::TechMessageScreen)) return;
    TechMessageScreen::Ask(TechScreenMode::NotSaved, [this] { isFailureKnown = true; });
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
    // The flag goes in as a parameter because the coroutine keeps a copy of it, while a capture
    // would end with the lambda.
    save(saveToCloud).Forget();
}
