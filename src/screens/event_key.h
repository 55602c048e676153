#pragma once
#include "core/localization/localizable_text.h"
#include "screens/event_screen.h"
#include "store_screens/carousel_items.h"

class CardPanel;
class Label;

// The key of an event on the game view: from some hours before it begins until its last screen has been answered. It
// names the event, and shows the card that its road is full of this time.
class Event_1GameViewPanel : public UIElement {
public:
    enum Skin { ActiveSkin, ScheduledSkin };
    CenterType eventCenterType = CenterType::Event1;
    Weak<Label> titleText, timerText;
    Weak<UIElement> namePlate;  // beside the key when it comes, where a wide window has room for it
    float nameStays = 10;       // seconds
    Weak<CardPanel> card;
    Weak<::Button> button;
    Weak<SceneObject> attentionSign;  // a reward waits
    Weak<SkinSwitcher> skinSwitcher;
    LocalizableText overText;  // in the place of the time, when it is over
    Color lastHour = White;    // of the time then
    MORE_FIELDS(UIElement, eventCenterType, titleText, timerText, namePlate, nameStays, card, button, attentionSign,
                skinSwitcher, overText, lastHour);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void Follow();
    void ShowStatus();
    void ShowName();
    void Open();
    Weak<BaseEventController> event;
};

// How long until the event begins or ends.
class Event_1TimerPanel : public ElementOf<EventScreenData> {
public:
    Weak<Label> text;
    Weak<SceneObject> watchPicture;
    LocalizableText readyText;  // when nothing is left
    MORE_FIELDS(UIElement, text, watchPicture, readyText);

private:
    void OnShow(const EventScreenData& shown) override;
};

// The great chest among the offers comes with an event, and carries its sign.
class Event_1ExtraChestTimerPanel : public CarouselOfferItem {
public:
    Weak<SkinSwitcher> skinSwitcher;
    MORE_FIELDS(CarouselOfferItem, skinSwitcher);

private:
    void OnShow(const Ref<ICarouselOfferInstance>& offer) override;
};
