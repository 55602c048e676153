#pragma once
#include "app/game_messages.h"
#include "core/localization/localizable_text.h"
#include "engine/content/asset_name.h"
#include "engine/tween/tween.h"
#include "patients/discharge.h"
#include "ui/interface_effects.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Label;
class LayoutElement;
class Template;

// A banner in the column of news: it gets room, then slides in; and the other way round, back to the pool. It is as
// wide as its text.
class NotificationElement : public UIElement {
public:
    Weak<LayoutElement> layoutElement;    // its room
    Weak<SceneObject> viewRectTransform;  // what slides
    Weak<Label> titleText, valueText;
    float preferredHeight = 200;  // of the room, with the gap to the next one
    float showOffset = 0, hideOffset = -200;
    float transitionDuration = 0.2f;  // of each half, seconds
    Ease transitionEase = Ease::OutCubic;
    bool staysInFront = false;  // of mere news
    float emptyFor = 0;         // seconds; its place still takes the taps that were meant for it
    MORE_FIELDS(UIElement, layoutElement, viewRectTransform, titleText, valueText, preferredHeight, showOffset,
                hideOffset, transitionDuration, transitionEase, staysInFront, emptyFor);

    bool IsActive() const { return Owner().Active(); }  // until it has slid out
    void Stand();
    void LieBehind(const NotificationElement& front, float edge);  // so much of it looks out above that one

protected:
    void OnShow(const UiContext& context, TransitionMode mode) override;
    void OnHide(TransitionMode) override;
    void Write(const std::string& value);

private:
    Ref<Tween> MakeRoom(float height, float delay = 0);
    void Slide(float offset, float delay = 0);
    void Fold(float mostWidth);  // without words, unless there is room for all
    void FitWidth();
    Ref<Tween> room, slide;
    Subscription untilCovered;
    float width = 0, mostWidth = INFINITY;
};

// Counts down to the next patients. Shown with their time of day, a `TimeSpan`.
class TruckNotificationElement : public NotificationElement {
    void OnShow(const UiContext& context, TransitionMode mode) override;
};

// Money that came or went. Shown with its `IncomeMessage`.
class IncomeNotificationElement : public NotificationElement {
public:
    struct Look {
        LocalizableText title;
        Ref<Sprite> picture;
        FIELDS(title, picture);
    };
    Look profits, losses, newPatient, specialPatient, patientFree;
    Weak<Image> picture, background;
    Color positiveColor{0, 1, 0, 1}, negativeColor{1, 0, 0, 1};          // of the background
    Color positiveTextColor{0, 1, 0, 1}, negativeTextColor{1, 0, 0, 1};  // of the amount
    float duration = 4, durationOfSpecial = 4;                           // seconds; of a special patient's name
    MORE_FIELDS(NotificationElement, profits, losses, newPatient, specialPatient, patientFree, picture, background,
                positiveColor, negativeColor, positiveTextColor, negativeTextColor, duration, durationOfSpecial);

private:
    void OnShow(const UiContext& context, TransitionMode mode) override;
    const Look& LookOf(const IncomeMessage& message) const;
};

// Somebody is well. A tap leads to him and sends him home. Shown with its `PatientReadyForCureMessage`.
class CuredNotificationElement : public NotificationElement {
public:
    LocalizableText invitation;
    UiEffectInfo curedEffect;  // of the tap
    float duration = 4;        // seconds
    MORE_FIELDS(NotificationElement, invitation, curedEffect, duration);
    void CancelHideTimer() { patience.End(); }  // it stays until it is tapped

private:
    void OnShow(const UiContext& context, TransitionMode mode) override;
    void HideAfter(float seconds);
    void SayGoodbye(const PatientReadyForCureMessage& message);
    Subscription patience;
};

// The column of news in the game view, the newest below. Two of them stand, the others lie behind these like a pile:
// above are keys, upright also wards.
class NotificationsPanel : public UIElement {
public:
    Weak<SceneObject> notificationRoot;
    AssetName<Template> outbreakElement, truckElement, incomeElement, curedElement;
    MORE_FIELDS(UIElement, notificationRoot, outbreakElement, truckElement, incomeElement, curedElement);
    Ref<CuredNotificationElement> ShowTutorialCuredNotification(const PatientReadyForCureMessage& message);
    void Arrange();

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    Ref<NotificationElement> ShowNotification(const AssetName<Template>& banner, const UiContext& context);
    void ShowOutbreak(bool isActive);
    Weak<NotificationElement> outbreak, truck;  // at most one of each
};

// A tap leads to where patients arrive.
class FocusOnEntrance : public Behaviour {
public:
    vec3 offset{0};  // from the middle of admissions
    FIELDS(offset);

private:
    void OnAwake() override;
};
