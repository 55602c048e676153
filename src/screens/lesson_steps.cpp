/*
 * Steps that a lesson's sequence runs on the screens that are open. Those for the game view and
 * the built room complete at once, even if their screen is missing, while the schedule step fails
 * without its screen. The two waiting steps listen for messages and complete on the first that
 * matches, so what happened before they began doesn't count.
 */
#include "screens/lesson_steps.h"

#include <algorithm>

#include "agents/guild_controller.h"
#include "app/game.h"
#include "core/state_machines/waiting_states.h"
#include "modules/facilities_module.h"
#include "progression/tutorial_objects.h"
#include "screens/faq_screen.h"
#include "screens/module_built.h"
#include "screens/schedule_screen.h"
#include "ui/radio_buttons.h"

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

void SwitchScheduleToStaffTab::Enter(SequenceSSM& machine) {
    auto screen = UiManager::Instance()->GetActiveUiElement<ScheduleScreen>();
    // Returns before `StateCompleted`, so the machine hears one result only.
    if (!screen) return machine.StateFailed(*this);
    screen->radioButtons->EmulateClick(1);
    machine.StateCompleted(*this);
}

void PrepareFAQScreen::Enter(SequenceSSM& machine) {
    // The row is given a tutorial object only if it has none, so running the step again doesn't
    // add a second.
    if (auto screen = UiManager::Instance()->GetActiveUiElement<FAQScreen>())
        if (Weak<FAQChapterInfoPanel> row = screen->FocusOnChapter(sectionIndex, chapterIndex))
            if (!row->Owner().Get<TutorialObject>())
                row->Owner().Add<SeparateCanvasTutorialObject>()->tutorialObjectTag = "faq_chapter";
    // Instead of completing, the step puts a wait of two frames in its own place, also when no
    // help is open.
    machine.ReplaceState(Make<WaitForFramesState>(2));
}

void WaitForFacilityUpgrade::PerformState() {
    // One matching type is enough. An empty list matches nothing, so the step then never completes
    // by itself.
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
