/*
 * Decides when certain lessons begin, and holds a few steps that they use. Most triggers here
 * subscribe in Enable, keep the subscription in waiting and fire through InvokeOnTrigger. What a
 * trigger has found goes onto the lesson's entity as a reference under a RefContext, and a later
 * step reads it under the same one, as ShowCuredNotification does with the cure. The steps report
 * to their state machine, or hand over to another state.
 */
#include "screens/first_lessons.h"

#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "core/ecs/entity_references.h"
#include "core/state_machines/waiting_states.h"
#include "core/util/world_object_extensions.h"
#include "economy/ads_controller.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/module_steps.h"
#include "modules/resource_modules.h"
#include "modules/sector.h"
#include "patients/discharge.h"
#include "patients/patient.h"
#include "patients/patient_steps.h"
#include "screens/game_view.h"
#include "screens/hud_panels.h"
#include "screens/module_available.h"
#include "screens/notifications.h"
#include "screens/room_shortages.h"
#include "screens/scenario_steps.h"
#include "ui/input_object.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {
// The player's hands are free, though some screen may be open.
bool NothingElseGoesOn() { return GameStatusBuilder::Default().IgnoreUiManager().NoOutbreak().BuildAsResult(); }
}  // namespace

// Fires once, for the first screen shown that offers the plot of a cell. As gives null for other
// kinds of screen, so these fall out before Module is asked for.
void CellClickTrigger::Enable(Entity&) {
    waiting += UiManager::Instance()
                   ->OnAfterShow()
                   .Filter([](const Ref<UIElement>& element) {
                       auto screen = As<ModuleAvailableScreen>(element);
                       return screen && screen->Module()->ModuleType() == ModuleType::Cell &&
                              screen->Module()->CurrentState() == ModuleState::Available;
                   })
                   .Take(1)
                   .Subscribe([this] { InvokeOnTrigger(); });
}

void InfoButtonTutorialTrigger::Enable(Entity&) {
    waiting += UiManager::Instance()
                   ->OnAfterShow()
                   .Filter([](const Ref<UIElement>& element) {
                       return element->UiElementType() == UiElementType::ModuleBuiltGeneric && NothingElseGoesOn();
                   })
                   .Take(1)
                   .Subscribe([this] { InvokeOnTrigger(); });
}

void CuredTutorialTrigger::Enable(Entity& activator) {
    // The filter stands before Take(1), so a patient who gets ready while something else goes on
    // is passed over and doesn't use up the single firing.
    waiting += Game::MessageBroker.Receive<PatientReadyForCureMessage>()
                   .Filter([](const PatientReadyForCureMessage&) { return NothingElseGoesOn(); })
                   .Take(1)
                   .Subscribe([this, to = Weak(activator)](const PatientReadyForCureMessage& message) {
                       // The cure is told to wait and both references are laid on the entity
                       // before the trigger fires, since the steps of the lesson look for them
                       // there.
                       message.cure->WaitForPlayer();
                       AddObjectRef(*to, *message.cure, RefContext::Context);
                       AddObjectRef(*to, message.patient->Transform(), RefContext::Agent);
                       InvokeOnTrigger();
                   });
}

bool SpecialPatientTrigger::IsTime() const {
    TimeSpan now = Game::CurrentCenter->CenterTimeController()->CenterTimeOfDay();
    // Both must hold at the same moment: with notBefore at 08:00, a free bed at 07:30 is not
    // enough, nor is 09:00 without a bed.
    return now >= notBefore.ToTimeSpan() && HasRoomFor(gender);
}

// ---- energy and water

void SuppliesTutorialTrigger::Enable(Entity&) {
    // Looks every frame until the game view is showing, since its panel is needed for the rest.
    waiting += EveryFrames(1, [this] {
        if (!UiManager::Instance()->IsShowing(UiElementType::GameView)) return;
        // The polling has to end before WatchGameView puts its own subscriptions into the same
        // waiting; cleared afterwards, they would be lost too.
        waiting.Clear();
        WatchGameView(*UiManager::Instance()->GetActiveUiElement<GameViewScreen>());
    });
}

void SuppliesTutorialTrigger::WatchGameView(GameViewScreen& view) {
    suppliesPanel = view.suppliesPanel->Owner().Get<SuppliesPanel>();
    // The panel and both rooms go into tutorial mode here, and Purge has to take them out again,
    // whether the trigger fires or is cancelled.
    suppliesPanel->SetTutorialMode(true);
    waiting += suppliesPanel->ButtonClick().Subscribe([this] { Triggered(); });
    energy = Game::CurrentCenter->Energy()->WorldObject();
    water = Game::CurrentCenter->Water()->WorldObject();
    for (const Weak<SceneObject>& room : {energy, water})
        InputTutorialUtility::EnableTutorialModeForModule(room, [this] { Triggered(); });
}

void ResourcesTutorialTrigger::WatchGameView(GameViewScreen& view) {
    // The base sets up the panel and the rooms; what follows only adds two more causes that lead
    // to the same Triggered.
    SuppliesTutorialTrigger::WatchGameView(view);
    waiting += Game::MessageBroker.Receive<NotEnoughGroupMessage>().Subscribe([this](NotEnoughGroupMessage message) {
        message.notEnoughGroup->TutorialMode = true;
        Triggered();
    });
    // Fires when the current value of a source equals its cap, such as 20 of 20. The handler holds
    // the source weakly, so the subscription doesn't keep it alive.
    for (Ref<ResourceModuleController> source : std::initializer_list<Ref<ResourceModuleController>>{
             Game::CurrentCenter->Energy(), Game::CurrentCenter->Water()})
        waiting += source->Current().Subscribe([this, source = Weak(*source)] {
            if (source->Cap().Value() == source->Current().Value()) Triggered();
        });
}

void SuppliesTutorialTrigger::Triggered() {
    // Dropping the other subscriptions first keeps a second cause within the next two frames from
    // firing the trigger again. Tutorial mode is then ended before the lesson starts, so its steps
    // meet rooms and a panel that behave as usual.
    waiting.Clear();
    waiting += AfterFrames(2, [this] {
        Purge();
        InvokeOnTrigger();
    });
}

void SuppliesTutorialTrigger::Purge() {
    waiting.Clear();
    // Cancel may come before the game view was ever seen, and then there is no panel yet.
    if (suppliesPanel) suppliesPanel->SetTutorialMode(false);
    suppliesPanel = nullptr;
    for (Weak<SceneObject>* room : {&energy, &water})
        InputTutorialUtility::DisableTutorialModeForModule(std::exchange(*room, nullptr));
}

// ---- steps

void ShowCellConstructionScreen::Enter(SequenceSSM& machine) {
    // Completes rather than fails, so the sequence goes on without the screen.
    if (!WaitForGameView::IsSeen()) return machine.StateCompleted(*this);
    // Only the first block of the first sector is searched, and only its first available cell is
    // opened. If none is available, the step completes all the same.
    for (const Ref<CellController>& cell : Game::CurrentCenter->Sectors().front()->Blocks().front()->Cells()) {
        if (cell->CurrentState() != ModuleState::Available) continue;
        UiManager::Instance()->ShowUiElement(UiElementType::ModuleAvailableOrUnderConstruction,
                                             As<ModuleController>(cell));
        break;
    }
    machine.StateCompleted(*this);
}

void ShowCuredNotification::Enter(SequenceSSM& machine) {
    auto cure = GetObjectRef<CureCeremony>(machine.Entity(), RefContext::Context);
    auto view = UiManager::Instance()->GetActiveUiElement<GameViewScreen>();
    // The cure is held weakly and may be gone by now, and the banner needs a game view to hang on.
    if (!cure || !view) return machine.StateFailed(*this);
    Ref<CuredNotificationElement> banner =
        view->notificationsPanel->Owner().Get<NotificationsPanel>()->ShowTutorialCuredNotification(
            {Ref(&cure->Patient()), *cure});
    // The banner has to stay until it is tapped, not until its time runs out.
    banner->CancelHideTimer();
    SceneObject& touched = *banner->viewRectTransform;
    Weak<ClickInputObject> tap = WorldObjectExtensions::GetOrAddComponent<ClickInputObject>(touched);
    tap->inputObjectTag = "cured_notification";
    tap->usePointer = true;
    tap->pointerRoot = touched;
    tap->pointerTemplate = pointer;
    // Hands over to a wait of two frames instead of completing at once, so the next step starts
    // only after the banner and its tap target are in place.
    machine.ReplaceState(Make<WaitForFramesState>(2));
}

void ToggleFreeAdClaims::Enter(SequenceSSM& machine) {
    // Nothing here sets this back: ending the free claims takes another such step with grantClaim
    // false.
    Game::AdsController->SetFreeClaims(grantClaim);
    machine.StateCompleted(*this);
}
