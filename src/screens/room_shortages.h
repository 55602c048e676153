#pragma once
#include <map>

#include "core/localization/localizable_text.h"
#include "modules/stat.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Button;
class Image;
class Label;
class ModuleController;
enum class ModuleType : int;

// Says what is missing, and leads to where it comes from.
class NotEnoughGroup : public Behaviour {
public:
    Weak<Image> statIcon;
    Weak<Label> statTitle, needs;
    Weak<::Button> awayButton;
    Weak<UIElement> screen;  // closed on the way
    LocalizableText notEnoughEnergy, notEnoughWater, notEnoughBuilders, needsText;
    FIELDS(statIcon, statTitle, needs, awayButton, screen, notEnoughEnergy, notEnoughWater, notEnoughBuilders,
           needsText);

    void Show(Stat missing, int needed = 0);  // of energy or water
    void Hide() { Owner().SetActive(false); }
    bool TutorialMode = false;  // a lesson is about to speak of it and leads there: the button only leaves the room

private:
    void OnStart() override;
    void OnAwayButton();
    Stat statInfo{};
};

// On the game's broker, when energy or water are short.
struct NotEnoughGroupMessage {
    Weak<NotEnoughGroup> notEnoughGroup;
};

// Names the room that must be built first, and leads to it.
class BlockedPanel : public UIElement {
public:
    Weak<Label> text;
    Weak<::Button> button;
    Weak<UIElement> screen;
    MORE_FIELDS(UIElement, text, button, screen);

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void GoThere();
    Ref<ModuleController> module;
};

// Says that nobody works in the room, and leads to where staff is hired.
class NotEnoughEmployeesPanel : public UIElement {
public:
    SpriteLoader picture;
    Weak<Label> text;
    Weak<::Button> toStaffButton;
    Weak<UIElement> screen;
    std::map<::ModuleType, LocalizableText> rooms;  // that stand still without their staff, and how one notices
    MORE_FIELDS(UIElement, picture, text, toStaffButton, screen, rooms);

private:
    void OnStart() override;
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override { Owner().SetActive(false); }
};
