#pragma once
#include "core/library/date_timer.h"
#include "economy/live_offers.h"
#include "engine/flow/reactive_list.h"
#include "services/purchasing.h"
#include "services/stand_in.h"

class BalancySettings : public Asset {
public:
    std::string apiGameId, publicKey, environment;
    std::vector<std::string> offerIds;  // products that live offers sell for real money
    FIELDS(apiGameId, publicKey, environment, offerIds);
};

// A live offer, this time: "[round]" in the name of its store item has become a number.
class BalancyOfferData : public Object {
public:
    Balancy::Offer Offer;
    Ref<Utilities::DateTimer> Timer;
    Ref<IInAppPurchase> InApp;  // none: it costs gems or nothing
    bool IsActive() const { return !isOver && Timer->TimeLeft() > TimeSpan(0); }

private:
    friend class BalancyImplementation;
    bool isOver = false;
};

// The game's say in what is offered.
class IOfferProcessor {
public:
    virtual bool IsPurchased(const std::string& storeItemId) const = 0;
    virtual bool MakesSense(const Balancy::Offer& offer) const = 0;  // this player may get it
    virtual bool TryApplyOffer(const Balancy::Offer& offer) = 0;     // gives what was paid for; false: not now
    virtual bool TryRestoreOffer(const Balancy::Offer& offer) = 0;   // the same for another game; false: it has that

protected:
    ~IOfferProcessor() = default;
};

// Decides by what it knows of a player which offers he gets, and how many ads. A local stand-in that follows
// `LiveOffers`: after each change of the profile and once a minute it begins and ends offers.
namespace BalancyManager {
void Start();  // a new process, as it were
Task<> Initialize(Ref<IOfferProcessor> game);
bool IsReady();
const ReactiveList<Ref<BalancyOfferData>>& Offers();   // those that run
const std::vector<Balancy::Offer>& AllOffers();        // as designers write them; none before it is ready
const Reactive<std::string>& OnSegmentationChanged();  // "Interstitial/Soft"; empty until a player is known
void Begin(std::string_view offer);                    // for developers: now, whatever its conditions say
std::string GetUserID();
void OnTaken();                                     // an offer, without real money: it goes
void SendPurchaseData(const ProductData& product);  // the store has sold this
Ref<IInAppSource> InAppSource();
IPurchasingEventsHandler& PurchasingEventsHandler();
Answering& Service();
}  // namespace BalancyManager
