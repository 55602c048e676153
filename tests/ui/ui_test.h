#pragma once
#include "core/localization/localization.h"
#include "stage/stage.h"
#include "ui/ui_manager.h"

// The interface on the stage, without a game behind it.
class UiTest : public Stage {
protected:
    explicit UiTest(ivec2 window = {540, 960}) : Stage(window) {
        Localization::LocalizeLabels();
        Instantiate(Content::Get<Template>("Interface")->Root());
        Manager().Initialize();
    }
    static UiManager& Manager() { return *UiManager::Instance(); }
};
