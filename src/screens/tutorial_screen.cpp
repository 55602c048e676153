/*
 * Shows one message of a lesson, with its panel, speaker, title and background, as the
 * `TutorialInfo` in the context describes it. A message may follow another while the screen is
 * open, so each part first stops or replaces what the last one left. Custom content is loaded only
 * after the panel has reached its height, and a cancel token keeps a late load out of the next
 * message.
 */
#include "screens/tutorial_screen.h"

#include "engine/base/error.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/scene/instantiate.h"
#include "engine/tween/tween.h"
#include "ui/rich_text.h"

std::string TutorialInfo::GetText() const {
    return TextFormat::FormatStyle(localizableText.Localize(), "<b><color=#F2B20F>", "</color></b>");
}

// A brace left after localizing is taken for a key without a text, so no text of a lesson may
// contain one. The custom title is checked even if it is not used.
void TutorialInfo::OnRead() const {
    for (const LocalizableText& text : {localizableText, customTitle})
        if (text.Localize().find('{') != std::string::npos)
            throw Error("there is no text {}. All of them stand in `texts/`", text.LocalizationKey());
}

void BackgroundElement::OnShow(const float& alpha) { Fade(alpha); }
void BackgroundElement::OnHide(TransitionMode) { Fade(0); }

void BackgroundElement::Fade(float alpha) {
    // A fade still under way would go on writing the same alpha, so it is paused before the new
    // one starts from the value reached.
    if (fade) fade->Pause();
    fade = TweenTo<float>(
        *picture, [this] { return picture->color.a; }, [this](float to) { picture->color.a = to; }, alpha, 0.3f);
    fade->SetEase(Ease::OutSine)->Play();
}

bool TutorialScreen::CanShow(const UiContext& context) const {
    TutorialInfo info;
    return context.Get(info);
}

void TutorialScreen::ShowSelf(const UiContext& context, TransitionMode) {
    context.Get(tutorialInfo);
    Resize();
    // Has to come before the title, which falls back to the name of `current`.
    ShowSpeaker();
    std::string title = tutorialInfo.useCustomTitle ? tutorialInfo.customTitle.Localize()
                        : current                   ? current->title.Localize()
                                                    : "";
    titleText->text = title;
    titlePlate->SetActive(!title.empty());
    if (tutorialInfo.showBackground) background->Show(tutorialInfo.alpha);
    else background->Hide();
    messageText->text = tutorialInfo.GetText();
}

void TutorialScreen::HideSelf(TransitionMode) {
    customContentWanted.Cancel();
    HideCurrentSpeaker();
    message->Hide();
    background->Hide();
}

// ---- the panel

void TutorialScreen::Resize() {
    // Withdraws what the last message still had going: its load finds the token cancelled, its
    // content is destroyed and its growth is paused.
    customContentWanted.Cancel();
    if (customContent) Destroy(*customContent);
    if (growth) growth->Pause();
    Rect& panel = *Rect::Of(message->Owner());
    growth = TweenTo<float>(
        panel, [&panel] { return panel.Size().y; }, [&panel](float height) { panel.SetSize(Axis::Y, height); },
        tutorialInfo.useCustomContent ? customHeight : messageHeight, 0.2f);
    // The token is taken now and not when the growth ends, so a message that arrives in between
    // cancels this one's content.
    if (tutorialInfo.useCustomContent)
        growth->OnComplete([this, wanted = customContentWanted.Token()] { ShowCustomContent(wanted).Forget(); });
    growth->Play();
}

Task<> TutorialScreen::ShowCustomContent(CancelToken wanted) {
    Ref<Loading> source = Content::Load(tutorialInfo.customContentReference);
    co_await source->Wait();
    if (wanted.IsCancelled()) co_return;  // the next message is there
    customContent = Instantiate(source->Result<Template>()->Root(), {.parent = &*customContentRoot});
}

// ---- who speaks

void TutorialScreen::ShowSpeaker() {
    // Read before `Show` changes it. A new speaker fades in only if the panel was already there;
    // with the first message he stands there at once.
    bool wasShowing = message->IsShowing();
    message->Show();
    if (tutorialInfo.speakerMode == SpeakerMode::None || tutorialInfo.speakerMode == SpeakerMode::NoSpeaker)
        return HideCurrentSpeaker();
    Weak<TutorialCharacter> speaker = GetCharacter(tutorialInfo.character);
    // The same speaker is not hidden between messages, so he can turn from one pose into the next.
    bool isNew = speaker != current;
    if (isNew) HideCurrentSpeaker();
    current = speaker;
    if (!current) return;
    current->TransitToPose(tutorialInfo.character, isNew && wasShowing);
    current->Speak();
}

// A character of neither group gives null, and the message then has no speaker.
Weak<TutorialCharacter> TutorialScreen::GetCharacter(::Character character) const {
    if (CharacterExtensions::IsShittyBastard(character)) return bastard;
    return CharacterExtensions::IsChief(character) ? chief : nullptr;
}

void TutorialScreen::HideCurrentSpeaker() {
    if (current) current->Hide();
    current = nullptr;
}
