/*
 * Lets lessons wait for a card, give one away and point the camera at its worker. The two instant
 * states complete within Enter, while the trigger and the waiting state hold a subscription until
 * their condition is met.
 */
#include "screens/card_steps.h"

#include "agents/staff_controller.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/free_card.h"
#include "collection/special_worker_cards.h"
#include "screens/gift_popups.h"
#include "store_screens/chest_opening_screen.h"
#include "ui/ui_manager.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

void CardTrigger::Enable(Entity&) {
    Ref<Card> card = Game::Cards->GetCard(cardId);
    // A card owned already would perhaps not change again, so it triggers at once.
    if (card->IsUnlocked()) return InvokeOnTrigger();
    waiting += card->OnChanged().Take(1).Subscribe([this] { InvokeOnTrigger(); });
}

void GrantFreeCard::Enter(SequenceSSM& machine) {
    if (!CardIdExtensions::IsSpecialOrderly(cardId))
        throw Error("A lesson gives special orderlies, and {} is none. See `CardId`.", cardId);
    Game::FreeCardMechanic->GrantFreeCard(cardId);
    machine.StateCompleted(*this);
}

void WaitForFreeCardStuffFinished::PerformState() {
    work += UiManager::Instance()->OnAfterUpdate().Subscribe([this] {
        const UiManager& screens = *UiManager::Instance();
        // A screen still being prepared counts as open, or the wait could end between the chest
        // and the offer.
        if (!screens.IsPreparingElement() && !screens.GetActiveUiElement<ChestOpeningScreen>() &&
            !screens.GetActiveUiElement<FreeCardAdsPopup>())
            Complete();
    });
}

void FocusOnCard::Enter(SequenceSSM& machine) {
    auto card = As<ISpecialWorkerCard>(Game::Cards->GetCard(cardId));
    // A card without a special worker, a missing guild or an absent worker leaves the camera
    // alone, and the lesson goes on.
    auto guild = card ? Game::CurrentCenter->StaffController()->GetGuild(card->AgentType()) : nullptr;
    if (Ref<BaseAgentController> worker = guild ? guild->GetSpecialAgent(cardId) : nullptr)
        CameraController::FocusEveryFrame(worker->Transform(), offset);
    machine.StateCompleted(*this);
}
