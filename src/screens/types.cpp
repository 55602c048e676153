#include "screens/types.h"

#include "engine/canvas/label.h"
#include "engine/content/register.h"
#include "engine/controls/button.h"
#include "screens/quit_game.h"
#include "screens/technical_message.h"

void RegisterScreenTypes() {
    Register<TechMessageScreen>();
    Register<QuitGameScreen>();
}
