#include "screens/quit_game.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/localization/localization.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"

void QuitGameScreen::OnStart() {
    untilDestroyed += closeButton->OnClick().Subscribe([this] { Hide(); });
    untilDestroyed += quitGameButton->OnClick().Subscribe(Loop::RequestClose);
}

void QuitGameScreen::OnShow(const UiContext&, TransitionMode) {
    bool isSaved = !App::GameCycleController || App::GameCycleController->GameSaver().TryCreateAutoSave(true, false);
    description->text = Localization::Localize(isSaved ? "{quit.description}" : "{quit.unsaved}");
}
