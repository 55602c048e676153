#pragma once
#include "ui/ui_element.h"
#include "world/center_type.h"

class BaseEventController;
class Button;
class Image;
class HospitalStatus;
class Label;

// An event among the hospitals: when it opens or closes, what was cured there, and the way to it. Hidden while there is
// no such event, and from newcomers.
class Event_1CenterPanel : public UIElement {
public:
    CenterType eventCenterType = CenterType::Event1;
    Weak<Image> background;
    Weak<SceneObject> opens, closes;  // words before the time
    Weak<Label> timerText;
    Weak<SceneObject> statusPanel;                         // what was cured there, now or the last time
    Weak<SceneObject> curedLabel, previousHighScoreLabel;  // words above the amount
    Weak<Label> curedCounter;
    Weak<HospitalStatus> status;
    Weak<SceneObject> youAreHereState;
    Weak<Button> travelButton;
    Weak<Label> travelText;
    Color unlockedColor = White, lockedColor = White;
    MORE_FIELDS(UIElement, eventCenterType, background, opens, closes, timerText, statusPanel, curedLabel,
                previousHighScoreLabel, curedCounter, status, youAreHereState, travelButton, travelText, unlockedColor,
                lockedColor);

private:
    void OnStart() override;
    void OnShow(const UiContext&, TransitionMode) override;
    void Refresh();
    void ShowTime();
    void ShowWay();
    Weak<BaseEventController> event;
};
