#pragma once
#include "engine/content/asset_name.h"
#include "screens/notifications.h"

class CanvasGroup;
class OutbreakController;
class Sound;

// The edges of the game view flash red as long as there is an outbreak.
class OutbreakVignette : public UIElement {
public:
    std::vector<Weak<SceneObject>> edges;
    Weak<CanvasGroup> group;
    float flashTime = 1;  // seconds
    float minAlpha = 0.2f;
    MORE_FIELDS(UIElement, edges, group, flashTime, minAlpha);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    Ref<Tween> flash;
};

// Counts how long it lasts.
class OutbreakNotificationElement : public NotificationElement {
    void OnShow(const UiContext& context, TransitionMode mode) override;
};

// A tap leads to where most are fighting.
class FocusOnOutbreak : public Behaviour {
    void OnAwake() override;
};

// Who has won, and how many orderlies it has cost. Shown with the mechanic, which waits for it.
class OutbreakResultScreen : public ElementOf<Ref<OutbreakController>> {
public:
    struct Look {
        LocalizableText title, description;
        Ref<Sprite> picture;
        Color plate = White;
        AssetName<Sound> sound;
        FIELDS(title, description, picture, plate, sound);
    };
    Look won, lost;  // by the orderlies
    Weak<Label> title, description, casualtiesText;
    Weak<Image> resultPicture, plate;
    MORE_FIELDS(UIElement, won, lost, title, description, casualtiesText, resultPicture, plate);
    ::UiElementType UiElementType() const override { return ::UiElementType::OutbreakResult; }

private:
    void OnShow(const Ref<OutbreakController>& outbreaks) override;
    void OnHide(TransitionMode) override;
    Ref<OutbreakController> outbreakController;
};
