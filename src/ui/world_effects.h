#pragma once
#include <vector>

#include "engine/content/asset_name.h"
#include "ui/visual_effect.h"

class Label;
class Particles;
class Template;
class WorldVisualEffect;

ENUM(PositionMode, LeaveItBe,  // where the target is now
     SnapToTarget,             // goes with it, but does not turn
     ParentToTarget);          // becomes a part of it

// Which effect to show in the world, where and for how long. Written on whatever shows it.
struct WorldEffectInfo {
    AssetName<Template> effect;
    ::PositionMode positionMode{};
    float releaseAfter = 2;  // seconds; 0: lives until it is stopped
    bool showOnlyIfVisible = false;
    float chance = 1;
    FIELDS(effect, positionMode, releaseAfter, showOnlyIfVisible, chance);

    // None when nobody would see it or chance was against it.
    Shown<WorldVisualEffect> Show(const EffectTarget& target, const UiContext& context = {}) const;
};

// Behaviours at or below the effect that turn the context into what one sees.
struct IVisualEffectHandler {
    virtual void OnPlay(const UiContext& context) = 0;
};

// Stands in the world: particles, bodies, texts.
class WorldVisualEffect : public VisualEffect {
public:
    vec3 offset{0};
    FIELDS(offset);
    void Play(const UiContext& context = {}) override;
    void Stop() override;

private:
    friend struct WorldEffectInfo;
    void OnLateUpdate(float seconds) override;
    EffectTarget target;
    ::PositionMode positionMode{};
    float releaseAfter = 0, elapsedTime = 0;
    bool isActive = false;
};

class SimpleTextVisualEffectHandler : public Behaviour, public IVisualEffectHandler {
public:
    Weak<Label> text;
    FIELDS(text);
    void OnPlay(const UiContext& context) override;  // a text or a whole number
};

// Stars over new equipment: the more, the larger it is. Shown with its `Bounds`.
class FacilityUpgradeEffect : public Behaviour, public IVisualEffectHandler {
public:
    Weak<Particles> stars;
    std::vector<float> starsPerVolume{1, 1};  // of each burst
    int minStars = 4;
    FIELDS(stars, starsPerVolume, minStars);
    void OnPlay(const UiContext& context) override;
};
