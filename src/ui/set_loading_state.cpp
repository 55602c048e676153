/*
 * Passes its progress on and completes within the same call.
 */
#include "ui/set_loading_state.h"

#include "ui/loading_screen.h"

void SetLoadingState::Enter(SequenceSSM& machine) {
    LoadingScreenInScene::Instance()->Show({progress, reset});
    machine.StateCompleted(*this);
}
