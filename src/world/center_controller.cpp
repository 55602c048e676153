#include "world/center_controller.h"

#include "app/game.h"
#include "core/ecs/entity_streams.h"
#include "economy/money.h"

std::string CenterExtensions::ContentLabel(CenterType type) {
    if (type == CenterType::Center1) return "";
    return fmt::format("{}{}", IsRegular(type) ? 'c' : 'e', OrdinalNumber(type) % 10);
}

void CenterController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    modulesSettings = to->GetComponent<CenterModulesSettings>();
    centerStatus = to->GetOrAddComponent<CenterStatusComponent>();
}

void CenterController::PrimeInitialization() { GetOrCreateController<MoneyController>(Entity()); }

void CenterController::FinishInitialization() { PublishInitialized(*this); }

bool CenterController::TryUnlock() {
    if (Status() != CenterStatus::Locked) return false;
    SetStatus(CenterStatus::NotActive);
    Game::MessageBroker.Publish(CenterUnlockedMessage{CenterType()});
    return true;
}
