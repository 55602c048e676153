/*
 * Shows the free card in two places, as a key on the game view and as a popup where it is claimed.
 * Both follow the same FreeCardMechanic: the key queues the popup with the mechanic as its
 * context, and a change of CardState redraws the key and closes the popup.
 */
#include "screens/free_card_screens.h"

#include "app/game.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "progression/tutorial_helper.h"
#include "ui/timer_text.h"

void FreeCardPanel::OnShow(const UiContext&, TransitionMode) {
    untilPurge += freeButton->OnClick().Subscribe(
        [this] { UiCommand::FromInfo(popup, Ref(Game::FreeCardMechanic.Get()))->EnqueueCommand(); });
    untilPurge += Game::FreeCardMechanic->CardState().Subscribe([this](FreeCardState state) { ShowState(state); });
}

void FreeCardPanel::OnHide(TransitionMode) { timerText->Hide(); }

void FreeCardPanel::ShowState(FreeCardState state) {
    bool isAvailable = state == FreeCardState::Available;
    freeButton->SetInteractable(isAvailable);
    availableText->SetActive(isAvailable);
    // The key works as soon as a card is there, but it draws attention only once the collector is
    // unlocked too.
    alarm->SetActive(isAvailable && TutorialHelper::IsCollectorUnlocked());
    timerText->Owner().SetActive(!isAvailable);
    if (isAvailable) timerText->Hide();
    else timerText->Show(Game::FreeCardMechanic->CooldownTimer());
}

void FreeCardPopup::OnShow(const Ref<FreeCardMechanic>& mechanic) {
    // No cooldown timer means that the card can be taken now.
    bool isRare = mechanic->IsNextCardRare(), isAvailable = !mechanic->CooldownTimer();
    int left = mechanic->LeftToRare();
    cardPicture->sprite = isRare ? rareIcon : commonIcon;
    // A rare card next has its own text; with 3 left, [amount] becomes 3; with 0 left and no rare
    // card next, the line stays empty.
    if (isRare) bottomDescription->text = getRare.Localize();
    else if (left) bottomDescription->text = openMoreToGetRare.Localize({{"[amount]", fmt::format("{}", left)}});
    else bottomDescription->text.clear();

    freeText->SetActive(isAvailable);
    if (!isAvailable) timerText->Show(mechanic->CooldownTimer());
    claimButton->SetInteractable(isAvailable);
    untilPurge += claimButton->OnClick().Subscribe([mechanic] { mechanic->ClaimCard(); });
    // The subscription first delivers the present state; without Skip(1) the popup would close as
    // it opens.
    untilPurge += mechanic->CardState().Skip(1).Subscribe([this] { Hide(); });  // taken, here or elsewhere
}

void FreeCardPopup::OnHide(TransitionMode) { timerText->Hide(); }
