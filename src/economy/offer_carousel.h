#pragma once
#include "app/cycle/controller_of_game.h"
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "economy/in_apps.h"
#include "engine/flow/cancel.h"

struct CarouselSettings {
    EPlacement Type{};
    int Cooldown = 120;  // seconds until the next tile
    FIELDS(Type, Cooldown);
};

// Where a live offer is shown, by the key of its name.
struct BalancyOfferSettings {
    std::string OfferId;
    EPlacement Placement = EPlacement::Carousel2;
    EOfferPopupSkin PopupItem = EOfferPopupSkin::DefaultBalancy;
    EOfferViewSkin ViewItem = EOfferViewSkin::DefaultBalancy;
    int Priority = 0;
    FIELDS(OfferId, Placement, PopupItem, ViewItem, Priority);
};

class CarouselOffersSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(CarouselOffersSettings);
    FIELDS(carouselSettings, balancyOfferSettings, defaultBalancyOfferSettings);
    std::vector<CarouselSettings> carouselSettings;
    std::vector<BalancyOfferSettings> balancyOfferSettings;
    BalancyOfferSettings defaultBalancyOfferSettings;
};

// Which template shows an offer. They stay in memory with whoever shows offers.
struct OfferPopupSkin {
    EOfferPopupSkin Key{};
    Ref<Template> Source;  // a page
    FIELDS(Key, Source);
};
struct OfferViewSkin {
    EOfferViewSkin Key{};
    Ref<Template> Source;  // a `CarouselOfferItem`
    FIELDS(Key, Source);
};
class OfferSkinConfig : public Asset {
public:
    std::vector<OfferPopupSkin> offerPopupSkins;
    std::vector<OfferViewSkin> offerViewSkins;
    FIELDS(offerPopupSkins, offerViewSkins);
    Ref<Template> GetPopupSkin(EOfferPopupSkin skin) const;  // none, and a logged error, for one without a template
    Ref<Template> GetViewSkin(EOfferViewSkin skin) const;
    bool Has(EOfferPopupSkin popup, EOfferViewSkin view) const;
};

// All that is on offer now: live offers, then products of the store that have a place in a carousel.
//   for (auto& offer : ControllerOfGame<CarouselOffersController>()->GetOffersForPlacement(EPlacement::Carousel2)) ...
class CarouselOffersController : public EntityController {
public:
    TYPE_ALIAS(CarouselOffersController);
    void SetEntity(const Ref<::Entity>& to) override;
    Task<> Initialize() override;
    void Disable() override;

    using Offers = std::vector<Ref<ICarouselOfferInstance>>;
    Offers GetOffersForPlacement(EPlacement placement) const;  // in all of these; what ends first comes first
    Observable<>& CarouselChanged() { return carouselChanged; }
    CarouselSettings GetCarouselSettings(EPlacement placement) const;
    const BalancyOfferSettings& GetBalancyOfferSettings(std::string_view offerId) const;

private:
    Task<> FollowOnceInGame(CancelToken cancel);
    void UpdateOffers();

    Ref<CarouselOffersSettings> settings;
    Offers offers;
    Subject<> carouselChanged;
    Subscriptions changes;
    CancelSource untilInGame;
};
