/*
 * Drives two keys of the game view, one for the periodic quests and one for the battle pass, each
 * with a badge that counts what can be claimed. Both subscribe when shown and recount when either
 * of their two sources changes. The quest key also has an entrance flight, which
 * PeriodicQuestsUnlockStep starts before it activates the quests' offline controller.
 */
#include "screens/quest_keys.h"

#include "app/cycle/controller_of_game.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/tween/tween.h"
#include "progression/quest_days.h"
#include "progression/skinable_battle_pass.h"
#include "progression/tutorial_helper.h"
#include "screens/game_view.h"
#include "ui/timer_text.h"

static void ShowBadge(SceneObject& badge, Label& text, int amount) {
    badge.SetActive(amount > 0);
    text.text = fmt::format("{}", amount);
}

// ---- quests

void PeriodicQuestsInvoker::OnShow(const UiContext&, TransitionMode) {
    // Until its tutorial is running or done, the key hides itself and subscribes to nothing.
    if (!TutorialHelper::IsTutorialCompletedOrRunning(AuxiliaryTutorialType::periodic_quests)) return Hide();
    untilPurge += button->OnClick().Subscribe(
        [] { UiManager::Instance()->ShowUiElement(::UiElementType::PeriodicQuestsScreen); });
    auto& daily = Game::GameInstanceController->DailyQuests();
    auto& weekly = Game::GameInstanceController->WeeklyQuests();
    untilPurge +=
        Merge<Unit>({daily->OnClaimableChanged(), weekly->OnClaimableChanged()}).Subscribe([this, daily, weekly] {
            // Adds both up again whichever has changed: 2 daily and 1 weekly show 3.
            ShowBadge(*notification, *amount, daily->ClaimableAmount() + weekly->ClaimableAmount());
        });
}

void PeriodicQuestsInvoker::OnHide(TransitionMode) {
    // Completed and not paused, so a hide in mid-flight does not leave the icon short of its
    // place.
    if (sequence) std::exchange(sequence, {})->Complete();
}

void PeriodicQuestsInvoker::Unlock() {
    Show();
    // Home is wherever the icon stands now, so it must be at rest when this is called.
    vec3 home = icon->Local().position, start = home + vec3(startPosition, 0);
    icon->SetPosition(start);
    icon->SetScale(vec3(1.5f));
    button->SetInteractable(false);
    auto flight = Make<Sequence>(*this);
    // Two legs of half the time each: from 100 units away, the first covers 50 evenly and the
    // second speeds up over the other 50. The scale is inserted at 0, so it shrinks from 1.5 to 1
    // alongside both.
    flight->Append(TweenPosition(*icon, (start + home) / 2.0f, time / 2)->SetEase(Ease::Linear));
    flight->Append(TweenPosition(*icon, home, time / 2)->SetEase(Ease::InQuad));
    flight->Insert(0, TweenScale(*icon, vec3(1), time)->SetEase(Ease::OutQuad));
    sequence = flight->OnComplete([this] { button->SetInteractable(true); });
    sequence->Play();
}

void PeriodicQuestsUnlockStep::Enter(SequenceSSM& machine) {
    // Without an active game view there is no flight, but the quests are still activated and the
    // step completes.
    if (auto view = UiManager::Instance()->GetActiveUiElement<GameViewScreen>())
        for (const Weak<UIElement>& element : view->uiElements)
            if (auto* key = dynamic_cast<PeriodicQuestsInvoker*>(element.Get())) key->Unlock();
    ControllerOfGame<PeriodicQuestsOfflineController>()->Activate();
    machine.StateCompleted(*this);
}

// ---- the pass

void BattlePassInvoker::OnShow(const UiContext&, TransitionMode) {
    untilPurge +=
        button->OnClick().Subscribe([] { UiManager::Instance()->ShowUiElement(::UiElementType::BattlePassScreen); });
    untilPurge += Game::GameInstanceController->BattlePass()->CurrentEventType().Subscribe([this] { ShowPass(); });
}

void BattlePassInvoker::OnHide(TransitionMode) {
    untilPassEnds.Clear();
    timerText->Hide();
}

void BattlePassInvoker::ShowPass() {
    Utilities::SkinableBattlePassController& pass = *Game::GameInstanceController->BattlePass();
    // Drops the subscriptions to the previous pass, or they would pile up with each change of
    // event.
    untilPassEnds.Clear();
    Owner().SetActive(pass.IsActive());
    if (!pass.IsActive()) return timerText->Hide();
    timerText->Show(pass.Timer());
    Ref<Utilities::BattlePassController> simple = pass.Simple(), vip = pass.Vip();
    // The merged value is only one of the two amounts, so it is ignored and both are read: 3 and 1
    // show 4.
    untilPassEnds += Merge<int>({simple->ReadyToClaimAmount(), vip->ReadyToClaimAmount()}).Subscribe([=, this] {
        ShowBadge(*notification, *amount, simple->ReadyToClaim() + vip->ReadyToClaim());
    });
}
