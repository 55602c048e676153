#include "screens/lesson_steps.h"

#include <algorithm>

#include "agents/guild_controller.h"
#include "app/game.h"
#include "modules/facilities_module.h"
#include "screens/module_built.h"

namespace {
Weak<GameViewScreen> GameView() { return UiManager::Instance()->GetActiveUiElement<GameViewScreen>(); }
}  // namespace

void ShowGameViewElement::Enter(SequenceSSM& machine) {
    if (Weak<GameViewScreen> view = GameView())
        for (GameViewElement element : elements) view->EnableElement(element);
    machine.StateCompleted(*this);
}

void ShowMoneyPanel::Enter(SequenceSSM& machine) {
    if (Weak<GameViewScreen> view = GameView()) view->moneyPanel->Show();
    machine.StateCompleted(*this);
}

void ShowTimePanel::Enter(SequenceSSM& machine) {
    if (Weak<GameViewScreen> view = GameView()) view->timePanel->Show();
    machine.StateCompleted(*this);
}

void ShowСuredPanel::Enter(SequenceSSM& machine) {
    if (Weak<GameViewScreen> view = GameView()) {
        view->moneyPanel->Show();
        view->curedProgressPanel->Show();
    }
    machine.StateCompleted(*this);
}

void RestrictModuleScreen::Enter(SequenceSSM& machine) {
    if (auto screen = UiManager::Instance()->GetActiveUiElement<ModuleBuiltScreen>()) screen->Restrict(restrictionMode);
    machine.StateCompleted(*this);
}

void WaitForFacilityUpgrade::PerformState() {
    work +=
        Game::MessageBroker.Receive<FacilityUpgradeMessage>().Subscribe([this](const FacilityUpgradeMessage& message) {
            FacilityType type = message.facility->FacilityType();
            if (std::find(facilityTypes.begin(), facilityTypes.end(), type) != facilityTypes.end()) Complete();
        });
}

void WaitForStaffHired::PerformState() {
    work += Game::MessageBroker.Receive<StaffHiredMessage>().Subscribe([this](const StaffHiredMessage& message) {
        if (message.agent->AgentType() == agentType) Complete();
    });
}
