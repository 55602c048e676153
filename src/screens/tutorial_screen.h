#pragma once
#include "screens/tutorial_character.h"
#include "ui/ui_element.h"

class Image;
class Label;
class Tween;

ENUM(SpeakerMode, None = 0, CurrentSpeaker = 1, NewSpeaker = 2, NoSpeaker = 3);

// One message of a lesson. Words in <angle brackets> stand out.
struct TutorialInfo {
    SpeakerMode speakerMode = SpeakerMode::CurrentSpeaker;
    ::Character character{};
    LocalizableText localizableText;
    bool useCustomTitle = false;  // instead of the speaker's name
    LocalizableText customTitle;
    bool showBackground = true;  // dims the rest of the screen,
    float alpha = 0.239f;        // so much
    bool useCustomContent = false;
    Address<Template> customContentReference;
    FIELDS(speakerMode, character, localizableText, useCustomTitle, customTitle, showBackground, alpha,
           useCustomContent, customContentReference);
    void OnRead() const;

    std::string GetText() const;
};

// The dimmed ground of a message. Shown with its opacity, a float. It takes touches until it has faded: whoever taps a
// message away means nothing that lies below it.
class BackgroundElement : public ElementOf<float> {
public:
    Weak<Image> picture;
    MORE_FIELDS(UIElement, picture);

private:
    void OnShow(const float& alpha) override;
    void OnHide(TransitionMode) override;
    void Fade(float alpha);
    Ref<Tween> fade;
};

// Says one thing, in a panel, by somebody. Shown with a `TutorialInfo`; the next one takes the place of the first.
class TutorialScreen : public UiElementsRoot {
public:
    Weak<Label> titleText, messageText;
    Weak<SceneObject> titlePlate, customContentRoot;
    Weak<UIElement> message;
    Weak<BackgroundElement> background;
    float messageHeight = 509, customHeight = 973;  // of the panel, in units
    Weak<TutorialCharacter> bastard, chief;
    MORE_FIELDS(UiElementsRoot, titleText, messageText, titlePlate, customContentRoot, message, background,
                messageHeight, customHeight, bastard, chief);

    ::UiElementType UiElementType() const override { return ::UiElementType::Tutorial; }
    bool CanShow(const UiContext& context) const override;

private:
    void ShowSelf(const UiContext& context, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void Resize();
    Task<> ShowCustomContent(CancelToken wanted);
    void ShowSpeaker();
    Weak<TutorialCharacter> GetCharacter(::Character character) const;
    void HideCurrentSpeaker();

    TutorialInfo tutorialInfo;
    Weak<TutorialCharacter> current;
    Weak<SceneObject> customContent;
    CancelSource customContentWanted;
    Ref<Tween> growth;
};
