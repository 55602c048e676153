#pragma once
#include <vector>

#include "engine/scene/scene_object.h"

// A place for somebody, and whether he needs a coat there.
struct PointInfo {
    vec3 position{0};
    bool outdoors = false;
};

// The same where a designer marked it in a scene.
struct SpawnInfo {
    Weak<SceneObject> point;
    bool outdoors = false;
    FIELDS(point, outdoors);
    operator PointInfo() const { return {point->World().position, outdoors}; }
};

// Where new workers of a room appear.
class SpawnPoints : public Behaviour {
public:
    std::vector<SpawnInfo> spawnInfos;
    FIELDS(spawnInfos);
    std::vector<PointInfo> Points() const { return {spawnInfos.begin(), spawnInfos.end()}; }
};
