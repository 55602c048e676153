#pragma once
#include "app/localization/localizable_text.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Button;
class CenterController;
class Label;

// A hospital: whether one can go there, how long it still earns without the player, and how many it has cured.
class CenterPanel : public ElementOf<Ref<CenterController>> {
public:
    Weak<Image> background;
    SpriteLoader centerPicture;
    Weak<Label> nameText, descriptionText;
    Weak<SceneObject> status;  // on the picture, while the player is elsewhere
    Weak<Image> statusBackground, lockPicture;
    Weak<Label> statusText;
    Ref<Sprite> lockLocked, lockUnlocked;
    Weak<SceneObject> unlockedState, lockedState;  // what it has cured, or what opens it
    Weak<Label> curedText, previousText;
    Weak<SceneObject> youAreHereState;
    Weak<::Button> button;
    Weak<Label> buttonText;
    Color open = White, closed = White;  // of the status
    Color unlockedColor = White, lockedColor = White;
    MORE_FIELDS(UIElement, background, centerPicture, nameText, descriptionText, status, statusBackground, lockPicture,
                statusText, lockLocked, lockUnlocked, unlockedState, lockedState, curedText, previousText,
                youAreHereState, button, buttonText, open, closed, unlockedColor, lockedColor);

private:
    void OnStart() override;
    void OnShow(const Ref<CenterController>& shown) override;
    void OnHide(TransitionMode) override;
    void ShowStatus();
    void ShowWay();
    void SetStatus(bool isOpen, const std::string& text);
    Ref<CenterController> center;
};

// All hospitals, and the way from one to another.
class RelocationScreen : public GenericUIScreen {
public:
    std::vector<Weak<CenterPanel>> centers;  // in their order
    Weak<Label> subtitle;
    MORE_FIELDS(GenericUIScreen, centers, subtitle);
    ::UiElementType UiElementType() const override { return ::UiElementType::Relocation; }

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode mode) override;
};
