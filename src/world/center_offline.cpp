#include "world/center_offline.h"

#include <algorithm>
#include <span>

#include "agents/mentors.h"
#include "agents/orderlies.h"
#include "agents/outbreak.h"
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
#include "modules/block.h"
#include "modules/workshop.h"
#include "patients/patients_community.h"
#include "services/dev_to_dev.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {

constexpr int adsFactor = 2, gemsFactor = 3;

float FactorOf(CardId card) { return Game::Cards->GetCard<ValueCard>(card)->Factor(); }

int Rounded(float value) { return ToInt(std::rint(value)); }

// What its cells bring an hour when they are full.
float SphericalCellsIncome(const SectorController& sector) {
    float sum = 0;
    for (const Ref<BlockController>& block : sector.Blocks())
        for (const Ref<CellController>& cell : block->Cells())
            if (cell->IsBuilt()) sum += cell->BaseIncome() * float(block->ModulesSettings().patientsInCell);
    return sum * FactorOf(CardId::Tips);
}

// What was paid for all that stands there.
float WorthOf(const CenterController& center) {
    float sum = 0;
    auto add = [&sum](CostInfo price) { sum += price.currency == Currency::Cash ? float(price.cost) : 0; };
    for (const Ref<ModuleController>& room : center.InnerModules()) {
        if (!room->IsBuilt()) continue;
        add(room->ConstructionCostInfo());
        auto equipped = As<FacilitiesModuleController>(room);
        if (!equipped) continue;
        for (const Weak<IFacility>& piece : equipped->Facilities())
            for (const FacilityTier& level : std::span(piece->FacilityInfo().tiers).first(piece->CurrentTier()))
                add(equipped->Cost(level, piece->FacilityInfo().useK2M2));
    }
    return sum;
}

}  // namespace

void BaseOfflineController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    lastSeen = to->GetOrAddComponent<DateTimeComponent>();
    unpaid = to->GetOrAddComponent<TimeSpanComponent>();
    settings = to->GetComponent<OfflineSettingsComponent>();
    if (!settings) settings = Make<OfflineSettingsComponent>();
}

CenterController& BaseOfflineController::Center() const {
    return static_cast<CenterController&>(*ExistingMainController(Entity()));
}

// ---- coming back

// By a clock that the player can turn back, only time later than any seen before counts as time away.
void BaseOfflineController::SetLastSeen(DateTime to) {
    lastSeen->dateTime = App::ServerTimeController->IsTrusted() ? to : std::max(to, LastSeen());
}

void BaseOfflineController::CalculateAwayInterval() {
    returnTime = App::Time();
    awayInterval = std::max(returnTime - LastSeen(), TimeSpan());
    earningInterval = unpaid->timeSpan += awayInterval;
    isPaid = false;
    bonus = 1;
    offlineFactorCache = OfflineFactor();

    constexpr TimeSpan day = std::chrono::hours(24);
    const int pace = int(CenterTimeController::GameHours(1));  // whatever developers have done to the clock
    CenterTimeController& clock = *Center().CenterTimeController();
    clock.SetTime(AdjustToAllowed((clock.CenterTimeOfDay() + awayInterval % (day / pace) * pace) % day));
}

TimeSpan BaseOfflineController::AdjustToAllowed(TimeSpan timeOfDay) const {
    const std::vector<TimeRange>& ranges = settings->allowedRanges;
    IntradayTime time = DateTimeExtensions::ToIntradayTime(timeOfDay);
    auto holds = [&](const TimeRange& range) { return range.startTime <= time && time <= range.finishTime; };
    if (ranges.empty() || std::ranges::any_of(ranges, holds)) return timeOfDay;
    auto next = std::ranges::find_if(ranges, [&](const TimeRange& range) { return range.finishTime > time; });
    const TimeRange& range = next == ranges.end() ? ranges.front() : *next;
    return range.startTime.RandomInRange(range.finishTime);
}

float BaseOfflineController::RandomPatientsRatio() const {
    return Chance().Float(settings->minPatientsRatio, settings->maxPatientsRatio);
}

// ---- what the center does by itself

void BaseOfflineController::CalculateOfflineProgress() {
    float hours = std::min(OfflineHoursLimit(), float(TotalSeconds(awayInterval) / 3600));
    int made = ToInt(CenterTimeController::GameHours(hours) * Production() * offlineFactorCache);
    if (made > 0) Game::MessageBroker.Publish(ToolFacilityIncomeMessage{made});
    pace = Count(DailyCured());
}

BaseOfflineController::Pace BaseOfflineController::Count(std::vector<float> cured) const {
    Pace counted{.income = Center().IncomeAndExpensesController()->FixedIncome() + Production(),
                 .wages = Center().StaffController()->Wages().Value(),
                 .cured = std::move(cured)};
    if (settings->firstHour > 0) counted.most = settings->firstHour + settings->worthAnHour * WorthOf(Center());
    for (size_t i = 0; i < counted.cured.size(); i++) {
        const SectorController& sector = *Center().Sectors()[i];
        counted.income += SectorIncome(sector);
        const PatientsComponent& patient = sector.PatientsCommunity()->Settings();
        counted.fees += counted.cured[i] * (patient.regularRegistrationReward + patient.regularReleaseReward);
    }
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

float BaseOfflineController::SectorIncome(const SectorController& sector) const {
    if (!sector.IsBuilt()) return 0;
    const PatientsCommunity& patients = *sector.PatientsCommunity();
    return settings->cellsFactor * SectorOutbreakFactor(sector) *
           (SphericalCellsIncome(sector) + patients.RegularSubsidy() * float(patients.PatientsCap()));
}

static float Aggression(const SectorController& sector) {
    auto status = sector.Entity().GetComponent<OutbreakSectorStatus>();
    return status ? status->aggression : 0;
}

// What outbreaks leave of an income: less where patients are angry, and more where orderlies are strong.
float BaseOfflineController::SectorOutbreakFactor(const SectorController& sector) const {
    const PatientsCommunity& patients = *sector.PatientsCommunity();
    auto orderlies = Center().GetModule<OrderliesRoomController>();
    if (!orderlies) return 1;
    auto strength = [this](float hp, float damage) { return hp + settings->outbreakDamageFactor * damage; };
    float theirs = settings->cellsFactor * float(patients.PatientsCap()) *
                   strength(patients.Settings().hpBase, patients.Settings().damageBase);
    float ours = float(Center().StaffController()->GetGuild(AgentType::Orderly)->CurrentRegular()) *
                 strength(orderlies->HpTotal(), orderlies->DamageTotal());
    if (theirs + ours <= 0) return 1;
    float risk = 0.5f + 1.5f * (theirs - ours) / (theirs + ours);
    return 1 - std::min(risk, 1.f) * Aggression(sector);
}

float BaseOfflineController::SectorDailyCured(const SectorController& sector) const {
    if (!sector.IsBuilt()) return 0;
    const PatientsCommunity& patients = *sector.PatientsCommunity();
    return settings->cellsFactor * float(patients.PatientsCap()) * (1 - Aggression(sector)) *
           patients.Settings().curedFactor;
}

// Who is curious, and who has engaged somebody for the money, cures more while he is away.
float BaseOfflineController::PurchaseCuredFactor() const {
    CenterType center = Center().CenterType();
    float factor = 1;
    if (Game::MasterOfCoins->HasManager(FinancialManagerType::Analyst)) factor += RemoteHelper::AnalystTerm(center);
    if (Game::MasterOfCoins->HasManager(FinancialManagerType::CFO)) factor += RemoteHelper::CfoTerm(center);
    if (Game::AdsController->HasNoAds()) return factor + RemoteHelper::NoAdsTerm(center);
    float ads = RemoteHelper::OneAdTerm(center) * float(Game::AdsController->PreviousSessionAds());
    return factor + std::min(ads, RemoteHelper::AdsCapTerm(center));
}

float BaseOfflineController::DaysOfCures(float hours) const {
    return OfflineDays(CenterTimeController::GameHours(hours)) * PurchaseCuredFactor();
}

// Time away counts for less; of those who are cured, only so few are counted to begin with.
double BaseOfflineController::CashOf(float hours, const Pace& pace) const {
    float factor = std::max(OfflineFactor(), offlineFactorCache);
    float balance = (factor * pace.income - pace.wages) * RemoteHelper::TotalFactor(Center().CenterType());
    float cash = CenterTimeController::GameHours(hours) * balance + DaysOfCures(hours) * factor * pace.fees;
    return std::trunc(std::min(cash, hours * factor * pace.most) * FactorOf(CardId::EffectiveManagers));
}

// ---- what the player is owed

float BaseOfflineController::LimitedOfflineHours() const {
    return std::min(OfflineHoursLimit(), float(TotalSeconds(earningInterval) / 3600));
}

float BaseOfflineController::EarningHours(DateTime until) const {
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
    for (size_t i = 0; i < pace.cured.size(); i++) {
        PatientsCommunity& patients = *Center().Sectors()[i]->PatientsCommunity();
        patients.offlineCuredAmount = Rounded(pace.cured[i] * days);
        curedTotalPoints += patients.PointsOf(patients.offlineCuredAmount);
    }
}

// Nobody doubles a loss.
double BaseOfflineController::IncomeWith(int factor) const {
    return factor == 1 ? baseOfflineIncome : std::max(baseOfflineIncome, 0.0) * factor;
}
double BaseOfflineController::EffectiveOfflineIncome() const { return IncomeWith(bonus); }
double BaseOfflineController::IncomeForGems() const { return IncomeWith(gemsFactor); }

int BaseOfflineController::X3IncomeCost() const { return RemoteHelper::X3IncomeCost(Center().CenterType()); }

void BaseOfflineController::IncreaseForAds() {
    if (!CanIncrease()) return;
    OneAct claim;  // nobody sees an ad twice for the same night
    bonus = adsFactor;
    AddIncomeAndCured();
}

bool BaseOfflineController::IncreaseForGems() {
    if (!CanIncrease()) return false;
    int cost = X3IncomeCost();
    std::string center(CenterExtensions::ToAnalytics(Center().CenterType()));
    return SellForGems(cost, {"welcome_screen", center, {}, {ToInt(baseOfflineIncome)}}, [this, cost] {
        bonus = gemsFactor;
        AddIncomeAndCured();
        DevToDevManager::VirtualCurrencyPayment("x3_Income", "x3_Income", 1, cost, "Gems");
    });
}

double BaseOfflineController::AddIncomeAndCured() {
    double amount = EffectiveOfflineIncome();
    if (std::exchange(isPaid, true)) return amount;
    unpaid->timeSpan = {};
    if (amount != 0) Center().MoneyController()->AddMoney(float(amount));
    PayMore();
    for (const Ref<SectorController>& sector : Center().Sectors()) sector->PatientsCommunity()->AddOfflineCured();
    return amount;
}

// ---- time that is bought

// By what stands here now, not by what the player found.
double BaseOfflineController::CalculateTimeSkipCashInHours(int hours) {
    return CashOf(float(hours), Count(BaseOfflineController::DailyCured()));
}

int BaseOfflineController::CalculateTimeSkipCuredInHours(int hours) {
    float days = DaysOfCures(float(hours));
    int points = 0;
    for (const Ref<SectorController>& sector : Center().Sectors()) {
        PatientsCommunity& patients = *sector->PatientsCommunity();
        patients.timeSkipCuredAmount = Rounded(SectorDailyCured(*sector) * days);
        points += patients.PointsOf(patients.timeSkipCuredAmount);
    }
    return points;
}

// ---- regular centers

const Reactive<float>& RegularOfflineController::TotalFactor() const {
    return Center().VipCampaignController()->TotalCenterFactor();
}

float RegularOfflineController::OfflineHoursLimit() const {
    auto doctor = Game::Cards->GetCard<DoctorStrangeScientistCard>(CardId::DoctorStrange);
    return doctor->ModifiedOfflineTimeInHours(float(Game::IdleManagersController->OfflineHoursLimit().Value()), false);
}

float RegularOfflineController::OfflineFactor() const {
    return Center().VipCampaignController()->EstimateOfflineTotalCenterFactor(
        OfflineStart(), OfflineStart() + Seconds(LimitedOfflineHours() * 3600));
}

float RegularOfflineController::OfflineDays(float gameHours) const {
    bool isNewest = Center().CenterType() == Game::GameInstanceController->MaxRegularCenterType();
    return BaseOfflineController::OfflineDays(gameHours) *
           FactorOf(isNewest ? CardId::AdvancedTechnology : CardId::Resocialization);
}
