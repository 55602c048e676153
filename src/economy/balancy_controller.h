#pragma once
#include <set>

#include "economy/balancy.h"
#include "economy/offer_carousel.h"
#include "engine/flow/reactive_list.h"
#include "ui/screen_request.h"

// ---- what is saved

class OfferData : public IBinarySerializable {
public:
    TYPE_ALIAS(OfferData);
    SAVED(id, howManyTimesPopupShown);
    std::string id;
    int32_t howManyTimesPopupShown = 0;
};

class BalancyOffersStatusComponent : public Component {
public:
    TYPE_ALIAS(BalancyOffersStatusComponent);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    static Ref<BalancyOffersStatusComponent> Current();  // of the running game, if there is one

    bool IsOfferPurchased(const std::string& storeItemId) const;
    void OnOfferPurchased(const std::string& storeItemId);
    bool IsOfferAlreadyOffered(const std::string& offerId) const;
    void OnOfferOffered(const std::string& offerId);
    int HowManyTimePopupShown(const std::string& offerId) const;
    void OnOfferPopupShown(const std::string& offerId);
    bool TryShowOfferOnStart(const std::string& offerId);  // true: it opens now, once a session
    void WillShownOnNextStart(const std::string& offerId) { needShownOnStartOfferId = offerId; }

private:
    std::vector<std::string> storeItemIds;          // whose goods are here
    std::vector<std::string> oneTimeOffersOffered;  // and over
    std::vector<Ref<OfferData>> offerDatas;
    std::string needShownOnStartOfferId;
    bool showOfferOnStartInThisSession = false;
};

// ---- in the running game

// A live offer that the player can take now.
//   offer->InApp()       for real money: the context of a `PurchaseButton`; or none
//   offer->GemsPrice()   0: it is free
//   offer->TryBuy()      for gems or nothing: tests, pays, gives and notes, in one act
class OfferInstance : public Object, public ICarouselOfferInstance {
public:
    OfferInstance(Ref<BalancyOfferData> data, BalancyOfferSettings settings)
        : data(std::move(data)), offerSettings(std::move(settings)) {}

    const Balancy::Offer& Offer() const { return data->Offer; }
    const Balancy::Reward& Reward() const { return Offer().StoreItem.Reward; }
    std::string Title() const { return Offer().LocalizedTitle(); }
    const Ref<IInAppPurchase>& InApp() const { return data->InApp; }
    int GemsPrice() const { return Offer().StoreItem.Price.Gems(); }
    bool IsActive() const;   // false: it is over, or was bought
    bool IsOrdered() const;  // for real money, elsewhere: what one has for good isn't sold again before it is here
    bool TryBuy();
    void OnPopupShown();  // `GenericOfferPopup` says so at each show

    EPlacement Placement() const override { return offerSettings.Placement; }
    Ref<Utilities::ITimer> Timer() const override { return data->Timer; }
    EOfferPopupSkin PopupItem() const override { return offerSettings.PopupItem; }
    EOfferViewSkin ViewItem() const override { return offerSettings.ViewItem; }
    bool IsStatic() const override { return false; }
    int Priority() const { return offerSettings.Priority; }

private:
    friend class BalancyController;
    Task<> LoadPictures(CancelToken cancel);
    void OpenByItself();

    Ref<BalancyOfferData> data;
    BalancyOfferSettings offerSettings;
    std::vector<Ref<Loading>> pictures;  // kept while it lasts
    ScreenRequest popup;
    CancelSource untilOver;
};

// On the application's broker: a live offer is over, or was bought. Whatever shows it closes.
struct OfferEndedMessage {
    std::string id;  // its `Offer().unnyId`
};

// The game's side of the live offers.
//   BalancyController::Current()->ActiveOffers()     tells what comes (`OnAdd`) and goes
class BalancyController : public Object, public IOfferProcessor {
public:
    static const Ref<BalancyController>& Current();
    void Initialize();

    const ReactiveList<Ref<OfferInstance>>& ActiveOffers() const { return activeOffers; }
    Ref<OfferInstance> OfferInsteadOf(std::string_view productId) const;  // sells the same for less; or none
    void ShownOfferOnNextStart(const OfferInstance& offer) const;

    bool IsPurchased(const std::string& storeItemId) const override;
    bool MakesSense(const Balancy::Offer& offer) const override;
    bool TryApplyOffer(const Balancy::Offer& offer) override;
    bool TryRestoreOffer(const Balancy::Offer& offer) override;

private:
    bool CanBeSeen(const Balancy::Offer& offer) const;
    Task<> Activate(Ref<BalancyOfferData> data);
    void End(const Ref<BalancyOfferData>& data);

    std::vector<Ref<OfferInstance>> offers;  // also those whose pictures are still being read
    ReactiveList<Ref<OfferInstance>> activeOffers;
    mutable std::set<std::string> toldUnseen;
    Subscriptions changes;
};
