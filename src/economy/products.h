#pragma once
#include "collection/chest_config.h"
#include "collection/skins.h"
#include "economy/in_apps.h"
#include "economy/managers.h"
#include "engine/draw/sprite.h"
#include "world/center_type.h"

// The kinds of products. What a list here names is what its buyer gets and what its panel shows.

// Its purpose says which month's, and what was reached in it.
class BattlePassPurchaseConfig : public InAppPurchaseConfig {
public:
    bool IsActive() const override;
    bool IsForSale() const override { return IsActive(); }
    std::string Purpose() const override;

private:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};

class GemsPurchaseConfig : public InAppPurchaseConfig {
public:
    int gems = 0;
    bool isSpecial = false;  // only while an event runs
    MORE_FIELDS(InAppPurchaseConfig, gems, isSpecial);
    bool IsActive() const override;
    Ref<Utilities::ITimer> Timer() const override;
    int TotalGems() const;  // with what the card of the seller adds

private:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};

// A chest for money, during events. Its purpose says which event's.
class ExtraordinaryChestInApp : public InAppPurchaseConfig {
public:
    Ref<ChestConfig> extraordinaryChestEvent1, extraordinaryChestEvent2;
    MORE_FIELDS(InAppPurchaseConfig, extraordinaryChestEvent1, extraordinaryChestEvent2);
    bool IsActive() const override;
    bool IsForSale() const override { return IsActive(); }
    Ref<Utilities::ITimer> Timer() const override;
    const Ref<ChestConfig>& GetChestConfig() const;  // of the event that runs
    std::string Purpose() const override;

private:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};

// ---- managers

class ManagerInApp : public InAppPurchaseConfig {
public:
    LocalizableText description, type, note;  // the last: what else changes with him
    Address<Sprite> picture;
    MORE_FIELDS(InAppPurchaseConfig, description, type, note, picture);
    virtual std::string DisplayedManagerEffect() const = 0;
    virtual const Reactive<bool>& ManagerStatus() const = 0;  // whether he works here
    bool IsForSale() const override { return !ManagerStatus().Value(); }
};
class IdleManagerInApp : public ManagerInApp {
public:
    IdleManagerType idleManagerType{};
    MORE_FIELDS(ManagerInApp, idleManagerType);
    Balancy::Reward Reward() const override;
    std::string DisplayedManagerEffect() const override;
    const Reactive<bool>& ManagerStatus() const override;

private:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};
class FinancialManagerInApp : public ManagerInApp {
public:
    FinancialManagerType financialManagerType{};
    MORE_FIELDS(ManagerInApp, financialManagerType);
    Balancy::Reward Reward() const override;
    std::string DisplayedManagerEffect() const override;
    const Reactive<bool>& ManagerStatus() const override;

private:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};

// Several managers with gems. Gone from the store once all of them work here.
class ManagersComboPurchaseConfig : public InAppPurchaseConfig {
public:
    std::vector<IdleManagerType> idles;
    std::vector<FinancialManagerType> financials;
    int gems = 0, fakeProfit = 0;  // how much less it costs than its parts, in per cent
    Address<Sprite> icon;
    MORE_FIELDS(InAppPurchaseConfig, idles, financials, gems, fakeProfit, icon);
    bool IsActive() const override;
    Balancy::Reward Reward() const override;
    virtual bool HasNoAds() const { return false; }

protected:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};
class ComboPurchase1Config : public ManagersComboPurchaseConfig {};
class ComboPurchase2Config : public ManagersComboPurchaseConfig {};
class ComboPurchase3Config : public ManagersComboPurchaseConfig {};
class ComboPurchase4Config : public ManagersComboPurchaseConfig {
public:
    bool HasNoAds() const override { return true; }
};

class NoAdsPurchaseConfig : public InAppPurchaseConfig {
public:
    LocalizableText description;
    MORE_FIELDS(InAppPurchaseConfig, description);
    bool IsActive() const override;
    bool IsForSale() const override;
    Balancy::Reward Reward() const override;

private:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};

// The look on offer, if it is one of these. Its purpose says which it was when the purchase began.
class SkinInApp : public InAppPurchaseConfig {
public:
    SkinOfferMode offerMode{};
    StaffSkinRarity skinRarity{};
    MORE_FIELDS(InAppPurchaseConfig, offerMode, skinRarity);
    bool IsActive() const override;
    bool IsForSale() const override { return IsActive(); }
    Ref<Utilities::ITimer> Timer() const override;
    std::string Purpose() const override;

private:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};
