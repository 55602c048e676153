#pragma once
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"

class VaultSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(VaultSettings);
    FIELDS(cap, gemsPrice, vaultRate);
    float cap = 0;        // the most it holds
    int gemsPrice = 0;    // of all that is in it
    float vaultRate = 0;  // what part of each payment goes in
};

class VaultComponent : public Component {
public:
    TYPE_ALIAS(VaultComponent);
    SAVED(currentMoney);
    float currentMoney = 0;
};

// Keeps a part of all cash that is spent on rooms and equipment, wherever in the game.
class VaultController : public EntityController {
public:
    TYPE_ALIAS(VaultController);
    void SetEntity(const Ref<::Entity>& to) override;
    void AddMoney(float paid);
    bool PurchaseVault();  // its content becomes cash of the current center; false: empty, or there are too few gems
    int GemsPrice() const { return settings->gemsPrice; }
    float CurrentMoney() const { return content->currentMoney; }
    float Cap() const { return settings->cap; }

private:
    Ref<VaultSettings> settings;
    Ref<VaultComponent> content;
};

struct MoneyAddedToVaultMessage {};  // on the game's broker
struct VaultIsFullMessage {};        // on the application's: more would have gone in
struct VaultPurchasedMessage {};     // and there, too
