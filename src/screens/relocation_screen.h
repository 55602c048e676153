#pragma once
#include "core/localization/localizable_text.h"
#include "ui/child_click.h"
#include "ui/sprite_loader.h"
#include "ui/ui_manager.h"

class Button;
class CenterController;
class Label;
class ScrollView;
class Rect;
class UiEffect;

// On a hospital's picture: it is locked, or how long it goes on earning without the player, who finds that there.
class HospitalStatus : public Behaviour {
public:
    Weak<Image> background, icon;
    Weak<Label> text;
    Ref<Sprite> lock, cash;
    Color open = White, closed = White;
    FIELDS(background, icon, text, lock, cash, open, closed);
    void ShowLocked();
    void ShowEarning(const CenterController& hospital);

private:
    void Show(bool isOpen, const std::string& words);
};

// A hospital: whether one can go there, how long it still earns without the player, and how many it has cured.
class CenterPanel : public ElementOf<Ref<CenterController>> {
public:
    Weak<Image> background;
    SpriteLoader centerPicture;
    Weak<Image> plate;
    Weak<UiEffect> filter;  // greys it while it is locked
    Weak<Label> nameText, descriptionText;
    Weak<HospitalStatus> status;                   // while the player is elsewhere
    Weak<SceneObject> unlockedState, lockedState;  // what it has cured, or what opens it
    Weak<Label> curedText, moreText, previousText;
    LocalizableText cureMore;
    Weak<SceneObject> youAreHereState;
    Weak<::Button> button;
    Weak<Label> buttonText;
    Weak<::Button> infoButton;         // tells who was cured here: a click of the panel
    Weak<SceneObject> zeroCuredAlarm;  // there is a reward that the player has not heard of
    Color unlockedColor = White, lockedColor = White, lockedPlate = White;
    MORE_FIELDS(UIElement, background, centerPicture, plate, filter, nameText, descriptionText, status, unlockedState,
                lockedState, curedText, moreText, previousText, cureMore, youAreHereState, button, buttonText,
                infoButton, zeroCuredAlarm, unlockedColor, lockedColor, lockedPlate);
    const Ref<CenterController>& Center() const { return center; }  // none while it is hidden

private:
    void OnStart() override;
    void OnShow(const Ref<CenterController>& shown) override;
    void OnHide(TransitionMode) override;
    void ShowStatus();
    void ShowWay();
    void ShowInfo();
    void ShowAlarm();
    Ref<CenterController> center;
};

// Who was cured under one level of security, and what that counts.
class CommunityPanel : public Behaviour {
public:
    Weak<Label> curedAmount, curedPoints;
    FIELDS(curedAmount, curedPoints);
    void Show(int amount, int points);
};

// What a hospital has achieved so far.
class CenterInfoPopup : public ElementOf<Ref<CenterController>> {
public:
    SpriteLoader picture;
    Weak<Image> plate;
    Weak<Label> title, totalCuredPoints;
    std::vector<Weak<CommunityPanel>> communities;  // for each level
    Weak<UIElement> zeroCuredRewardPanel;
    Weak<Rect> panel;
    float height = 1010, heightWithoutReward = 800;
    MORE_FIELDS(UIElement, picture, plate, title, totalCuredPoints, communities, zeroCuredRewardPanel, panel, height,
                heightWithoutReward);

private:
    void OnShow(const Ref<CenterController>& center) override;
    void OnHide(TransitionMode mode) override;
    void ShowCommunities(const CenterController& center);
};

// All hospitals, and the way from one to another.
class RelocationScreen : public GenericUIScreen, public IChildClickHandler<CenterPanel> {
public:
    std::vector<Weak<CenterPanel>> centers;  // in their order
    std::vector<Weak<UIElement>> events;
    Weak<ScrollView> list;  // opens at a hospital where the player has never been
    Weak<Label> subtitle;
    UiElementInfo popupInfo;  // tells more about one of them
    MORE_FIELDS(GenericUIScreen, centers, events, list, subtitle, popupInfo);
    ::UiElementType UiElementType() const override { return ::UiElementType::Relocation; }
    void OnChildClick(CenterPanel& panel) override;

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode mode) override;
    void ShowCenters();
    void ScrollToNew();
    Weak<UIElement> centerPopup;
};

// On the keys that lead there: the next hospital is open, and the player has never been there.
class RelocationIndicator : public UIElement {
public:
    Weak<SceneObject> attention;
    MORE_FIELDS(UIElement, attention);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
