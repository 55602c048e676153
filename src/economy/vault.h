#pragma once
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"

class VaultSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(VaultSettings);
    FIELDS(cap, vaultRate);
    float cap = 0;        // the most it holds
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
    float CurrentMoney() const { return content->currentMoney; }
    float Cap() const { return settings->cap; }

private:
    Ref<VaultSettings> settings;
    Ref<VaultComponent> content;
};

struct MoneyAddedToVaultMessage {};  // on the game's broker
struct VaultIsFullMessage {};        // on the application's: more would have gone in
