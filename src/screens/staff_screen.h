#pragma once
#include "agents/guild_controller.h"
#include "ui/ui_element.h"

class Button;
class CanvasGroup;
class Image;
class Label;
class PriceButton;
class TapGuard;

// A row of marks, as many as there are places; those that are taken have the colour.
class PlacesRow : public Behaviour {
public:
    Weak<Image> mark;  // the first one; the others are its copies
    Color taken = White, free = White;
    float width = 270;  // of all together,
    float widest = 26;  // and of one
    FIELDS(mark, taken, free, width, widest);
    void Show(int amount, int limit);

private:
    std::vector<Weak<Image>> marks;
};

// One guild: its workers, what they cost, and the buttons to hire and fire.
class GuildPanel : public ElementOf<Ref<GuildController>> {
public:
    ::AgentType agentType{};
    bool onlyActive = false;  // hidden until the room of the guild stands
    Weak<Label> guildName, description, currentCap, expenses;
    Weak<PlacesRow> places;
    Weak<PriceButton> hireButton;
    Weak<SceneObject> full;  // in its place while nobody else fits in
    Weak<Button> fireButton;
    Weak<Label> fireText;
    LocalizableText fire, forbidFiring, each, roomFirst;
    Weak<Image> background;
    Weak<CanvasGroup> portrait;  // pale while the guild is empty
    Weak<SceneObject> stand;     // where one of them stands in it, in what they wear here
    Color enabledColor = White, disabledColor = White;
    Color enabledTextColor = White, disabledTextColor = White;
    Weak<TapGuard> guard;  // of both buttons
    MORE_FIELDS(UIElement, agentType, onlyActive, guildName, description, currentCap, expenses, places, hireButton,
                full, fireButton, fireText, fire, forbidFiring, each, roomFirst, background, portrait, stand,
                enabledColor, disabledColor, enabledTextColor, disabledTextColor, guard);
    void SetTutorialMode(bool on);  // nobody is hired or fired here

private:
    void OnShow(const Ref<GuildController>& guild) override;
    void OnHide(TransitionMode mode) override;
    void ShowPortrait();
    void ShowValues();
    Ref<GuildController> guild;
    Ref<Template> standing;
    bool tutorialMode = false;
    bool isParting = false;  // from somebody who was fired just now
};

// Hires and fires the staff of the center. A new kind of worker needs a `GuildPanel` of its own in the list.
class StaffScreen : public GenericUIScreen {
public:
    Weak<Label> totalStaff, totalWages;
    LocalizableText places;
    MORE_FIELDS(GenericUIScreen, totalStaff, totalWages, places);
    ::UiElementType UiElementType() const override { return ::UiElementType::Staff; }

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override;
};

// On the key that opens it: something is the matter with the staff.
class StaffIndicator : public UIElement {
public:
    Weak<SceneObject> attention;  // a kind of worker is missing, or there are more building sites than builders
    MORE_FIELDS(UIElement, attention);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void ShowAttention();
};
