/*
 * Decides which products of the shop are on sale, what they contain and what a purchase gives.
 * IsActive answers for the present moment. Where the goods can change between paying and delivery,
 * Purpose writes down what was being bought, and InnerTryApplyPurchase settles by that text. Its
 * result tells whether anything was given. The goods themselves are handed out by the game's
 * controllers.
 */
#include "economy/products.h"

#include <sstream>

#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/skins.h"
#include "collection/value_cards.h"
#include "core/util/collections.h"
#include "economy/ads_controller.h"
#include "economy/balancy_controller.h"
#include "economy/delivery.h"
#include "economy/money.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "progression/skinable_battle_pass.h"
#include "progression/tutorial_helper.h"
#include "services/dev_to_dev.h"

bool BattlePassPurchaseConfig::IsActive() const {
    const auto& pass = Game::GameInstanceController->BattlePass();
    return pass && pass->IsActive() && !pass->HasPremium().Value();
}

std::string BattlePassPurchaseConfig::Purpose() const {
    const auto& pass = Game::GameInstanceController->BattlePass();
    // Three words with spaces between: the start of the pass, its type and the points.
    // InnerTryApplyPurchase reads them in this order, so both must change together.
    return fmt::format("{} {} {}", pass->Begun().time_since_epoch().count(), pass->CurrentEventType().Value(),
                       pass->Points().Value());
}

// When its month is over by now, it gives what was reached there, and the new one's premium as well.
bool BattlePassPurchaseConfig::InnerTryApplyPurchase(const std::string& purpose) {
    const auto& pass = Game::GameInstanceController->BattlePass();
    if (!pass) return false;
    std::istringstream words(purpose);
    int64_t month = 0;
    std::string type;
    int points = 0;
    // A purpose that cannot be read counts as not over: nothing is given for an old pass, and only
    // the present one can be unlocked.
    bool isKnown = bool(words >> month >> type >> points);
    // Over means that no pass runs now, or that the running one began at another time.
    bool isOver = isKnown && (!pass->IsActive() || pass->Begun().time_since_epoch().count() != month);
    bool gave =
        isOver && pass->GiveReached(FromName<SkinableBattlePassType>(type).value_or(SkinableBattlePassType{}), points);
    // Without a premium to unlock, the answer rests on whether the old points gave something.
    if (!IsActive()) return gave;
    pass->UnlockPremium();
    return true;
}

// ---- gems and chests

// They run also while the player is too new to see them.
static bool SeesAnEvent() { return TutorialHelper::IsEventsStuffUnlocked() && EventHelper::IsAnyEventActive(); }

static Ref<Utilities::ITimer> TimerOfEvent() {
    Weak<BaseEventController> event = EventHelper::LongestActive();
    return event ? event->Timer() : nullptr;
}

Ref<Utilities::ITimer> GemsPurchaseConfig::Timer() const { return isSpecial ? TimerOfEvent() : nullptr; }
Ref<Utilities::ITimer> ExtraordinaryChestInApp::Timer() const { return TimerOfEvent(); }

bool GemsPurchaseConfig::IsActive() const { return !isSpecial || SeesAnEvent(); }

int GemsPurchaseConfig::TotalGems() const {
    float factor = Game::Cards->GetCard<ValueCard>(CardId::ReliableSeller)->Factor();
    // Halves go to the even number in the default rounding mode: 50 gems at a factor of 1.25 make
    // 62.5 and so 62.
    return int(std::nearbyint(float(gems) * factor));
}

bool GemsPurchaseConfig::InnerTryApplyPurchase(const std::string&) {
    Delivery::Part([this] { Game::GemsController->AddGems(TotalGems(), CurrencyAccrualType::Bought); });
    return true;
}

bool ExtraordinaryChestInApp::IsActive() const { return SeesAnEvent(); }

const Ref<ChestConfig>& ExtraordinaryChestInApp::GetChestConfig() const {
    Weak<BaseEventController> event = EventHelper::LongestActive();
    // Any case but Event2, no event included, falls back to the first chest.
    return event && event->EventCenterType() == CenterType::Event2 ? extraordinaryChestEvent2
                                                                   : extraordinaryChestEvent1;
}

std::string ExtraordinaryChestInApp::Purpose() const { return std::string(NameOf(GetChestConfig()->chestType)); }

bool ExtraordinaryChestInApp::InnerTryApplyPurchase(const std::string& purpose) {
    const Ref<ChestConfig>& second = extraordinaryChestEvent2;
    // Goes by the chest named at buying time, not by the event of now, which may have changed or
    // ended. Any other text opens the first chest.
    bool isSecond = purpose == NameOf(second->chestType);
    Game::Chests->OpenTheChest((isSecond ? second : extraordinaryChestEvent1)->chestType, false);
    return true;
}

// ---- managers

static Balancy::ItemWithAmount ItemFor(IdleManagerType type) {
    auto manager = Make<Balancy::IdleManagerItem>();
    manager->IdleManagerId = type;
    return {manager, 1};
}
static Balancy::ItemWithAmount ItemFor(FinancialManagerType type) {
    auto manager = Make<Balancy::FinancialManagerItem>();
    manager->FinancialManagerId = type;
    return {manager, 1};
}

std::string IdleManagerInApp::DisplayedManagerEffect() const {
    return IdleManagersController::DisplayedManagerEffect(idleManagerType);
}
const Reactive<bool>& IdleManagerInApp::ManagerStatus() const {
    return Game::IdleManagersController->IdleManagerStatus(idleManagerType);
}
Balancy::Reward IdleManagerInApp::Reward() const { return {{ItemFor(idleManagerType)}}; }
bool IdleManagerInApp::InnerTryApplyPurchase(const std::string&) {
    Game::IdleManagersController->PurchaseIdleManager(idleManagerType);
    return true;
}

std::string FinancialManagerInApp::DisplayedManagerEffect() const {
    return MasterOfCoins::DisplayedManagerEffect(financialManagerType);
}
const Reactive<bool>& FinancialManagerInApp::ManagerStatus() const {
    return Game::MasterOfCoins->FinancialManagerStatus(financialManagerType);
}
Balancy::Reward FinancialManagerInApp::Reward() const { return {{ItemFor(financialManagerType)}}; }
bool FinancialManagerInApp::InnerTryApplyPurchase(const std::string&) {
    Game::MasterOfCoins->PurchaseFinancialManager(financialManagerType);
    return true;
}

// Withdrawn while live offers have a replacement under the product's name; without a live
// controller nothing is hidden.
static bool IsHidden(const InAppPurchaseConfig& product) {
    const Ref<BalancyController>& live = BalancyController::Current();
    return live && live->OfferInsteadOf(product.Name());
}

bool ManagersComboPurchaseConfig::IsActive() const {
    // One missing manager keeps the set on sale, even if the others are owned. Empty lists have
    // nobody missing, so the set is not active then.
    auto works = [](auto& controller) { return [&](auto type) { return controller->HasManager(type); }; };
    bool isAnyoneMissing = !std::ranges::all_of(idles, works(Game::IdleManagersController)) ||
                           !std::ranges::all_of(financials, works(Game::MasterOfCoins));
    return isAnyoneMissing && !IsHidden(*this);
}

// Only describes the contents. InnerTryApplyPurchase hands them out from the same lists but in
// code of its own, so a change to one needs the other. The gems are the plain number, without the
// card factor of TotalGems.
Balancy::Reward ManagersComboPurchaseConfig::Reward() const {
    Balancy::Reward reward{{{Make<Balancy::GemsItem>(), gems}}};
    for (IdleManagerType type : idles) reward.Items.push_back(ItemFor(type));
    for (FinancialManagerType type : financials) reward.Items.push_back(ItemFor(type));
    if (HasNoAds()) reward.Items.push_back({Make<Balancy::NonConsumableItem>(), 1});
    return reward;
}

bool ManagersComboPurchaseConfig::InnerTryApplyPurchase(const std::string&) {
    // Each manager, the removal of ads and the gems go through a delivery part of their own,
    // rather than one for the whole set.
    for (FinancialManagerType type : financials)
        Delivery::Part([type] { Game::MasterOfCoins->PurchaseFinancialManager(type); });
    for (IdleManagerType type : idles)
        Delivery::Part([type] { Game::IdleManagersController->PurchaseIdleManager(type); });
    if (HasNoAds()) Delivery::Part([] { Game::AdsController->PurchaseNoAds(); });
    Delivery::Part([this] { Game::GemsController->AddGems(gems, CurrencyAccrualType::Bought); });
    return true;
}

bool NoAdsPurchaseConfig::IsActive() const { return IsForSale() && !IsHidden(*this); }
// Looks only at ownership; IsActive also asks whether a live offer has replaced the product.
bool NoAdsPurchaseConfig::IsForSale() const { return !Game::AdsController->HasNoAds(); }

Balancy::Reward NoAdsPurchaseConfig::Reward() const { return {{{Make<Balancy::NonConsumableItem>(), 1}}}; }

bool NoAdsPurchaseConfig::InnerTryApplyPurchase(const std::string&) {
    Game::AdsController->PurchaseNoAds();
    return true;
}

// ---- looks

static Ref<SkinOfferModel> LookOnOffer() {
    Ref<SkinsMechanicController> looks = ControllerOfGame<SkinsMechanicController>();
    return looks ? looks->SkinOfferModel() : nullptr;
}

bool SkinInApp::IsActive() const {
    Ref<SkinOfferModel> offer = LookOnOffer();
    return offer && offer->Mode() == offerMode && offer->SkinRarity() == skinRarity && offer->IsPurchasingAvailable();
}

// Needs a look on offer, as Purpose does; there is one whenever IsActive is true.
Ref<Utilities::ITimer> SkinInApp::Timer() const { return LookOnOffer()->Timer(); }

std::string SkinInApp::Purpose() const { return std::string(NameOf(LookOnOffer()->SkinId())); }

// Who has won that look meanwhile gets another of its rarity, or else the gems of an empty suitcase.
bool SkinInApp::InnerTryApplyPurchase(const std::string& purpose) {
    SkinsMechanicController& looks = *ControllerOfGame<SkinsMechanicController>();
    // A purpose that names no look falls back to the one on offer now.
    StaffSkin bought = FromName<StaffSkin>(purpose).value_or(looks.SkinOfferModel()->SkinId());
    Ref<StaffSkinInstance> look = looks.GetSkin(bought);
    if (!look) return false;
    std::vector<StaffSkin> others;
    for (const Ref<StaffSkinInstance>& other : looks.GetStaffSkinGroup(look->Rarity()))
        if (other->IsLocked()) others.push_back(other->SkinId());
    // RandomElement never gets an empty list: it is asked only when the bought look is already
    // won, and this branch has taken the case where no locked one of its rarity remains.
    if (!look->IsLocked() && others.empty())
        Game::GemsController->AddGems(looks.SkinChestModel()->AlternativeRewardGems(), CurrencyAccrualType::Bought);
    else looks.SkinOfferModel()->PurchaseSkin(look->IsLocked() ? bought : RandomElement(others));
    return true;
}
