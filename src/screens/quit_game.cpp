#include "screens/quit_game.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "core/localization/localization.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"

void QuitGameScreen::OnStart() {
    untilDestroyed += closeButton->OnClick().Subscribe([this] { Hide(); });
    untilDestroyed += quitGameButton->OnClick().Subscribe(Loop::RequestClose);
}

static std::string WhatIsKept() {
    SaveResult saved = SaveResult::NotNow;
    if (App::GameCycleController) saved = App::GameCycleController->GameSaver().TryCreateAutoSave(true, true);
    if (saved == SaveResult::Written) return "{quit.description}";
    return saved == SaveResult::NotNow ? "{quit.notnow}" : "{quit.unsaved}";
}

void QuitGameScreen::OnShow(const UiContext&, TransitionMode) {
    description->text = Localization::Localize(WhatIsKept());
}
