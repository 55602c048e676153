#pragma once
#include "engine/tween/tween.h"
#include "ui/world_space_effect.h"

// Over somebody who did not get what he came for: a cross face that jolts once and goes.
class AngrySmileEffect : public WorldSpaceEffect {
public:
    Weak<SceneObject> tweenRoot;  // what jolts
    float duration = 2;           // seconds
    MORE_FIELDS(WorldSpaceEffect, tweenRoot, duration);
    static void ShowOver(SceneObject& head);  // if anybody sees it

private:
    void OnPlay(const UiContext&) override;
    void OnStop() override { end.End(); }
    Subscription end;
    Ref<Tween> jolt;
};
