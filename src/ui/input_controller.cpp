/*
 * Decides which objects can be touched and who gets the back key. `OnAwake` gives `Input` a gate
 * that asks `IsAllowed` about a target while input is locked. Lessons and `SetClosed` lock through
 * separate flags, and either is enough. A back press is published to all subscribers, of which
 * `CallBackButtonHandler` is one.
 */
#include "ui/input_controller.h"

#include <algorithm>

#include "engine/input/input.h"
#include "ui/input_object.h"
#include "ui/world_space_effect.h"

void InputController::OnAwake() {
    SingletonBehaviour::OnAwake();
    // A second controller must not replace the gate of the first or answer the back key as well.
    if (Instance().Get() != this) return;
    Input::SetGate([this](const SceneObject& target) { return !RestrictedMode() || IsAllowed(target); });
    untilDestroyed += onBackButton.Subscribe([this] { CallBackButtonHandler(); });
}

void InputController::OnUpdate(float) {
    if (Input::BackDown()) onBackButton.Publish();
}

// `reason` is one of the two flags. Gestures come back when both are off, so a lesson that ends
// while the game is closed doesn't turn them on.
void InputController::Restrict(bool& reason, bool to) {
    reason = to;
    Input::SetGestures(!RestrictedMode());
}

void InputController::SwitchToRestricted() { Restrict(restrictedMode, true); }
void InputController::SwitchToRegular() {
    // `alwaysAllowed` stays: its entries belong to the subscriptions that `Allow` gave out.
    allowed.clear();
    Restrict(restrictedMode, false);
}
void InputController::SetClosed(bool to) { Restrict(isClosed, to); }

static void Tell(const SceneObject& object, void (IRestricted::*what)()) {
    for (const Weak<IRestricted>& below : object.Below<IRestricted>(true)) ((*below).*what)();
}

void InputController::AddAllowed(SceneObject& object) {
    // One entry for each object, so a single `RemoveAllowed` is enough and `OnAllowed` isn't told
    // twice.
    if (std::ranges::count(allowed, Weak(object))) return;
    allowed.push_back(object);
    Tell(object, &IRestricted::OnAllowed);
}

void InputController::RemoveAllowed(SceneObject& object) {
    if (std::erase(allowed, Weak(object))) Tell(object, &IRestricted::OnRestricted);
}

class Allowance : public Connection {
public:
    explicit Allowance(SceneObject& object) : object(object) {}
    void End() override {
        Weak<InputController> input = InputController::Instance();
        // Does its work once, and nothing when the controller has gone first.
        if (std::exchange(over, true) || !input) return;
        std::vector<Weak<SceneObject>>& all = input->alwaysAllowed;
        // Takes out one entry, as the same object may have been allowed by several callers, each
        // with an entry of its own.
        if (auto own = std::ranges::find(all, object); own != all.end()) all.erase(own);
        if (object) Tell(*object, &IRestricted::OnRestricted);
    }

private:
    Weak<SceneObject> object;
};

Subscription InputController::Allow(SceneObject& object) {
    alwaysAllowed.push_back(object);
    Tell(object, &IRestricted::OnAllowed);
    return Subscription(Make<Allowance>(object));
}

// Climbs from the target to the root; an allowed object thus opens everything below it.
bool InputController::IsAllowed(const SceneObject& target) const {
    for (const SceneObject* at = &target; at; at = at->Parent().Get()) {
        auto isThis = [at](const Weak<SceneObject>& one) { return one.Get() == at; };
        if (std::ranges::any_of(allowed, isThis) || std::ranges::any_of(alwaysAllowed, isThis)) return true;
        Weak<WorldSpaceEffect> sign = at->Get<WorldSpaceEffect>();
        // What hangs over a target is judged by that target from here on, no longer by its own
        // parents.
        if (sign && sign->Target().Object()) return IsAllowed(*sign->Target().Object());
    }
    return false;
}

void InputController::AddBackButtonHandler(IBackButtonHandler& handler) {
    Weak<IBackButtonHandler> added(handler);
    if (std::find(backButtonHandlers.begin(), backButtonHandlers.end(), added) == backButtonHandlers.end())
        backButtonHandlers.push_back(added);
}

void InputController::RemoveBackButtonHandler(IBackButtonHandler& handler) {
    std::erase(backButtonHandlers, Weak(handler));
}

void InputController::CallBackButtonHandler() {
    std::erase_if(backButtonHandlers, [](const Weak<IBackButtonHandler>& one) { return !one; });
    // While locked, the handlers keep their places for a press after unlocking.
    if (RestrictedMode() || backButtonHandlers.empty()) return;
    Ref<IBackButtonHandler> newest(backButtonHandlers.back().Get());  // closing, its screen may free itself
    // Off the list before the call, so that a handler which adds itself again in `OnBackButton`
    // stays on it.
    backButtonHandlers.pop_back();
    newest->OnBackButton();
}

// An active object wins over hidden ones with the same tag; if all are hidden, the last of them is
// returned. An empty tag finds nothing.
Weak<InputObject> InputController::GetInputObject(std::string_view tag) const {
    Weak<InputObject> hidden;
    for (const Weak<InputObject>& object : inputObjects) {
        if (!object || tag.empty() || object->inputObjectTag != tag) continue;
        if (object->Owner().ActiveInHierarchy()) return object;
        hidden = object;
    }
    return hidden;
}
