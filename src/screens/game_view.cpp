/*
 * Runs the view of the game itself: the GameViewMode picks which panels and keys are seen, and
 * they fade out while the screen of a room is open. ShowSelf prepares one showing and keeps its
 * subscriptions in untilPurge; HideSelf stops the fade, hides the panels and gives up the back
 * button. Every change of alpha goes through SetAlpha, which keeps currentAlpha, the canvas groups
 * and the indicators in step.
 */
#include "screens/game_view.h"

#include <algorithm>

#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_view_mode.h"
#include "app/game.h"
#include "economy/interstitial.h"
#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/tween/tween.h"
#include "progression/scenario.h"
#include "screens/contracts_widget.h"
#include "screens/hud_panels.h"
#include "ui/effects_manager.h"
#include "ui/input_controller.h"
#include "ui/tap_guard.h"

void GameViewScreen::ShowSelf(const UiContext& context, TransitionMode) {
    int mode = GameViewMode::Default;
    if (!context.Get(mode)) throw Error("The game view is shown with an int: a GameViewMode.");
    MakeWayForRooms();
    // ShowPanels only shows, so panels left over from a fuller mode have to be hidden before a
    // narrower one.
    if (mode != GameViewMode::Default) HidePanels();
    // With ResourcesOnly the buttons stay as they were, while the side columns below are switched
    // in every mode.
    if (mode != GameViewMode::ResourcesOnly)
        for (const Weak<SceneObject>& button : buttons) button->SetActive(mode == GameViewMode::Default);
    for (const Weak<SceneObject>& column : sideKeys) column->SetActive(mode == GameViewMode::Default);
    ShowPanels(mode);
    AnnounceAds();
    if (mode == GameViewMode::Default) InputController::Instance()->AddBackButtonHandler(*this);
    untilPurge += Game::MessageBroker.Receive<ScenarioCompletedMessage>().Subscribe([this] { AskAgain(); });
    upperLeftElements->sortingOrder = 3;
}

void GameViewScreen::HideSelf(TransitionMode) {
    if (alphaTween) alphaTween->Pause();
    HidePanels();
    InputController::Instance()->RemoveBackButtonHandler(*this);
}

// The modes build on each other: Hidden shows nothing, ResourcesOnly the first four panels, and
// the others add the next three. A panel that isn't set is passed over.
void GameViewScreen::ShowPanels(int mode) {
    if (mode == GameViewMode::Hidden) return;
    for (const Weak<UIElement>& panel : {moneyPanel, gemsPanel, curedProgressPanel, notificationsPanel})
        if (panel) panel->Show();
    if (mode == GameViewMode::ResourcesOnly) return;
    for (const Weak<UIElement>& panel : {timePanel, suppliesPanel, vipCampaignInvokerPanel})
        if (panel) panel->Show();
}

// Covers one panel more than ShowPanels: the interstitial one, which is shown only from
// AnnounceAds.
void GameViewScreen::HidePanels() {
    for (const Weak<UIElement>& panel : {moneyPanel, gemsPanel, curedProgressPanel, notificationsPanel, timePanel,
                                         suppliesPanel, vipCampaignInvokerPanel, interstitialPanel})
        if (panel) panel->Hide(TransitionMode::Inner3);
}

// Brings out a single element whatever the mode, then gives the ones still hidden another chance
// to show.
void GameViewScreen::EnableElement(GameViewElement element) {
    switch (element) {
        case GameViewElement::None: break;
        case GameViewElement::Supplies: suppliesPanel->Show(); break;
        case GameViewElement::VipCampaign: vipCampaignInvokerPanel->Show(); break;
        case GameViewElement::Patients: patientsButton->SetActive(true); break;
        case GameViewElement::Staff: staffButton->SetActive(true); break;
        case GameViewElement::Contracts: contractsWidget->ForceUnlock(); break;
        case GameViewElement::Time: timePanel->Show(); break;
        case GameViewElement::Collector: collectorInvoker->ForceUnlock(); break;
    }
    AskAgain();
}

void GameViewScreen::AskAgain() {
    // Those already showing are left alone, so they aren't set up a second time.
    for (const Weak<UIElement>& own : uiElements)
        if (!own->IsShowing()) own->Show(GameViewMode::Default);
}

void GameViewScreen::AnnounceAds() {
    Ref<InterstitialController> ads = ControllerOfGame<InterstitialController>();
    if (!ads) return;
    untilPurge += ads->IsAnnounced().Subscribe([this, ads](bool isAnnounced) {
        if (isAnnounced) interstitialPanel->Show(ads);
        else interstitialPanel->Hide();
    });
}

void GameViewScreen::MakeWayForRooms() {
    // HideSelf may have paused a fade halfway, say at 0.4, so each showing starts from full alpha.
    SetAlpha(1);
    auto isOfRoom = [](const Ref<UIElement>& element) { return UiManager::IsOfRoom(element->UiElementType()); };
    UiManager& manager = *UiManager::Instance();
    // Only screens that belong to a room fade this view; the others leave its alpha as it is.
    untilPurge += manager.OnAfterShow().Filter(isOfRoom).Subscribe([this] { Fade(0); });
    untilPurge += manager.OnAfterHide().Filter(isOfRoom).Subscribe([this] { Fade(1); });
    untilPurge += manager.OnAfterHide().Subscribe([this] { menuGuard->Pause(); });
}

void GameViewScreen::Fade(float to) {
    // Two tweens would fight over the same alpha. The new one starts from currentAlpha, so a room
    // closed halfway through the fade, at 0.4, brings the view back from 0.4 without a jump.
    if (alphaTween) alphaTween->Pause();
    alphaTween = TweenTo<float>(
        *this, [this] { return currentAlpha; }, [this](float alpha) { SetAlpha(alpha); }, to, 0.2f);
    alphaTween->Play();
}

void GameViewScreen::SetAlpha(float to) {
    currentAlpha = to;
    for (const Weak<CanvasGroup>& group : otherScreenReactors) {
        group->alpha = to;
        group->blocksPointer = to > 0;  // what can't be seen can't be touched
    }
    EffectsManager::Instance()->SetIndicatorsAlpha(to);  // the signs of other rooms would lie in the way
}

void GameViewScreen::OnBackButton() {
    // Registers again before the quit screen opens, so that the next press of back can come here
    // too.
    InputController::Instance()->AddBackButtonHandler(*this);
    UiManager::Instance()->ShowUiElement(::UiElementType::QuitGame);
}
