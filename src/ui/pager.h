#pragma once
#include "engine/canvas/rect.h"
#include "engine/flow/reactive_list.h"
#include "engine/input/pointer_event.h"
#include "engine/tween/tween.h"

class ScrollView;

// A strip of pages that comes to rest at one of them; a swipe goes to the next. It stands beside its scroll view, and
// the pages are in the content of that. Whoever fills it calls `Clear`, `AddTab` for each page, `SetTab` and
// `EnableScroll`.
class ScrollingAxisTab : public Behaviour, public IPointerDrag, public IPointerWheel {
public:
    ::Axis orientation = ::Axis::X;
    float swipeThreshold = 0.07f;       // from so many widths of the window on
    float selectionThreshold = 0;       // a page is seen when it comes so near to the window; units
    float focusOffset = 0;              // of the page at rest, from where the window begins
    bool focusInCenter = false;         // or from its middle
    bool lockScrollingOnFocus = false;  // swipes count only when the pages stand still
    bool staysFull = false;             // a row without a gap behind its last page; a short one rests
    float scrollFocusSpeed = 2000;      // units a second
    float minScrollTime = 0.1f, maxScrollTime = 0.3f;
    Ease scrollEase = Ease::OutCirc;
    FIELDS(orientation, swipeThreshold, selectionThreshold, focusOffset, focusInCenter, lockScrollingOnFocus, staysFull,
           scrollFocusSpeed, minScrollTime, maxScrollTime, scrollEase);

    const ReactiveList<Weak<Rect>>& Tabs() const { return tabs; }
    void AddTab(Rect& page) { tabs.Add(page); }
    void RemoveTab(Rect& page);  // which is off by now; the one that is seen stays where it is
    void Clear();

    void SetTab(int index);    // at once
    void FocusTab(int index);  // before everybody's eyes
    void StepBy(int side);     // likewise; from one end to the other
    void EnableScroll();
    void DisableScroll();
    void PermanentDisableScroll();  // whoever enables it later

    const Reactive<int>& CurrentIndex() const { return currentIndex; }              // where it rests or goes to
    const Reactive<int>& VisualizationIndex() const { return visualizationIndex; }  // what one sees most of

    void OnEndDrag(PointerEvent event) override;
    void OnWheel(PointerEvent, float notches) override;

protected:
    virtual void Release(int side) = 0;  // let go by the finger, with a swipe on (1), back (-1), or none (0)
    virtual void Arrange() {}            // before it moves, and at rest
    Rect& Content() const;
    float Target(int index) const;  // where the content has to be

private:
    void OnAwake() override;
    int SideOf(PointerEvent swipe) const;
    void Select(int index);
    void Follow();
    void FollowScroll();

    ReactiveList<Weak<Rect>> tabs;
    Reactive<int> currentIndex, visualizationIndex;
    Ref<Tween> tween;
    Subscription scrollSub;
    bool isScrollable = false, isLocked = false;
};

// Ends at its last page, unless `infinity` leads on to the first.
class FlexibleScrollingAxisTab : public ScrollingAxisTab {
public:
    bool infinity = false;
    bool focusing = true;  // off: stays where the finger leaves it
    MORE_FIELDS(ScrollingAxisTab, infinity, focusing);

private:
    void Release(int side) override;
};

// Never ends: its pages go round. Both neighbours of a page are seen from three pages on; two are laid out twice.
class InfinityScrollingAxisTab : public ScrollingAxisTab {
    void Release(int side) override { StepBy(side); }
    void Arrange() override;
};
