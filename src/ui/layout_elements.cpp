/*
 * Small behaviours that size, place or scroll parts of the interface, and a lookup of colours by
 * name. What has to follow a text or a window is fitted when it is enabled and again on each event
 * it subscribes to. The grid keeps the panels it has made, so a new build adds or removes only the
 * difference; the height of its content is set by a separate call, which counts the panels present
 * at that time.
 */
#include "ui/layout_elements.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"

Color ColorsLibrary::GetColor(std::string_view name) const {
    for (const ColorStyle& style : colors)
        if (style.colorName == name) return style.color;
    return White;
}

void PreferMaxSize::OnEnable() {
    if (!text) text = Owner().Get<Label>();
    if (!layout) layout = Owner().Get<LayoutElement>();
    untilDisabled += text->OnPreRender().Subscribe([this] { Fit(); });
    Fit();
}

void PreferMaxSize::Fit() {
    if (text->autoSize) layout->preferred.x = std::min(text->PreferredWidth(), maxWidth);
}

void ScrollToBottom::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { GoDown(); });
}

void ScrollToBottom::GoDown() {
    if (!scroll->Enabled()) return;
    scroll->SetEnabled(false);  // the finger waits until it is there
    // The end is where the content's lower edge meets that of the view: content of 1000 units in a
    // view of 600 goes to 400. From 0 at 2000 units a second that takes 0.2 seconds, within the
    // limits.
    float target = content->Size().y - Rect::Of(scroll->Owner())->Size().y;
    float seconds = std::abs(content->position.y - target) / scrollFocusSpeed;
    Rect& moved = *content;
    tween = TweenTo<float>(
                moved, [&moved] { return moved.position.y; }, [&moved](float y) { moved.position.y = y; }, target,
                std::clamp(seconds, minAutoScrollTime, maxAutoScrollTime))
                ->SetEase(Ease::InOutExpo)
                ->OnComplete([scroll = scroll] { scroll->SetEnabled(true); })
                ->Play();
}

const std::vector<Weak<UIElement>>& GridBuilder::Build(int amount) {
    // Panels go from the back, because the place of each follows from its index and the rest must
    // keep theirs.
    while (int(elements.size()) > amount) {
        elements.back()->Hide();
        Destroy(elements.back()->Owner());
        elements.pop_back();
    }
    while (int(elements.size()) < amount) elements.push_back(MakePanel(int(elements.size())));
    return elements;
}

Weak<UIElement> GridBuilder::MakePanel(int index) {
    Weak<UIElement> panel = sourceTemplate.Make({.parent = &contentRoot->Owner()});
    Rect& rect = *Rect::Of(panel->Owner());
    vec2 size = rect.Size();
    // With the default sizes and three in a row, index 4 is column 1 of row 1: left 30 + 320 =
    // 350, top 191 + 495 = 686.
    rect.SetInset(Edge::Left, float(leftOffset + (elementWidth + elementHorizontalMargin) * (index % elementsInRow)),
                  size.x);
    rect.SetInset(Edge::Top, float(topOffset + (elementHeight + elementVerticalMargin) * (index / elementsInRow)),
                  size.y);
    return panel;
}

int GridBuilder::GetTotalHeight() const {
    if (elements.empty()) return 0;
    // Rounds up, so seven panels in threes make 3 rows. `elementsInRow` must not be zero.
    int rows = (int(elements.size()) + elementsInRow - 1) / elementsInRow;
    return topOffset + bottomOffset + elementHeight * rows + elementVerticalMargin * (rows - 1);
}

void GridBuilder::AdjustContentHeight() { contentRoot->SetSize(Axis::Y, float(GetTotalHeight())); }

// Turns pixels into units, once at the start: in a window 960 pixels high, one pixel becomes 2
// units.
void OnePixelLine::OnStart() { Rect::Of(Owner())->SetSize(Axis::Y, 1920 / Canvas::WindowSize().y * float(pixels)); }

void ColumnWidth::OnEnable() {
    Rect& window = *Rect::Of(Owner())->Parent();
    untilDisabled += window.OnResize().Subscribe([this](vec2 size) { Fit(size.x); });
    Fit(window.Size().x);
}
// With the defaults a window of 1400 is filled, and one of 1500 gets a column of 1080.
void ColumnWidth::Fit(float window) { Rect::Of(Owner())->sizeDelta.x = window < most ? window : width; }
