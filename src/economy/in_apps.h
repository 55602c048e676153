#pragma once
#include "core/ecs/component.h"
#include "core/localization/localizable_text.h"
#include "core/state_machines/states.h"
#include "engine/content/content.h"
#include "services/purchasing.h"

namespace Balancy {
struct Reward;
}
namespace Utilities {
class ITimer;
}

// ---- where an offer may be shown, and as what

FLAGS(EPlacement, Gem = 2, Carousel1 = 4, Carousel2 = 8, Carousel3 = 16);
ENUM(EOfferPopupSkin, Default, Skins, Gems, DefaultBalancy, ExtraChest, SevenChest, StarterBeginner, StarterAdvanced,
     StarterPremium, Combo1, Combo2, Combo3, Combo4, Virologist, NoAds, BalancyNoAds1, BalancyNoAds4, LimitedCombo2,
     LimitedCombo4WithNoAds, LimitedCombo4WithoutNoAds, Gems1200x2, Gems500x2);
ENUM(EOfferViewSkin, Default, Skins, Gems, DefaultBalancy, ExtraChest, Combo, NoAds, DefaultBalancyBig);

// Something on offer: a product of the store, or one that will be gone.
class ICarouselOfferInstance {
public:
    virtual EPlacement Placement() const = 0;
    virtual Ref<Utilities::ITimer> Timer() const = 0;  // orders the offers; none: last
    virtual EOfferPopupSkin PopupItem() const = 0;
    virtual EOfferViewSkin ViewItem() const = 0;
    virtual bool IsStatic() const = 0;  // always in the list of products
};

// ---- products

// A product for real money. Its file's name is its id in the shop and in saves: never rename one.
class InAppPurchaseConfig : public Asset, public IInAppPurchase, public ICarouselOfferInstance {
public:
    ::ProductType productType{};
    EPlacement placement{};
    EOfferPopupSkin popupItem{};
    EOfferViewSkin viewItem{};
    LocalizableText title;
    FIELDS(productType, placement, popupItem, viewItem, title);

    virtual bool IsActive() const { return true; }  // it is for sale now
    virtual Balancy::Reward Reward() const;         // as offers list it; empty where nobody asks

    std::string ProductID() const final { return Name(); }
    ::ProductType ProductType() const final { return productType; }
    std::string Title() const final { return title.Localize(); }
    std::set<std::string> ForGood() const final;
    bool TryApplyPurchase(const std::string& purpose) final;

    EPlacement Placement() const final { return placement; }
    Ref<Utilities::ITimer> Timer() const override { return nullptr; }
    EOfferPopupSkin PopupItem() const final { return popupItem; }
    EOfferViewSkin ViewItem() const final { return viewItem; }
    bool IsStatic() const final { return true; }

protected:
    virtual bool InnerTryApplyPurchase(const std::string& purpose) = 0;  // false: it can't be given now
};

// All products, in the order of the store.
class InAppsList : public Asset {
public:
    std::vector<Ref<InAppPurchaseConfig>> configs;
    FIELDS(configs);
};

class LocalInAppSource : public Object, public IInAppSource {
public:
    explicit LocalInAppSource(Ref<InAppsList> list) : list(std::move(list)) {}
    const std::vector<Ref<InAppPurchaseConfig>>& Products() const { return list->configs; }
    std::vector<Ref<IInAppPurchase>> InAppPurchases() const override;
    Ref<IInAppPurchase> GetInAppPurchase(const std::string& productId) const override;
    void RestorePurchases(const std::function<void(const std::string& productId)>& onPurchaseRestored) override;

private:
    Ref<InAppsList> list;
};

// ---- what a game knows of its purchases

ENUM_OF(PayerStatus, uint8_t, NotResolved, NotPayer, Payer);

class InAppsStatusComponent : public Component {
public:
    TYPE_ALIAS(InAppsStatusComponent);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    static Ref<InAppsStatusComponent> Current();  // of the running game, if there is one

    PayerStatus Status() const { return status; }
    bool IsPurchased(const std::string& productId) const;
    void OnPurchased(const IInAppPurchase& product);
    bool TransactionCompleted(const std::string& transactionId) const;
    void OnTransactionCompleted(const std::string& transactionId);

private:
    PayerStatus status{};
    std::vector<std::string> purchasedIds;    // of what one buys only once
    std::vector<std::string> transactionIds;  // whose goods are here; until they all are, the parts that are
};

ENUM(PurchaseStatus, None, Initiated, Failed, Succeeded, Delayed);  // the last: paid for, and it comes later

// On the application's broker: what becomes of a purchase for real money.
struct PurchaseStatusMessage {
    PurchaseStatus status{};
    PurchaseFailureReason failureReason = PurchaseFailureReason::Unknown;
};

// Gives what was paid for, and notes the payment in the same save. Throws when some of it is missing.
GrantResult GrantOnce(const std::string& transactionId, const std::function<bool()>& give);

// The game's side of the shop for real money: takes what was paid for, and tells the screens.
class InAppStore : public Object, public IPurchaseProcessor, public IPurchasingEventsHandler {
public:
    explicit InAppStore(Ref<InAppsList> list) : localInApps(Make<LocalInAppSource>(std::move(list))) {}
    const Ref<LocalInAppSource>& LocalInApps() const { return localInApps; }

    bool IsAvailable() const override;
    bool IsTransactionCompleted(const std::string& transactionId) const override;
    GrantResult Grant(const std::string& transactionId, const std::function<bool()>& give) override;
    bool Save() override;

    void OnPurchaseInitiated(std::string_view productId) override;
    void OnProductNotAvailable(std::string_view productId) override;
    void OnPurchaseNotAvailable(std::string_view productId) override { OnProductNotAvailable(productId); }
    void OnPurchaseDelayed(std::string_view productId) override;
    void OnPurchaseFailed(std::string_view productId, PurchaseFailureReason reason, std::string_view message) override;
    void OnPurchaseCompleted(std::string_view transactionId, std::string_view productId,
                             const ProductData& product) override;

private:
    Ref<LocalInAppSource> localInApps;
};

// Gives back what the player has bought, without a word.
class RestorePurchases : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// ---- offers of old games, kept as they were

class CommonOfferData : public IBinarySerializable {
public:
    TYPE_ALIAS(CommonOfferData);
    SAVED(offerType, offerStatus, IfExists(expirationTimer), triggeredSession, popupShown);
    uint8_t offerType = 0, offerStatus = 0;
    Ref<IBinarySerializable> expirationTimer;
    int32_t triggeredSession = 0;
    bool popupShown = false;
};
class CommonOfferStatuses : public Component {
public:
    TYPE_ALIAS(CommonOfferStatuses);
    SAVED(datas);
    std::vector<Ref<CommonOfferData>> datas;
};
