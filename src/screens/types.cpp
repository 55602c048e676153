#include "screens/types.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/content/register.h"
#include "engine/controls/button.h"
#include "screens/game_view.h"
#include "screens/hud_panels.h"
#include "screens/quit_game.h"
#include "screens/technical_message.h"
#include "ui/counting_number.h"

void RegisterScreenTypes() {
    Register<TechMessageScreen>();
    Register<QuitGameScreen>();

    Register<GameViewScreen>();
    Register<MoneyPanel>();
    Register<GemsPanel>();
}
