#pragma once
#include "app/localization/localization.h"
#include "stage/stage.h"
#include "ui/ui_manager.h"

// The interface on the stage, without a game behind it.
class UiTest : public Stage {
protected:
    UiTest() {
        Localization::LocalizeLabels();
        Instantiate(Content::Get<Template>("Interface")->Root());
        Manager().Initialize();
    }
    static UiManager& Manager() { return *UiManager::Instance(); }
};
