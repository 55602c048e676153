#pragma once
#include "engine/scene/scene_object.h"

// Makes the dropdown on the same object choose the language. The choice applies from the next start on.
class LocalizationDropdown : public Behaviour {
    void OnAwake() override;
};
