#pragma once
#include "engine/content/asset_name.h"
#include "screens/notifications.h"

class Button;
class CanvasGroup;
class OutbreakController;
class Rect;
class Sound;
class StatDefinitionGroup;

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

// A tap leads to where most are fighting, and along with them until the player looks elsewhere.
class FocusOnOutbreak : public Behaviour {
    void OnAwake() override;
    void Look();
    Subscription following;
};

// To where the player can do something about the next one.
void LeadToHelpAgainstOutbreaks();

// Who has won, why it came to this, and what would have helped. Shown with the mechanic, which waits for it.
class OutbreakResultScreen : public ElementOf<Ref<OutbreakController>> {
public:
    struct Look {
        LocalizableText title, description, hint;
        Ref<Sprite> picture;
        Color plate = White;
        AssetName<Sound> sound;
        FIELDS(title, description, hint, picture, plate, sound);
    };
    Look won, lost;                // by the orderlies
    LocalizableText nobodyIsLeft;  // the hint then: the hospital stands still without them
    Weak<Label> title, description, hint, casualtiesText;
    Weak<Image> resultPicture, plate;
    Weak<SceneObject> casualties;
    Weak<StatDefinitionGroup> reason;
    Weak<Rect> panel;
    float height = 860, heightWithoutCasualties = 780;
    Weak<Button> ok, later, help;  // after losses the last two: help leads to what would have prevented them
    MORE_FIELDS(UIElement, won, lost, nobodyIsLeft, title, description, hint, casualtiesText, resultPicture, plate,
                casualties, reason, panel, height, heightWithoutCasualties, ok, later, help);
    ::UiElementType UiElementType() const override { return ::UiElementType::OutbreakResult; }

private:
    void OnShow(const Ref<OutbreakController>& outbreaks) override;
    void OnHide(TransitionMode) override;
    Ref<OutbreakController> outbreakController;
};
