#pragma once
#include "engine/content/asset_name.h"
#include "engine/tween/tween.h"
#include "ui/visual_effect.h"

class Template;

// Something goes round a loop of points as long as this is on, and looks where it goes: birds, a boat.
class MoveByWaypointsEffect : public VisualEffect {
public:
    std::vector<Weak<SceneObject>> waypoints;  // it begins as it stands at the first
    float speed = 1;                           // units a second
    AssetName<Template> effect;                // what moves
    FIELDS(waypoints, speed, effect);
    void Play(const UiContext& context = {}) override;
    void Stop() override;

private:
    void OnEnable() override { Play(); }
    void OnDisable() override;
    void OnUpdate(float seconds) override;
    Weak<SceneObject> body;
    Ref<Sequence> round;
    vec3 last{0};  // where it was a frame ago
};
