/*
 * Turns the safe part of the window, given in pixels, into offsets at the top and bottom, and
 * moves or resizes rectangles by them. The area is shared by all and read once by each component
 * as it wakes or starts, so it must be set before them; a later change does not reach them.
 */
#include "ui/safe_area.h"

#include "engine/canvas/canvas.h"

namespace {
std::optional<Box> safeArea;

int ToUnits(float pixels) {
    // In a window 540 pixels wide, a strip of 30 pixels makes 60 units. Negative or tiny strips
    // count as none.
    float units = 1080 / Canvas::WindowSize().x * pixels;
    return units > 0.01f ? ToInt(units) : 0;
}

void Grow(Rect& rect, float height) { rect.SetSize(Axis::Y, rect.Size().y + height); }

// Over the whole parent, then lower by `cut`, which the pivot shares out.
void Span(Rect& rect, float pivotY, int cut) {
    rect.pivot = {0.5f, pivotY};
    rect.anchorMin = vec2(0);
    rect.anchorMax = vec2(1);
    rect.position = rect.sizeDelta = vec2(0);
    // The pivot stays in place as the height shrinks, so the part of the cut below it comes off
    // the bottom and the rest off the top.
    Grow(rect, float(-cut));
}
}  // namespace

void SafeAreaUtility::SetSafeArea(std::optional<Box> pixels) { safeArea = pixels; }
int SafeAreaUtility::TopOffset() {
    // The area's y counts from the lower edge, so the upper strip is what remains above its top.
    return safeArea ? ToUnits(Canvas::WindowSize().y - (safeArea->height + safeArea->y)) : 0;
}
int SafeAreaUtility::BottomOffset() { return safeArea ? ToUnits(safeArea->y) : 0; }
int SafeAreaUtility::TopOffsetInUnits() {
    float pixels = safeArea ? Canvas::WindowSize().y - (safeArea->height + safeArea->y) : 0;
    return pixels > 0.01f ? ToInt(std::ceil(pixels / Canvas::PixelsPerUnit())) : 0;
}

using SafeAreaUtility::BottomOffset, SafeAreaUtility::TopOffset;

void SafeAreaFitter::OnAwake() { frame->position.y -= float(TopOffset()); }
void SafeAreaBottomFitter::OnAwake() { frame->position.y += float(BottomOffset()); }
void SafeAreaExtender::OnAwake() { Grow(*frame, float(TopOffset())); }

void DraftTopOffseter::OnStart() {
    float inset = float(SafeAreaUtility::TopOffsetInUnits());
    t->SetInset(Edge::Top, inset, t->Size().y - inset);
}

void SafeAreaRoot::OnAwake() {
    int cut = TopOffset() + BottomOffset();
    // With 90 units lost above and 30 below, the pivot is 30 / 120 = 0.25 and each side loses its
    // own share. Without a cut, 0.5 avoids dividing by zero.
    Span(*Rect::Of(Owner()), cut > 0 ? float(BottomOffset()) / float(cut) : 0.5f, cut);
}
void SafeAreaTopRoot::OnAwake() { Span(*Rect::Of(Owner()), 1, BottomOffset()); }
void SafeAreaBottomRoot::OnAwake() { Span(*Rect::Of(Owner()), 0, TopOffset()); }
