#pragma once
#include "ui/ui_manager.h"

// Asks for a screen that must be seen, until it is there or closes itself at once, having nothing to say. Whatever
// closes all screens or is just loading one drops other requests; this one is made again.
class ScreenRequest {
public:
    void Ask(std::function<Ref<UiCommand>()> newCommand);
    void Cancel();
    ~ScreenRequest() { Cancel(); }

private:
    Ref<UiCommand> command;
    Subscription again;
};
