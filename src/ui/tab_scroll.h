#pragma once
#include <vector>

#include "engine/canvas/rect.h"
#include "engine/tween/tween.h"
#include "ui/radio_buttons.h"

class ScrollView;

// From where to where something reaches along an axis.
struct Span {
    float low, high;
    static Span Of(const Box& box, Axis axis);
    static Span Of(const Rect& rect, Axis axis);  // in its parent
};

// How much of a block one sees, in units of the page.
struct VisibilityInfo {
    bool isFullyVisible = false;  // or it fills the window
    float pixelsVisible = 0;
    static VisibilityInfo Of(float blockLow, float blockHigh, float windowLow, float windowHigh);
};

// On a block of a long page: tells how much of it lies between two edges of the window, given in the page's own space.
class TabBoundsDetector : public Behaviour {
public:
    virtual VisibilityInfo BoundsInfo(float firstEdge, float secondEdge) const = 0;
};

// From the beginning of one child of the page to the end of another.
class AxisBoundsDetector : public TabBoundsDetector {
public:
    ::Axis axis = ::Axis::Y;
    Weak<Rect> minBound, maxBound;  // none: the block itself
    FIELDS(axis, minBound, maxBound);
    VisibilityInfo BoundsInfo(float firstEdge, float secondEdge) const override;
};
class VerticalBoundsDetector : public TabBoundsDetector {
public:
    Weak<Rect> upperBound, bottomBound;  // likewise
    FIELDS(upperBound, bottomBound);
    VisibilityInfo BoundsInfo(float top, float bottom) const override;
};

struct TabInfo {
    Weak<SceneObject> title;  // what comes to stand at the focus line
    Weak<TabBoundsDetector> bounds;
    Weak<RadioButton> radioButton;
    FIELDS(title, bounds, radioButton);
};

// A long page in blocks with a tab for each: the tab follows the page, and a tap on a tab takes the page there.
// A screen calls `SetActiveButton`, `SetTab` and `EnableScroll` when it is shown, and `DisableScroll` when it goes.
class AxisTabScroll : public Behaviour, public IChildClickHandler<RadioButton>, public IPointerDrag {
public:
    ::Axis axis = ::Axis::Y;
    Weak<ScrollView> scrollRect;
    Weak<Rect> longread;        // the page
    std::vector<TabInfo> tabs;  // none named: the detectors and buttons below, in their order
    float focusTitleOffset = 0;
    float scrollFocusSpeed = 2000;  // units a second
    float minAutoScrollTime = 0.2f, maxAutoScrollTime = 0.4f;
    Ease ease = Ease::OutQuad;
    bool focusOnTabOnDragEnd = false;  // let go, the page comes to rest at a title; only beside the scroll view
    FIELDS(axis, scrollRect, longread, tabs, focusTitleOffset, scrollFocusSpeed, minAutoScrollTime, maxAutoScrollTime,
           ease, focusOnTabOnDragEnd);

    void SetActiveButton(int index);  // the second, when the first is asked for and hidden
    void SetTab(int index);           // at once
    void SetFocusOn(const SceneObject& title);
    void FocusOnTab(int index);       // before everybody's eyes
    void EmulateTabClick(int index);  // as if the player had tapped it
    void EnableScroll();
    void DisableScroll();

    void OnChildClick(RadioButton& button) override;
    void OnEndDrag(PointerEvent) override;

private:
    void OnAwake() override;
    void FindAll();
    void FollowPage();
    void KeepPlace();
    float Target(const SceneObject& title) const;
    float InRange(float position) const;
    float BeginOnPage(const SceneObject& part) const;
    Weak<SceneObject> InTheMiddle() const;
    float WindowLength() const;

    Ref<Tween> tween;
    Subscription scrollSub;
    Weak<SceneObject> seen;  // in the middle of the window, and where on the page
    float seenAt = 0, seenLength = 0;
};

class VerticalTabScroll : public AxisTabScroll {};  // of the store, the cards and the looks

// Lays its rectangle out again in the frame after it was switched on.
class AutoRebuildLayoutHandler : public Behaviour {
    void OnEnable() override;
};
