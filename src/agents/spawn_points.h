#pragma once
#include <vector>

#include "world/navigation_check.h"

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

inline NavigationDestinations DestinationsOf(const std::vector<SpawnInfo>& infos) {
    NavigationDestinations all;
    for (const SpawnInfo& info : infos) all.push_back(NavigationExtensions::PointDestination(*info.point));
    return all;
}

// Where new workers of a room appear.
class SpawnPoints : public Behaviour, public INavigationSource {
public:
    std::vector<SpawnInfo> spawnInfos;
    FIELDS(spawnInfos);
    std::vector<PointInfo> Points() const { return {spawnInfos.begin(), spawnInfos.end()}; }

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override { return DestinationsOf(spawnInfos); }
};
