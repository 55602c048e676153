/*
 * Takes the live offers that the service runs into the game, and keeps in the save what was
 * bought, what is over and how often a popup was shown. An offer added to
 * `BalancyManager::Offers()` goes to `Activate`, which waits for its pictures before it lists the
 * offer as active and lets it open by itself; one removed goes to `End`, which stops that work and
 * tells the application. `TryBuy` and `TryRestoreOffer` both give the goods through
 * `TryApplyOffer`, which also notes the purchase. What is saved belongs to the running game, so
 * `BalancyOffersStatusComponent::Current` is null without one.
 */
#include "economy/balancy_controller.h"

#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/saves/versions.h"
#include "core/library/services_registry.h"
#include "economy/delivery.h"
#include "economy/gem_sale.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"

using Utilities::ServicesRegistry;

// ---- what is saved

void BalancyOffersStatusComponent::SaveBinary(BinaryWriter& writer) const {
    // The order must stay that of `LoadBinary`. `showOfferOnStartInThisSession` isn't written, so
    // a component made for a new session may open its offer again.
    writer.Write(storeItemIds, offerDatas, Since(ProjectVersion::BalancyFix, oneTimeOffersOffered),
                 Since(ProjectVersion::ReStore, needShownOnStartOfferId));
}

void BalancyOffersStatusComponent::LoadBinary(BinaryReader& reader) {
    reader.Read(storeItemIds, offerDatas, Since(ProjectVersion::BalancyFix, oneTimeOffersOffered),
                Since(ProjectVersion::ReStore, needShownOnStartOfferId));
}

Ref<BalancyOffersStatusComponent> BalancyOffersStatusComponent::Current() {
    if (!Game::GameInstanceController) return nullptr;
    return Game::GameInstanceController->Entity().GetOrAddComponent<BalancyOffersStatusComponent>();
}

// Keeps a list free of duplicates and empty ids, so noting the same purchase or offer twice
// changes nothing.
static void AddOnce(std::vector<std::string>& list, const std::string& id) {
    if (!id.empty() && !std::ranges::count(list, id)) list.push_back(id);
}

// Goes by the store item, not the offer: two offers that sell one item count as bought together.
bool BalancyOffersStatusComponent::IsOfferPurchased(const std::string& storeItemId) const {
    return std::ranges::count(storeItemIds, storeItemId) > 0;
}
void BalancyOffersStatusComponent::OnOfferPurchased(const std::string& storeItemId) {
    AddOnce(storeItemIds, storeItemId);
}

bool BalancyOffersStatusComponent::IsOfferAlreadyOffered(const std::string& offerId) const {
    return std::ranges::count(oneTimeOffersOffered, offerId) > 0;
}
void BalancyOffersStatusComponent::OnOfferOffered(const std::string& offerId) {
    AddOnce(oneTimeOffersOffered, offerId);
}

int BalancyOffersStatusComponent::HowManyTimePopupShown(const std::string& offerId) const {
    auto data = std::ranges::find(offerDatas, offerId, [](const auto& one) { return one->id; });
    return data == offerDatas.end() ? 0 : (*data)->howManyTimesPopupShown;
}

void BalancyOffersStatusComponent::OnOfferPopupShown(const std::string& offerId) {
    auto data = std::ranges::find(offerDatas, offerId, [](const auto& one) { return one->id; });
    if (data == offerDatas.end()) {
        // `insert` may move the vector's storage, which makes the old iterator invalid; the one it
        // returns points to the new entry.
        data = offerDatas.insert(data, Make<OfferData>());
        (*data)->id = offerId;
    }
    (*data)->howManyTimesPopupShown++;
}

bool BalancyOffersStatusComponent::TryShowOfferOnStart(const std::string& offerId) {
    // The id comes first, so that another offer doesn't use up the one turn of the session.
    // `exchange` returns false only the first time. The wish itself stays until another id
    // replaces it.
    return offerId == needShownOnStartOfferId && !std::exchange(showOfferOnStartInThisSession, true);
}

// ---- one offer

bool OfferInstance::IsActive() const {
    // A purchase makes the offer inactive at once, even while its timer still runs.
    return data->IsActive() && !BalancyOffersStatusComponent::Current()->IsOfferPurchased(Offer().StoreItem.unnyId);
}

bool OfferInstance::IsOrdered() const {
    const Ref<IPurchasing>& shop = ServicesRegistry::Get<IPurchasing>();
    return shop && shop->IsOrdered(Reward().ForGood());
}

bool OfferInstance::TryBuy() {
    if (InApp() || !IsActive() || IsOrdered()) return false;
    return SellForGems(GemsPrice(), {"live_offer", Offer().Name.Key}, [this] {
        // The goods and the note of the purchase come before the service hears that the offer is
        // taken and goes.
        BalancyController::Current()->TryApplyOffer(Offer());
        BalancyManager::OnTaken();
    });
}

void OfferInstance::OnPopupShown() { BalancyOffersStatusComponent::Current()->OnOfferPopupShown(Offer().unnyId); }

// They may come with a download. All are there, or it isn't on offer.
Task<> OfferInstance::LoadPictures(CancelToken cancel) {
    bool isTold = false;
    // The pictures load one after the other; an empty name is passed over. A failed one is tried
    // again every 8.5 seconds until it loads or the offer is cancelled, and one warning serves for
    // all the failures.
    for (const Address<Sprite>& picture : {Offer().Sprite, Offer().MiniSprite})
        while (!picture.name.empty() && !cancel.IsCancelled()) {
            Ref<Loading> loading = Content::Load(picture);
            try {
                co_await loading->Wait();
                pictures.push_back(loading);
                break;
            } catch (const std::exception& error) {
                if (!std::exchange(isTold, true))
                    Log::Warning("The offer {} waits for its picture: {}", Offer().unnyId, error.what());
            }
            // Waits out here because C++ allows no `co_await` inside a `catch` block.
            co_await Delay(8.5, cancel);
        }
}

void OfferInstance::OpenByItself() {
    Ref<BalancyOffersStatusComponent> status = BalancyOffersStatusComponent::Current();
    const std::string& id = Offer().unnyId;
    // The wish for the start of a session overrides the limit. Otherwise, with a limit of 2, a
    // count of 1 still opens the popup and a count of 2 doesn't.
    if (!status->TryShowOfferOnStart(id) && status->HowManyTimePopupShown(id) >= Offer().HowManyTimesShowPopup) return;
    popup.Ask([this] {
        return UiCommand::FromType(UiElementType::GenericOfferPopup, Ref<OfferInstance>(this))->PerformCondition([] {
            return GameStatusBuilder::Default().BuildAsResult();
        });
    });
}

// ---- all of them

const Ref<BalancyController>& BalancyController::Current() { return ServicesRegistry::Get<BalancyController>(); }

void BalancyController::Initialize() {
    // Comes before the manager's start, since `Current` finds the controller through the registry.
    ServicesRegistry::Register(Ref(this));
    BalancyManager::Initialize(Ref(this)).Forget();
    changes += BalancyManager::Offers().OnAdd().Subscribe(
        [this](const Ref<BalancyOfferData>& data) { Activate(data).Forget(); });
    changes += BalancyManager::Offers().OnRemove().Subscribe([this](const Ref<BalancyOfferData>& data) { End(data); });
}

// Whatever has no skin must not take the place of another offer.
bool BalancyController::CanBeSeen(const Balancy::Offer& offer) const {
    const std::string& name = offer.Name.Key;
    const BalancyOfferSettings& looks = ControllerOfGame<CarouselOffersController>()->GetBalancyOfferSettings(name);
    const Ref<OfferSkinConfig>& skins = ServicesRegistry::Get<OfferSkinConfig>();
    if (skins && skins->Has(looks.PopupItem, looks.ViewItem)) return true;
    // `MakesSense` asks for the same offer again and again; `insert` succeeds once for a name, so
    // the log gets one line for it.
    if (toldUnseen.insert(name).second) Log::Warning("The offer {} is left out: it has no skin.", name);
    return false;
}

// Takes the `Ref` by value: the coroutine goes on after its caller has returned, and `name` points
// into this data.
Task<> BalancyController::Activate(Ref<BalancyOfferData> data) {
    const std::string& name = data->Offer.Name.Key;
    auto offer = Make<OfferInstance>(data, ControllerOfGame<CarouselOffersController>()->GetBalancyOfferSettings(name));
    // Listed before the first wait, so that `End` can find the offer and cancel it while its
    // pictures load.
    offers.push_back(offer);
    CancelToken over = offer->untilOver.Token();
    if (!CanBeSeen(data->Offer)) co_return;
    co_await offer->LoadPictures(over);
    if (over.IsCancelled() || !Game::GameInstanceController) co_return;  // closed in this frame
    activeOffers.Add(offer);
    offer->OpenByItself();
}

void BalancyController::End(const Ref<BalancyOfferData>& data) {
    auto found = std::ranges::find(offers, data, &OfferInstance::data);
    if (found == offers.end()) return;
    // This copy keeps the offer alive once it is erased from `offers`.
    Ref<OfferInstance> offer = *found;
    offers.erase(found);
    // Wakes or stops an `Activate` that still waits, which then sees the token and doesn't add an
    // offer that is over.
    offer->untilOver.Cancel();
    offer->popup.Cancel();
    const std::string& id = data->Offer.unnyId;
    if (Ref<BalancyOffersStatusComponent> status = BalancyOffersStatusComponent::Current())
        if (!data->Offer.CanBeOfferedMultipleTimes) status->OnOfferOffered(id);
    // Precedes the message, so that whoever hears it no longer finds the offer among the active
    // ones.
    activeOffers.Remove(offer);
    App::MessageBroker.Publish(OfferEndedMessage{id});
}

Ref<OfferInstance> BalancyController::OfferInsteadOf(std::string_view productId) const {
    auto found = std::ranges::find_if(activeOffers, [&](const auto& offer) { return offer->Offer().Hides(productId); });
    return found == activeOffers.end() ? nullptr : *found;
}

void BalancyController::ShownOfferOnNextStart(const OfferInstance& offer) const {
    BalancyOffersStatusComponent::Current()->WillShownOnNextStart(offer.Offer().unnyId);
}

// ---- what the service asks

bool BalancyController::IsPurchased(const std::string& storeItemId) const {
    Ref<BalancyOffersStatusComponent> status = BalancyOffersStatusComponent::Current();
    return status && status->IsOfferPurchased(storeItemId);
}

bool BalancyController::MakesSense(const Balancy::Offer& offer) const {
    // An offer that may come only once is refused after `End` has noted it, and then its skin
    // isn't looked up.
    bool isOver = !offer.CanBeOfferedMultipleTimes &&
                  BalancyOffersStatusComponent::Current()->IsOfferAlreadyOffered(offer.unnyId);
    return !isOver && CanBeSeen(offer) && offer.StoreItem.Reward.MakesSense();
}

// What is missing comes with the same payment, and that is the first one still.
bool BalancyController::TryApplyOffer(const Balancy::Offer& offer) {
    Ref<BalancyOffersStatusComponent> status = BalancyOffersStatusComponent::Current();
    if (!status) return false;
    // Must be read before `OnOfferPurchased` below, after which it would be false even for the
    // first purchase.
    bool isFirst = !status->IsOfferPurchased(offer.StoreItem.unnyId);
    offer.StoreItem.Reward.Apply(isFirst);
    // Leaves before the purchase is noted, so `IsPurchased` stays false and the next call again
    // finds `isFirst` true.
    if (!Delivery::IsWhole()) return true;
    status->OnOfferPurchased(offer.StoreItem.unnyId);
    if (const std::optional<Balancy::Product>& product = offer.StoreItem.Price.Product)
        InAppsStatusComponent::Current()->OnPurchased(
            *BalancyManager::InAppSource()->GetInAppPurchase(product->ProductId));
    return true;
}

bool BalancyController::TryRestoreOffer(const Balancy::Offer& offer) {
    const std::string& item = offer.StoreItem.unnyId;
    // The grant is keyed by the store item, so several offers of one item share one restoration.
    return !IsPurchased(item) &&
           GrantOnce("restored " + item, [&] { return TryApplyOffer(offer); }) != GrantResult::Refused;
}
