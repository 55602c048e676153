/*
 * Shows one quest and follows its state and progress. SetState gives the tile its whole look for a
 * state; OnStateChanged adds the animation and has the tile moved in its list by a message up the
 * hierarchy. Play holds the one running sequence and ends the pending move, so a new state cuts
 * off what the last one began.
 */
#include "store_screens/periodic_quest_panel.h"

#include "core/library/messengers.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "screens/item_panels.h"
#include "ui/progress_bars.h"
#include "ui/skin_switcher.h"
#include "ui/tap_guard.h"
#include "ui/ui_manager.h"

using Utilities::QuestState;

void PeriodicQuestPanel::OnShow(const PeriodicQuestPanelContext& shown) {
    Play(nullptr);
    context = shown;
    Utilities::IntQuestController& quest = *context.quest;
    // The present state is skipped, as SetState shows it below without an animation.
    untilPurge += quest.State().Skip(1).Subscribe([this](QuestState state) { OnStateChanged(state); });
    untilPurge += quest.Progress().Subscribe([this](float progress) {
        ShowAmount();
        progressBar->SetValue(progress);
    });
    untilPurge += goButton->OnClick().Subscribe([this] { Go(); });
    // Holds its own copy of the context, so the controller and the quest outlive a claim that
    // hides this panel.
    untilPurge += claimButton->OnClick().Subscribe([claimed = context] { claimed.controller->Claim(*claimed.quest); });
    if (!quest.Rewards().empty()) reward->Show(quest.Rewards().front());
    SetState(quest.State().Value());
}

void PeriodicQuestPanel::OnHide(TransitionMode) {
    reward->Hide();
    Play(nullptr);
    context = {};
}

void PeriodicQuestPanel::SetState(QuestState state) {
    const Utilities::IntQuestController& quest = *context.quest;
    skinSwitcher->ActivateSkin(int(state));
    goButton->Owner().SetActive(state == QuestState::Active && quest.Objective().HelperAction());
    claimButton->Owner().SetActive(state == QuestState::AwaitingForClaim);
    claimButton->SetInteractable(true);
    ShowAmount();
    description->text = quest.Description();
    lockedDescription->text = state == QuestState::None ? quest.LockedDescription() : "";
    // Takes back what an animation left: after a claim the tile is at scale 0.2 and alpha 0, and a
    // pulse may have been cut short.
    Owner().SetScale(vec3(1));
    canvasGroup->alpha = 1;
}

void PeriodicQuestPanel::ShowAmount() {
    const Utilities::IntQuestController& quest = *context.quest;
    bool isDone = quest.State().Value() == QuestState::AwaitingForClaim;
    progressValue->text = isDone ? claimInTime.Localize() : quest.ProgressString();
    progressBar->ReachTo(*progressValue);
}

void PeriodicQuestPanel::OnStateChanged(QuestState state) {
    Ref<Sequence> next = Make<Sequence>(*this);
    auto changePlace = [this, state] {
        // The tile waits for the finger, so that it doesn't move away under a tap. The message
        // goes first: a claimed tile changes its place while it can't be seen, and SetState then
        // brings it back.
        moving = OnceFingerRests([this, state] {
            Utilities::SendHierarchy(Owner(), PeriodicQuestPanelChanged{this, state});
            SetState(state);
        });
    };
    if (state == QuestState::RewardTaken) {
        claimButton->SetInteractable(false);
        effect.Show();
        // The tile keeps its old look for 0.6 seconds, then shrinks and fades together in 0.3.
        // Only then, after 0.9 in all, may it move.
        next->Wait(0.6f);
        next->Append(TweenScale(Owner(), vec3(0.2f), 0.3f)->SetEase(Ease::InBack));
        next->Join(TweenTo(*canvasGroup, &CanvasGroup::alpha, 0, 0.3f)->SetEase(Ease::OutQuad));
        next->OnComplete(changePlace);
        return Play(next);
    }
    SetState(state);
    if (state != QuestState::AwaitingForClaim) return Play(nullptr);
    next->Append(TweenScale(Owner(), vec3(1.2f), 0.1f)->SetEase(Ease::OutQuad));
    next->Append(TweenScale(Owner(), vec3(1), 0.2f)->SetEase(Ease::InBack));
    Play(next);
    // Must follow Play, which would end the move asked for here. The move doesn't wait for the
    // pulse.
    changePlace();
}

void PeriodicQuestPanel::Play(Ref<Sequence> next) {
    moving.End();
    // A paused sequence doesn't complete, so its move to a new place is never asked for.
    if (sequence) sequence->Pause();
    sequence = next;
    if (sequence) sequence->Play();
}

void PeriodicQuestPanel::Go() {
    // Taken before the screen is hidden, since OnHide empties the context.
    std::function<void()> leadThere = context.quest->Objective().HelperAction();
    UiManager::Instance()->HideUiElement(UiElementType::PeriodicQuestsScreen);
    if (leadThere) leadThere();
}
