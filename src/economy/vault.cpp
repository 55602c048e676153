/*
 * Collects a part of what the player pays and sells it back to him as cash for a fixed price in
 * gems. AddMoney fills the vault up to its cap, and PurchaseVault empties it once the sale goes
 * through.
 */
#include "economy/vault.h"

#include "app/app.h"
#include "app/game.h"
#include "economy/gem_sale.h"
#include "economy/money.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"
#include "world/center_controller.h"

void VaultController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<VaultSettings>();
    if (!settings) throw Error("{} needs VaultSettings in its blueprint.", to->ToString());
    content = to->GetOrAddComponent<VaultComponent>();
}

void VaultController::AddMoney(float paid) {
    if (paid < 0) return;
    // With a cap of 1000, a rate of 0.1 and 990 inside, a payment of 200 makes 1010: 1000 is kept
    // and the vault reports itself full. Reaching exactly 1000 doesn't.
    float full = CurrentMoney() + settings->vaultRate * paid;
    content->currentMoney = std::max(CurrentMoney(), std::min(full, Cap()));  // older games may hold more
    if (full > Cap()) App::MessageBroker.Publish(VaultIsFullMessage{});
    Game::MessageBroker.Publish(MoneyAddedToVaultMessage{});
}

bool VaultController::PurchaseVault() {
    if (CurrentMoney() <= 0) return false;
    std::string center(CenterExtensions::ToAnalytics(Game::CurrentCenter->CenterType()));
    return SellForGems(GemsPrice(), {"vault", center, {}, {ToInt(std::rint(CurrentMoney()))}}, [this] {
        // Takes the amount out before it is paid, and keeps it for analytics.
        float amount = std::exchange(content->currentMoney, 0.f);
        Game::MoneyController->AddMoney(amount);
        DevToDevManager::VirtualCurrencyPayment("vault", "vault", 1, GemsPrice(), "Gems");
        QelAnalytics::Log(GameEvent("vault_purchased", {{"money_in_vault", ToInt(amount)}}));
        App::MessageBroker.Publish(VaultPurchasedMessage{});
    });
}
