#pragma once
#include <map>

#include "engine/content/content.h"
#include "modules/module_type.h"
#include "ui/child_click.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Button;
class Image;
class Label;
class ModuleController;
class ProgressBar;
class StatDefinitionGroup;
class StatInfoGroup;

class ModulesListUiConfig : public Asset {
public:
    Color builtColor = White, availableColor = White;
    std::map<ModuleType, Color> plates;  // behind the pictures of built rooms; `None`: of the others
    Color availablePlate = White;
    FIELDS(builtColor, availableColor, plates, availablePlate);
    Color PlateOf(ModuleType type) const;
};

// A room: what it is, and how far its equipment or its building site is, or what it would take to build it.
class ModulesListElement : public ElementOf<Ref<ModuleController>> {
public:
    Ref<ModulesListUiConfig> config;
    Weak<::Button> button;
    SpriteLoader picture;
    Weak<Image> background, plate;
    Weak<Label> title;
    Weak<StatDefinitionGroup> primaryStat, secondaryStat;
    Weak<SceneObject> built, constructing, available;  // one of them shows
    Weak<SceneObject> lock;                            // another room comes first
    Weak<Label> rateText, timerText;
    Weak<ProgressBar> rate, constructionProgress;
    Weak<StatInfoGroup> money, energy, water;
    MORE_FIELDS(UIElement, config, button, picture, background, plate, title, primaryStat, secondaryStat, built,
                constructing, available, lock, rateText, timerText, rate, constructionProgress, money, energy, water);
    const Ref<ModuleController>& Module() const { return module; }

private:
    void OnStart() override;
    void OnShow(const Ref<ModuleController>& shown) override;
    void OnHide(TransitionMode) override;
    void ShowBuilt();
    void ShowTimeLeft();
    void ShowPrice();
    Ref<ModuleController> module;
};

// Rooms in the same state, under their heading. Its rows are kept for the next time.
class ModulesListSection : public ElementOf<std::vector<Ref<ModuleController>>> {
public:
    TemplateOf<ModulesListElement> elementTemplate;
    MORE_FIELDS(UIElement, elementTemplate);

private:
    void OnShow(const std::vector<Ref<ModuleController>>& modules) override;
    void OnHide(TransitionMode) override;
    std::vector<Weak<ModulesListElement>> elements;
};

// The rooms of the center that one can do something with. A tap on one leads there.
class ModulesListScreen : public GenericUIScreen, public IChildClickHandler<ModulesListElement> {
public:
    Weak<ModulesListSection> constructing, built, available;
    Weak<SceneObject> allBuilt;  // there is nothing left to build
    MORE_FIELDS(GenericUIScreen, constructing, built, available, allBuilt);
    ::UiElementType UiElementType() const override { return ::UiElementType::ModulesList; }
    void OnChildClick(ModulesListElement& element) override;

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void UpdateValues();
    Subscription later;
};
