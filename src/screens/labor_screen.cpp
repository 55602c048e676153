/*
 * Lets the player share workers out among sources and reports how the screen was used. The screen
 * matches each panel to a source by module type; a panel writes the desired number to its source
 * and redraws from what the source then says. A panel's way to its rooms goes through the screen,
 * which closes first and logs its counts while hiding. The invoker and the production reactor
 * belong to the game view and do their work only in a center of type `Event1`.
 */
#include "screens/labor_screen.h"

#include <algorithm>

#include "agents/labor.h"
#include "app/game.h"
#include "core/util/collections.h"
#include "engine/canvas/label.h"
#include "modules/resource_modules.h"
#include "patients/patients_fellowship.h"
#include "screens/staff_screen.h"
#include "services/analytics.h"
#include "world/center_controller.h"

namespace {

struct LaborScreenEvent final : IAnalyticsEvent {
    LaborScreenEvent(int clicksOnButtons, int hideMode) : clicksOnButtons(clicksOnButtons), hideMode(hideMode) {}
    std::string ID() const override { return "labor_menu_close"; }
    void FillParameters(IEventParameters& parameters) const override {
        QelAnalytics::AppendGlobalParameters(parameters);
        parameters.Add("clicks_labor", clicksOnButtons);
        parameters.Add("clicks_move", hideMode);
    }
    int clicksOnButtons, hideMode;
};

bool IsFirstEvent() { return Game::CurrentCenter->CenterType() == CenterType::Event1; }

}  // namespace

// ---- a source

void LaborSourcePanel::OnStart() {
    // One handler serves both buttons and differs only in the step. A held button can call it many
    // times, so `Change` tests the button anew on each call.
    auto onHold = [this](const Weak<Button>& button, int by) {
        untilDestroyed += button->Owner().Get<ObservableStickClickTrigger>()->OnStickClick().Subscribe(
            [this, button, by] { Change(*button, by); });
    };
    onHold(minusButton, -1);
    onHold(plusButton, 1);
    untilDestroyed += showSourceButton->OnClick().Subscribe([this] { ShowModuleView(); });
}

void LaborSourcePanel::OnShow(const Weak<LaborSource>& source) {
    laborSource = source;
    ShowValues();
}

// The button's state is the range check: `ShowValues` turns minus off at 0 and plus off at the
// cap. At 2 of 3, one plus gives 3 and turns plus off, so the next call from the same hold changes
// nothing. The source is null once the panel is hidden.
void LaborSourcePanel::Change(const Button& button, int by) {
    if (!laborSource || !button.Interactable()) return;
    laborSource->SetWorkplacesDesired(laborSource->WorkplacesDesired() + by);
    ShowValues();
}

void LaborSourcePanel::ShowValues() {
    int desired = laborSource->WorkplacesDesired(), cap = laborSource->WorkplacesCap();
    workersText->text = std::to_string(desired);
    capText->text = fmt::format("/{}", cap);
    places->Show(desired, cap);
    nothingBuilt->SetActive(cap == 0);
    minusButton->SetInteractable(desired > 0);
    plusButton->SetInteractable(desired < cap);
}

// To one of its rooms after the other, or to where one could be.
void LaborSourcePanel::ShowModuleView() {
    Weak<ModuleController>& last = laborSource->lastSeenRoom;  // the page forgets the source when it closes
    // This reaches `LaborScreen::OnChildClick`, which hides the screen and its panels, so
    // `laborSource` must not be used below.
    ChildClick(*this, Owner());
    const CenterController& center = *Game::CurrentCenter;
    // Storing the room in the source itself lets the next tap go on from there, even after the
    // screen was closed in between.
    last = NextOrFirst(center.GetBuiltModules(moduleType), Ref(last.Get()));
    if (last) return last->OpenModuleScreen();
    // With no room built, the state counts before the place in the list: a site under construction
    // wins over a plot that is listed earlier.
    for (ModuleState state : {ModuleState::Constructing, ModuleState::Available, ModuleState::NotAvailable})
        for (const Ref<ModuleController>& room : center.GetModules(moduleType))
            if (room->CurrentState() == state) return room->FocusOnModule();
}

// ---- all of them

void LaborScreen::ShowSelf(const UiContext&, TransitionMode) {
    clicksOnButtons = hideMode = 0;
    const CenterController& center = *Game::CurrentCenter;
    centerName->text = center.Settings().title.Localize();
    auto able = std::ranges::count_if(center.PatientsFellowship()->AllPatients(),
                                      [](const auto& one) { return one->IsCapableOfVisits(); });
    totalWorkersText->text = std::to_string(able);
    for (const Weak<LaborSourcePanel>& panel : panels) {
        const std::vector<Weak<LaborSource>>& all = center.LaborController()->LaborSources();
        // The sources are held weakly, so each is tested before its type is read.
        auto source = std::ranges::find_if(
            all, [&](const Weak<LaborSource>& one) { return one && one->LaborModuleType() == panel->moduleType; });
        if (source != all.end()) panel->Show(*source);  // it may be showing already: a lesson fills the screen anew
        else panel->Owner().SetActive(false);
    }
}

void LaborScreen::HideSelf(TransitionMode) {
    for (const Weak<LaborSourcePanel>& panel : panels) panel->Hide();
    QelAnalytics::Log(LaborScreenEvent(clicksOnButtons, hideMode));
}

void LaborScreen::OnChildClick(LaborSourcePanel&) {
    // Set before `Hide`, because `HideSelf` logs it: 1 means that a source's button closed the
    // screen, 0 that something else did.
    hideMode = 1;
    Hide();
}

// ---- in the game view

void LaborScreenInvoker::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] {
        // In tutorial mode the tap still reaches other subscribers of `ButtonClick`, which is how
        // `LaborTutorialTrigger` hears of it.
        if (!isTutorialMode && IsFirstEvent()) UiManager::Instance()->ShowUiElement(::UiElementType::LaborScreen);
    });
}

void LaborScreenInvoker::OnShow(const UiContext&, TransitionMode) {
    if (!IsFirstEvent()) Hide();
}

void ResourceProductionReactor::OnShow(const UiContext&, TransitionMode) {
    if (!IsFirstEvent()) return;
    untilPurge += Game::MessageBroker.Receive<ResourceProductionMessage>().Subscribe([this](const auto& message) {
        if (message.isWater == isWater) effect.Show();
    });
}
