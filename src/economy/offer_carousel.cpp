/*
 * Gathers the live offers and the active store products into one list and hands out the part that
 * fits a placement. Following starts only when the session has reached the welcome or the game
 * itself; from then on each signal of a change rebuilds the list and announces it. The skin
 * lookups at the top are separate and find the template for a popup or a tile.
 */
#include "economy/offer_carousel.h"

#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_status_builder.h"
#include "app/game_messages.h"
#include "collection/skins.h"
#include "core/library/services_registry.h"
#include "economy/ads_controller.h"
#include "economy/balancy_controller.h"
#include "engine/base/log.h"
#include "events/event_helper.h"
#include "progression/tutorial_helper.h"

template <class Skins, class Key>
static Ref<Template> SkinOf(const Skins& skins, Key key) {
    for (const auto& skin : skins)
        if (skin.Key == key) return skin.Source;
    Log::Error("No offer skin found for {}", key);
    return nullptr;
}

// Lets a caller ask beforehand without an error in the log; both keys need an entry with a
// template set.
bool OfferSkinConfig::Has(EOfferPopupSkin popup, EOfferViewSkin view) const {
    auto isThere = [](const auto& skins, auto key) {
        return std::ranges::any_of(skins, [key](const auto& one) { return one.Key == key && one.Source; });
    };
    return isThere(offerPopupSkins, popup) && isThere(offerViewSkins, view);
}
Ref<Template> OfferSkinConfig::GetPopupSkin(EOfferPopupSkin skin) const { return SkinOf(offerPopupSkins, skin); }
Ref<Template> OfferSkinConfig::GetViewSkin(EOfferViewSkin skin) const { return SkinOf(offerViewSkins, skin); }

// ---- the list

void CarouselOffersController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<CarouselOffersSettings>();
    // With defaults in place the getters below can read the settings without a check.
    if (!settings) settings = Make<CarouselOffersSettings>();
}

Task<> CarouselOffersController::Initialize() {
    // Not awaited, so Initialize completes at once while the wait goes on by itself.
    FollowOnceInGame(untilInGame.Token()).Forget();
    co_return;
}

void CarouselOffersController::Disable() {
    // Both steps are needed: the session may still be waited for, or the subscriptions, which hold
    // this controller's pointer, may already exist.
    untilInGame.Cancel();
    changes.Clear();
}

Task<> CarouselOffersController::FollowOnceInGame(CancelToken cancel) {
    co_await GameStatusBuilder::Custom(SessionState::WelcomeBack | SessionState::InGame)
        .IgnoreUiManager()
        .BuildAsTask(cancel);
    auto update = [this] { UpdateOffers(); };
    if (const Ref<BalancyController>& live = BalancyController::Current()) {
        changes += live->ActiveOffers().OnAdd().Subscribe(update);
        changes += live->ActiveOffers().OnRemove().Subscribe(update);
    }
    changes += ControllerOfGame<SkinsMechanicController>()->SkinOfferModel()->Changed().Subscribe(update);
    changes += EventHelper::OnAnyEventStatusChanged().Subscribe(update);
    changes += TutorialHelper::OnEventsStuffUnlocked().Subscribe(update);
    changes += App::MessageBroker.Receive<ManagerPurchasedMessage>().Subscribe(update);
    changes += Game::AdsController->NoAdsStatus().Subscribe(update);  // the first one at once
}

void CarouselOffersController::UpdateOffers() {
    // Built anew each time, so any signal may call this in any order. Listeners are told only
    // after the list is complete.
    offers.clear();
    const Ref<BalancyController>& live = BalancyController::Current();
    Ref<OfferInstance> first;  // of those that open by themselves at the next start
    if (live)
        for (const Ref<OfferInstance>& offer : live->ActiveOffers()) {
            offers.push_back(offer);
            // The comparison is strict, so among equals the earlier one stays: priorities 5, 9, 9
            // choose the second offer.
            if (Any(offer->Placement() & EPlacement::Carousel3) && (!first || offer->Priority() > first->Priority()))
                first = offer;
        }
    if (const Ref<InAppStore>& store = Utilities::ServicesRegistry::Get<InAppStore>())
        for (const Ref<InAppPurchaseConfig>& product : store->LocalInApps()->Products())
            if (Any(product->placement) && product->IsActive()) offers.push_back(product);
    if (first) live->ShownOfferOnNextStart(*first);
    carouselChanged.Publish();
}

CarouselOffersController::Offers CarouselOffersController::GetOffersForPlacement(EPlacement placement) const {
    Offers found;
    // An offer must have all the flags asked for: one placed only in Carousel2 is left out when
    // Carousel2 and Carousel3 are asked for together.
    for (const Ref<ICarouselOfferInstance>& offer : offers)
        if ((offer->Placement() & placement) == placement) found.push_back(offer);
    // Offers without a timer count as ending at the latest possible time and go last. The sort is
    // stable, so ties keep the order of the list, live offers before store products.
    std::ranges::stable_sort(found, {}, [](const Ref<ICarouselOfferInstance>& offer) {
        Ref<Utilities::ITimer> timer = offer->Timer();
        return timer ? timer->FinishTime() : DateTime::max();
    });
    return found;
}

CarouselSettings CarouselOffersController::GetCarouselSettings(EPlacement placement) const {
    // The first entry without a flag outside the request wins. Asking for Carousel2 and Carousel3
    // accepts an entry for Carousel2 alone, but asking for Carousel2 does not accept an entry for
    // both. If none fits, the request gets the default cooldown of 120 seconds.
    for (const CarouselSettings& one : settings->carouselSettings)
        if (!Any(one.Type & ~placement)) return one;
    return {placement};
}

// The reference points into the settings component and lasts no longer than its lists stay
// unchanged. An id without an entry gets the shared default.
const BalancyOfferSettings& CarouselOffersController::GetBalancyOfferSettings(std::string_view offerId) const {
    for (const BalancyOfferSettings& one : settings->balancyOfferSettings)
        if (one.OfferId == offerId) return one;
    return settings->defaultBalancyOfferSettings;
}
