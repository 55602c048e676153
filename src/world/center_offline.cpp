#include "world/center_offline.h"

#include <algorithm>

#include "app/app.h"
#include "app/game.h"
#include "app/saves/config_values.h"
#include "app/time/server_time.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_bindings.h"
#include "economy/income.h"
#include "economy/money.h"
#include "engine/base/random.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {
constexpr float offlineHoursLimit = 1;  // nobody keeps the money together for longer
}

void RegularOfflineController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    lastSeen = to->GetOrAddComponent<DateTimeComponent>();
    settings = to->GetComponent<OfflineSettingsComponent>();
    if (!settings) settings = Make<OfflineSettingsComponent>();
}

// By a clock that the player can turn back, only time later than any seen before counts as time away.
void RegularOfflineController::SetLastSeen(DateTime to) {
    lastSeen->dateTime = App::ServerTimeController->IsTrusted() ? to : std::max(to, LastSeen());
}

void RegularOfflineController::CalculateAwayInterval() {
    awayInterval = std::max(App::Time() - LastSeen(), TimeSpan());
    isPaid = false;
}

float RegularOfflineController::RandomPatientsRatio() const {
    return Chance().Float(settings->minPatientsRatio, settings->maxPatientsRatio);
}

int RegularOfflineController::EffectiveOfflineIncome() const {
    if (isPaid) return 0;
    CenterType center = Entity().GetComponent<CenterModulesSettings>()->centerType;
    auto doctor = Game::Cards->GetCard<DoctorStrangeScientistCard>(CardId::DoctorStrange);
    float limit = doctor->ModifiedOfflineTimeInHours(offlineHoursLimit, CenterExtensions::IsEvent(center));
    float hours = std::min(float(TotalSeconds(awayInterval) / 3600), limit);
    float balance = GetExistingController<IncomeAndExpensesController>(Entity())->EffectiveBalance().Value() *
                    Game::Cards->GetCard<ValueCard>(CardId::EffectiveManagers)->Factor();
    return ToInt(CenterTimeController::GameHours(hours) * balance * RemoteHelper::TotalFactor(center));
}

int RegularOfflineController::AddIncomeAndCured() {
    int amount = EffectiveOfflineIncome();
    isPaid = true;
    if (amount != 0) GetExistingController<MoneyController>(Entity())->AddMoney(float(amount));
    return amount;
}
