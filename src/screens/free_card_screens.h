#pragma once
#include "collection/free_card.h"
#include "core/localization/localizable_text.h"
#include "engine/draw/sprite.h"
#include "ui/ui_element.h"

class Button;
class Image;
class Label;
class TimerText;

// The key on the game view: a card is waiting, or how long until the next one.
class FreeCardPanel : public UIElement {
public:
    Weak<Button> freeButton;
    Weak<SceneObject> availableText, alarm;
    Weak<TimerText> timerText;
    UiElementInfo popup;
    MORE_FIELDS(UIElement, freeButton, availableText, alarm, timerText, popup);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowState(FreeCardState state);
};

// Says what comes, and gives it once it is there.
class FreeCardPopup : public ElementOf<Ref<FreeCardMechanic>> {
public:
    Weak<Label> bottomDescription;
    LocalizableText openMoreToGetRare, getRare;
    Weak<Image> cardPicture;
    Ref<Sprite> commonIcon, rareIcon;
    Weak<SceneObject> freeText;
    Weak<TimerText> timerText;
    Weak<Button> claimButton;
    MORE_FIELDS(UIElement, bottomDescription, openMoreToGetRare, getRare, cardPicture, commonIcon, rareIcon, freeText,
                timerText, claimButton);

private:
    void OnShow(const Ref<FreeCardMechanic>& mechanic) override;
    void OnHide(TransitionMode) override;
};
