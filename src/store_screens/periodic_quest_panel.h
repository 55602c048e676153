#pragma once
#include "progression/quests.h"
#include "ui/interface_effects.h"
#include "ui/layout_elements.h"

class CanvasGroup;
class ItemDataPanel;
class ProgressBar;
class Sequence;
class SkinSwitcher;

struct PeriodicQuestPanelContext {
    Ref<Utilities::QuestsController> controller;
    Ref<Utilities::IntQuestController> quest;
};

class PeriodicQuestPanel;

// Goes up from a quest whose place in the list has changed.
struct PeriodicQuestPanelChanged {
    Weak<PeriodicQuestPanel> panel;
    Utilities::QuestState state;
};

// A quest of the day or the week. It leads to where it is done, and then it can be claimed.
class PeriodicQuestPanel : public ElementOf<PeriodicQuestPanelContext> {
public:
    Weak<SkinSwitcher> skinSwitcher;  // by the quest's state
    Weak<Label> description, lockedDescription, progressValue;
    Weak<ItemDataPanel> reward;
    Weak<Button> goButton, claimButton;
    Weak<ProgressBar> progressBar;
    Weak<CanvasGroup> canvasGroup;
    LocalizableText claimInTime;  // beside the full bar: what nobody claims goes with its day or week
    UiEffectInfo effect;          // of a claim
    MORE_FIELDS(UIElement, skinSwitcher, description, lockedDescription, progressValue, reward, goButton, claimButton,
                progressBar, canvasGroup, claimInTime, effect);

private:
    void OnShow(const PeriodicQuestPanelContext& shown) override;
    void OnHide(TransitionMode) override;
    void SetState(Utilities::QuestState state);
    void ShowAmount();
    void OnStateChanged(Utilities::QuestState state);
    void Play(Ref<Sequence> next);
    void Go();
    PeriodicQuestPanelContext context;
    Ref<Sequence> sequence;
    Subscription moving;  // to its new place
};
class PeriodicQuestPanelLayout : public PanelsLayoutElement<PeriodicQuestPanel, PeriodicQuestPanelContext> {};
