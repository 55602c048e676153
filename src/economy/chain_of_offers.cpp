/*
 * Runs chains of boxes from their first trigger to their end, and keeps how far each has come in a
 * saved status found by the hash of its name. Entering a center unloads the chains loaded before
 * and loads its own; their instances then resume or wait for a trigger, and the one that starts
 * takes the active place of its scope. Free and currency boxes come in through TryBuy, while paid
 * orders travel as text and return through BoxOrder::Deliver. Both ways meet in OpenCurrentBox,
 * which moves the index, gives the rewards and finishes the chain after its last box.
 */
#include "economy/chain_of_offers.h"

#include <sstream>

#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/saves/versions.h"
#include "app/time/time_system.h"
#include "core/library/services_registry.h"
#include "economy/delivery.h"
#include "engine/base/name_hash.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "services/game_event.h"
#include "world/center_controller.h"

using Utilities::ServicesRegistry;

// ---- how long

double DateCompletion::GetDurationInSeconds() const {
    DateTime now = App::Time();
    int year = PartsOf(now).year;
    // A day already begun this year counts for the next: for 1 March, asked on 1 March at 10:00,
    // the end is 1 March a year later. Asked exactly at that midnight the result is 0, which
    // TryStart refuses.
    DateTime end = Date(year, month, day);
    return TotalSeconds((end < now ? Date(year + 1, month, day) : end) - now);
}

double DayOfWeekCompletion::GetDurationInSeconds() const {
    DateParts now = PartsOf(App::Time());
    // Adding 7 keeps the remainder from going negative. From day 5 at 22:00 to day 1 it is (1 - 5
    // + 7) % 7 = 3 days, so 3 * 24 - 22 = 50 hours. A remainder of 0 means today and is taken as
    // 7.
    int days = (int(day) - int(now.dayOfWeek) + 7) % 7;
    return ((days ? days : 7) * 24 - now.hour) * 3600;
}

double EventCompletion::GetDurationInSeconds() const {
    Weak<BaseEventController> event = EventHelper::GetEventController(EventCenterType);
    // An event that is gone gives 0, so a chain bound to it doesn't start.
    return event ? TotalSeconds(event->TimeLeft()) : 0;
}

void ChainOfOffersConfig::OnLoaded() {
    if (!skin) skin = Content::Get<ChainOfOfferSkin>("BoxesSkin");
}

int ChainOfOffersConfig::NumberOfAdditionalRewards() const {
    return int(std::ranges::count(rewards, true, &ChainOfOffersRewardConfig::additionalReward));
}

bool ChainOfOffersConfig::EarnsAdditionalReward(int box) const {
    // Searches from the back, so with boxes 1 and 3 marked only box 3 earns the reward. The box is
    // compared by address, which tells apart boxes with equal contents; with none marked, rend
    // must be ruled out before it is dereferenced.
    auto last = std::ranges::find(rewards.rbegin(), rewards.rend(), true, &ChainOfOffersRewardConfig::additionalReward);
    return enableAdditionalReward && last != rewards.rend() && &*last == &rewards.at(box);
}

// ---- what is saved

void ChainOfOffersStatus::SaveBinary(BinaryWriter& writer) const {
    // The keys aren't written, because each status carries its own id and loading files it under
    // that.
    writer.Write(int32_t(offers.size()));
    for (const auto& [id, offer] : offers) offer->SaveBinary(writer);
}

// Older games knew one chain only, and when others had ended.
static Ref<ChainOfferStatus> ReadOnlyChain(BinaryReader& reader) {
    Ref<ChainOfferStatus> offer = Make<ChainOfferStatus>();
    reader.Read(offer->id, offer->currentBlockIndex, offer->additionalRewardProgress, IfExists(offer->timer));
    for (int count = reader.ReadCount(); count > 0; count--) {
        int32_t id = reader.Read<int32_t>();
        // The time isn't needed, but it has to be read to reach the flag behind it.
        reader.Read<DateTime>();
        bool isOver = reader.Read<bool>();
        // That format doesn't tell a chain bought to its end from one that ran out, so both flags
        // get the same value. Without an entry for its id the chain counts as still running.
        if (id == offer->id) offer->finished = offer->purchased = isOver;
    }
    offer->started = !offer->finished;
    return offer;
}

void ChainOfOffersStatus::LoadBinary(BinaryReader& reader) {
    offers.clear();
    auto add = [this](const Ref<ChainOfferStatus>& offer) { offers[offer->id] = offer; };
    const int version = reader.context.version;
    if (version < ProjectVersion::Chain) {
        // An id of 0 means that no chain was saved, so nothing is added.
        if (Ref<ChainOfferStatus> only = ReadOnlyChain(reader); only->id) add(only);
        return;
    }
    for (int count = reader.ReadCount(); count > 0; count--) {
        Ref<ChainOfferStatus> offer = Make<ChainOfferStatus>();
        offer->LoadBinary(reader);
        // Saves from Whole up to, but not including, Plain hold one more flag after each status.
        // Skipping the read would shift everything that follows.
        if (version >= ProjectVersion::Whole && version < ProjectVersion::Plain) reader.Read<bool>();  // of its look
        add(offer);
    }
}

const Ref<ChainOfferStatus>& ChainOfOffersStatus::GetOfferStatus(std::string_view chain) {
    int32_t id = NameHash(chain);
    // The first request for a chain creates its status. The instance shares this object with the
    // map, so its changes are what gets saved.
    Ref<ChainOfferStatus>& offer = offers[id];
    if (!offer) offer = Make<ChainOfferStatus>();
    offer->id = id;
    return offer;
}

// ---- when it runs

ChainOfferInstance::ChainOfferInstance(Ref<ChainOfOffersConfig> config, Ref<ChainOfferStatus> status,
                                       ChainOfOffersScope& scope)
    : config(std::move(config)), status(std::move(status)), scope(scope) {}

bool ChainOfferInstance::IsActive() const { return scope && scope->activeOffer.Value().Get() == this; }

void ChainOfferInstance::Load() {
    // Has to come before the check for expiry: Finish clears the active place only if this chain
    // holds it.
    if (status->started) scope->activeOffer = Ref(this);
    status->lastShownTime = std::min(status->lastShownTime, App::Time());  // the clock may have been ahead
    if (status->started && status->timer) {
        status->timer->KeepWhatIsLeft();
        if (status->timer->IsExpired()) Finish(true);
        else status->timer->Restart([this](ITimer&) { Finish(true); });
    }
    // Asked again because Finish above clears the flag. A chain that ran out while the game was
    // closed goes on below and, if restartable, waits for its triggers.
    if (status->started) {
        repeats = config->repeatTrigger.Trigger().Subscribe([this] { TryShown(); });
        return;
    }
    status->finishTime = std::min(status->finishTime, App::Time());
    if (!status->finished || config->restartable) starts = config->triggers.Trigger().Subscribe([this] { TryStart(); });
}

void ChainOfferInstance::Unload() {
    starts.End();
    repeats.End();
    // The timer belongs to the status, which outlives this instance, and its callback holds a bare
    // pointer to it. The started flag stays set, so the next Load resumes the chain.
    if (status->started && status->timer) status->timer->Cancel();
}

bool ChainOfferInstance::TryStart() {
    if (!scope || scope->activeOffer.Value() || (status->finished && !config->restartable)) return false;
    // Asked before anything is changed, so a refused start leaves the saved status as it was.
    double seconds = config->completion->GetDurationInSeconds();
    if (seconds <= 0) return false;  // its event is over: it would count as finished now, and miss the next one
    // The finish time of the run before is left alone, since orders for the new run are recognized
    // by it.
    status->currentBlockIndex = status->additionalRewardProgress = 0;
    status->finished = status->purchased = status->shown = false;
    status->started = true;
    status->timer = Game::TimeSystem->AddTimer(seconds, [this](ITimer&) { Finish(true); });
    // Comes last, so that whoever listens to the active offer finds the flags, index and timer of
    // the new run.
    scope->activeOffer = Ref(this);
    return true;
}

bool ChainOfferInstance::TryShown() {
    if (!status->started || !scope) return false;
    status->shown = false;
    if (IsActive()) scope->activeOffer.Notify();  // its key listens there, and opens it
    else scope->activeOffer = Ref(this);
    return true;
}

void ChainOfferInstance::OnShownFirstTime() {
    status->shown = true;
    status->lastShownTime = App::Time();
}

void ChainOfferInstance::Finish(bool expired) {
    // Clearing the active offer or a listener's reaction may release other references to this
    // instance while it is still at work.
    Ref<ChainOfferInstance> alive(this);
    status->finishTime = App::Time();
    if (status->timer) {
        // The earlier time counts: a timer due at 10:00 but noticed at 15:00 gives 10:00, while a
        // last box opened at 9:00 gives 9:00.
        status->finishTime = std::min(status->finishTime, status->timer->FinishTime());
        status->timer->Cancel();
    }
    status->finished = true;
    status->started = status->shown = false;
    status->purchased = !expired;
    if (IsActive()) scope->activeOffer = nullptr;
    // Published after the flags are set and the place is free, so a listener can already start
    // another chain.
    onFinished.Publish();
}

// ---- opening boxes

static void Give(const ChainOfOffersConfig& chain, int box) {
    for (const Ref<GenericReward>& reward : chain.rewards.at(box).rewardList) Delivery::Part([&] { reward->Grant(); });
    if (chain.EarnsAdditionalReward(box)) Delivery::Part([&] { chain.additionalReward->Grant(); });
    if (!Delivery::IsWhole()) return;  // what is missing comes with the same payment
    QelAnalytics::Log(GameEvent::Bare("chain_offer_bought", {{"id", chain.Name()}, {"step", box}}));
}

bool ChainOfferInstance::TryBuy(int box) {
    if (!IsActive() || box != CurrentBlockIndex()) return false;
    const Ref<PriceImplementation>& price = config->rewards.at(box).price;
    auto cost = As<CurrencyPrice>(price);
    // Ads and real money are turned away before anything is spent; their boxes come through
    // TryDeliver.
    if (!cost && !As<FreePrice>(price)) return false;
    OneAct purchase;
    if (cost && !PlayerResources::TrySpendCost(cost->Cost())) return purchase.Drop(), false;
    OpenCurrentBox();
    return true;
}

bool ChainOfferInstance::TryDeliver(const BoxOrder& paid) {
    // Asks for started and not for IsActive, because scopes made just for a delivery have no
    // active offer. If the chain ended and began again since the order, its finish time differs
    // and the order is refused, even when the index happens to match.
    if (!status->started || paid.box != CurrentBlockIndex() || paid.lastFinish != status->finishTime) return false;
    OpenCurrentBox();
    return true;
}

// It is noted first, so that nothing that its rewards set off opens it again.
void ChainOfferInstance::OpenCurrentBox() {
    // A listener to the bought box may unload the chains, yet the index is still read afterwards.
    Ref<ChainOfferInstance> alive(this);
    int box = status->currentBlockIndex++;
    if (config->enableAdditionalReward && config->rewards.at(box).additionalReward) status->additionalRewardProgress++;
    Give(*config, box);
    onBuyBlock.Publish(CurrentBlockIndex());
    // With three boxes, opening box 2 moves the index to 3, which equals their number and ends the
    // chain as purchased.
    if (CurrentBlockIndex() == int(config->rewards.size())) Finish(false);
}

std::string BoxOrder::ToText() const {
    // FromText splits at spaces, so the name of a chain must not contain one. The time is written
    // as a bare count and read back in the same unit.
    return fmt::format("{} {} {}", chain->Name(), box, lastFinish.time_since_epoch().count());
}

std::optional<BoxOrder> BoxOrder::FromText(const std::string& text) {
    std::istringstream words(text);
    std::string chain;
    int box = 0;
    int64_t lastFinish = 0;
    if (!(words >> chain >> box >> lastFinish)) return {};
    BoxOrder order{Content::Get<ChainOfOffersConfig>(chain), box, DateTime(TimeSpan(lastFinish))};
    // The text may come from another release, in which the chain existed or had more boxes.
    if (!order.chain || box < 0 || box >= int(order.chain->rewards.size())) return {};
    return order;
}

void BoxOrder::Deliver() const {
    OneAct purchase;
    // Starts with the chains of the game and goes on with those of the events, whether loaded or
    // not; the first to accept ends the search. An event may have no controller for chains.
    std::vector<Ref<ChainOfOffersController>> all{ControllerOfGame<ChainOfOffersController>()};
    for (const Weak<BaseEventController>& event : EventHelper::Events())
        all.push_back(event->ChainOfOffersController());
    for (const Ref<ChainOfOffersController>& chains : all)
        if (chains && chains->TryDeliver(*this)) return;
    // It is no chain's turn, but the box is paid for: its rewards are given and no index moves.
    Give(*chain, box);
}

std::string ChainOfOffersPurchaseConfig::Purpose() const {
    const Ref<ChainOfOffersController>& chains = ChainOfOffersController::Current();
    std::optional<BoxOrder> order = chains ? chains->OrderOf(*this) : std::nullopt;
    return order ? order->ToText() : "";
}

bool ChainOfOffersPurchaseConfig::InnerTryApplyPurchase(const std::string& purpose) {
    const Ref<ChainOfOffersController>& chains = ChainOfOffersController::Current();
    std::optional<BoxOrder> order = BoxOrder::FromText(purpose);
    if (!order && chains) order = chains->OrderOf(*this);  // what it was for is lost, or was another release's
    if (order) order->Deliver();
    // True also when the rewards were given outside a running chain; false if no box could be
    // found for the product.
    return order.has_value();
}

// ---- all chains of a center

ChainOfOffersScope::ChainOfOffersScope(const ChainOfOffersConfigContainer& container, ChainOfOffersStatus& status) {
    for (const Ref<ChainOfOffersConfig>& config : container.configs)
        instances.push_back(Make<ChainOfferInstance>(config, status.GetOfferStatus(config->Name()), *this));
}

void ChainOfOffersScope::Load() {
    for (const Ref<ChainOfferInstance>& instance : instances) instance->Load();
}

void ChainOfOffersScope::Unload() {
    for (const Ref<ChainOfferInstance>& instance : instances) instance->Unload();
    // Finish isn't called here, so leaving a center interrupts a chain without ending it.
    activeOffer = nullptr;
    instances.clear();
}

Ref<ChainOfferInstance> ChainOfOffersScope::Find(std::string_view chain) const {
    for (const Ref<ChainOfferInstance>& instance : instances)
        if (instance->Config().Name() == chain) return instance;
    return nullptr;
}

const Ref<ChainOfOffersController>& ChainOfOffersController::Current() {
    return ServicesRegistry::Get<ChainOfOffersController>();
}

void ChainOfOffersController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<ChainOfOffersSettings>();
    // Without settings there is no status either, so Load and TryDeliver check the settings first.
    if (settings) status = to->GetOrAddComponent<ChainOfOffersStatus>();
}

void ChainOfOffersController::Load() {
    if (!settings || !scopes.empty()) return;
    scopes = MakeScopes();
    ServicesRegistry::Register(Ref(this));  // first: their conditions ask it
    for (const Ref<ChainOfOffersScope>& scope : scopes) scope->Load();
}

std::vector<Ref<ChainOfOffersScope>> ChainOfOffersController::MakeScopes() const {
    // The main container has to stay first, since MainOfferScope takes the front.
    std::vector<Ref<ChainOfOffersScope>> made{Make<ChainOfOffersScope>(*settings->configsContainer, *status)};
    for (const Ref<ChainOfOffersConfigContainer>& container : settings->additionalContainers)
        made.push_back(Make<ChainOfOffersScope>(*container, *status));
    return made;
}

void ChainOfOffersController::Unload() {
    // A controller that isn't loaded must stop here, or it would unregister another one that is.
    if (scopes.empty()) return;
    Ref<ChainOfOffersController> alive(this);
    // The member is emptied first, so a call that comes back during the unloading finds nothing
    // loaded.
    for (const Ref<ChainOfOffersScope>& scope : std::exchange(scopes, {})) scope->Unload();
    ServicesRegistry::Unregister<ChainOfOffersController>();
}

Ref<ChainOfferInstance> ChainOfOffersController::Find(std::string_view chain) const {
    for (const Ref<ChainOfOffersScope>& scope : scopes)
        if (Ref<ChainOfferInstance> found = scope->Find(chain)) return found;
    return nullptr;
}

bool ChainOfOffersController::TryDeliver(const BoxOrder& paid) {
    if (!settings) return false;
    // While not loaded, it works on scopes made for this call, which share the saved status but
    // start no timers or triggers. Otherwise the loop runs over a copy, which stays valid if a
    // delivery unloads the controller.
    for (const Ref<ChainOfOffersScope>& scope : scopes.empty() ? MakeScopes() : scopes)
        if (Ref<ChainOfferInstance> chain = scope->Find(paid.chain->Name())) return chain->TryDeliver(paid);
    return false;
}

// The box that can be opened now; else any that it is the price of.
std::optional<BoxOrder> ChainOfOffersController::OrderOf(const ChainOfOffersPurchaseConfig& product) const {
    std::optional<BoxOrder> any;
    for (const Ref<ChainOfOffersScope>& scope : scopes)
        for (const Ref<ChainOfferInstance>& instance : scope->Instances())
            for (int box = 0; box < int(instance->Config().rewards.size()); box++) {
                auto price = As<InAppPrice>(instance->Config().rewards[box].price);
                if (!price || price->purchaseConfig.Get() != &product) continue;
                // Overwritten by each match: if a product is the price of boxes 1 and 3 and
                // neither can be opened now, the answer is box 3.
                any = instance->Order(box);
                if (instance->IsActive() && box == instance->CurrentBlockIndex()) return any;
            }
    return any;
}

void SwitchChainOfOffersState::Enter(SequenceSSM& machine) {
    Weak<BaseEventController> event = EventHelper::GetEventController(Game::CurrentCenter->CenterType());
    auto chains = event ? event->ChainOfOffersController() : ControllerOfGame<ChainOfOffersController>();
    // The old chains go before the new ones load, as both register in the same place. The copied
    // Ref is needed because last refers to the registry's own entry, which Unload removes. Chains
    // that are already loaded stay untouched.
    if (const auto& last = ChainOfOffersController::Current(); last && last != chains) Ref(last)->Unload();
    if (chains) chains->Load();
    machine.StateCompleted(*this);
}
