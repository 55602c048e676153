/*
 * Tries an autosave whenever the question to quit appears, and words the question by the result.
 */
#include "screens/quit_game.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "core/localization/localization.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

void QuitGameScreen::OnStart() {
    untilDestroyed += closeButton->OnClick().Subscribe([this] { Hide(); });
    untilDestroyed += quitGameButton->OnClick().Subscribe(Loop::RequestClose);
}

static std::string WhatIsKept() {
    // Stays NotNow when no game cycle runs, since then no save is tried.
    SaveResult saved = SaveResult::NotNow;
    if (App::GameCycleController) saved = App::GameCycleController->GameSaver().TryCreateAutoSave(true, true);
    // Only a written save goes on to the offline limit. That also means the controller exists
    // before the current center is read.
    if (saved != SaveResult::Written)
        return Localization::Localize(saved == SaveResult::NotNow ? "{quit.notnow}" : "{quit.unsaved}");
    return Localization::Localize("{quit.description}",
                                  {{"[timeLimit]", Game::CurrentCenter->OfflineController()->DisplayedOfflineLimit()}});
}

void QuitGameScreen::OnShow(const UiContext&, TransitionMode) { description->text = WhatIsKept(); }
