/*
 * Fills the store's panels for gems, managers, time skips and chests, and some pages of the
 * carousel. A panel reads its goods from a config or an offer, gives the price or the product's
 * name to a button, and subscribes to what can change its look. Subscriptions go into untilPurge,
 * while nested buttons and panels are hidden by hand in OnHide. Several panels switch off their
 * own object when their goods can't be had, and StoreChestsPanel reads that state to decide on its
 * event row.
 */
#include "store_screens/purchase_panels.h"

#include <algorithm>

#include "app/app.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/library/services_registry.h"
#include "core/localization/common_localization_keys.h"
#include "economy/ads_controller.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "progression/tutorial_helper.h"
#include "screens/resource_buttons.h"
#include "store_screens/chest_picture.h"
#include "store_screens/chest_popup.h"
#include "store_screens/offer_info_screen.h"
#include "store_screens/purchase_button.h"
#include "ui/audio.h"
#include "ui/skin_switcher.h"
#include "ui/timer_text.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

void GemsPurchasePanel::OnShow(const UiContext&, TransitionMode) {
    purchaseButton->Show(config->Name());
    // The total is asked for again when this card changes, and StartWith fills the text at the
    // start.
    untilPurge += Game::Cards->GetCard(CardId::ReliableSeller)->OnChanged().StartWith({}).Subscribe([this] {
        gemsText->text = std::to_string(config->TotalGems());
    });
}

void GemsPurchasePanel::OnHide(TransitionMode) { purchaseButton->Hide(); }

// ---- managers

void ManagerPurchasePanel::OnShow(const UiContext& context, TransitionMode) {
    context.Get(config);
    title->text = config->Title();
    effectText->text = config->DisplayedManagerEffect();
    if (infoButton)
        untilPurge += infoButton->OnClick().Subscribe([this] {
            UiCommand::FromType(::UiElementType::ManagerScreen, config)->Force()->IgnorePreparing()->EnqueueCommand();
        });
    // The status swaps the button for the final state and back. The button is given its product
    // only while the manager is missing.
    untilPurge += config->ManagerStatus().Subscribe([this](bool isHere) {
        purchaseButton->Owner().SetActive(!isHere);
        finalState->SetActive(isHere);
        if (!isHere) purchaseButton->Show(config->Name());
    });
}

void ManagerPurchasePanel::OnHide(TransitionMode) { purchaseButton->Hide(); }

void ManagerScreen::OnShow(const UiContext& context, TransitionMode mode) {
    // Goes first, because it takes from the context the config that all lines below read.
    ManagerPurchasePanel::OnShow(context, mode);
    picture.LoadImmediate(config->picture);
    descriptionText->text = config->description.Localize();
    managerTypeText->text = config->type.Localize();
    noteText->text = config->IsForSale() ? config->note.Localize() : "";
}

void ManagerScreen::OnHide(TransitionMode mode) {
    // The picture is this class's own, so the base doesn't let go of it.
    picture.Purge();
    ManagerPurchasePanel::OnHide(mode);
}

void ManagersComboPanel::OnShow(const UiContext& context, TransitionMode) {
    context.Get(config);
    Owner().SetActive(config->IsActive());
    // Leaves before anything is subscribed: a combo that is off at this point can come back only
    // with the next Show.
    if (!config->IsActive()) return;
    title->text = config->Title();
    picture.LoadImmediate(config->icon);
    purchaseButton->Show(config->Name());
    noAds->SetActive(config->HasNoAds());
    for (const Weak<UIElement>& description : shortDescriptions) description->Show(config);
    untilPurge += infoButton->OnClick().Subscribe([this] { OfferInfoScreen::Open(config); });
    // Runs now and after each purchase of a manager, since that can end the combo or make a part
    // of its reward owned. In the latter case the fake profit falls to 0.
    auto compare = [this] {
        Owner().SetActive(config->IsActive());
        fakeProfit->Show(config->Reward().HasOwned() ? 0 : config->fakeProfit);
    };
    compare();
    untilPurge += App::MessageBroker.Receive<ManagerPurchasedMessage>().Subscribe(compare);
}

void ManagersComboPanel::OnHide(TransitionMode) {
    purchaseButton->Hide();
    for (const Weak<UIElement>& description : shortDescriptions) description->Hide();
}

void ManagerComboDescription::OnShow(const Ref<ManagersComboPurchaseConfig>& product) {
    const auto& [idles, financials] = std::tie(product->idles, product->financials);
    Owner().SetActive(isIdle ? !idles.empty() : !financials.empty());
    // One class serves both halves of a combo, chosen by isIdle. A half without managers ends
    // here, so back() below has at least one to read.
    if (!Owner().Active()) return;
    const Ref<OfferDescriptionSettings>& looks = Utilities::ServicesRegistry::Get<OfferDescriptionSettings>();
    // The last manager in the list lends the icon, and the settings need an entry for it.
    icon.LoadImmediate((isIdle ? looks->idles.at(idles.back()) : looks->financials.at(financials.back())).icon);
    auto tell = [this, product] { effect->text = Effect(*product); };
    tell();
    untilPurge += App::MessageBroker.Receive<ManagerPurchasedMessage>().Subscribe(tell);
}

std::string ManagerComboDescription::Effect(const ManagersComboPurchaseConfig& product) const {
    auto isHere = [](const auto& managers) { return [&](auto type) { return managers.HasManager(type); }; };
    // The half counts as owned only when all its managers are here; with one of two missing, the
    // effect of the whole list is told. An empty list counts as owned too, so front() at the end
    // isn't reached with one.
    bool areHere = isIdle ? std::ranges::all_of(product.idles, isHere(*Game::IdleManagersController))
                          : std::ranges::all_of(product.financials, isHere(*Game::MasterOfCoins));
    if (areHere) return LocalizableText("{store.owned}").Localize();
    if (isIdle) return IdleManagersController::DisplayedManagerEffect(product.idles);
    // Several financial managers are told by their common cap, a single one by its own effect.
    if (product.financials.size() > 1) return MasterOfCoins::DisplayedCapEffect();
    return MasterOfCoins::DisplayedManagerEffect(product.financials.front());
}

void GemsShortDescription::OnShow(const Ref<ManagersComboPurchaseConfig>& product) {
    gemsText->text = std::to_string(product->gems);
}

void FinancialManagersTitle::OnShow(const UiContext&, TransitionMode) {
    // The factor is only the signal; the text is asked of the controller.
    untilPurge += Game::MasterOfCoins->GlobalFactor().Subscribe(
        [this] { effect->text = Game::MasterOfCoins->DisplayedTotalEffect(); });
}

void IdleManagersTitle::OnShow(const UiContext&, TransitionMode) {
    untilPurge += Game::IdleManagersController->OfflineHoursLimit().Subscribe(
        [this](int hours) { effect->text = fmt::format("{}{}", hours, CommonLocalizationKeys::HoursShort()); });
}

void NoAdsPurchasePanel::OnShow(const UiContext&, TransitionMode) {
    purchaseButton->Show(config->Name());
    if (infoButton) untilPurge += infoButton->OnClick().Subscribe([this] { OfferInfoScreen::Open(config); });
    // The status only says when to look. Whether the panel goes is up to the config, which may
    // still be active after a change.
    untilPurge += Game::AdsController->NoAdsStatus().Subscribe([this] {
        if (!config->IsActive()) Hide();
    });
}

void NoAdsPurchasePanel::OnHide(TransitionMode) { purchaseButton->Hide(); }

// ---- for gems

void TimeSkipPanel::OnShow(const UiContext&, TransitionMode) {
    title->text = config->Title();
    // A function and not a text, so the question is made from the config when it is asked for.
    gemsButton->question = [this] { return GemsQuestion::For(config->Thing()); };
    gemsButton->Show(config->cost);
    untilPurge += gemsButton->OnClick().Subscribe([this] {
        // The effect and the sound belong to a grant that went through. Refresh follows either
        // way, so the value and the block fit what is possible now.
        if (config->TryGrant()) {
            gain.Show();
            Audio::Instance()->PlaySound(SoundType::Income);
        }
        Refresh();
    });
    untilPurge += config->OnViewUpdate().Subscribe([this] { Refresh(); });
    Refresh();
}

void TimeSkipPanel::OnHide(TransitionMode) { gemsButton->Hide(); }

// Called at the start, after a tap and at each update of the config, since the value and the right
// to buy can change without a purchase here.
void TimeSkipPanel::Refresh() {
    rewardValue->text = config->DisplayValue();
    gemsButton->SetBlocked(!config->CanGrant());
}

static bool AreTimeSkipsHere() { return CenterExtensions::IsRegular(Game::CurrentCenter->CenterType()); }

void TimeSkipPanels::OnShow(const UiContext&, TransitionMode) {
    // Asked at each Show and not followed in between. In a centre that isn't regular the panels
    // inside are not shown at all.
    Owner().SetActive(AreTimeSkipsHere());
    if (AreTimeSkipsHere())
        for (const Weak<TimeSkipPanel>& panel : panels) panel->Show();
}

void TimeSkipPanels::OnHide(TransitionMode) {
    for (const Weak<TimeSkipPanel>& panel : panels) panel->Hide();
}

void ChestPurchasePanel::OnShow(const UiContext&, TransitionMode) {
    picture->Show(chestConfig->chestType);
    titleText->text = chestConfig->title.Localize();
    if (cardsText) ShowCardsIn(*chestConfig, *cardsText, "{chest.cards}");
    // The question takes its name from the title set above, and its picture is the closed chest.
    gemsButton->question = [this] { return GemsQuestion::For(titleText->text, chestConfig->closed); };
    gemsButton->Show(chestConfig->gemsCost);
    untilPurge += gemsButton->OnClick().Subscribe([this] { BuyChest({chestConfig->chestType, ItemSourceID::Store}); });
}

void ChestPurchasePanel::OnHide(TransitionMode) { gemsButton->Hide(); }

void Event_1ChestPurchasePanel::OnShow(const UiContext& context, TransitionMode mode) {
    Weak<BaseEventController> event = EventHelper::GetEventController(chestConfig->chestType);
    // The event is tested first, as there may be none for this chest. If any of the three
    // conditions fails, the object goes off and neither the price nor the timer is shown.
    bool isOnSale = event && event->IsActive() && TutorialHelper::IsEventsStuffUnlocked();
    Owner().SetActive(isOnSale);
    if (!isOnSale) return;
    ChestPurchasePanel::OnShow(context, mode);
    timerText->Show(event->Timer());
}

void Event_1ChestPurchasePanel::OnHide(TransitionMode mode) {
    timerText->Hide();
    ChestPurchasePanel::OnHide(mode);
}

void StoreChestsPanel::OnShow(const UiContext&, TransitionMode) {
    Owner().SetActive(TutorialHelper::IsCollectorUnlocked());
    // Nothing is subscribed while the collector is locked, so the chests appear with the first
    // Show after it is unlocked.
    if (!TutorialHelper::IsCollectorUnlocked()) return;
    for (const Weak<UIElement>& panel : panels) panel->Show();
    ShowEventChests();
    // The present status is skipped, because the call above has already dealt with it.
    for (const Weak<BaseEventController>& event : EventHelper::Events())
        untilPurge += event->Status().Skip(1).Subscribe([this] { ShowEventChests(); });
}

void StoreChestsPanel::ShowEventChests() {
    // Show comes before the question below, since an event chest switches its object on or off
    // there. The row stays if at least one is on: with one event running out of two, it is still
    // there.
    for (const Weak<UIElement>& chest : eventChests) chest->Show();
    eventRow->SetActive(std::ranges::any_of(eventChests, [](const auto& chest) { return chest->Owner().Active(); }));
}

void StoreChestsPanel::OnHide(TransitionMode) {
    for (const Weak<UIElement>& panel : panels) panel->Hide();
    for (const Weak<UIElement>& chest : eventChests) chest->Hide();
}

// ---- tabs

void StoreLockedTab::OnShow(const UiContext&, TransitionMode) {
    // The subclass says what unlocks the tab. It is asked only here, so a tab on view changes with
    // its next Show.
    button->SetInteractable(IsUnlocked());
    unlockedState->SetActive(IsUnlocked());
    lockedState->SetActive(!IsUnlocked());
}
bool StoreChestsTab::IsUnlocked() const { return TutorialHelper::IsCollectorUnlocked(); }
bool StoreTimeSkipTab::IsUnlocked() const { return AreTimeSkipsHere(); }

// ---- pages of the carousel, while an event runs

void ExtraordinaryChestPurchasePanel::OnShow(const Ref<ICarouselOfferInstance>& offer) {
    CarouselOfferPanel::OnShow(offer);
    // This page needs an ExtraordinaryChestInApp as its offer: both the chest and the product's
    // name come from it.
    auto product = As<ExtraordinaryChestInApp>(offer);
    const ChestConfig& chest = *product->GetChestConfig();
    // The second event's chest has skin 1, and any other type falls to skin 0.
    skinSwitcher->ActivateSkin(chest.chestType == ChestType::ExtraordinaryEvent2 ? 1 : 0);
    titleText->text = chest.title.Localize();
    cardsAmountText->text = fmt::format("+{}", chest.Amount(Rarity::Epic));
    purchaseButton->Show(product->Name());
    // The type is copied into the handler, because the local reference to the chest ends with this
    // method.
    untilPurge += infoButton->OnClick().Subscribe([this, type = chest.chestType] {
        UiCommand::FromInfo(chestPopupInfo, ChestPopupParam{type, ItemSourceID::Store})->Force()->EnqueueCommand();
    });
}

void ExtraordinaryChestPurchasePanel::OnHide(TransitionMode mode) {
    CarouselOfferPanel::OnHide(mode);
    purchaseButton->Hide();
}

void GemsSpecialOfferPanel::OnShow(const Ref<ICarouselOfferInstance>& offer) {
    CarouselOfferPanel::OnShow(offer);
    // The offer goes only to the base. What the panels sell comes from their own configs, so they
    // are shown without a context.
    for (const Weak<GemsPurchasePanel>& panel : gemPanels) panel->Show();
}

void GemsSpecialOfferPanel::OnHide(TransitionMode mode) {
    CarouselOfferPanel::OnHide(mode);
    for (const Weak<GemsPurchasePanel>& panel : gemPanels) panel->Hide();
}
