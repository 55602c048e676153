#include "economy/vault.h"

#include "app/app.h"
#include "app/game.h"

void VaultController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<VaultSettings>();
    if (!settings) throw Error("{} needs VaultSettings in its blueprint.", to->ToString());
    content = to->GetOrAddComponent<VaultComponent>();
}

void VaultController::AddMoney(float paid) {
    if (paid < 0) return;
    float full = CurrentMoney() + settings->vaultRate * paid;
    content->currentMoney = std::min(full, Cap());
    if (full > Cap()) App::MessageBroker.Publish(VaultIsFullMessage{});
    Game::MessageBroker.Publish(MoneyAddedToVaultMessage{});
}
