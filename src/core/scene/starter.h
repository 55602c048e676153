#pragma once
#include "engine/content/content.h"

// Stands in the first scene, which stays for the whole run, and loads the project scene beside it.
class Starter : public Behaviour {
public:
    FIELDS(projectScene);

protected:
    void OnAwake() override;

private:
    Address<Template> projectScene;
};
