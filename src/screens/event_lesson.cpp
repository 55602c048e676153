/*
 * Lifts panels of the event's screen while a lesson explains them, and holds the steps that
 * lessons run on this and other screens. Enable moves a panel to its lesson height and on top, Dim
 * gives up only the place on top, and Disable slides it home. The event steps build on each other:
 * roadmap, wheel, card, timer, and last the one that cancels all highlights.
 */
#include "screens/event_lesson.h"

#include "app/game.h"
#include "engine/canvas/rect.h"
#include "engine/tween/tween.h"
#include "modules/resource_modules.h"
#include "screens/event_screen.h"
#include "screens/module_built.h"
#include "world/center_controller.h"

// ---- one panel after the other

void TutorialModeEventPanel::Enable() {
    // A second Enable would otherwise save the lesson height as the one to return to.
    if (yOffsetDefault) return;
    Rect& rect = *Rect::Of(Owner());
    // A slide still running from Disable would overwrite the new height.
    PauseTweensOf(rect);
    // With y at 40 and yOffsetTutorial at 200, the panel jumps to 200 and 40 is kept for the way
    // back.
    yOffsetDefault = std::exchange(rect.position.y, float(yOffsetTutorial));
    lifted.emplace(Owner());
}

// yOffsetDefault stays set, so a later Disable can still bring the panel home.
void TutorialModeEventPanel::Dim() { lifted.reset(); }

void TutorialModeEventPanel::Disable() {
    // Makes Disable harmless for a panel that was never lifted, which OnHide and the cancelling
    // step count on.
    if (!yOffsetDefault) return;
    Dim();
    Rect& rect = *Rect::Of(Owner());
    // The exchange empties yOffsetDefault before the slide begins, so a second Disable does not
    // start another.
    TweenTo<float>(
        rect, [&rect] { return rect.position.y; }, [&rect](float y) { rect.position.y = y; },
        *std::exchange(yOffsetDefault, {}), transitionTime)
        ->Play();
}

// The panel must carry a TutorialModeEventPanel, as the result of Get is not checked.
static void EnableTutorialMode(UIElement& panel) { panel.Owner().Get<TutorialModeEventPanel>()->Enable(); }
static void DisableTutorialMode(UIElement& panel) { panel.Owner().Get<TutorialModeEventPanel>()->Disable(); }

void Event_1ScreenStep::Enter(SequenceSSM& machine) {
    Weak<Event_1Screen> screen = UiManager::Instance()->GetActiveUiElement<Event_1Screen>();
    // With the screen closed, the step reports failure and touches no panel.
    if (!screen) return machine.StateFailed(*this);
    ProceedEvent_1Screen(*screen);
    machine.StateCompleted(*this);
}

void Event_1ShowRoadmapOnly::ProceedEvent_1Screen(Event_1Screen& screen) {
    for (const Weak<UIElement>& panel : {screen.cardPanel, screen.timerPanel, screen.wheelPanel})
        panel->Hide(TransitionMode::Inner3);
    screen.picture->SetActive(false);
    EnableTutorialMode(*screen.roadmapPanel);
}

void Event_1ShowWheel::ProceedEvent_1Screen(Event_1Screen& screen) {
    DisableTutorialMode(*screen.roadmapPanel);
    screen.wheelPanel->Show(screen.ScreenData(), TransitionMode::Inner3);
    EnableTutorialMode(*screen.wheelPanel);
}

void Event_1ShowCard::ProceedEvent_1Screen(Event_1Screen& screen) {
    // The wheel is only dimmed, so it keeps its lesson height while the card is on top.
    screen.wheelPanel->Owner().Get<TutorialModeEventPanel>()->Dim();
    screen.cardPanel->Show(screen.ScreenData().card, TransitionMode::Inner3);
    EnableTutorialMode(*screen.cardPanel);
}

void Event_1ShowTimer::ProceedEvent_1Screen(Event_1Screen& screen) {
    // No Disable is called for these two here; going home is left to their own OnHide.
    for (const Weak<UIElement>& panel : {screen.cardPanel, screen.wheelPanel}) panel->Hide(TransitionMode::Inner3);
    screen.picture->SetActive(true);
    screen.timerPanel->Show(screen.ScreenData(), TransitionMode::Inner3);
    EnableTutorialMode(*screen.timerPanel);
}

void Event_1CancelAllHighlights::ProceedEvent_1Screen(Event_1Screen& screen) {
    // All four can be listed whatever step came before, since Disable skips those in place. The
    // card and the wheel are then shown again, as the timer's step hid them.
    for (const Weak<UIElement>& panel : {screen.roadmapPanel, screen.cardPanel, screen.timerPanel, screen.wheelPanel})
        DisableTutorialMode(*panel);
    screen.cardPanel->Show(screen.ScreenData().card, TransitionMode::Inner3);
    screen.wheelPanel->Show(screen.ScreenData(), TransitionMode::Inner3);
}

// ---- other screens

void PrepareLaborScreen::Enter(SequenceSSM& machine) {
    Game::CurrentCenter->Water()->SetWorkplacesDesired(0);
    // Showing an open screen again after the change lets it take up the new number. The step
    // completes without the screen too.
    if (Weak<UIElement> screen = UiManager::Instance()->GetActiveUiElement(UiElementType::LaborScreen)) screen->Show();
    machine.StateCompleted(*this);
}

void SelectFacilityStep::Enter(SequenceSSM& machine) {
    // Unlike the event steps, this one completes even when its screen is closed, and then selects
    // nothing.
    if (Weak<ModuleBuiltScreen> screen = UiManager::Instance()->GetActiveUiElement<ModuleBuiltScreen>())
        screen->Select(facilityIndex);
    machine.StateCompleted(*this);
}
