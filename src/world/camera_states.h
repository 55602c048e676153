#pragma once
#include "core/ecs/entity_references.h"
#include "core/state_machines/states.h"
#include "engine/base/name_hash.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/ease.h"
#include "ui/lesson_tags.h"

namespace CameraController {

struct Focus {
    vec2 offset{0};  // along x and z
    bool instantFocus = false;
    float focusSpeed = 30;  // units a second
    Ease focusEase = Ease::OutQuart;
    bool changeZoom = false, instantZoom = false;
    float zoom = 80, zoomSpeed = 20;  // half the height that is seen
    Ease zoomEase = Ease::OutQuad;
    bool follow = false;  // from then on, until the player looks elsewhere
};

// Leads the view to an object, and is done when it is there or the player has taken it elsewhere.
class FocusCameraOnWorldObjectState : public InterruptibleState {
public:
    FocusCameraOnWorldObjectState(Weak<SceneObject> object, Focus how) : g(std::move(object)), how(how) {}

private:
    void PerformState() override;
    void InterruptAndComplete() override;
    void Cancel() override;
    void CompleteOnStart() override { InterruptAndComplete(); }
    vec3 FocusPosition() const;

    Weak<SceneObject> g;
    Focus how;
};
}  // namespace CameraController

// A step that leads the view to something, as designers describe the flight. No tap leads elsewhere on the way.
class CameraFocusStep : public InstantState, public CameraController::Focus {
public:
    CameraFocusStep() { zoom = 30; }
    FIELDS(offset, instantFocus, focusSpeed, focusEase, changeZoom, instantZoom, zoom, zoomSpeed, zoomEase, follow);
    void Enter(SequenceSSM& machine) final;

protected:
    virtual Weak<SceneObject> FindTarget(SequenceSSM& machine) const = 0;  // none: the step fails
};

// To a thing that an earlier step has left, to a tagged place, or to what a blueprint has become.
class FocusCamera : public CameraFocusStep {
public:
    bool findByContext = false;
    RefContext context{};
    bool findByTarget = false;
    LessonTag targetTag;
    NameId config;
    MORE_FIELDS(CameraFocusStep, findByContext, context, findByTarget, targetTag, config);

private:
    Weak<SceneObject> FindTarget(SequenceSSM& machine) const override;
};
class StopFocusCamera : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// Shows the player the current center: from its entrance, or where its patients are when he comes back.
class PrepareCameraState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
// Leads him back there after a lesson that has shown him its edge.
class ReturnToHospital : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
