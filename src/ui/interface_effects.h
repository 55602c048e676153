#pragma once
#include "engine/content/asset_name.h"
#include "ui/visual_effect.h"

class Particles;
class Template;

// Which effect to show on the interface, and where it begins. Without a name: none.
struct UiEffectInfo {
    Weak<SceneObject> root;
    bool reparentAfterInstantiation = true;  // above all screens, so that nothing cuts it off
    AssetName<Template> effect;
    FIELDS(root, reparentAfterInstantiation, effect);
    void Show(const UiContext& context = {}) const;
};

// What has just changed for the better comes to the front for a moment.
void Bounce(SceneObject& what);

// Scatters particles once.
class SimpleParticlesEffect : public VisualEffect {
public:
    float duration = 1;  // seconds; below 0: until stopped
    FIELDS(duration);
    void Play(const UiContext& context = {}) override;
    void Stop() override { Release(); }

private:
    Subscription end;
};

// Plays an effect when what stands beside it is clicked, though not for every one of many clicks.
class EffectClickHandler : public Behaviour {
public:
    Weak<SceneObject> clickableSource;  // none: its own object
    UiEffectInfo effect;
    float minRepeatInterval = 0.4f;  // seconds
    FIELDS(clickableSource, effect, minRepeatInterval);
    bool isBlocked = false;

private:
    void OnStart() override;
    void OnClick();
    double lastClick = -INFINITY;
};
