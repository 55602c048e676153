/*
 * Builds the help from a config of sections and chapters, and switches one screen between the list
 * of chapters and a single open chapter. The list is made once, and each row keeps its section and
 * chapter index, which a tap hands to OnChildClick. Those two indices are the state behind the
 * chapter view: Step moves the chapter index, and ShowChapter redraws everything from both, so
 * they have to be set before it is called.
 */
#include "screens/faq_screen.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/scene/instantiate.h"
#include "engine/tween/tween.h"
#include "services/game_event.h"

// ---- the list

void FAQChapterInfoPanel::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { ChildClick(*this, Owner()); });
}

void FAQChapterInfoPanel::Show(const FAQChapterConfig& chapter, int section, int index) {
    sectionIndex = section;
    chapterIndex = index;
    title->text = chapter.title.Localize();
    picture->sprite = chapter.icon;
    plate->color = chapter.plate;
}

void FAQScreen::OnStart() {
    // Close takes the same way as the back button, so from an open chapter it leads to the list
    // and not out of the help.
    untilDestroyed += close->OnClick().Subscribe([this] { OnBackButton(); });
    untilDestroyed += previous->OnClick().Subscribe([this] { Step(-1); });
    untilDestroyed += next->OnClick().Subscribe([this] { Step(1); });
}

void FAQScreen::ShowSelf(const UiContext&, TransitionMode) {
    // std::exchange sets the flag and returns its old value, so only the first showing builds the
    // rows; a second build would hang them all twice.
    if (!std::exchange(isConstructed, true)) BuildList();
    Rect::Of(*constructionRoot)->position.y = 0;
    ShowList();
}

void FAQScreen::BuildList() {
    for (int i = 0; i < int(rootConfig->sections.size()); i++) {
        const FAQSectionConfig& section = rootConfig->sections[i];
        Weak<SceneObject> heading = Instantiate(sectionTitleTemplate->Root(), {.parent = &*constructionRoot});
        heading->Get<Label>()->text =
            LocalizableText("{help.section}")
                .Localize({{"[number]", std::to_string(i + 1)}, {"[title]", section.title.Localize()}});
        for (int j = 0; j < int(section.chapters.size()); j++)
            chapterInfoTemplate.Make({.parent = &*constructionRoot})->Show(section.chapters[j], i, j);
    }
}

void FAQScreen::ShowList() {
    chapter->SetActive(false);
    list->SetActive(true);
    subtitle->text = LocalizableText("{help.subtitle}").Localize();
}

Weak<FAQChapterInfoPanel> FAQScreen::FocusOnChapter(int section, int index) {
    constexpr float speed = 4000;  // units a second
    ShowList();
    for (const Weak<FAQChapterInfoPanel>& row : constructionRoot->Below<FAQChapterInfoPanel>(false)) {
        if (row->SectionIndex() != section || row->ChapterIndex() != index) continue;
        Rect& page = *Rect::Of(*constructionRoot);
        // The sizes and row positions read below must be current, and ShowList may have switched
        // the list on only a moment ago.
        page.RebuildLayout();
        float window = Rect::Of(*list)->Size().y, hidden = std::max(page.Size().y - window, 0.f);
        // Rows lie at negative y, so minus y is the distance from the top, and half a window less
        // puts the row in the middle. With a window of 800 and a page of 2000, a row at -1000
        // gives 600; one at -200 would give -200 and is clamped to 0, so the page never scrolls
        // past its ends.
        float target = std::clamp(-row->Owner().Local().position.y - window / 2, 0.f, hidden);
        // The time is distance over speed, so 600 units take 0.15 seconds, and a page already in
        // place takes none.
        TweenTo<float>(
            page, [&page] { return page.position.y; }, [&page](float y) { page.position.y = y; }, target,
            std::abs(page.position.y - target) / speed)
            ->SetEase(Ease::InOutExpo)
            ->Play();
        return row;
    }
    return nullptr;
}

void FAQScreen::OnBackButton() {
    if (chapter->Active()) ShowList();
    else Hide();
}

// ---- a chapter

void FAQScreen::OnChildClick(FAQChapterInfoPanel& panel) {
    sectionIndex = panel.SectionIndex();
    chapterIndex = panel.ChapterIndex();
    list->SetActive(false);
    chapter->SetActive(true);
    ShowChapter();
    QelAnalytics::Log(GameEvent("faq_chapter_opened", {{"section", sectionIndex + 1}, {"chapter", chapterIndex + 1}}));
}

int FAQScreen::Beside(int by) const {
    int amount = int(rootConfig->sections[sectionIndex].chapters.size());
    // In C++ the remainder of a negative number is negative, hence the added amount. With 5
    // chapters, a step of -1 from 0 gives 4 % 5 = 4, and a step of 1 from 4 gives 10 % 5 = 0. The
    // section must have a chapter, or this divides by zero; one opened from a row has.
    return (chapterIndex + by + amount) % amount;
}

void FAQScreen::Step(int by) {
    chapterIndex = Beside(by);
    ShowChapter();
}

void FAQScreen::ShowChapter() {
    // The member is emptied before the loop runs over the old pieces, so the ones made below start
    // a fresh list.
    for (const Weak<SceneObject>& piece : std::exchange(pieces, {})) Destroy(*piece);
    const FAQSectionConfig& section = rootConfig->sections[sectionIndex];
    const FAQChapterConfig& shown = section.chapters[chapterIndex];
    subtitle->text = section.title.Localize();
    title->text = shown.title.Localize();
    previousTitle->text = "‹ " + section.chapters[Beside(-1)].title.Localize();
    nextTitle->text = section.chapters[Beside(1)].title.Localize() + " ›";
    picture->sprite = shown.icon;
    plate->color = shown.plate;
    chapterCounter->text = fmt::format("{}/{}", chapterIndex + 1, section.chapters.size());
    for (const FAQChapterContentPiece& piece : shown.content) {
        // A custom template wins over the text: the piece's text is written only into the default
        // template.
        const Ref<Template>& from = piece.custom ? piece.custom : textTemplate;
        pieces.push_back(Instantiate(from->Root(), {.parent = &*chapterRoot}));
        if (!piece.custom) pieces.back()->Get<Label>()->text = piece.text.Localize();
    }
    ShowWhetherThereIsMore();
    // A quick step can come while the last fade still runs, and both would then write the same
    // alpha.
    if (fading) fading->Pause();
    contentGroup->alpha = 0;
    fading = TweenTo<float>(
        *this, [this] { return contentGroup->alpha; }, [this](float alpha) { contentGroup->alpha = alpha; }, 1, 0.3f);
    fading->Play();
}

void FAQScreen::ShowWhetherThereIsMore() {
    // The pieces have just been added, so the height of the page is known only after a new layout.
    page->RebuildLayout();
    page->position.y = 0;
    bool scrolls = page->Size().y > Rect::Of(*page->Owner().Parent())->Size().y;
    more->SetActive(scrolls);
    if (!scrolls) return;
    Rect& sign = *Rect::Of(*more);
    // Made once and then restarted. Its end is reckoned from where the sign stands now, so making
    // it anew in the middle of a nod would start from a shifted place.
    if (!nodding)
        nodding = TweenTo(sign, &Rect::position, sign.position - vec2(0, 10), 0.15f)->SetLoops(2, true)->SetDelay(0.3f);
    nodding->Restart();
}
