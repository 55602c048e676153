/*
 * Steps from which a scenario is put together. Those with `Enter` decide at once: they complete,
 * fail, or put other states in their place with `ReplaceState`. Those with `PerformState` hang a
 * wait on `work` and call `Complete` when it is over.
 */
#include "screens/scenario_steps.h"

#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "core/state_machines/waiting_states.h"
#include "economy/ads_controller.h"
#include "economy/interstitial.h"
#include "engine/base/log.h"
#include "screens/game_view.h"
#include "ui/audio.h"
#include "ui/input_states.h"
#include "ui/ui_states.h"

// The flag decides, not the number: a `context` of 0 is passed on too if `addContext` is set.
static UiContext ContextOf(bool addContext, int context) { return addContext ? UiContext(context) : UiContext(); }

void ShowMessage::Enter(SequenceSSM& machine) {
    UiCommand::FromType(UiElementType::Tutorial, info)->IgnorePreparing()->EnqueueCommand();
    // Without a click to wait for, the step ends once the message is enqueued, whether or not it
    // is on screen yet.
    if (!completeWithAnyClick) return machine.StateCompleted(*this);
    // A quick tap on a key that is lit opens its screen before any tap is waited for.
    auto tap = Make<WaitForAnyClickState>(!UiManager::Instance()->IsReading());
    // The order matters: the tap is waited for only after the manager is ready and the shortest
    // time has passed, and the sound follows the tap.
    SequenceSSM::States steps{Make<WaitForUiManagerReady>(), Make<WaitState>(minShowTime), tap,
                              Make<AudioState>(SoundType::ButtonClick)};
    if (hideAfterClick) steps.push_back(Make<HideUiState>(UiElementType::Tutorial));
    steps.push_back(Make<WaitForFramesState>(2));
    machine.ReplaceState(steps);
}

void ShowUiStep::Enter(SequenceSSM& machine) {
    machine.ReplaceState(Make<ShowUiElements>(uiElementType, ContextOf(addContext, context)));
}
void ShowUiElementInfoStep::Enter(SequenceSSM& machine) {
    machine.ReplaceState(Make<ShowUiElements>(uiElementInfo, ContextOf(addContext, context)));
}
void HideUiStep::Enter(SequenceSSM& machine) { machine.ReplaceState(Make<HideUiState>(uiElementType)); }

void CheckOnNoAdsStep::Enter(SequenceSSM& machine) {
    if (Game::AdsController->HasNoAds()) machine.StateFailed(*this);
    else machine.StateCompleted(*this);
}

void DebugMessageStep::Enter(SequenceSSM& machine) {
    Log::Info("{}", message);
    machine.StateCompleted(*this);
}

// ---- waits

void WaitForFramesStep::PerformState() {
    work += AfterFrames(frames, [this] { Complete(); });
}
void WaitInRealTimeScenarioStep::PerformState() {
    work += After(realSeconds, [this] { Complete(); });
}
void WaitForNoScreensOpened::PerformState() {
    work += UiManager::Instance()->OnNothingRead().Subscribe([this] { Complete(); });
}
bool WaitForGameView::IsSeen() {
    const UiManager& screens = *UiManager::Instance();
    auto view = screens.GetActiveUiElement<GameViewScreen>();
    // The test for `view` must come first, as there may be no active game view to ask.
    return view && !view->IsCovered() && !screens.IsInRoom() && screens.IsNothingRead();
}
void WaitForGameView::PerformState() {
    // Looks again every frame, since the answer depends on several states at once.
    work += EveryFrames(1, [this] {
        if (IsSeen()) Complete();
    });
}
void WaitForAdsWatchedStep::PerformState() {
    work += ControllerOfGame<InterstitialController>()->AdsWatched().Subscribe([this] { Complete(); });
    // The second way out: whichever comes first ends the wait. A status of false changes nothing.
    work += Game::AdsController->NoAdsStatus().Subscribe([this](bool noAds) {
        if (noAds) Complete();
    });
}
