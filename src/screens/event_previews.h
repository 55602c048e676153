#pragma once
#include "screens/event_screen.h"

class CardPanel;
class ChestPicture;
class GemsButton;
class Label;

// What an event has besides its road: a card, a chest, and the wheel in one of these chests.

// The card whose shards are on the road: the pass itself, who that is, and what it does.
class CardPreviewPanel : public UIElement {
public:
    Weak<CardPanel> pass;
    Weak<Label> descriptionText, effectText;
    MORE_FIELDS(UIElement, pass, descriptionText, effectText);

private:
    void OnShow(const UiContext& context, TransitionMode) override;
};

// Opens the preview of the event's chest.
class Event_1ChestPreviewButton : public Behaviour {
public:
    Weak<::Button> showChestPreviewButton;
    CenterType eventCenterType = CenterType::Event1;
    FIELDS(showChestPreviewButton, eventCenterType);

private:
    void OnStart() override;
};

// What is in the event's chest, its price, and whether the wheel is still hidden in one.
class Event_1ChestPreviewPopup : public EventElements {
public:
    Weak<UIElement> chestPopup;
    std::vector<Weak<SceneObject>> noWheelGOs, hasWheelGOs;
    Weak<::GemsButton> gemsButton;
    MORE_FIELDS(EventElements, chestPopup, noWheelGOs, hasWheelGOs, gemsButton);

private:
    void ShowSelf(const EventScreenData& shown) override;
    void HideSelf(TransitionMode) override;
};

// What the wheel of an event does.
class WheelInfoElement : public ElementOf<EventScreenData> {
public:
    Weak<Label> curedEffect, incomeEffect, shardsEffect, offlineEffect;
    MORE_FIELDS(UIElement, curedEffect, incomeEffect, shardsEffect, offlineEffect);

private:
    void OnShow(const EventScreenData& shown) override;
};

// Where the wheel is hidden, or what it does once it is won. Each has a way to the chests.
class Event_1WheelPreviewPanel : public ElementOf<EventScreenData> {
public:
    Weak<Event_1ChestPreviewButton> noWheelChestPreviewButton, hasWheelChestPreviewButton;
    Weak<SceneObject> noWheelPanel, hasWheelPanel;
    Weak<ChestPicture> chest;  // of this event
    Weak<WheelInfoElement> wheelInfo;
    MORE_FIELDS(UIElement, noWheelChestPreviewButton, hasWheelChestPreviewButton, noWheelPanel, hasWheelPanel, chest,
                wheelInfo);

private:
    void OnShow(const EventScreenData& shown) override;
};

// The wheel has been won. Comes from the chest that held it, which goes on when this is closed.
class WheelUnlockPanel : public EventElements {};
