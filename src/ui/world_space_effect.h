#pragma once
#include "ui/click_triggers.h"
#include "ui/sign_board.h"
#include "ui/visual_effect.h"

// A sign: an element of the interface that hangs over its place in the world and grows when the camera comes near, such
// as an indicator over a room or a face over a patient. `EffectsManager::Show` brings it; its owner stops it, or it
// stops itself.
//
// The sign board finds it a place among all others by its priority and its size, which is that of its rectangle and may
// change at any time. One without a size takes no place and is always seen. Where it takes touches, a tap on it is a
// tap on what it stands over.
class WorldSpaceEffect : public VisualEffect, public IClickDispatcher {
public:
    SignPriority priority{};
    float referenceOrthographicSize = 30;  // of the camera, at which it has its own size
    float minScale = 0, maxScale = 100;    // however far or near it is
    vec3 offset{0};                        // in the world
    float reach = 0;                       // units that it may step aside; its tail goes on pointing at the place
    float readable = 0;                    // the scale below which it hides
    Weak<SceneObject> whole, brief, tail;  // its two forms, for one that can shrink to its icon
    FIELDS(priority, referenceOrthographicSize, minScale, maxScale, offset, reach, readable, whole, brief, tail);

    void SetTarget(EffectTarget to) { target = to; }
    const EffectTarget& Target() const { return target; }
    void Play(const UiContext& context = {}) override;
    void Stop() override;
    SignForm Form() const { return sign.form; }

    static void ArrangeAll(float seconds);  // once a frame, when everything has moved
    static void StopLost();                 // those whose target is gone; a part of it

protected:
    virtual void OnPlay(const UiContext&) {}
    virtual void OnStop() {}
    bool hasMoreToSay = true;  // than its icon

private:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;
    bool Follow(const mat4& view, vec2 window, float cameraSize);
    void Settle(vec2 window, float seconds);
    void StepAside(float seconds);
    void ShowForm();

    EffectTarget target;
    Sign sign;
    SignForm shownForm{};
    vec2 aside{0}, tipBefore{0};  // on the way to the sign's
    float scale = 1, grown = 0;   // 0: hidden, 1: as large as it gets
    bool isActive = false, isNew = false;
};

// Beside a part of the interface that is always there, such as a counter: no sign stands below it.
class KeepsSignsAway : public Behaviour {
private:
    void OnEnable() override;
    void OnDisable() override;
};
