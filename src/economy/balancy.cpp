/*
 * Runs the live offers and finds the player's segment while a game is open. `Initialize` waits for
 * the service and the content, then ties `Open` and `Close` to the game's sessions. `Open` reads
 * the record from disk and resumes offers; `Update` then ends, begins and writes, at intervals and
 * a frame after each change. `record.runs` remembers when each offer last ran, `offers` holds
 * those running now. The static functions of `BalancyManager` all go to the one service in
 * `Current`.
 */
#include "economy/balancy.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/time/timer.h"
#include "core/library/services_registry.h"
#include "economy/live_offer_products.h"
#include "economy/player_profile.h"
#include "engine/base/random.h"
#include "engine/content/register.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "services/game_event.h"
#include "services/kept_record.h"

namespace {

// Only product analytics hears of offers.
struct BalancyEvent final : IAnalyticsEvent {
    GameEvent event;
    explicit BalancyEvent(GameEvent event) : event(std::move(event)) {}
    ::AnalyticsMask AnalyticsMask() const override { return ::AnalyticsMask::DevToDev; }
    std::string ID() const override { return event.ID(); }
    void FillParameters(IEventParameters& to) const override { event.FillParameters(to); }
};

// The last time that an offer ran, or the present one. Seconds since the first day of year 1.
struct OfferRun {
    // The store item chosen for this run; `Activate` puts it into its copy of the offer.
    std::string storeItem;
    int64_t begins = 0, ends = 0;
    FIELDS(storeItem, begins, ends);
};
DateTime ToDate(int64_t seconds) { return DateTime(std::chrono::seconds(seconds)); }
int64_t ToSeconds(DateTime date) { return std::chrono::floor<std::chrono::seconds>(date).time_since_epoch().count(); }

// What the service knows, on disk.
struct PlayerRecord {
    // The game that the profile and the runs belong to.
    std::string gameInstanceId;
    Balancy::DefaultProfile profile;
    std::map<std::string, OfferRun> runs;  // by offer
    std::vector<OfferPayment> payments;    // in all games
    FIELDS(gameInstanceId, profile, runs, payments);
};
std::filesystem::path RecordFile() { return DataFolder() / "Balancy.json"; }

constexpr TimeSpan tooLate = std::chrono::seconds(9);  // nobody gets an offer that ends so soon

}  // namespace

class BalancyImplementation final : public Object, public IPurchasingEventsHandler {
public:
    Task<> Initialize(Ref<IOfferProcessor> processor, Answering answering);
    void Begin(const Balancy::Offer& offer);
    void OnProfileChanged();
    void SendPurchaseData(const ProductData& product) const;
    void OnPurchaseCompleted(std::string_view, std::string_view productId, const ProductData& product) override;

    const Ref<LiveOfferProducts> products = Make<LiveOfferProducts>();
    Ref<LiveOffersContent> content;  // none: the service doesn't work
    ReactiveList<Ref<BalancyOfferData>> offers;
    Reactive<std::string> segment;

private:
    void Open();
    void Close();
    void Update();
    bool MayBegin(const Balancy::Offer& offer) const;
    void Activate(Balancy::Offer offer, const OfferRun& run);
    void End(const Ref<BalancyOfferData>& data);
    void Write();

    Ref<IOfferProcessor> game;
    PlayerRecord record;
    bool isChanged = false;  // and not on disk yet
    bool isToldUnwritten = false;
    Ref<Balancy::DefaultProfile> profile;  // none: no game runs
    MorlowDefaultProfileManager profileManager;
    // `sessions` lasts as long as the service, `untilClosed` only from `Open` to `Close`.
    Subscriptions sessions, untilClosed;
    Subscription soon;
};

namespace {

// Returned by reference so that `Start` can put a new service in its place. Lists and values
// handed out before that belong to the former one.
Ref<BalancyImplementation>& Current() {
    static Ref<BalancyImplementation> service = Make<BalancyImplementation>();
    return service;
}

void Tell(GameEvent event) { QelAnalytics::Log(BalancyEvent(std::move(event))); }

// An empty `error` means success. A failure is told twice, as the status of the start and as an
// error.
void TellStart(std::string error, std::string message) {
    Tell(GameEvent::Bare(
        "balancy_initialization",
        {{"status", error.empty() ? "Completed" : "Failed"}, {"error", error}, {"error_message", message}}));
    if (!error.empty())
        Tell(GameEvent("balancy_error", {{"context", "start"}, {"error", error}, {"error_message", message}}));
}

void TellStatus(const Balancy::Offer& offer, const char* status) {
    std::string product = offer.StoreItem.Price.Product ? offer.StoreItem.Price.Product->ProductId : "";
    Tell(GameEvent::Bare("balancy_offer",
                         {{"offer_name", offer.Name.Key}, {"product_id", product}, {"status", status}}));
}

}  // namespace

// ---- which player it is

Task<> BalancyImplementation::Initialize(Ref<IOfferProcessor> processor, Answering answering) {
    game = std::move(processor);
    // Before the wait, so the products are opened even if the service gives no answer and this
    // returns early.
    products->Open(Utilities::ServicesRegistry::Get<BalancySettings>()->offerIds, game);
    bool answers = co_await answering.Answer();
    if (!answers) co_return TellStart("NoConnection", "");
    try {
        content = Content::Get<LiveOffersContent>("LiveOffers");
        if (!content) throw Error("LiveOffers is missing.");
    } catch (const std::exception& error) {
        Log::Error("There are no live offers: {}", error.what());
        // Leaves before any session is subscribed to, so no game opens the offers, and `IsReady`
        // stays false.
        co_return TellStart("BrokenContent", error.what());
    }
    TellStart("", "");
    co_await When([] { return bool(App::GameCycleController); });
    sessions += App::GameCycleController->OnSessionStart().Subscribe([this] { Open(); });
    sessions += App::GameCycleController->OnSessionClosed().Subscribe([this] { Close(); });
    // A session that began before the subscription is not announced again, so it is opened here.
    if (App::GameCycleController->State() == GameCycleState::SessionActive) Open();
}

void BalancyImplementation::Open() {
    record = KeptRecord<PlayerRecord>(RecordFile());
    const std::string& id = Game::GameInstanceController->GameInstanceId();
    // Another game starts with an empty profile and no runs. The payments are carried over, as
    // they belong to no single game.
    if (record.gameInstanceId != id) record = {.gameInstanceId = id, .payments = std::move(record.payments)};
    products->payments = record.payments;
    profile = Make<Balancy::DefaultProfile>(record.profile);
    profileManager.SetProfile(profile);
    untilClosed += products->OnPaid().Subscribe([this] { OnProfileChanged(); });
    untilClosed += profile->Changed().Subscribe([this] { OnProfileChanged(); });
    untilClosed += Game::MessageBroker.Receive<BeforeSaveMessage>().Subscribe([this] { Write(); });
    untilClosed += Every(60, [this] { Update(); });
    // Resumes what ran when the record was written. `BeginByNow` may change both dates, so they go
    // back into the run before `Activate` reads it. `Activate` itself passes over runs that have
    // ended. Runs of offers that the content no longer has are skipped but stay in the record.
    for (const Balancy::Offer& offer : content->offers) {
        auto run = record.runs.find(offer.unnyId);
        if (run == record.runs.end()) continue;
        DateTime begins = ToDate(run->second.begins), ends = ToDate(run->second.ends);
        BeginByNow(begins, ends);
        run->second.begins = ToSeconds(begins);
        run->second.ends = ToSeconds(ends);
        isChanged = true;
        Activate(offer, run->second);
    }
    Update();
}

// One by one: each tells that it goes.
void BalancyImplementation::Close() {
    // The subscriptions and the pending update go first, so nothing below can set off another
    // `Update` without a profile.
    untilClosed.Clear();
    soon.End();
    profileManager.SetProfile(nullptr);
    profile = nullptr;
    segment = "";
    while (offers.Count().Value()) {
        Ref<BalancyOfferData> data = offers[0];
        // Unlike `End`, this leaves the end date of the run alone, so the offer can go on when the
        // game is opened again.
        data->isOver = true;
        data->Timer->Cancel();
        offers.Remove(data);
    }
}

// Only marks the change and plans an update. `End` can therefore call it from within `Update`
// without starting a second one inside the first.
void BalancyImplementation::OnProfileChanged() {
    isChanged = true;
    soon = AfterFrames(1, [this] { Update(); });  // when all that has just happened is in it
}

// Needs a profile, so a game must be open. The flag is cleared before writing and set again on
// failure, so that the next call tries once more.
void BalancyImplementation::Write() {
    if (!std::exchange(isChanged, false)) return;
    record.profile = *profile;
    // `exchange` hands back the old list, so this is true when payments have been added or changed
    // since the last time. They go through `WriteFile`, all else through `WriteFileQuickly`.
    bool hasPaid = std::exchange(record.payments, products->payments) != products->payments;
    try {
        (hasPaid ? WriteFile : WriteFileQuickly)(RecordFile(), ToJson(record));
        isToldUnwritten = false;
    } catch (const std::exception& error) {
        isChanged = true;
        // Warns once, then stays quiet until a write has succeeded.
        if (!std::exchange(isToldUnwritten, true))
            Log::Warning("What the live offers know is not on disk: {}", error.what());
    }
}

// ---- what he gets

void BalancyImplementation::Update() {
    if (!Game::GameInstanceController) return;  // it was closed in this frame
    // Ending comes before beginning, as it frees places under `mostAtOnce`. The loop runs over a
    // copy because `End` removes from `offers`.
    for (const Ref<BalancyOfferData>& data : std::vector(offers.begin(), offers.end()))
        if (game->IsPurchased(data->Offer.StoreItem.unnyId) || !game->MakesSense(data->Offer)) End(data);
    for (const Balancy::Offer& offer : content->offers)
        if (MayBegin(offer)) Begin(offer);
    auto fits = [this](const Balancy::Condition& condition) { return condition.Holds(*profile); };
    auto runs = [this](const std::string& offer) {
        return std::ranges::any_of(offers, [&](const auto& data) { return data->Offer.unnyId == offer; });
    };
    // The first that fits wins, so their order in the content is their rank. This comes after the
    // offers have begun, since a segment may ask for a running one. If none fits, the former
    // segment stays.
    for (const Balancy::Segment& one : content->segments)
        if (std::ranges::all_of(one.Conditions, fits) && (one.Offer.empty() || runs(one.Offer))) {
            segment = one.Name;
            break;
        }
    Write();
}

bool BalancyImplementation::MayBegin(const Balancy::Offer& offer) const {
    if (offers.Count().Value() >= content->mostAtOnce || offer.Sprite.name.empty()) return false;
    DateTime now = App::Time();
    // The rest counts from the beginning of any offer's run: with 24 hours, one begun at 10:00
    // holds back all others until 10:00 the next day. `Begin` enters its run at once, so with such
    // a rest the loop in `Update` begins one offer at most.
    for (const auto& [id, run] : record.runs)
        if (now < ToDate(run.begins) + Seconds(content->restBetweenInHours * 3600)) return false;
    auto last = record.runs.find(offer.unnyId);
    // The offer's own rest counts from its end, which `End` moves forward when the offer is bought
    // early. One that can't be offered several times is barred by any earlier run.
    if (last != record.runs.end() && (!offer.CanBeOfferedMultipleTimes ||
                                      now < ToDate(last->second.ends) + Seconds(offer.Schedule.RestInDays * 86400)))
        return false;
    auto fits = [this](const Balancy::Condition& condition) { return condition.Holds(*profile); };
    return std::ranges::all_of(offer.Schedule.Conditions, fits) && game->MakesSense(offer);
}

void BalancyImplementation::Begin(const Balancy::Offer& offer) {
    // `BalancyManager::Begin` comes here without `MayBegin`, so the offer may be running already.
    // It must end before the new run is entered: `End` writes to the same entry of `record.runs`
    // and would cut the new run short.
    for (const Ref<BalancyOfferData>& data : std::vector(offers.begin(), offers.end()))
        if (data->Offer.unnyId == offer.unnyId) End(data);
    int64_t now = ToSeconds(App::Time());
    OfferRun& run = record.runs[offer.unnyId];
    // Whole seconds: 1.5 hours make 5400.
    run = {products->NextStoreItem(offer), now, now + int64_t(offer.Schedule.DurationInHours * 3600)};
    isChanged = true;
    TellStatus(offer, "activated");
    Activate(offer, run);
}

void BalancyImplementation::Activate(Balancy::Offer offer, const OfferRun& run) {
    DateTime ends = ToDate(run.ends);
    if (ends - App::Time() <= tooLate || game->IsPurchased(run.storeItem)) return;
    // Changes only this copy. From here on `IsPurchased` is asked about the item of this run, not
    // the one named in the content.
    offer.StoreItem.unnyId = run.storeItem;
    Ref<BalancyOfferData> data = Make<BalancyOfferData>();
    if (const std::optional<Balancy::Product>& product = offer.StoreItem.Price.Product) {
        data->InApp = products->GetInAppPurchase(product->ProductId);
        if (!data->InApp)  // it would look as if it were free
            return Log::Error("The live offer {} is left out: BalancySettings lack its product '{}'.", offer.unnyId,
                              product->ProductId);
    }
    data->Offer = std::move(offer);
    data->Timer = Make<Utilities::DateTimer>(ToDate(run.begins), ends);
    // The timer belongs to the data, so it holds it weakly; with a `Ref` the two would keep each
    // other alive.
    data->Timer->Start([this, ended = Weak<BalancyOfferData>(data)] { End(Ref<BalancyOfferData>(*ended)); });
    offers.Add(data);
}

// Reached from the timer, from `Update` and from `Begin`. The data is marked and its timer
// cancelled before it leaves the list, so whoever hears of the removal finds it over.
void BalancyImplementation::End(const Ref<BalancyOfferData>& data) {
    data->isOver = true;
    data->Timer->Cancel();
    OfferRun& run = record.runs[data->Offer.unnyId];
    // An offer due to end at 18:00 but bought at 15:00 gets 15:00, and its rest counts from there.
    // One that ran its full time keeps its date.
    run.ends = std::min(run.ends, ToSeconds(App::Time()));
    offers.Remove(data);
    TellStatus(data->Offer, game->IsPurchased(data->Offer.StoreItem.unnyId) ? "purchased" : "expired");
    OnProfileChanged();
}

// ---- what it hears of the shop

void BalancyImplementation::OnPurchaseCompleted(std::string_view, std::string_view productId,
                                                const ProductData& product) {
    // Without content, purchases are not reported here.
    if (!content) return;
    std::string id(productId), name = id;
    // The title of the offer that sells the product; a product outside the offers goes by its id.
    if (const Balancy::Offer* offer = products->OfferOf(productId)) name = offer->LocalizedTitle();
    SendPurchaseData(product);
    Tell(GameEvent("balancy_in_app_purchase", {{"context", "completed"},
                                               {"product_id", id},
                                               {"balancy_id", name},
                                               {"additional_context", ""},
                                               {"message", ""}}));
}

void BalancyImplementation::SendPurchaseData(const ProductData& product) const {
    ServiceLog call("Balancy", "purchase");
    call.Add("product", product.id);
    call.Add("price", product.price);
    call.Add("currency", product.currency);
}

// ---- the door

void BalancyManager::OnTaken() { Current()->OnProfileChanged(); }
void BalancyManager::Start() { Current() = Make<BalancyImplementation>(); }

Task<> BalancyManager::Initialize(Ref<IOfferProcessor> game) {
    Start();
    return Current()->Initialize(std::move(game), Service());
}

bool BalancyManager::IsReady() { return bool(Current()->content); }
const ReactiveList<Ref<BalancyOfferData>>& BalancyManager::Offers() { return Current()->offers; }
const std::vector<Balancy::Offer>& BalancyManager::AllOffers() {
    // The function returns a reference, so the empty list has to outlive the call.
    static const std::vector<Balancy::Offer> none;
    return IsReady() ? Current()->content->offers : none;
}
const Reactive<std::string>& BalancyManager::OnSegmentationChanged() { return Current()->segment; }
Ref<IInAppSource> BalancyManager::InAppSource() { return Current()->products; }
IPurchasingEventsHandler& BalancyManager::PurchasingEventsHandler() { return *Current(); }
void BalancyManager::SendPurchaseData(const ProductData& product) { Current()->SendPurchaseData(product); }

// Begins the offer whatever its schedule, rests and `mostAtOnce` say, as `MayBegin` is not asked.
// Before the content is there the list is empty, so any name throws.
void BalancyManager::Begin(std::string_view offer) {
    for (const Balancy::Offer& one : AllOffers())
        if (one.unnyId == offer) return Current()->Begin(one);
    throw Error("There is no live offer '{}'.", offer);
}

// Made on the first call and kept in the preferences, so later calls return the same. Each half is
// padded to 8 hexadecimal digits, 255 to "000000ff", which makes 16 in all.
std::string BalancyManager::GetUserID() {
    constexpr const char* key = "Balancy.UserId";
    if (auto known = Preference<std::string>(key)) return *known;
    std::string id = fmt::format("{:08x}{:08x}", Chance().Int(0, INT_MAX), Chance().Int(0, INT_MAX));
    SetPreference(key, id);
    return id;
}

Answering& BalancyManager::Service() {
    static Answering answering;
    return answering;
}
