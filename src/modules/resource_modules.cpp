/*
 * Keeps two totals, what there is and what the rooms take, and judges from their difference
 * whether another room or tier fits. The first is worked out from this room's passive equipment
 * and what was mined; the second is summed over the center's rooms and then adjusted with upgrades
 * that the broker reports.
 */
#include "modules/resource_modules.h"

#include "app/game.h"
#include "world/center_controller.h"

void ResourceModuleController::SetEntity(const Ref<::Entity>& to) {
    FacilitiesModuleController::SetEntity(to);
    resourceStatus = to->GetOrAddComponent<ResourceModuleStatusComponent>();
    FollowLabor(*to);
}

bool ResourceModuleController::CanConstruct(const ModuleController& room) const {
    int takes = SelfConsumption(room);
    // A room that takes nothing may be built even when more is used than there is and ResourceLeft
    // is negative.
    return takes <= 0 || takes <= ResourceLeft();
}

bool ResourceModuleController::CanUpgrade(const FacilityTier& from, const FacilityTier& to) const {
    float more = from.Delta(to, ConsumptionStat());
    return more < 0.1f || more <= ResourceLeft();
}

void ResourceModuleController::CalculateCap() {
    float sum = 0;
    for (const Weak<IFacility>& facility : Facilities())
        if (IsPassiveFacility(facility->FacilityType())) sum += facility->CurrentTierInfo().GetCurrent(ProfitStat());
    // Fractions are added up before the conversion: two pieces giving 0.5 make 1.
    cap = ToInt(sum) + std::max(resourceStatus->resourcesMined, 0);
}

void ResourceModuleController::AddResource(int amount) {
    resourceStatus->resourcesMined += amount;
    // Comes before the message, so that its receivers already read the new cap.
    CalculateCap();
    Game::MessageBroker.Publish(ResourceProductionMessage{ModuleType() == ::ModuleType::Water, amount});
}

void ResourceModuleController::CalculateConsumption() {
    int sum = 0;
    for (const Ref<ModuleController>& room : Game::CurrentCenter->InnerModules()) sum += TotalConsumption(*room);
    current = sum;
}

void ResourceModuleController::FinishInitialization() {
    FacilitiesModuleController::FinishInitialization();
    MessageBroker& broker = Game::MessageBroker;
    untilDisabled += broker.Receive<ModuleConstructingMessage>().Subscribe([this] { CalculateConsumption(); });
    untilDisabled += broker.Receive<ModuleBuiltMessage>().Subscribe([this] { CalculateConsumption(); });
    untilDisabled += broker.Receive<FacilityUpgradeMessage>().Subscribe([this](const FacilityUpgradeMessage& message) {
        if (message.module.Get() == this && IsPassiveFacility(message.facility->FacilityType())) CalculateCap();
        current = current.Value() + ToInt(message.previousTier.Delta(message.currentTier, ConsumptionStat()));
    });
}

void ResourceModuleController::Disable() {
    // The handlers capture this and must not outlive the room's active time.
    untilDisabled.Clear();
    FacilitiesModuleController::Disable();
}
