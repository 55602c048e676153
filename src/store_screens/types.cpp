/*
 * Hands the types of the store's screens to the type registry through a single function, which
 * takes nothing, returns nothing and keeps no state here. The types travel as template arguments,
 * so each one has to be declared by an include above before it can be named. Some are passed one
 * at a time to Register, and the longer groups go as lists to RegisterAll. The sequence runs from
 * cards through skins, chests, purchases and offers to the battle pass and the chains of offers.
 */
#include "store_screens/types.h"

#include "core/register_type.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "screens/ads_button.h"
#include "screens/item_panels.h"
#include "screens/resource_buttons.h"
#include "store_screens/battle_pass_config.h"
#include "store_screens/battle_pass_offer.h"
#include "store_screens/battle_pass_panel.h"
#include "store_screens/battle_pass_progress_panel.h"
#include "store_screens/battle_pass_screen.h"
#include "store_screens/card_panel.h"
#include "store_screens/chain_popup.h"
#include "store_screens/chest_opening_screen.h"
#include "store_screens/chest_picture.h"
#include "store_screens/chest_popup.h"
#include "store_screens/collector_longread.h"
#include "store_screens/live_offer_panels.h"
#include "store_screens/offer_carousels.h"
#include "store_screens/offer_info_screen.h"
#include "store_screens/offer_purchase_buttons.h"
#include "store_screens/periodic_quests_screen.h"
#include "store_screens/purchase_button.h"
#include "store_screens/purchase_panels.h"
#include "store_screens/selling_screens.h"
#include "store_screens/skin_offer.h"
#include "store_screens/skin_panel.h"
#include "store_screens/skins_ui_config.h"
#include "store_screens/store_longread.h"
#include "store_screens/store_skins.h"
#include "ui/layout_elements.h"
#include "ui/pager.h"
#include "ui/pager_navigation.h"
#include "ui/progress_bars.h"
#include "ui/radio_buttons.h"
#include "ui/skin_switcher.h"
#include "ui/tab_scroll.h"
#include "ui/tap_guard.h"
#include "ui/timer_text.h"

void RegisterStoreScreenTypes() {
    // Cards come first, one call for each type, so that a type can be added or taken out without
    // touching its neighbours.
    Register<CollectorUiConfig>();
    Register<CardPanel>();
    Register<CardRarityPanel>();
    Register<CardDescriptionPanel>();
    Register<CardEffectPanel>();
    Register<RarityPanel>();
    Register<CollectorLongread>();

    Register<SkinsUiConfig>();
    Register<SkinPanel>();
    Register<SkinDescriptionPanel>();
    Register<SkinModePanel>();
    Register<SkinRarityPanel>();
    Register<SkinRestrictionPanel>();
    Register<SkinGroupPanel>();
    Register<SkinsLongread>();
    // This and the next four are the panels of store_skins.h, and they nest: StoreSkinsPanel
    // points at a SkinsShowcasePanel and a SkinsChestPanel, the showcase at two
    // SkinShowcasePanels, left and right, and each of those at a SkinStorePanel.
    Register<StoreSkinsPanel>();
    Register<SkinsShowcasePanel>();
    Register<SkinShowcasePanel>();
    Register<SkinStorePanel>();
    Register<SkinsChestPanel>();

    Register<ChestOpeningScreen>();
    Register<ChestOpeningPanel>();
    // A skin type that stands with the chest opening, not with the skins above.
    Register<SkinOpeningPanel>();
    Register<ChestAnimationPanel>();
    Register<CardReceivePanel>();
    Register<ChestPicture>();
    Register<ChestPopup>();

    Register<PurchaseButton>();
    // From here on most groups go as one list; a new type joins by being added between the angle
    // brackets, and its header to the includes.
    RegisterAll<StoreLongread, StoreBlock, StoreElementBehavior, ShowStoreButton, ShowStoreStep>();
    RegisterAll<GemsPurchasePanel, ManagerPurchasePanel, ManagersComboPanel, ManagerComboDescription,
                GemsShortDescription, FinancialManagersTitle, IdleManagersTitle, NoAdsPurchasePanel, TimeSkipPanel,
                TimeSkipPanels, ChestPurchasePanel, Event_1ChestPurchasePanel, StoreChestsPanel, StoreChestsTab,
                StoreTimeSkipTab>();
    RegisterAll<VaultScreen, VaultButtonEffectHandler, ManagerScreen, InterstitialPromoScreen, NoAdsBundleInvoker,
                PurchaseStatusPopup, PurchaseResultPanel>();

    // Offers are grouped by the part they play, not by what they sell. SkinOfferItem is in this
    // list, SkinOfferPanel in the next and SkinOfferInvoker further down, so a new kind of offer
    // may need an entry in several lists.
    RegisterAll<CarouselOfferItem, BalancyOfferItem, ComboOfferItem, SkinOfferItem, CarouselOfferPanel,
                FakeValuePanel>();
    RegisterAll<BalancyOfferPanel, SkinOfferPanel, ExtraordinaryChestPurchasePanel, GemsSpecialOfferPanel>();
    RegisterAll<CarouselOfferLayout, CarouselOfferPanelLayout, CarouselOfferInvoker, OfferCarouselPopup,
                OfferCarouselBigPopup, GenericOfferPopup, OfferInfoScreen>();
    RegisterAll<GenericOfferPanelsLayout, StoreOffers, GenericStoreOfferPanel>();
    RegisterAll<OffersCarousel, OfferInvokersLayout, OfferInvoker, SkinOfferInvoker>();
    RegisterAll<OfferPurchaseButtons, OfferDescriptionSettings, OfferDescriptionLayout, CustomOfferDescriptionLayout,
                NoAdsOfferDescriptionLayout, InfoOfferDescriptionLayout>();
    RegisterAll<AllManagersOfferItemDescription, ManagerOfferItemDescription, CardOfferItemDescription,
                ChestOfferItemDescription, GemsOfferItemDescription, EmptyOfferItemDescription>();

    RegisterAll<BattlePassUIConfig, BattlePassComponentLoader, BattlePassOfferScreen, BattlePassProgressPanel>();
    // BattlePassPanel and its reward panels share this list with the periodic quests; the other
    // battle pass types are in the lists before and after it.
    RegisterAll<PeriodicQuestsScreen, PeriodicQuestsPanel, PeriodicQuestPanel, PeriodicQuestPanelLayout,
                BattlePassPanel, BattlePassRewardPanel, BattlePassRewardPanelLayout>();
    RegisterAll<BattlePassScreen, BattlePassPointsElement, BattlePassTrackPanel, BattlePassTrackItem,
                BattlePassTrackNumber, BattlePassTrackRewardPanel, BattlePassTrackRewardVipPanel,
                BattlePassTrackRewardPanelLayout>();
    // Three more skin types, apart from the skin group near the top.
    RegisterAll<SkinSpriteComponent, SkinSizeComponent, SkinTextComponent>();
    RegisterAll<RewardPanel, RewardLayout, ChainOfOffersBlockView, ChainOfOffersBlocksSpawner, ChainOfOffersArrow,
                ChainOfOffersPopup, ChainOfOffersViewPanel>();
}
