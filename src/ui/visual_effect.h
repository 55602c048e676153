#pragma once
#include "engine/scene/scene_object.h"
#include "ui/ui_context.h"

// Shows for a moment what has happened. Comes from the asset pool and goes back to it.
class VisualEffect : public Behaviour {
public:
    virtual void Play(const UiContext& context = {}) = 0;
    virtual void Stop() = 0;

protected:
    void Release();

private:
    template <class T>
    friend class Shown;
    int turn = 0;  // counts its owners
};

// An effect for whoever asked for it: `if (sign) sign->Stop();`
// Reads as none once it has stopped, though the pool gives the same object to others.
template <class T>
class Shown {
public:
    Shown() = default;
    explicit Shown(T& effect) : effect(effect), turn(effect.turn) {}
    explicit operator bool() const { return effect && effect->turn == turn; }
    T& operator*() const { return *(*this ? effect : nullptr); }
    T* operator->() const { return &**this; }

private:
    Weak<T> effect;
    int turn = 0;
};

// Where an effect of the world belongs: to a point, or to an object as long as it lives.
class EffectTarget {
public:
    EffectTarget(vec3 point = vec3(0)) : point(point) {}
    EffectTarget(SceneObject& object) : object(object), isObject(true) {}
    bool IsGone() const { return isObject && !object; }
    Pose World() const { return object ? object->World() : Pose{point}; }
    const Weak<SceneObject>& Object() const { return object; }
    bool IsVisible() const;  // within the window

private:
    vec3 point{0};
    Weak<SceneObject> object;
    bool isObject = false;
};
