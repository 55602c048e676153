#pragma once
#include "engine/content/asset_name.h"
#include "engine/scene/scene_object.h"
#include "ui/world_space_effect.h"

class Image;
class Label;
class ModuleController;
class ProgressBar;
class Template;

// The room in whose scene this stands; none outside of rooms.
Ref<ModuleController> ModuleAbove(const SceneObject& object);

// Part of how a room looks in one of its states: hangs an indicator over it, as long as it looks so.
class ModuleIndicatorRequester : public Behaviour {
public:
    AssetName<Template> effect;
    FIELDS(effect);

private:
    void OnEnable() override;
    void OnDisable() override;
    Shown<WorldSpaceEffect> shown;
};

// Over a free plot: what could stand there, and for how much; or that another room comes first.
class AvailableModuleIndicator : public WorldSpaceEffect {
public:
    Weak<Label> moduleName, price;
    Weak<Image> currency;
    Weak<SceneObject> availableState, blockedState;
    MORE_FIELDS(WorldSpaceEffect, moduleName, price, currency, availableState, blockedState);

private:
    void OnPlay(const UiContext& context) override;
    void OnStop() override { blocking.End(); }
    Subscription blocking;
};

// Over a building site: what it will be, and how long it still takes.
class ConstructingIndicator : public WorldSpaceEffect {
public:
    Weak<Label> moduleNameText, timerText;
    Weak<ProgressBar> progress;
    MORE_FIELDS(WorldSpaceEffect, moduleNameText, timerText, progress);

private:
    void OnPlay(const UiContext& context) override;
    void OnStop() override { refresh.End(); }
    void ShowTime(const ModuleController& module);
    Subscription refresh;
};
