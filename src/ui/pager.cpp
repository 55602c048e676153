/*
 * Moves a strip of pages so that it comes to rest at one of them, and chooses that page from drags
 * and wheel turns. While the scroll view is on, `FollowScroll` keeps track of the page seen most;
 * letting go calls the subclass's `Release`, which may start a tween through `FocusTab`. The
 * scroll view is off during the tween and followed again at its end if scrolling is still allowed.
 * `Arrange` lets a subclass reorder the pages around the current one.
 */
#include "ui/pager.h"

#include "engine/canvas/canvas.h"
#include "engine/controls/scroll_view.h"
#include "ui/safe_area.h"
#include "ui/tab_scroll.h"

Rect& ScrollingAxisTab::Content() const { return *Owner().Get<ScrollView>()->content; }

void ScrollingAxisTab::OnAwake() {
    // A vertical strip rests below the inset at the top of the screen.
    if (orientation == ::Axis::Y) focusOffset -= float(SafeAreaUtility::TopOffsetInUnits());
    for (const Ref<SceneObject>& page : Content().Owner().Children()) AddTab(*Rect::Of(*page));
}

void ScrollingAxisTab::Clear() {
    tabs.Clear();
    Select(0);
}

void ScrollingAxisTab::RemoveTab(Rect& page) {
    int index = int(std::ranges::find(tabs, Weak(page)) - tabs.begin()), seen = currentIndex.Value();
    tabs.Remove(page);
    // With page 3 current, removing page 1 makes it page 2. If the last page goes while it is
    // current, the one before takes over; if it was the only one, -1 remains and nothing is set.
    if (seen > index || seen == tabs.Count().Value()) seen--;
    if (seen >= 0) SetTab(seen);
}

void ScrollingAxisTab::Select(int index) {
    currentIndex = index;
    visualizationIndex = index;
}

float ScrollingAxisTab::Target(int index) const {
    const int axis = int(orientation);
    const Rect& content = Content();
    Span page = Span::Of(*tabs[index], orientation), window = Span::Of(Rect::Of(Owner())->Local(), orientation);
    // A row lines up the left edges, a column the upper ones: a page that begins at 720 in a
    // window that begins at -360 needs -1080.
    float way = orientation == ::Axis::X ? window.low - page.low : window.high - page.high;
    if (focusInCenter) way = (window.low + window.high - page.low - page.high) / 2;
    if (staysFull) {
        Span strip = Span::Of(content.Local(), orientation);
        // In a window from -360 to 360, a strip from 0 to 1000 may move between -640 and -360. A
        // short one, from 0 to 500, has its limits crossed; the outer `min` wins and rests it at
        // -360.
        way = std::min(std::max(way, window.high - strip.high), window.low - strip.low);
    }
    // Up to here the way is a local position; the difference between the content's two positions
    // turns it into the one that is set.
    return way + focusOffset + content.position[axis] - content.Owner().Local().position[axis];
}

void ScrollingAxisTab::SetTab(int index) {
    if (tween) tween->Pause();
    Content().RebuildLayout();  // it may have been filled just now
    Content().position[int(orientation)] = Target(index);
    // `Arrange` reads the current index, so the page is selected first.
    Select(index);
    Arrange();
}

void ScrollingAxisTab::FocusTab(int index) {
    // Ended first, so that the tween's own movement does not change the page shown as seen.
    scrollSub.End();
    Owner().Get<ScrollView>()->SetEnabled(false);  // the finger waits until it is there
    if (tween) tween->Pause();
    // This still arranges around the page being left; the target must be measured after it, in the
    // new order.
    Arrange();
    Rect& content = Content();
    const int axis = int(orientation);
    float end = Target(index), seconds = std::abs(end - content.position[axis]) / scrollFocusSpeed;
    tween = TweenTo<float>(
                content, [&content, axis] { return content.position[axis]; },
                [&content, axis](float to) { content.position[axis] = to; }, end,
                std::clamp(seconds, minScrollTime, maxScrollTime))
                ->SetEase(scrollEase)
                ->OnComplete([this] {
                    Arrange();
                    if (isScrollable) Follow();
                })
                ->Play();
    // Both indices name the goal while the tween still runs, so the `Arrange` at its end works
    // around the new page.
    Select(index);
}

void ScrollingAxisTab::StepBy(int side) {
    int count = tabs.Count().Value();
    // Adding the count keeps the remainder from going negative: of five pages, one back from 0 is
    // 4. There must be at least one page.
    FocusTab((currentIndex.Value() + side + count) % count);
}

void ScrollingAxisTab::EnableScroll() {
    isScrollable = !isLocked;
    // If a tween is running, its end starts the following instead.
    if (isScrollable && !(tween && tween->IsPlaying())) Follow();
}

void ScrollingAxisTab::DisableScroll() {
    isScrollable = false;
    scrollSub.End();
    Owner().Get<ScrollView>()->SetEnabled(false);
}

void ScrollingAxisTab::PermanentDisableScroll() {
    isLocked = true;
    DisableScroll();
}

void ScrollingAxisTab::Follow() {
    Weak<ScrollView> view = Owner().Get<ScrollView>();
    view->SetEnabled(true);
    scrollSub = view->OnMove().Subscribe([this] { FollowScroll(); });
}

void ScrollingAxisTab::FollowScroll() {
    float strip = Content().Owner().Local().position[int(orientation)];
    Span window = Span::Of(Rect::Of(Owner())->Local(), orientation);
    // The window in the strip's own coordinates, widened on both sides by the threshold.
    float low = window.low - strip - selectionThreshold, high = window.high - strip + selectionThreshold;
    int best = currentIndex.Value();
    float most = 0;
    // Only a larger share replaces the best, so on a tie the later page wins, also among several
    // that are fully visible. If none is visible, the current one stays.
    for (int i = tabs.Count().Value() - 1; i >= 0; i--) {
        Span page = Span::Of(*tabs[i], orientation);
        VisibilityInfo info = VisibilityInfo::Of(page.low, page.high, low, high);
        float seen = info.isFullyVisible ? INFINITY : info.pixelsVisible;
        if (seen <= most) continue;
        most = seen;
        best = i;
    }
    visualizationIndex = best;
}

// ---- the finger

int ScrollingAxisTab::SideOf(PointerEvent swipe) const {
    vec2 way = swipe.now - swipe.pressed;
    // Dragging left in a row, or up in a column, counts as onward.
    float along = orientation == ::Axis::X ? -way.x : way.y, across = orientation == ::Axis::X ? way.y : way.x;
    // The threshold is a share of the window's width in columns too: 0.07 of 1080 pixels is about
    // 76.
    bool isSwipe = glm::length(way) >= swipeThreshold * Canvas::WindowSize().x && std::abs(along) > std::abs(across);
    if (!isSwipe) return 0;
    return along > 0 ? 1 : -1;
}

void ScrollingAxisTab::OnEndDrag(PointerEvent event) {
    bool isMoving = tween && tween->IsPlaying();
    if (!isScrollable || tabs.Count().Value() == 0 || (isMoving && lockScrollingOnFocus)) return;
    Release(SideOf(event));
}

void ScrollingAxisTab::OnWheel(PointerEvent, float notches) {
    if (isScrollable && tabs.Count().Value() > 0) Release(notches < 0 ? 1 : -1);
}

void FlexibleScrollingAxisTab::Release(int side) {
    if (!focusing) return;
    int seen = VisualizationIndex().Value(), next = CurrentIndex().Value() + side;
    // If the drag has already brought another page into view, the strip settles there; adding the
    // swipe would skip a page.
    if (side == 0 || seen != CurrentIndex().Value()) return FocusTab(seen);  // the finger has brought it along
    if (infinity) return StepBy(side);
    // At either end this focuses the same page again, which brings the strip back.
    FocusTab(std::clamp(next, 0, Tabs().Count().Value() - 1));
}

// The present page gets the one before it on its left and all others on its right, without moving.
void InfinityScrollingAxisTab::Arrange() {
    int count = Tabs().Count().Value(), current = CurrentIndex().Value();
    if (count < 2) return;
    float before = Target(current);
    // Of five pages with 0 current, the order becomes 4, 0, 1, 2, 3. Only the siblings move; the
    // indices in `Tabs` stay.
    for (int i = 0; i < count; i++) Tabs()[(current - 1 + i + count) % count]->Owner().SetSiblingIndex(i);
    Content().RebuildLayout();
    // The reordering shifts the current page within the content, and moving the content by the
    // same difference keeps the picture still.
    Content().position[int(orientation)] += Target(current) - before;
}
