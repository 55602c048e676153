#pragma once
#include "economy/cash_transport.h"
#include "ui/child_click.h"
#include "ui/interface_effects.h"
#include "ui/screen_buttons.h"
#include "ui/ui_element.h"
#include "ui/world_space_effect.h"

class CanvasGroup;
class CardPanel;
class GridBuilder;
class Label;
class ProgressBar;
class TimerText;

// Over the headquarters: so much cash waits there.
class CashArrivedIndicator : public WorldSpaceEffect {
public:
    Weak<Label> amount;
    MORE_FIELDS(WorldSpaceEffect, amount);

private:
    void OnPlay(const UiContext& context) override;
};
// In their scene: hangs it there as long as some does.
class HeadquartersIndicator : public Behaviour {
public:
    AssetName<Template> effect;
    FIELDS(effect);

private:
    void OnEnable() override;
    void OnDisable() override;
    void Look();
    int shownAmount = 0;
    Shown<WorldSpaceEffect> shown;
    Subscription looking;
};

// One cart of the headquarters: free, on its way, waiting to be claimed, or not built.
class TransportationMiniPanel : public ElementOf<int> {
public:
    Weak<Button> sendButton;  // while it is free
    Weak<SceneObject> notAvailable, trip, arrivedMark;
    Weak<CardPanel> worker;
    Weak<Label> cashText;
    Weak<TimerText> timerText;
    Weak<ProgressBar> progressBar;
    MORE_FIELDS(UIElement, sendButton, notAvailable, trip, arrivedMark, worker, cashText, timerText, progressBar);

private:
    void OnShow(const int& index) override;
    void OnHide(TransitionMode) override;
};

// What is on its way to this hospital, and what has arrived.
class TransportationModulePanel : public UIElement {
public:
    std::vector<Weak<UIElement>> miniPanels;
    Weak<Label> availableText, availableCash, claimText, hintText;
    Weak<Button> claimButton;
    UiEffectInfo claimed;
    LocalizableText availableLabel, nothing, moreWaits, onTheRoad;
    MORE_FIELDS(UIElement, miniPanels, availableText, availableCash, claimText, hintText, claimButton, claimed,
                availableLabel, nothing, moreWaits, onTheRoad);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowAll();
};

// Who goes, how much he takes, and what is left of it when he arrives. Shown with the number of the cart.
class CashTransportationScreen : public ElementOf<int>,
                                 public IChildClickHandler<ChildButton>,
                                 public IBackButtonHandler {
public:
    Weak<Label> wayText, fromText, availableCash, operationTime, perLevelText, whoText, withdrawalText, resultText;
    std::vector<Weak<Label>> ratioTexts;  // by rarity
    std::vector<Weak<CanvasGroup>> ratios;
    float inactiveAlpha = 0.25f, busyAlpha = 0.5f;
    Weak<SceneObject> assigned, unassigned, nobody;
    Weak<CardPanel> chosen;
    Weak<Label> sendText;
    Weak<Button> sendButton, closeButton;
    Weak<GridBuilder> agents;
    LocalizableText way, from, perLevel, carries, send, who;
    MORE_FIELDS(UIElement, wayText, fromText, availableCash, operationTime, perLevelText, whoText, withdrawalText,
                resultText, ratioTexts, ratios, inactiveAlpha, busyAlpha, assigned, unassigned, nobody, chosen,
                sendText, sendButton, closeButton, agents, way, from, perLevel, carries, send, who);

    ::UiElementType UiElementType() const override { return ::UiElementType::CashTransportationScreen; }
    void OnChildClick(ChildButton& card) override;
    void OnBackButton() override;

private:
    void OnShow(const int& index) override;
    void OnHide(TransitionMode) override;
    void ShowWorkers();
    void ShowChoice();
    void TrySend();
    int facilityIndex = 0;
    CashTransportInfo proposal;
};
