#pragma once
#include "engine/content/content.h"
#include "modules/module_type.h"
#include "ui/child_click.h"
#include "ui/click_triggers.h"
#include "world/camera_states.h"

class Template;

// What lessons do with rooms.

// The player has to tap a room; nothing else can be touched from then on, until a later `EnableInput`.
class ClickOnModule : public InstantState {
public:
    ModuleType moduleType{};
    bool usePointer = false;
    Address<Template> pointerTemplate;
    FIELDS(moduleType, usePointer, pointerTemplate);
    void Enter(SequenceSSM& machine) override;
};

class FocusOnModule : public CameraFocusStep {
public:
    ModuleType moduleType{};
    MORE_FIELDS(CameraFocusStep, moduleType);

private:
    Weak<SceneObject> FindTarget(SequenceSSM&) const override;
};

// Hears the clicks on a room in the place of its screen.
class ClickDispatcherReactor : public Behaviour, public IChildClickHandler<IClickDispatcher> {
public:
    std::function<void()> Callback;
    void OnChildClick(IClickDispatcher&) override {
        if (Callback) Callback();
    }
};
namespace InputTutorialUtility {
void EnableTutorialModeForModule(const Weak<SceneObject>& module, std::function<void()> callback);
void DisableTutorialModeForModule(const Weak<SceneObject>& module);
}  // namespace InputTutorialUtility
