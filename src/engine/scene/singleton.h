#pragma once
#include "engine/scene/scene_object.h"

// A behaviour of which the scene has one. The first living one counts; a second destroys itself on waking, and
// only itself.
template <class T>
class SingletonBehaviour : public Behaviour {
public:
    // None before the scene with it exists.
    static Weak<T> Instance() {
        if (!instance) instance = FindFirst<T>();
        return instance;
    }

protected:
    void OnAwake() override {
        if (!instance) instance = static_cast<T*>(this);
        else if (instance.Get() != this) Destroy(*this);
    }

private:
    static inline Weak<T> instance;
};
