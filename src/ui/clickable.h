#pragma once
#include "engine/flow/observable.h"

// Whatever a player can click: buttons of all kinds, and things in the world.
struct IClickable {
    virtual Observable<>& OnClick() = 0;
};
