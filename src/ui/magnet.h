#pragma once
#include <string>
#include <vector>

#include "ui/visual_effect.h"

// What is won flies to its counter: glyphs burst, hang in the air for a moment, and home in one after the other.

class Particles;
class Tween;

ENUM(MagnetParticlesTargetType, None = 0, Cash = 1, Gems = 2, Cured = 3, DailyPoints = 4, WeeklyPoints = 5,
     SkinablePoints = 6, Custom = 100);

// On a counter: what is of its kind flies here, and it answers with a small pulse.
class MagnetParticlesTarget : public Behaviour {
public:
    MagnetParticlesTargetType type{};
    Weak<SceneObject> icon;           // where they fly, and what pulses
    std::vector<std::string> sounds;  // of those that arrive, in turn
    FIELDS(type, icon, sounds);

    static Weak<MagnetParticlesTarget> Showing(MagnetParticlesTargetType type);  // none: no such counter is to be seen
    void OnParticleArrived();

private:
    void OnEnable() override;
    void OnDisable() override;
    Ref<Tween> iconTween;
    size_t nextSound = 0;
};

// Leads the particles beside it to a counter, in a curve that begins as their burst threw them.
class MagnetParticles : public Behaviour {
public:
    float delay = 2, maxDelay = 2;  // seconds until the first and the last set out
    float p1Factor = 100;           // the curve bends where their burst had taken them after so many seconds
    float maxMagnetVelocity = 300;  // units a second
    float accelerationTime = 1;
    FIELDS(delay, maxDelay, p1Factor, maxMagnetVelocity, accelerationTime);

    void Launch(MagnetParticlesTarget& at);
    bool IsFlying() const { return bool(target); }

private:
    void OnLateUpdate(float seconds) override;
    void OnDisable() override { target = nullptr; }

    Weak<MagnetParticlesTarget> target;
    float elapsedTime = 0;  // since the launch
};

// Glyphs of one kind that burst and fly.
//   UiEffectInfo{.root = claimButton, .effect = "FlyingCash"}.Show();
class MagnetCashEffect : public VisualEffect {
public:
    std::vector<Weak<MagnetParticles>> magnetParticles;
    MagnetParticlesTargetType type{};
    FIELDS(magnetParticles, type);
    void Play(const UiContext& context = {}) override;
    void Stop() override { Release(); }

private:
    void OnLateUpdate(float) override;
};
