#pragma once
#include "events/event_screen_data.h"
#include "ui/ui_element.h"

class Button;
class Particles;
class SkinSwitcher;

// Made of other elements, all shown with the same event and in its look.
class EventElements : public GenericElementsContainer {
public:
    Weak<SkinSwitcher> skinSwitcher;  // of everything below; none: somebody above does it
    MORE_FIELDS(GenericElementsContainer, skinSwitcher);
    bool CanShow(const UiContext& context) const override;

protected:
    void ShowSelf(const UiContext& context, TransitionMode) final;
    virtual void ShowSelf(const EventScreenData&) {}
};

// Before the gates open: the card that its road is full of comes out of a cloud of paper, then one can leave.
class Event1ScheduledState : public EventElements {
public:
    Weak<UIElement> cardElement;
    Weak<SceneObject> particlesMainObject;
    std::vector<Weak<Particles>> particleCardPics;  // those that show the card
    float delay = 2;                                // seconds until it is there
    Weak<::Button> hideButton;
    MORE_FIELDS(EventElements, cardElement, particlesMainObject, particleCardPics, delay, hideButton);

private:
    void ShowSelf(const EventScreenData& shown) override;
};

// While the event runs.
class EventActiveState : public EventElements {
public:
    Weak<UIElement> cardElement;
    UiElementInfo playArmyPopupInfo;  // comes once on each machine, with the first reward of a road; none: nothing does
    MORE_FIELDS(EventElements, cardElement, playArmyPopupInfo);

private:
    void ShowSelf(const EventScreenData& shown) override;
    void HideSelf(TransitionMode) override { cardElement->Hide(); }
};

// What there is to win at an event, and the way there. Shown with its hospital, a CenterType; lessons say its number.
// It turns from one state into the other by itself, and goes when the event is over: then that has its own screen.
class Event_1Screen : public UIElement, public IBackButtonHandler {
public:
    Weak<SkinSwitcher> skinSwitcher;
    Weak<Event1ScheduledState> scheduledState;
    Weak<EventActiveState> activeState;
    Weak<UIElement> roadmapPanel, cardPanel, timerPanel, wheelPanel;  // of the active state; lessons explain them
    Weak<SceneObject> picture;                                        // in whose place they do so
    Weak<Button> travelButton;
    Weak<SceneObject> crossPromoPanel;  // in its place for who is there already
    MORE_FIELDS(UIElement, skinSwitcher, scheduledState, activeState, roadmapPanel, cardPanel, timerPanel, wheelPanel,
                picture, travelButton, crossPromoPanel);

    ::UiElementType UiElementType() const override { return ::UiElementType::Event1; }
    bool CanShow(const UiContext& context) const override;
    const EventScreenData& ScreenData() const { return data; }
    void OnBackButton() override;

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowState();
    void ShowWay();
    void Travel();
    EventScreenData data;
};
