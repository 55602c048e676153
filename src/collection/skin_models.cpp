/*
 * Runs the three ways to get looks, each as a model over the same mechanic, settings and saved
 * status. The offer is a state machine: entering a mode arms a timer or a subscription, which in
 * turn enters the next mode. The showcase redraws its two slots by a timer or for gems, and the
 * chest sells a random look at a rising price. Initialize resumes from what was saved, and Disable
 * must end what it started, because the callbacks hold `this`. Models also listen to unlocks, so a
 * look gained elsewhere updates them too.
 */
#include "collection/skin_models.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/time/time_system.h"
#include "collection/skins.h"
#include "core/util/collections.h"
#include "core/util/texts.h"
#include "economy/gem_sale.h"
#include "engine/base/log.h"
#include "progression/tutorial_helper.h"
#include "services/dev_to_dev.h"

static TimeSpan Hours(float hours) { return Seconds(double(hours) * 3600); }
static TimeSpan Days(float days) { return Hours(days * 24); }

static Subscription OnUnlock(std::function<void(StaffSkin)> call) {
    return Game::MessageBroker.Receive<SkinUnlockedMessage>().Subscribe(
        [call](const SkinUnlockedMessage& message) { call(message.skinId); });
}

static void Sell(int gems, const char* reason, std::string_view purchase, AnalyticsItem item,
                 const std::function<void()>& give) {
    // The lambda refers to this function's arguments, so it may run only while this call lasts.
    SellForGems(gems, std::move(item), [&] {
        give();
        DevToDevManager::VirtualCurrencyPayment(purchase, reason, 1, gems, "Gems");
    });
}

static AnalyticsItem ItemOf(const StaffSkinInstance& skin, bool isRandom) {
    return {"skin_action", fmt::format("{}_{}", skin.Rarity(), skin.SkinId()), {isRandom ? "random" : "predefined"}};
}

// ---- an offer for money

// A daily offer ends two nights after Monday, Thursday and Saturday, and one night after the other days. So at any
// moment there is but one end that it can have.
static DateTime EndOfDaily(DateTime now) {
    // Monday and Tuesday both lead to the midnight that begins Wednesday, Thursday and Friday to
    // Saturday's, Saturday and Sunday to Monday's. The ten extra seconds let the next draw read a
    // clock that is well into the new day.
    constexpr int days[] = {1, 2, 1, 1, 2, 1, 2};  // from Sunday on
    DateParts today = PartsOf(now);
    return Date(today.year, today.month, today.day) + Days(float(days[int(today.dayOfWeek)])) + Seconds(10);
}

static Rarity RarityOfDay(DateTime now) {
    using enum Rarity;
    // Also from Sunday on. The day of the draw decides: a look drawn on Saturday is drawn as
    // Legendary and stays through Sunday.
    constexpr Rarity rarities[] = {Legendary, Rare, Rare, Epic, Epic, Rare, Legendary};
    return rarities[int(PartsOf(now).dayOfWeek)];
}

void SkinOfferModel::Initialize() {
    unlocks = OnUnlock([this](StaffSkin skin) { OnUnlocked(skin); });
    // Resumes the saved mode with its finish time, and does not report the starter look as new
    // again.
    Enter(false);
}

void SkinOfferModel::Disable() {
    unlocks.End();
    afterLesson.End();
    if (timer) timer->Cancel();
    timer = nullptr;
}

void SkinOfferModel::SetState(SkinOfferMode mode) {
    status->offerData->mode = mode;
    // An empty time marks a mode as just begun: WaitFor then sets a full wait, and Daily draws a
    // new look. Without this the next mode would inherit the old end.
    status->offerData->finishTime = {};
    Enter(true);
}

// Drops what the previous mode had armed, then arms the current one. `isNew` is false when a saved
// mode is resumed. Each branch that moves on returns at once, because the nested call has already
// published the change.
void SkinOfferModel::Enter(bool isNew) {
    using enum SkinOfferMode;
    afterLesson.End();
    if (timer) timer->Cancel();
    timer = nullptr;
    SkinOfferData& data = *status->offerData;
    const SkinsOfferSettings& offer = settings->offerSettings;
    isActive = data.mode == Starter || data.mode == Daily;
    switch (data.mode) {
        case WaitingStarter: WaitFor(Starter, offer.starterDelayInHours); break;
        case Starter:
            // He may have got the look elsewhere, so the starter offer is skipped.
            if (mechanic->IsUnlocked(offer.starterSkin)) return SetState(WaitingDaily);
            if (isNew) SkinEvents::Appeared(offer.starterSkin, SkinSource::StarterOffer);
            WaitFor(WaitingDaily, offer.starterDurationInHours);
            break;
        case WaitingDaily: WaitFor(Daily, offer.dailyOfferDelayInHours); break;
        case Daily:
            // Both must fail: a look that is on offer and still locked keeps the mode alive even
            // when no other can be obtained.
            if (!mechanic->IsAnyObtainableSkinExists() && !IsPurchasingAvailable()) return SetState(NoSkinsLeft);
            // A resumed offer keeps its look, unless the mechanic no longer knows it.
            if (data.finishTime == DateTime{} || !mechanic->GetSkin(data.dailySkinId)) RerollDailySkin();
            data.finishTime = std::min(data.finishTime, EndOfDaily(App::Time()));  // the clock may have been ahead
            RunUntilFinish(Daily);
            break;
        case NoSkinsLeft:
            // No timer runs in this mode, so looks added later are noticed only when it is entered
            // again, as by Initialize.
            if (mechanic->IsAnyObtainableSkinExists()) return SetState(Daily);
            break;
        default:
            if (data.mode != NotResolved)
                Log::Warning("No offer of looks is of the kind {}: it begins anew.", int(data.mode));
            data.mode = NotResolved;
            // Who had finished the lesson before gets the starter offer at once; the delay applies
            // only to those who finish it from now on.
            if (TutorialHelper::IsTutorialCompleted(offer.starterTutorial)) return SetState(Starter);
            afterLesson = TutorialHelper::OnTutorialCompleted(offer.starterTutorial).Subscribe([this] {
                SetState(WaitingStarter);
            });
    }
    changed.Publish();
}

void SkinOfferModel::WaitFor(SkinOfferMode next, float hours) {
    DateTime& finish = status->offerData->finishTime;
    DateTime latest = App::Time() + Hours(hours);
    // With a wait of 2 hours begun at 10:00 the end is 12:00. Resumed at 11:00 the latest is
    // 13:00, so 12:00 stays; a saved end of 20:00 would be cut to 13:00.
    if (finish == DateTime{} || finish > latest) finish = latest;  // the clock may have been ahead
    RunUntilFinish(next);
}

// An overdue one completes in the time system's next frame.
void SkinOfferModel::RunUntilFinish(SkinOfferMode next) {
    timer = Game::TimeSystem->AddTimer(status->offerData->finishTime, [this, next](ITimer&) { SetState(next); });
}

void SkinOfferModel::RerollDailySkin() {
    SkinOfferData& data = *status->offerData;
    // Read once, so that rarity and end belong to the same day. The timer is left to Enter.
    DateTime now = App::Time();
    data.dailySkinId = mechanic->GetRandomObtainableSkin(RarityOfDay(now), data.dailySkinId);
    data.finishTime = EndOfDaily(now);
    SkinEvents::Appeared(data.dailySkinId, SkinSource::DailyOffer);
}

StaffSkin SkinOfferModel::SkinId() const {
    if (Mode() == SkinOfferMode::Starter) return settings->offerSettings.starterSkin;
    return Mode() == SkinOfferMode::Daily ? status->offerData->dailySkinId : StaffSkin::Default;
}

StaffSkinRarity SkinOfferModel::SkinRarity() const {
    Ref<StaffSkinInstance> skin = Mode() == SkinOfferMode::Daily ? mechanic->GetSkin(SkinId()) : nullptr;
    return skin ? skin->Rarity() : StaffSkinRarity::Regular;
}

bool SkinOfferModel::IsPurchasingAvailable() const {
    Ref<StaffSkinInstance> skin = mechanic->GetSkin(SkinId());
    return skin && skin->IsLocked();
}

bool SkinOfferModel::PurchaseSkin(StaffSkin skin) {
    if (!mechanic->GetSkin(skin) || mechanic->IsUnlocked(skin)) return false;
    // The mode isn't changed here; OnUnlocked does that once the unlock message arrives.
    mechanic->UnlockSkins({skin}, {SkinUnlockContextId::Offer}, true);
    return true;
}

// Bought here or won elsewhere. A daily offer stays until its time is over, so that the next one comes when it should.
void SkinOfferModel::OnUnlocked(StaffSkin skin) {
    // Between offers SkinId is `Default`, so unlocks of other looks pass by without effect.
    if (skin != SkinId()) return;
    bool isStarter = Mode() == SkinOfferMode::Starter;
    SkinEvents::Purchased(skin, isStarter ? SkinSource::StarterOffer : SkinSource::DailyOffer);
    if (isStarter) return SetState(SkinOfferMode::WaitingDaily);
    changed.Publish();
}

// ---- two looks in a window

int SkinsShowcaseSettings::GetCostForRarity(StaffSkinRarity rarity) const {
    switch (rarity) {
        case StaffSkinRarity::Rare: return rareCost;
        case StaffSkinRarity::Epic: return epicCost;
        case StaffSkinRarity::Legendary: return legendaryCost;
        default: return 0;
    }
}

TimeSpan SkinsShowcaseSettings::RerollInterval() const {
    // A period of zero or less must not get through, since NextRoll divides by the interval.
    if (rerollPeriodInDays > 0) return Days(rerollPeriodInDays);
    Log::Error("The window of looks changes every {} days: 7 are taken.", rerollPeriodInDays);
    return Days(7);
}

void SkinShowcaseModel::Initialize() {
    SkinsShowcaseData& data = *status->showcaseData;
    isActive = mechanic->IsAnyObtainableSkinExists();
    // With nothing to sell neither the timer nor the subscription starts, until Initialize runs
    // again.
    if (!isActive.Value()) return;
    unlocks = OnUnlock([this](StaffSkin skin) {
        isActive = mechanic->IsAnyObtainableSkinExists();
        if (skin == Left().skinId || skin == Right().skinId) changed.Publish();
    });
    // No time is saved yet, or the window was emptied when looks ran out.
    if (data.nextRollTime == DateTime{}) RerollByTimeout();
    else {
        data.nextRollTime = std::min(data.nextRollTime, NextRoll());  // the clock may have been ahead
        RunTimer();
    }
    changed.Publish();
}

void SkinShowcaseModel::Disable() {
    unlocks.End();
    if (rerollTimer) rerollTimer->Cancel();
    rerollTimer = nullptr;
}

// The same moments for everybody.
DateTime SkinShowcaseModel::NextRoll() const {
    DateTime first = Date(2022, 10, 10), now = App::Time();
    if (now < first) return first;
    TimeSpan interval = Settings().RerollInterval();
    // Whole periods since the first moment, plus one: 17 days later with a period of 7 days, 17 /
    // 7 gives 2, so the roll is on day 21. Exactly on a boundary it gives the following one, so
    // the result lies in the future.
    return first + ((now - first) / interval + 1) * interval;
}

void SkinShowcaseModel::RunTimer() {
    rerollTimer = Game::TimeSystem->AddTimer(status->showcaseData->nextRollTime, [this](ITimer&) { OnRerollTimer(); });
}

void SkinShowcaseModel::OnRerollTimer() {
    isActive = mechanic->IsAnyObtainableSkinExists();
    // When no look is left the saved window is emptied and no timer follows. The empty time makes
    // a later Initialize draw afresh.
    if (isActive.Value()) RerollByTimeout();
    else *status->showcaseData = {};
    changed.Publish();
}

void SkinShowcaseModel::RerollByTimeout() {
    SkinsShowcaseData& data = *status->showcaseData;
    // Resets the count of paid redraws and with it their price. It also empties both slots, so a
    // timed draw has no looks to put last, unlike a paid one.
    data = {};
    data.nextRollTime = NextRoll();
    RunTimer();
    RerollSkins();
}

// Looks that aren't in the window go first; none stands there twice.
void SkinShowcaseModel::RerollSkins() {
    SkinsShowcaseData& data = *status->showcaseData;
    std::vector<StaffSkin> others, present;
    for (StaffSkin skin : mechanic->ObtainableSkins())
        (skin == data.left->skinId || skin == data.right->skinId ? present : others).push_back(skin);
    // Each look taken is removed from its list. If A, B and C can be obtained and A and B are in
    // the window, the left slot gets C and the right one A or B.
    auto take = [&] {
        std::vector<StaffSkin>& from = others.empty() ? present : others;
        StaffSkin skin = RandomElement(from);
        std::erase(from, skin);
        return skin;
    };
    const std::vector<Discount>& discounts = Settings().discounts;
    std::vector<int8_t> modes;
    // Modes are positions in the settings' list, and these are what gets saved, so reordering that
    // list changes the discount of a slot already drawn.
    for (size_t i = 0; i < discounts.size(); i++) modes.push_back(int8_t(i));
    // Without a positive weight there is nothing to draw by, and the left slot keeps -1, no
    // discount.
    bool hasAny = std::ranges::any_of(discounts, [](const Discount& one) { return one.weight > 0; });

    *data.left = {};
    *data.right = {};
    data.left->skinId = take();
    if (hasAny)
        data.left->discountMode =
            RandomElementByWeight(modes, [&](int8_t mode) { return discounts[size_t(mode)].weight; });
    // The right slot draws no discount, so it sells at the regular price.
    data.right->skinId = take();
    for (const Slot& slot : {Left(), Right()})
        if (slot.IsAvailable()) SkinEvents::Appeared(slot.skinId, SkinSource::Showcase, slot.discountPercents);
}

// Only the look and its discount mode are saved; prices are worked out on each call and so follow
// the settings. An unknown look gives an empty slot.
SkinShowcaseModel::Slot SkinShowcaseModel::WithPrices(const SkinShowcaseData& data) const {
    Ref<StaffSkinInstance> skin = mechanic->GetSkin(data.skinId);
    if (!skin) return {};
    const std::vector<Discount>& discounts = Settings().discounts;
    Discount discount;
    // A saved mode past the end of a list that has become shorter takes the last discount.
    if (data.discountMode >= 0 && !discounts.empty())
        discount = discounts[std::min(size_t(data.discountMode), discounts.size() - 1)];
    int regular = Settings().GetCostForRarity(skin->Rarity());
    // Rounded down to tens: 790 with a factor of 0.8 is 632, so 630 is asked and 20% shown.
    return {data.skinId, int(std::floor(discount.priceFactor * float(regular))) / 10 * 10, regular,
            discount.DiscountInPercents()};
}

bool SkinShowcaseModel::IsRerollAvailable() const {
    auto isNew = [this](StaffSkin skin) { return skin != Left().skinId && skin != Right().skinId; };
    // A redraw must be able to bring at least one look that isn't in the window, or he would pay
    // for the same ones.
    return Left().IsAvailable() && std::ranges::any_of(mechanic->ObtainableSkins(), isNew) &&
           RerollsPerformed() < RerollsCap();
}

int SkinShowcaseModel::RerollCost() const {
    const std::vector<int>& costs = Settings().gemsRerollCost;
    // With costs of 100, 200 and 300, one redraw done makes the next cost 200. After the third the
    // price stays at 300, but RerollsCap allows no more.
    return costs.empty() ? 0 : costs[std::min(size_t(RerollsPerformed()), costs.size() - 1)];
}

void SkinShowcaseModel::RerollByPlayer() {
    if (!IsRerollAvailable()) return;
    Sell(RerollCost(), "skin_showcase_reroll", "skin_showcase_reroll", {"skin_action", "refresh", {"refresh"}}, [this] {
        // Counted only as part of the sale, and after RerollCost was read, so this redraw has its
        // own price and the next one the higher.
        status->showcaseData->rerollsPerformed++;
        RerollSkins();
        changed.Publish();
    });
}

void SkinShowcaseModel::PurchaseSkin(const Slot& slot) {
    Ref<StaffSkinInstance> skin = mechanic->GetSkin(slot.skinId);
    // The comparison covers prices as well as the look, so a slot that was shown before a redraw
    // or a change of price is turned down.
    bool isInWindow = slot == Left() || slot == Right();  // it may have changed before his eyes
    if (!isInWindow || !skin || !skin->IsLocked()) return;
    // The slot is copied into the callback, so look and price stay those that were agreed on.
    Sell(slot.actualCost, "skin_showcase", LowerCase(NameOf(slot.skinId)), ItemOf(*skin, false), [this, slot] {
        mechanic->UnlockSkins({slot.skinId}, {SkinUnlockContextId::Showcase, slot.actualCost}, true);
        SkinEvents::Purchased(slot.skinId, SkinSource::Showcase, slot.discountPercents);
        changed.Publish();
    });
}

// ---- a suitcase with a surprise

void SkinChestModel::Initialize() {
    isActive = mechanic->IsAnyObtainableSkinExists();
    unlocks = OnUnlock([this](StaffSkin) {
        // Speaks up only when the answer flips, for instance when the last obtainable look is
        // unlocked.
        if (isActive.Value() == mechanic->IsAnyObtainableSkinExists()) return;
        isActive = !isActive.Value();
        changed.Publish();
    });
}

int SkinChestModel::GetCost() const {
    const std::vector<int>& costs = settings->chestSettings.costs;
    // With the default costs the first chest is 500, the fifth and all later ones 1500. The list
    // must not be empty, here and in MaxCost.
    return costs[std::min(size_t(status->chestData->chestsPurchased), costs.size() - 1)];
}

int SkinChestModel::GetDiscountPercents() const {
    // At 750 of 1500 this is 50, at 500 it is 67. The lower bound of 1 avoids a division by zero
    // when the highest cost is 0.
    return int(std::nearbyint(100.0 * (MaxCost() - GetCost()) / std::max(MaxCost(), 1)));
}

int SkinChestModel::DiscountsLeft() const {
    // With five costs and one chest bought, 3 cheaper ones remain; from the fourth purchase on it
    // is 0.
    return std::max(int(settings->chestSettings.costs.size()) - 1 - status->chestData->chestsPurchased, 0);
}

void SkinChestModel::PurchaseSkin() {
    // Also keeps the draw below from an empty set.
    if (!isActive.Value()) return;
    const std::set<StaffSkin>& left = mechanic->ObtainableSkins();
    StaffSkin id = RandomElement(std::vector<StaffSkin>(left.begin(), left.end()));
    // Taken before the sale raises `chestsPurchased`, since GetCost would then name the price of
    // the next chest.
    int gems = GetCost();
    Sell(gems, "skin_chest", "skin_chest", ItemOf(*mechanic->GetSkin(id), true), [this, id, gems] {
        status->chestData->chestsPurchased++;
        mechanic->UnlockSkins({id}, {SkinUnlockContextId::Chest, gems}, true);
        SkinEvents::Purchased(id, SkinSource::Chest);
        changed.Publish();
    });
}
