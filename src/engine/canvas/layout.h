#pragma once
#include "engine/canvas/rect.h"

// What its object would like to measure inside a group; below 0: not set.
class LayoutElement : public Behaviour {
public:
    vec2 minimum{-1}, preferred{-1};
    FIELDS(minimum, preferred);
};

// Puts its children in a row (X, from the left) or a column (Y, from the top). Along it each gets the larger of its
// minimum and preferred size; across it their anchors rule. Those switched off take no place.
class LayoutGroup : public Behaviour {
public:
    Axis axis{};
    float before = 0, after = 0, spacing = 0;
    bool fitToContent = false;  // the group itself becomes as long as what it holds
    bool evenly = false;        // its children share its length, whatever they would like
    FIELDS(axis, before, after, spacing, fitToContent, evenly);
};

// Told after each round of layout, such as a scroll view whose content has moved. Says whether it has told anybody:
// then there is another round.
struct IAfterLayout {
    virtual bool AfterLayout() = 0;
};

// Gives every object its size before the frame is drawn, and tells those who want to know.
class Layout {
public:
    static void Run();
    static void Rebuild(const Rect& rect);

private:
    static void Settle(const Rect* only);  // none: all canvases
};
