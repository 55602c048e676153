#include "screens/quit_game.h"

#include "engine/controls/button.h"
#include "engine/flow/loop.h"

void QuitGameScreen::OnStart() {
    untilDestroyed += closeButton->OnClick().Subscribe([this] { Hide(); });
    untilDestroyed += quitGameButton->OnClick().Subscribe(Loop::RequestClose);
}
