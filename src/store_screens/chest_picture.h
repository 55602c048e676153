#pragma once
#include <vector>

#include "collection/chest_config.h"
#include "engine/scene/scene_object.h"

class Image;

// All chests are the same box; only its colour tells them apart.
class ChestPicture : public Behaviour {
public:
    std::vector<Weak<Image>> colored;
    FIELDS(colored);
    void Show(ChestType type);
};
