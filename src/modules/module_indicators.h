#pragma once
#include "engine/content/asset_name.h"
#include "engine/scene/scene_object.h"
#include "ui/sprite_loader.h"
#include "ui/world_space_effect.h"

class Image;
class Label;
class ModuleController;
class ProgressBar;
class SkinSwitcher;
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

// Names a room. Shrunk to its icon, it shows the picture of the room.
class ModuleIndicator : public WorldSpaceEffect {
public:
    Weak<Label> moduleName;
    SpriteLoader picture;
    MORE_FIELDS(WorldSpaceEffect, moduleName, picture);

protected:
    virtual void OnPlay(const Ref<ModuleController>&) {}
    void OnStop() override { watch.End(); }
    void Say(const std::string& words, float least = 0);  // on a sign as wide as they are, up to its authored width
    Subscription watch;

private:
    void OnPlay(const UiContext& context) override;
    float widest = 0;
};

// Over a free plot: what could stand there, and for how much; or that another room comes first.
class AvailableModuleIndicator : public ModuleIndicator {
public:
    Weak<Label> price;
    Weak<Image> currency;
    Weak<SceneObject> availableState, blockedState;
    Weak<SkinSwitcher> looks;  // 1: blocked, and quieter
    MORE_FIELDS(ModuleIndicator, price, currency, availableState, blockedState, looks);

private:
    void OnPlay(const Ref<ModuleController>& module) override;
};

// Over a built room that can't serve yet: what it lacks. A tap opens the room at that piece.
class ModuleLackIndicator : public ModuleIndicator {
public:
    Weak<Image> piece;
    MORE_FIELDS(ModuleIndicator, piece);

private:
    void OnPlay(const Ref<ModuleController>& module) override;
};

// Over a building site: what it will be, and how long it still takes.
class ConstructingIndicator : public ModuleIndicator {
public:
    Weak<Label> timerText;
    Weak<ProgressBar> progress;
    MORE_FIELDS(ModuleIndicator, timerText, progress);

private:
    void OnPlay(const Ref<ModuleController>& module) override;
    void ShowTime(const ModuleController& module);
};
