#pragma once
#include <set>

#include "engine/content/content.h"
#include "engine/scene/singleton.h"

bool StartHasFailed();  // and the program ended by itself

// Brings the program up once the project scene is there.
class AppInitializer : public Behaviour {
    void OnStart() override;
};

// The templates that live beside the project scene, as long as the program.
class ProjectSceneLoader : public SingletonBehaviour<ProjectSceneLoader> {
public:
    std::vector<Address<Template>> assets;
    FIELDS(assets);
    Task<> Load();  // a second time only those that failed

private:
    Task<> LoadAsset(std::string name);
    std::set<std::string> loaded;
};
