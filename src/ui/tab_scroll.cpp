/*
 * Keeps a long page and its tabs in step, in both directions. When the scroll view reports a move,
 * the page first corrects its own place and then the tab of the block seen best is selected. A tap
 * goes the other way: following stops, the scroll view is switched off, a tween carries the page,
 * and its end switches both on again. On Y the position grows from 0 towards the end of the page,
 * on X it falls from 0.
 */
#include "ui/tab_scroll.h"

#include "engine/base/error.h"
#include "engine/controls/scroll_view.h"
#include "engine/flow/loop.h"
#include "ui/safe_area.h"

Span Span::Of(const Box& box, Axis axis) {
    return axis == Axis::X ? Span{box.x, box.x + box.width} : Span{box.y, box.y + box.height};
}
// A rectangle from -50 to 50 that stands at 200 reaches from 150 to 250 in its parent. Scale and
// rotation are not counted.
Span Span::Of(const Rect& rect, Axis axis) {
    Span own = Of(rect.Local(), axis);
    float at = rect.Owner().Local().position[int(axis)];
    return {own.low + at, own.high + at};
}

static VisibilityInfo BoundsOf(const Behaviour& block, Axis axis, const Weak<Rect>& first, const Weak<Rect>& last,
                               float edge, float otherEdge) {
    // A hidden block counts as unseen, so it cannot win the tab.
    if (!block.Owner().Active()) return {};
    Span one = Span::Of(first ? *first : *Rect::Of(block.Owner()), axis);
    Span other = Span::Of(last ? *last : *Rect::Of(block.Owner()), axis);
    // Sorted here, so callers may name the bounds and the edges in either order; on Y the first
    // edge is the upper and thus the greater one.
    return VisibilityInfo::Of(std::min(one.low, other.low), std::max(one.high, other.high), std::min(edge, otherEdge),
                              std::max(edge, otherEdge));
}

// In a window from 200 to 600, a block from 0 to 300 shows 100 and is not whole; one from 100 to
// 900 shows 400 and counts as whole, because it fills the window. Blocks that merely touch the
// edge show nothing.
VisibilityInfo VisibilityInfo::Of(float blockLow, float blockHigh, float windowLow, float windowHigh) {
    float seen = std::min(blockHigh, windowHigh) - std::max(blockLow, windowLow);
    if (seen <= 0) return {};
    bool isInside = blockLow >= windowLow && blockHigh <= windowHigh;
    bool fillsWindow = blockLow <= windowLow && blockHigh >= windowHigh;
    return {isInside || fillsWindow, seen};
}

VisibilityInfo AxisBoundsDetector::BoundsInfo(float firstEdge, float secondEdge) const {
    return BoundsOf(*this, axis, minBound, maxBound, firstEdge, secondEdge);
}
VisibilityInfo VerticalBoundsDetector::BoundsInfo(float top, float bottom) const {
    return BoundsOf(*this, Axis::Y, upperBound, bottomBound, top, bottom);
}

void AxisTabScroll::OnAwake() {
    if (tabs.empty()) FindAll();
    // A smaller offset makes a smaller position, so on Y titles come to rest lower by the inset at
    // the top.
    if (axis == ::Axis::Y) focusTitleOffset -= float(SafeAreaUtility::TopOffsetInUnits());
}

void AxisTabScroll::FindAll() {
    auto buttons = Owner().Below<RadioButton>(true);
    auto blocks = Owner().Below<TabBoundsDetector>(true);
    if (buttons.size() != blocks.size())
        throw Error("'{}' has {} tabs for {} blocks.", Owner().Name(), buttons.size(), blocks.size());
    // Paired by order alone: the buttons must follow one another as their blocks do. The block
    // itself serves as the title.
    for (size_t i = 0; i < blocks.size(); i++) tabs.push_back({blocks[i]->Owner(), blocks[i], buttons[i]});
}

void AxisTabScroll::SetActiveButton(int index) {
    if (index == 0 && tabs.size() > 1 && !tabs[0].radioButton->Owner().Active()) index = 1;
    // An index that no tab has deselects them all.
    for (int i = 0; i < int(tabs.size()); i++) tabs[i].radioButton->SetSelected(i == index);
}

float AxisTabScroll::WindowLength() const { return Rect::Of(scrollRect->Owner())->Size()[int(axis)]; }

// Where the page must be for the title, however deep it lies in a block, to begin at the focus line; never beyond its
// ends.
float AxisTabScroll::Target(const SceneObject& title) const { return InRange(focusTitleOffset - BeginOnPage(title)); }

float AxisTabScroll::InRange(float position) const {
    // A page of 3000 in a window of 1000 hides 2000: from 0 to 2000 on Y, from -2000 to 0 on X. A
    // page shorter than its window hides 0 and stays at 0; without the `max` the limits of `clamp`
    // would be the wrong way round.
    float hidden = std::max(longread->Size()[int(axis)] - WindowLength(), 0.f);
    return axis == ::Axis::Y ? std::clamp(position, 0.f, hidden) : std::clamp(position, -hidden, 0.f);
}

// Adds up the positions of all parents below the page. A title whose upper edge is at -20, in a
// block at -500, begins at -520; with an offset of 0 the page has to go to 520.
float AxisTabScroll::BeginOnPage(const SceneObject& part) const {
    Span span = Span::Of(*Rect::Of(part), axis);
    float begin = axis == ::Axis::Y ? span.high : span.low;
    for (Weak<SceneObject> above = part.Parent(); above && above.Get() != &longread->Owner(); above = above->Parent())
        begin += above->Local().position[int(axis)];
    return begin;
}

// An index without a tab throws, here as in `FocusOnTab`.
void AxisTabScroll::SetTab(int index) { SetFocusOn(*tabs.at(index).title); }

void AxisTabScroll::SetFocusOn(const SceneObject& title) {
    longread->RebuildLayout();  // it may have been filled just now
    longread->position[int(axis)] = Target(title);
}

void AxisTabScroll::FocusOnTab(int index) {
    DisableScroll();  // the finger waits until it is there
    // Otherwise two tweens would write the same position.
    if (tween) tween->Pause();
    int i = int(axis);
    float end = Target(*tabs.at(index).title);
    // At 2000 units a second, 600 units take 0.3 seconds; with limits of 0.2 and 0.4 anything
    // below 400 or above 800 units runs slower or faster than that.
    float seconds = std::abs(longread->position[i] - end) / scrollFocusSpeed;
    Rect& page = *longread;
    tween = TweenTo<float>(
                page, [&page, i] { return page.position[i]; }, [&page, i](float to) { page.position[i] = to; }, end,
                std::clamp(seconds, minAutoScrollTime, maxAutoScrollTime))
                ->SetEase(ease)
                ->OnComplete([this] { EnableScroll(); })
                ->Play();
}

void AxisTabScroll::EmulateTabClick(int index) {
    SetActiveButton(index);
    FocusOnTab(index);
}

void AxisTabScroll::EnableScroll() {
    scrollRect->SetEnabled(true);
    // Already following: a second subscription would do everything twice.
    if (scrollSub) return;
    // The page may have changed while nobody watched; an old place would make it jump at the first
    // report.
    seen = nullptr;
    // The first two reports only note the place, so the tab that the caller selected stays; the
    // third is the first to choose one.
    scrollSub = scrollRect->OnMove().Subscribe([this, first = 2]() mutable {  // tell where it begins
        KeepPlace();
        if (first > 0) first--;
        else FollowPage();
    });
}

void AxisTabScroll::DisableScroll() {
    scrollSub.End();
    scrollRect->SetEnabled(false);
}

// A block, or a part of one.
Weak<SceneObject> AxisTabScroll::InTheMiddle() const {
    int i = int(axis);
    // The middle of the window in the page's space: on Y, at position 500 with a window of 1000,
    // it is -1000.
    float middle = -longread->position[i] + WindowLength() / (axis == ::Axis::Y ? -2 : 2);
    Weak<SceneObject> at = longread->Owner();
    for (int depth = 0; depth < 2; depth++) {
        auto part = std::ranges::find_if(at->Children(), [&](const Ref<SceneObject>& one) {
            Rect* rect = Rect::Of(*one);
            if (!rect || !one->Active()) return false;
            Span span = Span::Of(*rect, axis);
            return span.low <= middle && middle <= span.high;
        });
        // A gap between blocks gives nothing; a gap within a block gives the block.
        if (part == at->Children().end()) break;
        at = **part;
        // From here on measured in the space of the part just found, as its children are.
        middle -= at->Local().position[i];
    }
    return at.Get() == &longread->Owner() ? nullptr : at;
}

// Whatever comes or goes above, the player still sees what he has just tapped. At its beginning he sees what is new.
void AxisTabScroll::KeepPlace() {
    float &position = longread->position[int(axis)], length = longread->Size()[int(axis)];
    // If 200 units are added above a block that began at -1000, it now begins at -1200, and
    // position 800 becomes 800 - 1000 + 1200 = 1000: the block stays where it was in the window.
    if (seen && seen->ActiveInHierarchy() && length != seenLength && position != 0)
        position = InRange(position + seenAt - BeginOnPage(*seen));
    // Noted after the correction, so that the next report compares with what is seen now.
    seen = InTheMiddle();
    if (seen) seenAt = BeginOnPage(*seen);
    seenLength = length;
}

void AxisTabScroll::FollowPage() {
    float first = -longread->position[int(axis)];
    float second = axis == ::Axis::Y ? first - WindowLength() : first + WindowLength();
    int best = 0;
    float most = 0;
    // From the last to the first: the last block that is wholly seen wins, and of equally visible
    // ones the later. If none is seen, the first tab is selected.
    for (int i = int(tabs.size()) - 1; i >= 0; i--) {
        VisibilityInfo info = tabs[i].bounds->BoundsInfo(first, second);
        if (info.isFullyVisible) return SetActiveButton(i);
        if (info.pixelsVisible > most) {
            most = info.pixelsVisible;
            best = i;
        }
    }
    SetActiveButton(best);
}

void AxisTabScroll::OnChildClick(RadioButton& button) {
    for (int i = 0; i < int(tabs.size()); i++)
        if (tabs[i].radioButton.Get() == &button) return EmulateTabClick(i);
}

void AxisTabScroll::OnEndDrag(PointerEvent) {
    if (!focusOnTabOnDragEnd) return;
    for (int i = 0; i < int(tabs.size()); i++)
        if (tabs[i].radioButton->Selected()) return FocusOnTab(i);
}

void AutoRebuildLayoutHandler::OnEnable() {
    untilDisabled += AfterFrames(1, [this] { Rect::Of(Owner())->RebuildLayout(); });
}
