/*
 * Gives points of the pass for gems that are spent, and asks for its premium offer only while the
 * store has a valid product for it.
 */
#include "progression/monthly_pass.h"

#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "core/library/services_registry.h"
#include "economy/money.h"
#include "services/purchasing.h"

void MorlowSkinableBattlePassController::Deactivate() {
    SkinableBattlePassController::Deactivate();
    offer.Cancel();
}

void MorlowSkinableBattlePassController::ShowOffer() {
    const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>();
    if (!shop || !shop->GetProductData(PremiumProduct).isValid) return;
    SkinableBattlePassController::ShowOffer();
    // Also over the screen of the pass, but not over the card that was just claimed.
    offer.Ask([] {
        return UiCommand::FromType(UiElementType::BattlePassOfferScreen)->PerformCondition([] {
            return !UiManager::Instance()->IsLocked() && GameStatusBuilder::Default().IgnoreUiManager().BuildAsResult();
        });
    });
}

void MorlowBattlePassPointIncreaseTracker::OnRead() const {
    // Setup divides by this number, so 0 must not get that far.
    if (GemsForPoint < 1) throw Error("{} gems can't give a point: 1 is the least.", GemsForPoint);
}

void MorlowBattlePassPointIncreaseTracker::Setup(Utilities::SkinableBattlePassController& pass) {
    // Set before subscribing, so that a balance that is told at once gives a difference of 0.
    lastGems = Game::GemsController->GemsLeft();
    sub = Game::GemsController->Gems().Subscribe([this, &pass](int gems) {
        int spent = std::exchange(lastGems, gems) - gems;
        // Rounds up: at 4 gems a point, spending 5 gives (5 + 3) / 4 = 2 points.
        if (spent > 0) pass.AddPoints((spent + GemsForPoint - 1) / GemsForPoint);
    });
}
