#pragma once
#include <array>
#include <span>

#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "engine/flow/observable.h"

// Who is engaged once and stays for the rest of the game: some raise the income of every regular center, the others
// keep it open longer while the player is away.
ENUM(FinancialManagerType, Analyst, CFO);
ENUM(IdleManagerType, Virologist, Leader, ChiefPhysician, CEO);

// ---- those who make it pay

class FinancialManagersStatusComponent : public Component {
public:
    TYPE_ALIAS(FinancialManagersStatusComponent);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    std::array<Reactive<bool>, 2> owned;  // by type
};

class MasterOfCoins : public EntityController {
public:
    TYPE_ALIAS(MasterOfCoins);
    void SetEntity(const Ref<::Entity>& to) override;
    const Reactive<bool>& FinancialManagerStatus(FinancialManagerType type) const {
        return status->owned.at(int(type));
    }
    bool HasManager(FinancialManagerType type) const { return FinancialManagerStatus(type).Value(); }
    bool HasAnyManager() const { return globalFactor.Value() > 1; }
    bool HasAllManagers() const;
    void PurchaseFinancialManager(FinancialManagerType type);
    const Reactive<float>& GlobalFactor() const { return globalFactor; }  // of all income: 1 to 2.5

    static std::string DisplayedManagerEffect(FinancialManagerType type);  // "+50%"
    static std::string DisplayedCapEffect();                               // of both
    std::string DisplayedTotalEffect() const;                              // of those who are here
    int AdditiveManagersPercentage() const;

private:
    void Count();
    Ref<FinancialManagersStatusComponent> status;
    Reactive<float> globalFactor{1};
};

// ---- those who keep it open

class IdleManagersStatusComponent : public Component {
public:
    TYPE_ALIAS(IdleManagersStatusComponent);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    std::array<Reactive<bool>, 4> owned;  // by type
};

class IdleManagersController : public EntityController {
public:
    TYPE_ALIAS(IdleManagersController);
    void SetEntity(const Ref<::Entity>& to) override;
    const Reactive<bool>& IdleManagerStatus(IdleManagerType type) const { return status->owned.at(int(type)); }
    bool HasManager(IdleManagerType type) const { return IdleManagerStatus(type).Value(); }
    bool HasAllManagers() const;
    void PurchaseIdleManager(IdleManagerType type);
    const Reactive<int>& OfflineHoursLimit() const { return offlineHoursLimit; }  // that a night pays: 1 to 24

    static int TermForType(IdleManagerType type);                     // hours that he adds
    static std::string DisplayedManagerEffect(IdleManagerType type);  // "+7h"
    static std::string DisplayedManagerEffect(std::span<const IdleManagerType> types);
    static std::string DisplayedCapEffect();  // of all four

private:
    void Count();
    Ref<IdleManagersStatusComponent> status;
    Reactive<int> offlineHoursLimit{1};
};
