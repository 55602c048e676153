#pragma once
#include "engine/flow/observable.h"

// Whatever a player can click: buttons of all kinds, and things in the world.
struct IClickable {
    virtual Observable<>& OnClick() = 0;
};

class SceneObject;

// The clicks on what this object is: an `IClickable`, else a button; null when it is neither.
Observable<>* ClicksOf(const SceneObject& object);
