#pragma once
#include "core/library/messengers.h"
#include "progression/periodic_quests.h"
#include "store_screens/periodic_quest_panel.h"

class BattlePassPanel;
class RadioButtonsGroup;
class ScrollView;
class TimerText;

// The quests of the day or the week: what can be claimed first, what was claimed last.
class PeriodicQuestsPanel : public ElementOf<Ref<Utilities::PeriodicQuestsController>>,
                            public Utilities::IMessageHandler<PeriodicQuestPanelChanged> {
public:
    Weak<TimerText> timer;
    Weak<BattlePassPanel> battlepass;
    Weak<ScrollView> scrollRect;
    Weak<PeriodicQuestPanelLayout> questsPanelLayout;
    MORE_FIELDS(UIElement, timer, battlepass, scrollRect, questsPanelLayout);
    void OnMessage(const PeriodicQuestPanelChanged& message) override;

private:
    void OnShow(const Ref<Utilities::PeriodicQuestsController>& shown) override;
    void OnHide(TransitionMode) override;
    void SetQuests(std::vector<PeriodicQuestPanelContext> quests);
    std::vector<PeriodicQuestPanelContext> currentQuests;
};

// Shown with the number of a tab, or with nothing: then it opens where a quest can be claimed.
class PeriodicQuestsScreen : public GenericUIScreen {
public:
    enum Tab { Daily, Weekly };
    Weak<PeriodicQuestsPanel> dailyQuestsPanel, weeklyQuestsPanel;
    Weak<SceneObject> dailyNotification, weeklyNotification;
    Weak<RadioButtonsGroup> tabs;
    Weak<SkinSwitcher> skinSwitcher;  // by the tab
    MORE_FIELDS(GenericUIScreen, dailyQuestsPanel, weeklyQuestsPanel, dailyNotification, weeklyNotification, tabs,
                skinSwitcher);

    ::UiElementType UiElementType() const override { return ::UiElementType::PeriodicQuestsScreen; }

private:
    void ShowSelf(const UiContext& context, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void SwitchTo(int tab);
    void ShowNews(Utilities::PeriodicQuestsController& of, Weak<SceneObject> mark);
};
