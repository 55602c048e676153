/*
 * Measures how long the player has left the screen alone. A focus event, the game view being shown
 * and any touch set the time back to zero, and AreFree compares it with the rest required.
 */
#include "ui/player_hands.h"

#include "engine/flow/loop.h"
#include "engine/input/input.h"
#include "ui/ui_manager.h"

void PlayerHands::OnAwake() {
    SingletonBehaviour::OnAwake();
    untilDestroyed += Loop::OnFocus().Subscribe([this] { sinceTouch = 0; });
    untilDestroyed += Owner().Get<UiManager>()->OnAfterShow().Subscribe([this](const Ref<UIElement>& element) {
        if (element->UiElementType() == UiElementType::GameView) sinceTouch = 0;
    });
}

void PlayerHands::OnUpdate(float seconds) {
    isTouched = (isTouched || Input::PointerDown()) && !Input::PointerUp();
    // A press and release within one frame leaves `isTouched` false, so the release is asked for
    // here as well.
    sinceTouch = isTouched || Input::PointerUp() ? 0 : sinceTouch + seconds;
}

bool PlayerHands::AreFree() const {
    return !isTouched && sinceTouch >= secondsOfRest && !UiManager::Instance()->IsInRoom();
}
