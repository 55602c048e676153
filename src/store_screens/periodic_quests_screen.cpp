/*
 * Shows the daily and weekly quests on two tabs, of which one panel is shown at a time. The screen
 * chooses the tab and hands its controller to that panel, which sorts the quests into tiles.
 * Afterwards the tiles follow their quests by themselves and send a message when they should move,
 * so the panel builds its list anew only when the quests themselves are replaced.
 */
#include "store_screens/periodic_quests_screen.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "engine/controls/scroll_view.h"
#include "store_screens/battle_pass_panel.h"
#include "ui/radio_buttons.h"
#include "ui/skin_switcher.h"
#include "ui/timer_text.h"

using Utilities::PeriodicQuestsController;
using Utilities::QuestState;

// ---- a tab

static std::vector<PeriodicQuestPanelContext> InOrder(const Ref<Utilities::QuestsController>& quests) {
    // One pass for each state keeps the controller's order within a state. Four quests that are
    // active, claimable, locked (None) and active come out as 2, 1, 4, 3.
    std::vector<PeriodicQuestPanelContext> all;
    for (QuestState state :
         {QuestState::AwaitingForClaim, QuestState::Active, QuestState::None, QuestState::RewardTaken})
        for (const auto& quest : quests->Quests())
            if (quest->State().Value() == state) all.push_back({quests, quest});
    return all;
}

void PeriodicQuestsPanel::OnShow(const Ref<PeriodicQuestsController>& shown) {
    timer->Show(shown->Timer());
    battlepass->Show(Ref(shown->BattlePass()));
    Ref quests(shown->Quests());
    SetQuests(InOrder(quests));
    untilPurge += quests->OnQuestsUpdated().Subscribe([this, shown, quests] {
        auto isThere = [&quests](const PeriodicQuestPanelContext& one) {
            return std::ranges::count(quests->Quests(), one.quest);
        };
        // As long as the shown quests are still the controller's, a rebuild would only break off
        // the animations and lose the scroll position.
        if (std::ranges::all_of(currentQuests, isThere)) return;  // the tiles follow them
        timer->Show(shown->Timer());
        SetQuests(InOrder(quests));
    });
}

void PeriodicQuestsPanel::OnHide(TransitionMode) {
    battlepass->Hide();
    timer->Hide();
    questsPanelLayout->Hide();
}

void PeriodicQuestsPanel::SetQuests(std::vector<PeriodicQuestPanelContext> quests) {
    currentQuests = std::move(quests);
    scrollRect->SetNormalizedPosition({0, 1});
    questsPanelLayout->Show(currentQuests);
}

void PeriodicQuestsPanel::OnMessage(const PeriodicQuestPanelChanged& message) {
    // Only the object moves among its siblings; currentQuests keeps its order, which is enough to
    // ask whether a quest is still there. Other states leave the tile where it is.
    if (message.state == QuestState::AwaitingForClaim) message.panel->Owner().SetSiblingIndex(0);
    if (message.state == QuestState::RewardTaken) message.panel->Owner().SetSiblingIndex(-1);
}

// ---- the screen

void PeriodicQuestsScreen::ShowSelf(const UiContext& context, TransitionMode) {
    PeriodicQuestsController& daily = *Game::GameInstanceController->DailyQuests();
    PeriodicQuestsController& weekly = *Game::GameInstanceController->WeeklyQuests();
    int tab = Daily;
    // A tab in the context wins, whatever can be claimed. Without one the weekly tab opens only if
    // it has something to claim and the daily one has nothing; if both have, it is the daily one.
    if (!context.Get(tab) && !daily.Quests().ClaimableAmount() && weekly.Quests().ClaimableAmount()) tab = Weekly;
    tabs->SetActiveButton(tab);
    SwitchTo(tab);
    untilPurge += tabs->OnRadioButtonSelected().Subscribe([this](int chosen) { SwitchTo(chosen); });
    ShowNews(daily, dailyNotification);
    ShowNews(weekly, weeklyNotification);
}

void PeriodicQuestsScreen::HideSelf(TransitionMode) {
    dailyQuestsPanel->Hide();
    weeklyQuestsPanel->Hide();
}

void PeriodicQuestsScreen::SwitchTo(int tab) {
    const GameInstanceController& game = *Game::GameInstanceController;
    bool isWeekly = tab == Weekly;
    PeriodicQuestsPanel& panel = *(isWeekly ? weeklyQuestsPanel : dailyQuestsPanel);
    skinSwitcher->ActivateSkin(tab);
    (isWeekly ? dailyQuestsPanel : weeklyQuestsPanel)->Hide();
    panel.Owner().SetActive(true);  // first: what sleeps can't take its looks
    panel.Show(isWeekly ? game.WeeklyQuests() : game.DailyQuests());
}

void PeriodicQuestsScreen::ShowNews(PeriodicQuestsController& of, Weak<SceneObject> mark) {
    // The controller is held by reference, so it has to live as long as this subscription.
    untilPurge += of.OnClaimableChanged().Subscribe([&of, mark] { mark->SetActive(of.ClaimableAmount() > 0); });
}
