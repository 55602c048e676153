#pragma once
#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "ui/child_click.h"
#include "ui/ui_element.h"

class Button;
class CanvasGroup;
class Image;
class Label;
class Rect;
class Sprite;
class Tween;

// What designers write to explain the game.
struct FAQChapterContentPiece {
    LocalizableText text;
    Ref<Template> custom;  // or something to look at
    FIELDS(text, custom);
};
struct FAQChapterConfig {
    LocalizableText title;
    Ref<Sprite> icon;
    Color plate = White;  // behind the icon
    std::vector<FAQChapterContentPiece> content;
    FIELDS(title, icon, plate, content);
};
struct FAQSectionConfig {
    LocalizableText title;
    std::vector<FAQChapterConfig> chapters;
    FIELDS(title, chapters);
};
class FAQRootConfig : public Asset {
public:
    std::vector<FAQSectionConfig> sections;
    FIELDS(sections);
};

// A chapter in the list. A tap opens it.
class FAQChapterInfoPanel : public Behaviour {
public:
    Weak<Label> title;
    Weak<Image> picture, plate;
    Weak<::Button> button;
    FIELDS(title, picture, plate, button);
    void Show(const FAQChapterConfig& chapter, int section, int index);
    int SectionIndex() const { return sectionIndex; }
    int ChapterIndex() const { return chapterIndex; }

private:
    void OnStart() override;
    int sectionIndex = 0, chapterIndex = 0;
};

// The help: a list of chapters, and the one that is open.
class FAQScreen : public GenericUIScreen, public IBackButtonHandler, public IChildClickHandler<FAQChapterInfoPanel> {
public:
    Ref<FAQRootConfig> rootConfig;
    Ref<Template> sectionTitleTemplate, textTemplate;
    TemplateOf<FAQChapterInfoPanel> chapterInfoTemplate;
    Weak<SceneObject> list, constructionRoot;  // the list, and where its rows hang
    Weak<SceneObject> chapter, chapterRoot;    // the open one, and where its texts hang
    Weak<Rect> page;                           // all of it: one may have to scroll
    Weak<SceneObject> more;                    // says so
    Weak<CanvasGroup> contentGroup;
    Weak<Label> subtitle, title, chapterCounter;
    Weak<Image> picture, plate;
    Weak<::Button> close, previous, next;
    Weak<Label> previousTitle, nextTitle;  // where they lead
    MORE_FIELDS(GenericUIScreen, rootConfig, sectionTitleTemplate, textTemplate, chapterInfoTemplate, list,
                constructionRoot, chapter, chapterRoot, page, more, contentGroup, subtitle, title, chapterCounter,
                picture, plate, close, previous, next, previousTitle, nextTitle);

    ::UiElementType UiElementType() const override { return ::UiElementType::FAQScreen; }
    void OnBackButton() override;  // from the chapter to the list first
    void OnChildClick(FAQChapterInfoPanel& panel) override;
    Weak<FAQChapterInfoPanel> FocusOnChapter(int section, int index);  // in the list; none if there is none

private:
    void OnStart() override;
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override {}
    void BuildList();
    void ShowList();
    int Beside(int by) const;  // round and round in the section
    void Step(int by);
    void ShowChapter();
    void ShowWhetherThereIsMore();
    bool isConstructed = false;
    int sectionIndex = 0, chapterIndex = 0;
    std::vector<Weak<SceneObject>> pieces;
    Ref<Tween> fading, nodding;
};
