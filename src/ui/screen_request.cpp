/*
 * Queues a command and, if it is answered without a screen and was not in vain, has a new one made
 * a second later.
 */
#include "ui/screen_request.h"

#include "engine/flow/loop.h"

void ScreenRequest::Ask(std::function<Ref<UiCommand>()> newCommand) {
    Cancel();
    command = newCommand()->Persistent()->ByItself()->Callback([this, newCommand](UIElement* screen) {
        Ref<UiCommand> answered = std::exchange(command, nullptr);  // it may hold the one that holds this
        if (!screen && answered && !answered->IsInVain()) again = After(1, [this, newCommand] { Ask(newCommand); });
    });
    command->EnqueueCommand();
    // The answer may come during the enqueueing; then `command` is empty and `again` may already
    // hold the retry, which must stay.
    if (command) again = Loop::OnEnd().Subscribe([this] { auto last = std::exchange(command, {}); });
}

void ScreenRequest::Cancel() {
    again.End();
    if (command) command->Cancel();
    command = nullptr;
}
