#pragma once
#include "engine/content/content.h"

// Stands in the first scene and replaces it by the project scene.
class Starter : public Behaviour {
public:
    FIELDS(projectScene);

protected:
    void OnAwake() override;

private:
    Task<> Load();
    Address<Template> projectScene;
};
