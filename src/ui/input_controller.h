#pragma once
#include <string>
#include <vector>

#include "engine/scene/singleton.h"
#include "ui/input_object.h"
#include "ui/ui_element.h"

// Hears when an object above it may be touched although input is locked, and when no longer.
struct IRestricted {
    virtual void OnAllowed() = 0;
    virtual void OnRestricted() = 0;
};

// Stands between the pointer and the game. Locked, only what is on the allow list can be touched; an empty list
// blocks everything. The back key goes to whoever asked for it last.
class InputController : public SingletonBehaviour<InputController> {
public:
    void SwitchToRestricted();
    void SwitchToRegular();   // forgets what was allowed
    void SetClosed(bool to);  // as restricted, while the game changes hands: no lesson opens it
    bool RestrictedMode() const { return restrictedMode || isClosed; }
    void AddAllowed(SceneObject& object);  // with everything below it, and the signs that hang over it
    void RemoveAllowed(SceneObject& object);
    Subscription Allow(SceneObject& object);  // the same until it ends, whichever lessons begin and end meanwhile
    bool IsAllowed(const SceneObject& target) const;

    // A press takes the newest handler off the list and calls it; who wants the next one adds itself again.
    void AddBackButtonHandler(IBackButtonHandler& handler);
    void RemoveBackButtonHandler(IBackButtonHandler& handler);
    Observable<>& OnBackButton() { return onBackButton; }  // every press, also while input is locked

    void AddInputObject(InputObject& object) { inputObjects.push_back(object); }
    void RemoveInputObject(InputObject& object) { std::erase(inputObjects, Weak(object)); }
    Weak<InputObject> GetInputObject(std::string_view tag) const;

private:
    void OnAwake() override;
    void OnUpdate(float) override;
    void CallBackButtonHandler();
    void Restrict(bool& reason, bool to);

    friend class Allowance;
    std::vector<Weak<SceneObject>> allowed, alwaysAllowed;     // by the lesson that runs; by `Allow`
    std::vector<Weak<IBackButtonHandler>> backButtonHandlers;  // the newest last
    std::vector<Weak<InputObject>> inputObjects;
    Subject<> onBackButton;
    bool restrictedMode = false, isClosed = false;
};
