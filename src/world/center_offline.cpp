/*
 * Works out what a center is owed for the time its player was away, and pays it once.
 * CalculateAwayInterval must come first: it fixes the time away, opens a new payment and sets the
 * center's clock. With the rooms there, CalculateOfflineProgress keeps the hourly pace,
 * UpdateOfflineValues turns pace and hours into cash and cures, and AddIncomeAndCured hands them
 * over and closes the payment. Bought time goes through the same formulas, but with a pace counted
 * on the spot. RegularOfflineController supplies the limit, the factor and the length of a day.
 */
#include "world/center_offline.h"

#include <algorithm>

#include "agents/mentors.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/saves/config_values.h"
#include "app/saves/game_saver.h"
#include "app/time/server_time.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_bindings.h"
#include "core/localization/common_localization_keys.h"
#include "economy/ads_controller.h"
#include "economy/gem_sale.h"
#include "economy/income.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/vip_campaign.h"
#include "engine/base/random.h"
#include "modules/workshop.h"
#include "patients/patients_community.h"
#include "services/dev_to_dev.h"
#include "world/center_by_itself.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {

float FactorOf(CardId card) { return Game::Cards->GetCard<ValueCard>(card)->Factor(); }

// Halves go to the even neighbour in the default rounding mode: 1.5 and 2.5 both give 2.
int Rounded(float value) { return ToInt(std::rint(value)); }

}  // namespace

void BaseOfflineController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    lastSeen = to->GetOrAddComponent<DateTimeComponent>();
    unpaid = to->GetOrAddComponent<TimeSpanComponent>();
    settings = to->GetComponent<OfflineSettingsComponent>();
    // A blueprint without these settings gets the defaults, so the other methods can use the
    // pointer unchecked.
    if (!settings) settings = Make<OfflineSettingsComponent>();
}

CenterController& BaseOfflineController::Center() const {
    // The cast is unchecked: this controller belongs only on an entity whose main controller is a
    // CenterController.
    return static_cast<CenterController&>(*ExistingMainController(Entity()));
}

// ---- coming back

// By a clock that the player can turn back, only time later than any seen before counts as time away.
void BaseOfflineController::SetLastSeen(DateTime to) {
    // If 15:00 was seen and an untrusted clock now says 12:00, 15:00 stays. A trusted clock may
    // also move the value back.
    lastSeen->dateTime = App::ServerTimeController->IsTrusted() ? to : std::max(to, LastSeen());
}

void BaseOfflineController::CalculateAwayInterval() {
    returnTime = App::Time();
    // A clock behind the last visit gives zero, since a negative interval would eat into the time
    // still owed.
    awayInterval = std::max(returnTime - LastSeen(), TimeSpan());
    // This adds to the saved debt but does not move LastSeen, so a second call without SetLastSeen
    // between them would count the same hours twice.
    earningInterval = unpaid->timeSpan += awayInterval;
    isPaid = false;
    bonus = 1;
    // Must follow the two assignments above, because a kind's OfflineFactor may read OfflineStart
    // and the hours owed.
    offlineFactorCache = OfflineFactor();

    constexpr TimeSpan day = std::chrono::hours(24);
    const int pace = int(CenterTimeController::GameHours(1));  // whatever developers have done to the clock
    CenterTimeController& clock = *Center().CenterTimeController();
    // The remainder is taken before multiplying, which keeps the product within one day. At a pace
    // of 24, a center's day lasts one real hour: 150 minutes away leave 30, and these move the
    // clock on by 12 hours.
    clock.SetTime(AdjustToAllowed((clock.CenterTimeOfDay() + awayInterval % (day / pace) * pace) % day));
}

TimeSpan BaseOfflineController::AdjustToAllowed(TimeSpan timeOfDay) const {
    const std::vector<TimeRange>& ranges = settings->allowedRanges;
    IntradayTime time = DateTimeExtensions::ToIntradayTime(timeOfDay);
    auto holds = [&](const TimeRange& range) { return range.startTime <= time && time <= range.finishTime; };
    if (ranges.empty() || std::ranges::any_of(ranges, holds)) return timeOfDay;
    // Expects ranges in the order of the day. With 8-12 and 14-18, a time of 13 lands at random
    // within 14-18, while 20 is past them all and wraps to 8-12.
    auto next = std::ranges::find_if(ranges, [&](const TimeRange& range) { return range.finishTime > time; });
    const TimeRange& range = next == ranges.end() ? ranges.front() : *next;
    return range.startTime.RandomInRange(range.finishTime);
}

float BaseOfflineController::RandomPatientsRatio() const {
    return Chance().Float(settings->minPatientsRatio, settings->maxPatientsRatio);
}

// ---- what the center does by itself

void BaseOfflineController::CalculateOfflineProgress() {
    // Counts only this absence, not the whole debt: goods of earlier absences were announced on
    // those returns.
    float hours = std::min(OfflineHoursLimit(), float(TotalSeconds(awayInterval) / 3600));
    int made = ToInt(CenterTimeController::GameHours(hours) * Production() * offlineFactorCache);
    if (made > 0) Game::MessageBroker.Publish(ToolFacilityIncomeMessage{made});
    // Kept for the whole visit, so that later calls of UpdateOfflineValues reckon with the state
    // found on return.
    pace = Count(DailyCured());
}

BaseOfflineController::Pace BaseOfflineController::Count(std::vector<float> cured) const {
    Pace counted{.income = Center().IncomeAndExpensesController()->FixedIncome() + Production(),
                 .wages = Center().StaffController()->Wages().Value(),
                 .cured = std::move(cured)};
    for (const Ref<SectorController>& sector : Center().Sectors())
        counted.income += CenterByItself::SectorIncome(Center(), *sector, *settings);
    return counted;
}

float BaseOfflineController::Production() const {
    auto workshops = Center().GetMechanic<WorkshopsMechanicController>();
    return workshops ? workshops->OfflineProduction() : 0;
}

std::vector<float> BaseOfflineController::DailyCured() {
    std::vector<float> cured;
    for (const Ref<SectorController>& sector : Center().Sectors()) cured.push_back(SectorDailyCured(*sector));
    return cured;
}

float BaseOfflineController::SectorDailyCured(const SectorController& sector) const {
    return CenterByItself::DailyCured(sector, *settings);
}

// Who is curious, and who has engaged somebody for the money, cures more while he is away.
float BaseOfflineController::PurchaseCuredFactor() const {
    CenterType center = Center().CenterType();
    // The terms add up instead of multiplying: 0.1 and 0.2 make 1.3.
    float factor = 1;
    if (Game::MasterOfCoins->HasManager(FinancialManagerType::Analyst)) factor += RemoteHelper::AnalystTerm(center);
    if (Game::MasterOfCoins->HasManager(FinancialManagerType::CFO)) factor += RemoteHelper::CfoTerm(center);
    if (Game::AdsController->HasNoAds()) return factor + RemoteHelper::NoAdsTerm(center);
    float ads = RemoteHelper::OneAdTerm(center) * float(Game::AdsController->PreviousSessionAds());
    // With 0.05 an ad and a cap of 0.25, seven ads still give 0.25.
    return factor + std::min(ads, RemoteHelper::AdsCapTerm(center));
}

float BaseOfflineController::DaysOfCures(float hours) const {
    return OfflineDays(CenterTimeController::GameHours(hours)) * PurchaseCuredFactor();
}

// Time away counts for less.
double BaseOfflineController::CashOf(float hours, const Pace& pace) const {
    // A factor that drops during the visit does not lower the sum; one that rises does raise it.
    float factor = std::max(OfflineFactor(), offlineFactorCache);
    // The offline factor reduces income but not wages, so a center that earns by day can lose at
    // night: 100 of income at 0.5 against 80 of wages is -30 an hour.
    float balance = (factor * pace.income - pace.wages) * RemoteHelper::TotalFactor(Center().CenterType());
    return std::trunc(CenterTimeController::GameHours(hours) * balance * FactorOf(CardId::EffectiveManagers));
}

// ---- what the player is owed

float BaseOfflineController::LimitedOfflineHours() const {
    // With 3 hours left unpaid earlier, 2 more now and a limit of 4, 4 are paid.
    return std::min(OfflineHoursLimit(), float(TotalSeconds(earningInterval) / 3600));
}

float BaseOfflineController::EarningHours(DateTime until) const {
    // Reads the saved values rather than earningInterval, which is only set on return.
    TimeSpan away = unpaid->timeSpan + std::max(until - LastSeen(), TimeSpan());
    return std::min(OfflineHoursLimit(), float(TotalSeconds(away) / 3600));
}

std::string BaseOfflineController::DisplayedOfflineLimit() const {
    return CommonLocalizationKeys::TwoSectionsTime(Seconds(OfflineHoursLimit() * 3600), false, true);
}

void BaseOfflineController::UpdateOfflineValues() {
    if (isPaid) return;
    float hours = LimitedOfflineHours();
    baseOfflineIncome = CashOf(hours, pace);
    float days = DaysOfCures(hours);
    curedTotalPoints = 0;
    // Entries are matched to sectors by position, so an override of DailyCured must keep their
    // order and return no more entries than there are sectors.
    for (size_t i = 0; i < pace.cured.size(); i++) {
        PatientsCommunity& patients = *Center().Sectors()[i]->PatientsCommunity();
        patients.offlineCuredAmount = Rounded(pace.cured[i] * days);
        curedTotalPoints += patients.PointsOf(patients.offlineCuredAmount);
    }
}

// Nobody doubles a loss.
double BaseOfflineController::IncomeWith(int factor) const {
    // A bonus therefore wipes out a loss: -500 stays -500 at factor 1, but becomes 0 at 2 or 3.
    return factor == 1 ? baseOfflineIncome : std::max(baseOfflineIncome, 0.0) * factor;
}
double BaseOfflineController::EffectiveOfflineIncome() const { return IncomeWith(bonus); }
double BaseOfflineController::IncomeForGems() const { return IncomeWith(settings->gemsFactor); }

int BaseOfflineController::X3IncomeCost() const { return RemoteHelper::X3IncomeCost(Center().CenterType()); }

void BaseOfflineController::IncreaseForAds() {
    if (!CanIncrease()) return;
    OneAct claim;  // nobody sees an ad twice for the same night
    // Set before paying, because AddIncomeAndCured reads the bonus through EffectiveOfflineIncome.
    bonus = settings->adsFactor;
    AddIncomeAndCured();
}

bool BaseOfflineController::IncreaseForGems() {
    if (!CanIncrease()) return false;
    int cost = X3IncomeCost();
    std::string center(CenterExtensions::ToAnalytics(Center().CenterType()));
    return SellForGems(cost, {"welcome_screen", center, {}, {ToInt(baseOfflineIncome)}}, [this, cost] {
        bonus = settings->gemsFactor;
        AddIncomeAndCured();
        DevToDevManager::VirtualCurrencyPayment("x3_Income", "x3_Income", 1, cost, "Gems");
    });
}

double BaseOfflineController::AddIncomeAndCured() {
    double amount = EffectiveOfflineIncome();
    // Marked as paid before anything is handed out, so a repeated or nested call gets the same
    // amount back but pays nothing.
    if (std::exchange(isPaid, true)) return amount;
    // Only the saved debt is cleared; earningInterval keeps its value until the next return.
    unpaid->timeSpan = {};
    Game::AdsController->OnTimeAwayPaid();
    if (amount != 0) Center().MoneyController()->AddMoney(float(amount));
    // Has to precede AddOfflineCured, while the communities still hold the amounts they are about
    // to add.
    PayMore();
    for (const Ref<SectorController>& sector : Center().Sectors()) sector->PatientsCommunity()->AddOfflineCured();
    return amount;
}

// ---- time that is bought

// By what stands here now, not by what the player found.
double BaseOfflineController::CalculateTimeSkipCashInHours(int hours) {
    // The qualified name bypasses a kind's own DailyCured, which is meant to be asked once a
    // visit. Bought hours are not cut to OfflineHoursLimit.
    return CashOf(float(hours), Count(BaseOfflineController::DailyCured()));
}

int BaseOfflineController::CalculateTimeSkipCuredInHours(int hours) {
    float days = DaysOfCures(float(hours));
    int points = 0;
    for (const Ref<SectorController>& sector : Center().Sectors()) {
        PatientsCommunity& patients = *sector->PatientsCommunity();
        // Not a pure calculation: each community keeps its amount here, and the next call
        // overwrites it.
        patients.timeSkipCuredAmount = Rounded(SectorDailyCured(*sector) * days);
        points += patients.PointsOf(patients.timeSkipCuredAmount);
    }
    return points;
}

// ---- regular centers

const Reactive<float>& RegularOfflineController::TotalFactor() const {
    return Center().VipCampaignController()->TotalCenterFactor();
}

float RegularOfflineController::LastingFactor() const { return Game::MasterOfCoins->GlobalFactor().Value(); }

float RegularOfflineController::OfflineHoursLimit() const {
    auto doctor = Game::Cards->GetCard<DoctorStrangeScientistCard>(CardId::DoctorStrange);
    return doctor->ModifiedOfflineTimeInHours(float(Game::IdleManagersController->OfflineHoursLimit().Value()), false);
}

float RegularOfflineController::OfflineFactor() const {
    // The window starts with the debt and covers only the paid hours: back at 20:00 with 10 hours
    // owed and a limit of 4, it runs from 10:00 to 14:00.
    return Center().VipCampaignController()->EstimateOfflineTotalCenterFactor(
        OfflineStart(), OfflineStart() + Seconds(LimitedOfflineHours() * 3600));
}

float RegularOfflineController::OfflineDays(float gameHours) const {
    bool isNewest = Center().CenterType() == Game::GameInstanceController->MaxRegularCenterType();
    // One card or the other speeds up cures, never both: when a newer regular center becomes the
    // newest, this one changes over to the second card.
    return BaseOfflineController::OfflineDays(gameHours) *
           FactorOf(isNewest ? CardId::AdvancedTechnology : CardId::Resocialization);
}
