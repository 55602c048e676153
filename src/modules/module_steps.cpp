/*
 * Tutorial steps find a room by its type in the current center, make the player click it or turn
 * the camera to it, and can divert its clicks to a callback. Where a center has several rooms of a
 * type, the first one is used.
 */
#include "modules/module_steps.h"

#include "app/game.h"
#include "core/state_machines/waiting_states.h"
#include "core/util/world_object_extensions.h"
#include "modules/module_controller.h"
#include "modules/module_scene.h"
#include "ui/input_object.h"
#include "ui/input_states.h"
#include "world/center_controller.h"

static Weak<SceneObject> RoomOf(ModuleType type) {
    auto rooms = Game::CurrentCenter->GetModules(type);
    return rooms.empty() ? nullptr : rooms.front()->WorldObject();
}

void ClickOnModule::Enter(SequenceSSM& machine) {
    Weak<SceneObject> room = RoomOf(moduleType);
    auto triggers = room ? room->Below<ObservablePointerClickWithinThresholdTrigger>(false)
                         : std::vector<Weak<ObservablePointerClickWithinThresholdTrigger>>();
    // A missing room and a room without a click trigger both end here, and the step fails instead
    // of waiting for a click that can't come.
    if (triggers.empty()) return machine.StateFailed(*this);
    SceneObject& object = triggers.front()->Owner();
    Weak<ClickInputObject> click = WorldObjectExtensions::GetOrAddComponent<ClickInputObject>(object);
    click->clickCount = 1;
    click->usePointer = usePointer;
    click->pointerRoot = object;
    click->pointerTemplate = pointerTemplate;
    // Input is shut off first and then opened for this one object, which is taken off the list
    // again only a frame after the click has been awaited.
    machine.ReplaceState({Make<DisableInput>(), Make<AddAllowedObjectForInput>(object), Make<WaitForFramesState>(5),
                          click->Await(), Make<WaitForFramesState>(1), Make<RemoveAllowedObjectForInput>(object)});
}

Weak<SceneObject> FocusOnModule::FindTarget(SequenceSSM&) const { return RoomOf(moduleType); }

void InputTutorialUtility::EnableTutorialModeForModule(const Weak<SceneObject>& module,
                                                       std::function<void()> callback) {
    if (!module) return;
    // With its handler off, the room doesn't open its screen while the callback takes the clicks.
    // A second call reuses the reactor and replaces its callback.
    if (auto screen = module->Get<ModuleInputHandler>()) screen->SetEnabled(false);
    WorldObjectExtensions::GetOrAddComponent<ClickDispatcherReactor>(*module)->Callback = std::move(callback);
}

void InputTutorialUtility::DisableTutorialModeForModule(const Weak<SceneObject>& module) {
    if (!module) return;
    if (auto screen = module->Get<ModuleInputHandler>()) screen->SetEnabled(true);
    if (auto reactor = module->Get<ClickDispatcherReactor>()) {
        // Switched off first, so it is already disabled whenever its destruction takes effect.
        reactor->SetEnabled(false);
        Destroy(*reactor);
    }
}
