#pragma once
#include "engine/scene/wired_event.h"

// A screen hears the clicks of its child controls by being one of these.
template <class T>
struct IChildClickHandler {
    virtual void OnChildClick(T& child) = 0;
};

// Reports a click to the nearest object above `at` that wants to hear of a T.
template <class T>
void ChildClick(T& child, const SceneObject& at) {
    if (Weak<SceneObject> above = at.Parent())
        SendUp<IChildClickHandler<T>>(*above, [&](IChildClickHandler<T>& handler) { handler.OnChildClick(child); });
}
