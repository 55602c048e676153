#pragma once
#include "ui/visual_effect.h"

// An element of the interface that hangs over its place in the world and grows when the camera comes near, such as an
// indicator over a room. `EffectsManager::Show` brings it; its owner stops it, or it stops itself.
class WorldSpaceEffect : public VisualEffect {
public:
    float referenceOrthographicSize = 30;  // of the camera, at which it has its own size
    float maxScale = 100;                  // however near it is
    vec3 offset{0};                        // in the world
    FIELDS(referenceOrthographicSize, maxScale, offset);

    void SetTarget(EffectTarget to) { target = to; }
    void Play(const UiContext& context = {}) override;
    void Stop() override;

protected:
    virtual void OnPlay(const UiContext&) {}
    virtual void OnStop() {}
    void OnLateUpdate(float) override;

private:
    void Place();
    EffectTarget target;
    bool isActive = false;
};
